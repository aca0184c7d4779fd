#include "Src/stock/inventory/Inventory.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDeadlineTimer>

namespace {

const TEnvVar<QDateTime> InventoryStartedAt{"LastStartedInventoryProcessDate"};
const TEnvVar<QString> RunningInventoryRemark{"InventoryRemark"};

void MarkArticles(const QList<int>& IDs)
{
    constexpr int MostInOneList = 1498;
    for (qsizetype From = 0; From < IDs.size(); From += MostInOneList) {
        QStringList Numbers;
        for (int ID : IDs.mid(From, MostInOneList))
            Numbers += QString::number(ID);
        ExecSQL("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID IN (" + Numbers.join(',') + ")");
    }
}

// Calls Work for each article, and shows how far it is.
void ForEachArticle(const QList<int>& IDs, TDVExecWaitForm& Wait, const QString& Pattern,
                    const std::function<void(int ID)>& Work)
{
    constexpr int Glance = 100; // milliseconds between two updates of the progress
    QDeadlineTimer NextShown;
    for (int At = 0; At < IDs.size(); ++At) {
        if (NextShown.hasExpired()) {
            NextShown.setRemainingTime(Glance);
            const int Percent = qRound(100.0 * (At + 1) / IDs.size());
            Wait.SetProgress(Percent);
            Wait.SetMessage(Format(Pattern, {Percent}) + "%)");
        }
        Work(IDs[At]);
    }
}

void FindNothingOfAll(const QList<int>& IDs, TCountedStore Store, TDVExecWaitForm& Wait)
{
    ForEachArticle(IDs, Wait, "Генериране на нулево нам. кол. за стоките... (%d", [&](int ID) {
        ExecSQL(
            R"(INSERT INTO INVENTORY_TEMP (ID, PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE, DELIVERY_TYPE_ID,
                                           DELTA_PRICE, QUANTITY_DELTA)
               SELECT NEXT VALUE FOR INVENTORY_TEMP_ID, PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE,
                      DELIVERY_TYPE_ID, DELTA_PRICE, -QUANTITY_LEFT
               FROM SP_INVENTORY_GROUPS(:ID, :STORE)
               WHERE NOT EXISTS (SELECT 1 FROM ARTICLE_CENTRAL_LOCK WHERE ID = :ID AND IS_CENTRAL_LOCKED = 'T'))",
            {{"ID", ID}, {"STORE", int(Store)}});
    });
    ExecSQL(R"(INSERT INTO INVENTORY_CHECK (ID, ARTICLE_ID)
               SELECT NEXT VALUE FOR INVENTORY_CHECK_ID, ARTICLE_ID
               FROM (SELECT DISTINCT P.ARTICLE_ID FROM INVENTORY_TEMP T JOIN PARCEL P ON P.ID = T.PARCEL_ID))");
}

QList<int> CountedArticles()
{
    QList<int> IDs;
    for (const QString& ID : FillStringsFromQuery("SELECT ARTICLE_ID FROM INVENTORY_CHECK", "ARTICLE_ID"))
        IDs += ID.toInt();
    return IDs;
}

int OpenProtocol()
{
    constexpr int InventoryProtocol = 2;
    const QString Remark = InventoryRemark();
    const int ID = InsertInvCor({.TypeID = InventoryProtocol,
                                 .Date = N18Now(),
                                 .UserID = GetCurrentUserID(),
                                 .Remark = Remark.isEmpty() ? QString() : Remark})
                       .ID;
    ExecSQL("INSERT INTO INVENT_PROCESS_INFO (ID, START_DATE) VALUES (:ID, :BEGUN)",
            {{"ID", ID}, {"BEGUN", InventoryStartedAt()}});
    if (IsGenFullInvInfoProtocolOn())
        ExecStoredProc("SP_SAVE_FULL_INVENTORY_INFO",
                       {{"PROTOCOL_ID", ID}, {"DELIVERY_TYPE", int(InventoryStore())}});
    return ID;
}

} // namespace

bool StartInventory(const QList<int>& ArticleIDs, TCountedStore Store)
{
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    RecountAllArticles();
    bool IsStarted = false;
    ChangeDatabase({lkStock, lkArticles, lkInventories}, [&] {
        if (Inventorisation.IsActive(true) || Inventorisation.IsImmediateActive(true))
            return;
        ExecSQL("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", QString::number(Store)}});
        InventoryStartedAt.Write(GetServerTime());
        RunningInventoryRemark.Write("");
        ExecSQL("DELETE FROM INVENTORY_TEMP");
        ExecSQL("DELETE FROM INVENTORY_CHECK");
        MarkArticles(ArticleIDs);
        if (GeneralOptions->LetDefaultInvFoundQuantityBeZero())
            FindNothingOfAll(ArticleIDs, Store, Wait);
        PostDatabaseEvent("INV_START");
        IsStarted = true;
    });
    Inventorisation.IsActive(true);
    return IsStarted;
}

TCountedStore InventoryStore()
{
    return TCountedStore(GetQueryValue("SELECT INVENTORY_INFO FROM COMPANY_DATA").toInt());
}

QString InventoryRemark()
{
    return RunningInventoryRemark();
}

void SetInventoryRemark(const QString& Remark)
{
    constexpr int Longest = 200;
    RunningInventoryRemark.Write(Remark.left(Longest));
}

QString InventoryBackupFileName()
{
    return N18Now().toString("'inv_finish_'yyyyMMddHHmmss'.gbk'");
}

void FinishInventory()
{
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    ChangeDatabase({lkStock, lkIssueDocuments, lkArticles, lkInventories}, [&] {
        if (!Inventorisation.IsActive(true))
            throw EError("Инвентаризацията вече е приключена от друг компютър.");
        const bool HasFindings = QueryHasRows("SELECT FIRST 1 ID FROM INVENTORY_TEMP");
        const TParams Protocol{{"PROTOCOL", HasFindings ? OpenProtocol() : 0},
                               {"STORE", int(InventoryStore())}};
        ForEachArticle(CountedArticles(), Wait, "Актуализиране на стоки...(%u", [&](int ID) {
            if (HasFindings)
                ExecSQL("EXECUTE PROCEDURE SP_APPLY_INVENTORY(:PROTOCOL, :ID, :STORE)",
                        Protocol + TParams{{"ID", ID}});
            else
                ExecSQL("EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES(:ID)", {{"ID", ID}});
        });
        ExecSQL("DELETE FROM INVENTORY_TEMP");
        ExecSQL("UPDATE ARTICLE SET IS_INVENTORISED = 'F' WHERE IS_INVENTORISED = 'T'");
        ExecSQL("DELETE FROM INVENTORY_CHECK");
        PostDatabaseEvent("INV_END");
    });
    Inventorisation.IsActive(true);
}
