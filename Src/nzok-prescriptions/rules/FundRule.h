#pragma once

#include "Platform/values/Format.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/rules/PatientHistory.h"
#include "Src/settings/AppGeneralOptions.h"

// How a rule of the fund is written down: its name, when it is broken, and what the pharmacist is told then.
//
//     {.Name = "One glucometer",
//      .When = [](const TCase& C) { return If(C.Line.GivenQuantity() > 1, {C.Code()}); },
//      .Then = Stay("NZOK_CODE", "Количеството на %s може да бъде само 1! Желаете ли да останете?")},

// What a rule looks at. A rule of the whole prescription is shown its first line.
struct TCase {
    TPrescription& Rp;
    TPrescriptionItem& Line;
    const TPatientHistory& History;

    const TArticle& Article = Line.Article;
    const TAppGeneralOptions& Options = *GeneralOptions;
    const QDate Day = Rp.SaleDate().date();
    const int No = Line.Index() + 1; // as the messages count the lines

    const QString& Code() const { return Article.NZOK_CODE(); }

    // Questions about the lines that have an article.
    using TLineTest = std::function<bool(const TPrescriptionItem& Line)>;
    QList<TPrescriptionItem*> Lines(const TLineTest& Test) const;
    bool AnyLine(const TLineTest& Test) const { return !Lines(Test).isEmpty(); }
};

struct TBreach {
    bool IsBroken = false;
    QVariantList Values = {};    // for the places of the question
    int Line = -1;               // that must be corrected, when it isn't the one looked at
    const char* Field = nullptr; // the same for the field that the question names
};

inline TBreach If(bool IsBroken, const QVariantList& Values = {})
{
    return {IsBroken, Values};
}
// Broken when there are such lines; the first of them must be corrected.
inline TBreach IfAny(const QList<TPrescriptionItem*>& Lines, const QVariantList& Values = {})
{
    return Lines.isEmpty() ? TBreach() : TBreach{true, Values, Lines.first()->Index()};
}

struct TQuestion {
    enum EKind {
        Refusal,  // there is no going on
        YesStays, // "Желаете ли да останете ...?"
        YesStaysGrave,
        YesGoesOn, // "Желаете ли да продължите?"
        YesGoesOnWarned
    };
    EKind Kind;
    const char* Field; // where the pharmacist corrects it
    QString Text;      // a pattern of Format
};

inline TQuestion Stop(const char* Field, const QString& Text)
{
    return {TQuestion::Refusal, Field, Text};
}
inline TQuestion Stay(const char* Field, const QString& Text)
{
    return {TQuestion::YesStays, Field, Text};
}
inline TQuestion StayGrave(const char* Field, const QString& Text)
{
    return {TQuestion::YesStaysGrave, Field, Text};
}
inline TQuestion GoOn(const char* Field, const QString& Text)
{
    return {TQuestion::YesGoesOn, Field, Text};
}
inline TQuestion Warn(const char* Field, const QString& Text)
{
    return {TQuestion::YesGoesOnWarned, Field, Text};
}

struct TFundRule {
    const char* Name;
    std::function<TBreach(const TCase& Case)> When;
    TQuestion Then;
    std::function<void(const TCase& Case)> OnStaying = {};
    std::function<void(const TCase& Case)> OnGoingOn = {};
    bool LowersFundShare = false; // on staying, so that the patient pays more
};

// Rules that belong together. Those of each line are all asked of the first line before the second.
struct TFundChapter {
    enum EScope { Whole, EachLine };

    EScope Scope = Whole;
    std::function<bool(const TCase& Case)> Applies = {}; // always, without it
    std::vector<TFundRule> Rules;
};
using TFundChapters = std::vector<TFundChapter>;

// The chapters in their order: those that every prescription must pass, then those for one that gives
// something.
const TFundChapters& RulesOfEveryPrescription();
const TFundChapters& RulesOfDispensing();

// The words and tests that several chapters share.
inline const QString LineBreak = "\r\n";
QString EachOnALine(const QStringList& Texts); // every one with a line break behind it
QString DayText(QDate Day);
QStringList CodesOf(const QList<TPrescriptionItem*>& Lines);
QStringList DiagnosesOf(const QList<TPrescriptionItem*>& Lines); // each once, without the empty one
bool SameCode(const QString& A, const QString& B);               // whatever the case of their letters
bool IsFromJune2009(const TCase& Case);
