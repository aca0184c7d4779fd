#include "Src/nzok-prescriptions/rules/FundRules.h"

#include "Src/core/Messages.h"
#include "Src/nzok-prescriptions/rules/Chapters.h"

const TFundChapters& RulesOfEveryPrescription()
{
    static const TFundChapters Chapters = {PumpLimits(), PeopleAndNumbers()};
    return Chapters;
}

const TFundChapters& RulesOfDispensing()
{
    static const TFundChapters Chapters = {
        // The blank:
        ProtocolHead(),
        PrescriptionDates(),
        ProgrammeMedicines(),
        BlankComposition(),
        ChronicParts(),
        AmbulatorySheet(),
        // Its lines:
        LineByLine(),
        // What the patient has had:
        MedicinesInHalfMonth(),
        MedicinesLately(),
        ProtocolLately(),
        SubstanceUnderOneDiagnosis(),
        // What the fund's lists allow:
        RequiredData(),
        Glucometers(),
        WithdrawnPositions(),
        DiagnosesOfOneSex(),
        Ostomy(),
        OstomyAllowance(),
        KindOfDiabetes(),
        PaidOnPrescriptionDate(),
        PaidOnSaleDate(),
        // Particular products and diagnoses. The pharmacy can switch off most of these.
        Sulfonylureas(),
        CertifiedDiagnoses(),
        SameSubstance(),
        ShortDiagnoses(),
        DevicesAndDuration(),
        Appendix6(),
        COPDCombinations(),
        UnexpiredPeriods(),
    };
    return Chapters;
}

namespace {

// mrYes to stay, mrNo to go on, and mrCancel to stay without the change that some rules then make.
int AskToStay(const TQuestion& Question, const QVariantList& Values)
{
    const QString Text = Format(Question.Text, Values);
    switch (Question.Kind) {
    case TQuestion::YesStays:
        return AppMessageDlg(Text, mtConfirmation, mbYes | mbNo);
    case TQuestion::YesStaysGrave:
        return AppMessageDlg(Text, mtError, mbYes | mbNo);
    case TQuestion::YesGoesOn: // "Не" has the focus here, so that an Enter stays at every question
        return ConfirmWithCare(Text, mtConfirmation) ? mrNo : mrYes;
    case TQuestion::YesGoesOnWarned:
        return ConfirmWithCare(Text) ? mrNo : mrYes;
    case TQuestion::Refusal:
        break;
    }
    ShowError(Text);
    return mrYes;
}

bool IsFieldOfLine(const QString& Field)
{
    static const QStringList Fields = {"NZOK_CODE",     "MKB",        "PrescribedQuantity",
                                       "GivenQuantity", "ItemPeriod", "UnitSalePrice"};
    return Fields.contains(Field);
}

const char SettledQuestion[] =
    "Частта на НЗОК за изделията в тази рецепта надхвърля лимита на пациента за 30 дни.\r\n"
    "Рецептата може да бъде сторнирана от вашия РЗОК, а сумите по нея вече не могат да се променят:\r\n"
    "за да намалите частта на НЗОК, сторнирайте продажбата и я въведете отново.\r\n\r\n"
    "Желаете ли да останете в рецептата?";

// Goes through the rules, up to the first one at which the pharmacist stays.
class TValidation {
public:
    TValidation(TPrescription& Prescription, bool IsMoneySettled)
        : FPrescription(Prescription), FHistory(Prescription), FIsMoneySettled(IsMoneySettled)
    {}

    QString FieldName;
    int ItemIndex = -1;

    bool Passes(const TFundChapters& Chapters)
    {
        return std::ranges::all_of(Chapters, [&](const TFundChapter& Chapter) { return Passes(Chapter); });
    }

private:
    // An empty first line is checked, too: it breaks the rule that it needs a quantity.
    bool Passes(const TFundChapter& Chapter)
    {
        const int Lines = Chapter.Scope == TFundChapter::EachLine ? TPrescription::LineCount : 1;
        for (int Index = 0; Index < Lines; ++Index) {
            const TCase Case{FPrescription, FPrescription.GetItem(Index), FHistory};
            if ((Index > 0 && !Case.Line.HasArticle()) || (Chapter.Applies && !Chapter.Applies(Case)))
                continue;
            for (const TFundRule& Rule : Chapter.Rules)
                if (!Passes(Rule, Case, Chapter.Scope == TFundChapter::EachLine))
                    return false;
        }
        return true;
    }

    // A broken rule for the whole blank leads to none of its medicines, unless the breach names one.
    bool Passes(const TFundRule& Rule, const TCase& Case, bool IsOfLine)
    {
        const TBreach Breach = Rule.When(Case);
        if (!Breach.IsBroken)
            return true;
        const bool IsTooLate = FIsMoneySettled && Rule.LowersFundShare;
        const int Answer = IsTooLate ? AppMessageDlg(SettledQuestion, mtConfirmation, mbYes | mbNo)
                                     : AskToStay(Rule.Then, Breach.Values);
        const bool Stays = Answer != mrNo;
        if (const auto& Follows = Stays ? Rule.OnStaying : Rule.OnGoingOn;
            Follows && !IsTooLate && Answer != mrCancel)
            Follows(Case);
        if (Stays) {
            FieldName = Breach.Field ? Breach.Field : Rule.Then.Field;
            const bool HasNoLine = !IsFieldOfLine(FieldName) || (!IsOfLine && FieldName == "NZOK_CODE");
            ItemIndex = Breach.Line >= 0 && IsFieldOfLine(FieldName) ? Breach.Line
                        : HasNoLine                                  ? -1
                                                                     : Case.Line.Index();
        }
        return !Stays;
    }

    TPrescription& FPrescription;
    const TPatientHistory FHistory;
    const bool FIsMoneySettled;
};

} // namespace

bool Validate(TPrescription& Prescription, QString& FieldName, int& ItemIndex, bool IsMoneySettled)
{
    const bool GivesNothing = std::ranges::all_of(Prescription.Items(), &TPrescriptionItem::IsStorned);
    TValidation Validation(Prescription, IsMoneySettled);
    const bool IsValid = Validation.Passes(RulesOfEveryPrescription()) &&
                         (GivesNothing || Validation.Passes(RulesOfDispensing()));
    FieldName = Validation.FieldName;
    ItemIndex = Validation.ItemIndex;
    return IsValid;
}
