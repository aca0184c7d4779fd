#include "Src/fiscal/documents/VoidLog.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/fiscal/documents/N18Document.h"

namespace {

int StoreVoidHeader(const TN18Document& Document, int UserID, const QDateTime& Now)
{
    const QVariant Known =
        GetQueryValue("SELECT ID FROM N18_VOID_SALE WHERE UNP = :UNP", {{"UNP", Document.N18UNP()}});
    if (!Known.isNull()) {
        ExecSQL("UPDATE N18_VOID_SALE SET VOID_DATE = :VOIDED WHERE ID = :ID",
                {{"VOIDED", Now}, {"ID", Known}});
        return Known.toInt();
    }
    const int ID = NextID("N18_VOID_SALE_ID");
    ExecSQL(
        R"(INSERT INTO N18_VOID_SALE (ID, UNP, FISCAL_DEVICE_ID, WORKSTATION_ID, START_DATE, VOID_DATE, USER_ID)
           VALUES (:ID, :UNP, :DEVICE, :WORKSTATION, :STARTED, :VOIDED, :USER_ID))",
        {{"ID", ID},
         {"UNP", Document.N18UNP()},
         {"DEVICE", Document.N18FiscalDeviceID()},
         {"WORKSTATION", Document.N18WorkStationID()},
         {"STARTED", Document.N18StartDate()},
         {"VOIDED", Now},
         {"USER_ID", UserID}});
    return ID;
}

void StoreVoidLine(int HeaderID, const TVoidLine& Line, const QDateTime& Now)
{
    ExecSQL(R"(INSERT INTO N18_VOID_SALE_ITEM (ID, N18_VOID_SALE_ID, ARTICLE_ID, ARTICLE_NAME, QUANTITY,
                   ATOMIC_FACTOR, UNIT_SALE_PRICE, DISCOUNT, DISCOUNT_AMOUNT, VAT, VAT_AMOUNT, TOTAL_AMOUNT, VOID_DATE)
               VALUES (NEXT VALUE FOR N18_VOID_SALE_ITEM_ID, :HEADER, :ARTICLE, :NAME, :QUANTITY,
                   :FACTOR, :PRICE, :DISCOUNT, :DISCOUNT_AMOUNT, :VAT, :VAT_AMOUNT, :TOTAL, :VOIDED))",
            {{"HEADER", HeaderID},
             {"ARTICLE", Line.ArticleID},
             {"NAME", Line.ArticleName.left(100)},
             {"QUANTITY", Line.Quantity},
             {"FACTOR", std::max(Line.AtomicFactor, 1)},
             {"PRICE", Line.UnitSalePrice},
             {"DISCOUNT", Line.Discount},
             {"DISCOUNT_AMOUNT", Line.Gross - Line.Total},
             {"VAT", Line.VAT},
             {"VAT_AMOUNT", Line.VAT > 0 ? Line.Total - Line.Total / (1 + Line.VAT / 100) : Currency()},
             {"TOTAL", Line.Total},
             {"VOIDED", Now}});
}

void LogUnderHeader(TN18Document& Document, int UserID,
                    const std::function<void(int HeaderID, const QDateTime& Now)>& Rest)
{
    if (!N18Mode || Document.N18UNP().isEmpty())
        return;
    const QDateTime Now = N18Now();
    ChangeDatabase({lkVoidedSales}, [&] { Rest(StoreVoidHeader(Document, UserID, Now), Now); });
    Document.SetN18RegisterDate(Now);
}

} // namespace

void LogN18Void(TN18Document& Document, int UserID, const QList<TVoidLine>& Lines)
{
    LogUnderHeader(Document, UserID, [&](int HeaderID, const QDateTime& Now) {
        for (const TVoidLine& Line : Lines)
            if (Line.ArticleID >= 0)
                StoreVoidLine(HeaderID, Line, Now);
    });
}
