#include "Src/deliveries/payments/SupplierPayments.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

std::unique_ptr<TQuery> OpenSupplierDocuments(int SupplierID, QDate From, QDate To, bool IsConsignment)
{
    auto Documents = OpenQuery(QString(R"(SELECT SP.*
                                          FROM SP_DELIVERY_DOCS_PAYMENT (:START_DATE, :END_DATE, :SUPPLIER_ID) SP
                                          WHERE SP.DEL_TYPE_ID %1 3
                                          ORDER BY SP.DOCUMENT_TYPE_ID, SP.DOCUMENT_NO)")
                                   .arg(IsConsignment ? "=" : "<>"),
                               {{"START_DATE", From}, {"END_DATE", To}, {"SUPPLIER_ID", SupplierID}});
    Documents->KeyFields = "DOCUMENT_ID;DOCUMENT_TYPE_ID";
    return Documents;
}

void AddPayment(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type, QDate Date, Currency Amount)
{
    ChangeDatabase({}, [&] {
        ExecSQL(
            R"(INSERT INTO DELIVERY_PAYMENT (ID, DOCUMENT_ID, DOCUMENT_TYPE_ID, PAYMENT_DATE, AMOUNT, PAYMENT_TYPE_ID)
               VALUES (NEXT VALUE FOR DELIVERY_PAYMENT_ID, :DOCUMENT, :DOCUMENT_TYPE, :PAID_ON, :AMOUNT, :TYPE))",
            {{"DOCUMENT", DocumentID},
             {"DOCUMENT_TYPE", DocumentTypeID},
             {"PAID_ON", Date},
             {"AMOUNT", Amount},
             {"TYPE", int(Type)}});
    });
}

void DeletePayment(int ID)
{
    ChangeDatabase({}, [&] { ExecSQL("DELETE FROM DELIVERY_PAYMENT WHERE ID = :ID", {{"ID", ID}}); });
}

void ChangePaymentType(int PaymentID, TDeliveryPaymentType Type)
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE DELIVERY_PAYMENT SET PAYMENT_TYPE_ID = :TYPE WHERE ID = :ID",
                {{"ID", PaymentID}, {"TYPE", int(Type)}});
    });
}

void ChangeDocumentPaymentType(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type)
{
    ChangeDatabase({}, [&] {
        ExecStoredProc("SP_CHANGE_DOC_PAYTYPE", {{"DOCUMENT_ID", DocumentID},
                                                 {"DOCUMENT_TYPE_ID", DocumentTypeID},
                                                 {"PAYMENT_TYPE_ID", int(Type)}});
    });
}

void CheckHasNoPayments(int DocumentID, TSupplierDocumentType Type)
{
    if (QueryHasRows("SELECT 1 FROM SP_GET_DOC_PAYMENT_DETAILS (:ID, :TYPE)",
                     {{"ID", DocumentID}, {"TYPE", int(Type)}}))
        throw EError("Към документа има плащания. Изтрийте първо тях, за да го изтриете.");
}
