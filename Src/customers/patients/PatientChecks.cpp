#include "Src/customers/patients/PatientChecks.h"

#include "Src/core/database/DatabaseRoutines.h"

bool HasNZOKPrescriptionSales(int CustomerID)
{
    return QueryHasRows("SELECT FIRST 1 ID FROM SALE WHERE CUSTOMER_ID = :ID AND SALE_TYPE_ID + 0 = 2",
                        {{"ID", CustomerID}});
}

int FindPatientBooklet(int PatientID, const QString& BookletNo)
{
    const QVariant ID =
        GetQueryValue("SELECT ID FROM PATIENT_BOOKLET WHERE PATIENT_ID = :PATIENT AND BOOKLET_NO = :NUMBER",
                      {{"PATIENT", PatientID}, {"NUMBER", BookletNo}});
    return ID.isNull() ? -1 : ID.toInt();
}

bool PatientDiseaseExists(const QString& MKB, int PatientID, int ExceptID)
{
    return QueryHasRows(
        "SELECT ID FROM PATIENT_DISEASE WHERE PATIENT_ID = :PATIENT AND MKB = :MKB AND ID <> :ID",
        {{"PATIENT", PatientID}, {"MKB", MKB}, {"ID", ExceptID}});
}

QStringList ListCustomerVeteranSales(int CustomerID, int ExceptSaleID, const QDateTime& Start,
                                     const QDateTime& End)
{
    const auto Sales = OpenQuery(
        R"(SELECT S.DOCUMENT_NO, P.PRESCRIPTION_NO, S.SALE_DATE
           FROM SALE S
           JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
           JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
           JOIN CUSTOMER_ADD C ON C.ID = S.CUSTOMER_ID AND C.IS_VETERAN = 'T'
           JOIN VETERAN_SALE V ON V.ID = S.ID AND V.IS_VETERAN_SALE = 'T'
           WHERE S.CUSTOMER_ID = :CUSTOMER AND S.SALE_TYPE_ID = 1 AND S.ID <> :SALE
             AND S.SALE_DATE BETWEEN :START_DATE AND :END_DATE
           ORDER BY S.DOCUMENT_NO, S.SALE_DATE)",
        {{"CUSTOMER", CustomerID}, {"SALE", ExceptSaleID}, {"START_DATE", Start}, {"END_DATE", End}});
    QStringList Lines;
    for (TDataSet& Sale = *Sales; !Sale.IsEof(); Sale.Next())
        Lines += QString("%1 \t%2 \t%3")
                     .arg(Sale["DOCUMENT_NO"].AsInteger())
                     .arg(Sale["PRESCRIPTION_NO"].AsInteger())
                     .arg(Sale["SALE_DATE"].AsDate().toString("dd.MM.yyyy"));
    return Lines;
}
