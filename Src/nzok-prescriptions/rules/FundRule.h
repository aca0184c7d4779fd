#pragma once

#include "Platform/values/Format.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-prescriptions/rules/PatientHistory.h"
#include "Src/settings/AppGeneralOptions.h"

// A rule of the fund has a name, a condition that tells
// whether it is broken, and a question for the pharmacist.
//
//     {.Name = "One glucometer",
//      .When = [](const TCase& C) { return If(C.Line.GivenQuantity() > 1, {C.Code()}); },
//      .Then = Stay("NZOK_CODE", "Количеството на %s може да бъде само 1! Желаете ли да останете?")},

// The data that a rule checks. A rule for the whole prescription gets the first line.
struct TCase {
    TPrescription& Rp;
    TPrescriptionItem& Line;
    const TPatientHistory& History;

    const TArticle& Article = Line.Article;
    const TAppGeneralOptions& Options = *GeneralOptions;
    const QDate Day = Rp.SaleDate().date();
    const int No = Line.Index() + 1; // the line's number in messages

    const QString& Code() const { return Article.NZOK_CODE(); }

    // Lines with an article that pass the test.
    using TLineTest = std::function<bool(const TPrescriptionItem& Line)>;
    QList<TPrescriptionItem*> Lines(const TLineTest& Test) const;
    bool AnyLine(const TLineTest& Test) const { return !Lines(Test).isEmpty(); }
};

struct TBreach {
    bool IsBroken = false;
    QVariantList Values = {};    // the values in the question
    int Line = -1;               // the line that must be corrected, when it isn't the one that was checked
    const char* Field = nullptr; // the field that must be corrected, when it isn't the question's own
};

inline TBreach If(bool IsBroken, const QVariantList& Values = {})
{
    return {IsBroken, Values};
}
// Broken when there are any lines. The first of them must be corrected.
inline TBreach IfAny(const QList<TPrescriptionItem*>& Lines, const QVariantList& Values = {})
{
    return Lines.isEmpty() ? TBreach() : TBreach{true, Values, Lines.first()->Index()};
}

struct TQuestion {
    enum EKind {
        Refusal,  // the pharmacist can't go on
        YesStays, // "Желаете ли да останете ...?"
        YesStaysGrave,
        YesGoesOn, // "Желаете ли да продължите?"
        YesGoesOnWarned
    };
    EKind Kind;
    const char* Field; // the field in which the pharmacist corrects it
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
    bool LowersFundShare = false; // when the pharmacist stays, the patient pays more
};

// Rules that belong together. With EachLine, all of them are checked for the first line before the second.
struct TFundChapter {
    enum EScope { Whole, EachLine };

    EScope Scope = Whole;
    std::function<bool(const TCase& Case)> Applies = {}; // always, when not set
    std::vector<TFundRule> Rules;
};
using TFundChapters = std::vector<TFundChapter>;

// The chapters in their order: first for every prescription, then for one that dispenses something.
const TFundChapters& RulesOfEveryPrescription();
const TFundChapters& RulesOfDispensing();

// Texts and tests that several chapters use.
inline const QString LineBreak = "\r\n";
QString EachOnALine(const QStringList& Texts); // a line break follows each text
QString DayText(QDate Day);
QStringList CodesOf(const QList<TPrescriptionItem*>& Lines);
QStringList DiagnosesOf(const QList<TPrescriptionItem*>& Lines); // each diagnosis once, and no empty one
bool SameCode(const QString& A, const QString& B);               // ignores the letter case
bool IsFromJune2009(const TCase& Case);
