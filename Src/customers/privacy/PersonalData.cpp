#include "Src/customers/privacy/PersonalData.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/users/Session.h"
#include "Src/customers/record/Customer.h"
#include "Src/documents/FundReports.h"

int LogGDPREvent(int UserID, int CustomerID, TGDPRAction Action)
{
    if (CustomerID <= DefaultCustomerID)
        return -1;
    const int ID = NextID("GDPR_EVENT_ID");
    ChangeDatabase({}, [&] {
        ExecSQL(R"(INSERT INTO GDPR_EVENT (ID, EVENT_DATE, USER_ID, CUSTOMER_ID, ACTION_TYPE)
                   VALUES (:ID, :MOMENT, :USER_ID, :CUSTOMER_ID, :ACTION_TYPE))",
                {{"ID", ID},
                 {"MOMENT", N18Now()},
                 {"USER_ID", UserID},
                 {"CUSTOMER_ID", CustomerID},
                 {"ACTION_TYPE", int(Action)}});
    });
    return ID;
}

void CleanupGDPRData(int CustomerID)
{
    ChangeDatabase({}, [CustomerID] {
        if (!IsTrue(ExecStoredProc("SP_CLEANUP_GDPR_DATA", {{"CUSTOMER_ID", CustomerID}})["RES"].toString()))
            throw EError(QString("Данните на клиент с код %1 не са изтрити: такъв клиент вече няма. "
                                 "Опреснете списъка и повторете.")
                             .arg(CustomerID));
        LogGDPREvent(GetCurrentUserID(), CustomerID, gaChanged);
    });
}

int GetGDPRAnonymousCustomerID()
{
    constexpr int AnonymousID = -10;
    if (!RecordExistsByKey("CUSTOMER", "ID", AnonymousID)) {
        TCustomer Anonymous;
        Anonymous.SetID(AnonymousID);
        Anonymous.SetName("GDPR ИЗТРИТИ ДАННИ");
        Anonymous.SetPatientEGN("1111111111");
        Anonymous.Insert(false);
    }
    return AnonymousID;
}

void MergeCustomerInto(int OldID, int NewID)
{
    Check(OldID > DefaultCustomerID && OldID != NewID,
          "Only a real customer is merged, and into another one");
    static const std::pair<QString, QString> References[] = {
        {"SALE", "CUSTOMER_ID"},
        {"INV_COR", "CUSTOMER_ID"},
        {"CUSTOMER_FILES", "CUSTOMER_ID"},
        {"PATIENT_BOOKLET", "PATIENT_ID"},
        {"PATIENT_PROTOCOL", "PATIENT_ID"},
        {"PATIENT_DISEASE", "PATIENT_ID"},
    };
    ChangeDatabase({lkSales, lkIssueDocuments}, [&] {
        if (!RecordExistsByKey("CUSTOMER", "ID", NewID))
            throw ECustomerDeleted();
        for (const auto& [Table, Column] : References)
            ExecSQL(QString("UPDATE %1 SET %2 = :NEW_ID WHERE %2 = :OLD_ID").arg(Table, Column),
                    {{"NEW_ID", NewID}, {"OLD_ID", OldID}});
        TCustomer Old;
        Old.SetID(OldID);
        Old.Delete();
        LogGDPREvent(GetCurrentUserID(), OldID, gaDeleted);
    });
}

bool HasOpenPayments(int CustomerID)
{
    return QueryHasRows(
        R"(SELECT 1 FROM SP_SALE_PAYMENT('1.1.1900', '31.12.9998', :ID, 'F') WHERE NOT_PAID <> 0
           UNION ALL
           SELECT 1 FROM SP_INV_COR_PAYMENT('1.1.1900', '31.12.9998', :ID, 'F') WHERE NOT_PAID <> 0)",
        {{"ID", CustomerID}});
}

bool HasUnreportedPrescriptions(int CustomerID)
{
    const QDate Today = N18Date();
    const auto Recent = OpenQuery(R"(
        SELECT S.ID, S.SALE_DATE
        FROM SALE S
        JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        WHERE S.CUSTOMER_ID = :ID AND S.SALE_DATE >= :SINCE AND N.IS_STORNED IS DISTINCT FROM 'T')",
                                  {{"ID", CustomerID}, {"SINCE", Today.addMonths(-1)}});
    for (; !Recent->IsEof(); Recent->Next()) {
        QDate First, Last; // until the fund's notice its report may have to be made anew, with his name
        GetHalfMonthPeriod((*Recent)["SALE_DATE"].AsDate(), First, Last);
        if (!IsReportedToFund((*Recent)["ID"].AsInteger()) || !IsAnsweredByFund(First, Last))
            return true;
    }
    return QueryHasRows(R"(
        SELECT 1
        FROM SALE S
        JOIN VETERAN_SALE V ON V.ID = S.ID AND V.IS_VETERAN_SALE = 'T'
        WHERE S.CUSTOMER_ID = :ID AND S.SALE_DATE >= :SINCE
          AND NOT EXISTS (SELECT 1 FROM VETERAN_REPORT WHERE CAST(S.SALE_DATE AS DATE) BETWEEN START_DATE AND END_DATE))",
                        {{"ID", CustomerID}, {"SINCE", QDate(Today.year(), Today.month(), 1).addMonths(-1)}});
}

void EraseCustomer(int CustomerID)
{
    ChangeDatabase({lkSales, lkIssueDocuments}, [CustomerID] {
        ExecStoredProc("SP_ERASE_CUSTOMER_TRACES", {{"CUSTOMER_ID", CustomerID}});
        MergeCustomerInto(CustomerID, GetGDPRAnonymousCustomerID());
    });
}
