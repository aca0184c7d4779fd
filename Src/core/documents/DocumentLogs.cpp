#include "Src/core/documents/DocumentLogs.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"

constexpr int LoggedTextLength = 100;

void LogDeletedItem(int UserID, int DocumentNo, const QString& DocumentTypeName, const QDateTime& Deleted,
                    const QDateTime& DocumentDate, const QString& ArticleName, int Quantity,
                    const QString& MeasureName, Currency TotalSalePrice)
{
    ChangeDatabase({}, [&] {
        ExecSQL(
            R"(INSERT INTO DELETED_ITEM (ID, USER_NAME, DELETION_DATE, DOCUMENT_NO, DOCUMENT_DATE, DOCUMENT_TYPE_NAME,
                                         ARTICLE_CYR_NAME, QUANTITY, MEASURE_NAME, TOTAL_SALE_PRICE)
               VALUES (GEN_ID(DELETED_ITEM_ID, 1), (SELECT NAME FROM APP_USER WHERE ID = :USER_ID), :DELETED,
                       :DOCUMENT_NO, :DOCUMENT_DATE, :TYPE_NAME, :ARTICLE, :QUANTITY, :MEASURE, :TOTAL))",
            {{"USER_ID", UserID},
             {"DELETED", Deleted},
             {"DOCUMENT_NO", DocumentNo},
             {"DOCUMENT_DATE", DocumentDate},
             {"TYPE_NAME", DocumentTypeName.left(LoggedTextLength)},
             {"ARTICLE", ArticleName.left(LoggedTextLength)},
             {"QUANTITY", Quantity},
             {"MEASURE", MeasureName},
             {"TOTAL", TotalSalePrice}});
    });
}

void LogTicketPrintedChange(int UserID, int SaleID, int DocumentNo, const QDateTime& SaleDate, Currency Total,
                            const QString& Note, bool IsRetail, bool ChangedTo)
{
    ChangeDatabase({}, [&] {
        ExecSQL(
            R"(INSERT INTO TICKET_PRINTED_CHANGE_LOG (ID, USER_ID, SALE_ID, DOCUMENT_NO, SALE_DATE, CHANGE_DATE,
                                                      SALE_TOTAL_PRICE, NOTE, SALE_TYPE_ID, CHANGED_TO)
               VALUES (GEN_ID(TICKET_PRINTED_CHANGE_LOG_ID, 1), :USER_ID, :SALE_ID, :DOCUMENT_NO, :SALE_DATE,
                       :CHANGE_DATE, :TOTAL, :NOTE, :SALE_TYPE_ID, :CHANGED_TO))",
            {{"USER_ID", UserID},
             {"SALE_ID", SaleID},
             {"DOCUMENT_NO", DocumentNo},
             {"SALE_DATE", SaleDate},
             {"CHANGE_DATE", N18Now()},
             {"TOTAL", Total},
             {"NOTE", Note.left(LoggedTextLength)},
             {"SALE_TYPE_ID", IsRetail ? 1 : 2},
             {"CHANGED_TO", ChangedTo ? "T" : "F"}});
    });
}
