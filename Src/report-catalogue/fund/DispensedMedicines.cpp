#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/reports/PersonContext.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/LookupField.h"

namespace {

template <TReportInput Person>
struct TDocPatientParamDialog : TRptCommonParamDialog {
    TDocPatientParamDialog() : TRptCommonParamDialog({Required(Person), riSort, riHalfMonth})
    {
        Caption = Person == riDoctor ? "Лекарства изписани от лекар" : "Лекарства изписани на пациент";
        SettingsName = Person == riDoctor ? "DispensedByDoctor" : "DispensedToPatient";
        SortFields = {{"PRESCRIPTION_NO", "По номер на рецептата"},
                      {"SALE_DATE", "По дата на изпълнение"},
                      {"ARTICLE_NAME", "По наименование на лекарството"},
                      {"MKB", "По МКБ"},
                      {"DISEASE_NAME", "По име на болеста"}};
    }

    void Preset(const QObject* Context)
    {
        if (const auto* Named = dynamic_cast<const TPersonReportContext*>(Context))
            (Person == riDoctor ? DoctorID : CustomerID) = Named->ID;
    }

    // Empties the field when the user leaves its list without a choice.
    void InitForm() override
    {
        TRptCommonParamDialog::InitForm();
        const TForm& Form = *GetForm();
        auto* Code = Form.findChild<QWidget*>(Person == riDoctor ? "edDoctor" : "edCustomer");
        auto* Field = static_cast<TLookupField*>(Code->parentWidget());
        Field->Pick = [Field, Pick = Field->Pick](int Current) {
            const TLookupField::TFound Picked = Pick(Current);
            if (!Picked)
                Field->Show({});
            return Picked;
        };
    }
};

template <TReportInput Person>
class TDispensedMedicinesReport : public TAskingReport<TDocPatientParamDialog<Person>> {
    void Prepare(const TDocPatientParamDialog<Person>& P) override
    {
        constexpr bool OfDoctor = Person == riDoctor;
        const int ID = OfDoctor ? P.DoctorID : P.CustomerID;
        this->AddQuery(
            OfDoctor ? "DBOtpusnatiLekarstvaLekarNZOK" : "DBOtpusnatiLekarstvaNaPacientNZOK",
            "SELECT * FROM SP_SPR_LEKARSTVA_NZOK(:DOCTOR, :PATIENT, :START_DATE, :END_DATE) ORDER BY " +
                P.SortExpression,
            {{OfDoctor ? "DOCTOR" : "PATIENT", ID}, {"START_DATE", P.StartDate}, {"END_DATE", P.EndDate}});
        this->AddQuery(OfDoctor ? "ppDBDoctorInfo" : "DBPatientInfo",
                       OfDoctor ? "SELECT * FROM DOCTOR WHERE ID = :ID"
                                : "SELECT * FROM CUSTOMER C LEFT JOIN PATIENT USING (ID) WHERE C.ID = :ID",
                       {{"ID", ID}});
        this->AddValues({{"TavorName", GeneralOptions->NAME()},
                         {"TavorRZOKCode", GeneralOptions->PHARMACY_NO().left(2)},
                         {"TavorCode", GeneralOptions->PHARMACY_NO()}});
    }
};

} // namespace

void RegisterDispensedMedicines()
{
    RegisterAskingReport<TDispensedMedicinesReport<riDoctor>>("Отпуснати лекарства от лекар - НЗОК");
    RegisterAskingReport<TDispensedMedicinesReport<riPatient>>("Отпуснати лекарства на пациент - НЗОК");
}

void ShowFreePrescriptionCount()
{
    TRptCommonParamDialog Dialog({riToday, riTimes});
    Dialog.Caption = "Брой безплатни рецепти";
    Dialog.SettingsName = "FreePrescriptions";
    if (!Dialog.Execute())
        return;
    TChosenMedicines Free(Dialog);
    Free.AddKind(fkFree, Dialog.StartDate);
    const QVariant Count = GetQueryValue(R"(
        SELECT COUNT(*)
        FROM SALE S
        INNER JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        INNER JOIN ARTICLE_NZOK AN ON AN.ID = SI.ARTICLE_ID)" +
                                             OnFilledPrescriptions + Free.Condition + R"(
            AND (S.USER_ID = :USER_ID OR EXISTS (SELECT 1 FROM APP_USER WHERE ID = :USER_ID AND GROUP_ID = 1)))",
                                         Free.Params + TParams{{"FROM", Dialog.From()},
                                                               {"UNTIL", Dialog.Until()},
                                                               {"USER_ID", GetCurrentUserID()}});
    ShowInfo(Format("%d броя изписани безплатни рецепти.", {Count}));
}
