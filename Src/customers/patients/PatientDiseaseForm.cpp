#include "Src/customers/patients/PatientDiseaseForm.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"
#include "Src/customers/patients/PatientChecks.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"

// The lists of many years are found by their periods only.
static const QString PastDisease = R"(
    FROM NHIF_PERIOD L
    JOIN NHIF_DIS_HIST H ON H.NHIF_PERIOD_ID = L.ID AND H.MKB = )";

TPatientDiseaseForm::TPatientDiseaseForm(int PatientID, QWidget* Owner)
    : TListForm("Заверени диагнози на пациента", Owner), FPatientID(PatientID)
{
    ListParams = {{"PATIENT", PatientID}};
    List(dgrDiseases,
         R"(SELECT P.ID, P.MKB, COALESCE((SELECT FIRST 1 NAME FROM SP_GET_NHIF_DISEASE(CURRENT_DATE, P.MKB)),
                                         (SELECT FIRST 1 H.NAME)" +
             PastDisease + R"(P.MKB ORDER BY L.START_DATE DESC)) NAME
            FROM PATIENT_DISEASE P
            WHERE P.PATIENT_ID = :PATIENT)",
         "P.MKB");
}

int TPatientDiseaseForm::EditRecord(int ID)
{
    QString Typed;
    if (!InputQueryDlg("Добавяне на диагноза", "Въведете диагноза:", Typed) || Typed.trimmed().isEmpty())
        return 0;
    const QString MKB = ReadTypedCode(Typed.trimmed(), IsKnownMKB);
    if (MKB.size() > 10)
        throw EError("МКБ кодът е най-много 10 знака. Въведете само кода на диагнозата, например E11.9.");
    if (PatientDiseaseExists(MKB, FPatientID, ID))
        throw EError(
            QString("МКБ код %1 вече присъства в списъка със заверени диагнози за пациента!").arg(MKB));
    if (!IsKnownMKB(MKB) && !QueryHasRows("SELECT 1" + PastDisease + ":MKB", {{"MKB", MKB}}) &&
        !Confirm(QString("Диагноза с код %1 не е намерена. Желаете ли да я добавите въпреки това?").arg(MKB)))
        return 0;
    ChangeDatabase({}, [&] {
        ID = StoreRow("PATIENT_DISEASE", ID, {{"PATIENT_ID", FPatientID}, {"MKB", MKB}});
    });
    return ID;
}

void TPatientDiseaseForm::DeleteRecord(int ID)
{
    ChangeDatabase({}, [ID] { ExecSQL("DELETE FROM PATIENT_DISEASE WHERE ID = :ID", {{"ID", ID}}); });
}
