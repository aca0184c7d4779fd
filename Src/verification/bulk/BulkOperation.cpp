#include "Src/verification/bulk/BulkOperation.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/packs/PackRegistry.h"

namespace {

const std::vector<TLock> BulkLocks{lkPacks, lkBulkVerification};

// Finds earlier commands about packs of the bulk operation %1 which another operation has yet to send.
constexpr auto EarlierCommands = R"(SELECT 1
                                    FROM EMVS_PACK_OPERATION O
                                    JOIN EMVS_PACK_OPERATION E ON E.EMVS_PACK_ID = O.EMVS_PACK_ID AND E.ID < O.ID AND E.OPERATION_RESULT IS NULL
                                    JOIN EMVS_OFFLINE_BULK_OPERATION W ON W.EMVS_BULK_OPERATION_ID = E.EMVS_BULK_OPERATION_ID AND W.IS_PROCESSED = 'F'
                                    WHERE O.EMVS_BULK_OPERATION_ID = %1 AND E.EMVS_BULK_OPERATION_ID <> %1
                                      AND O.EMVS_COMMAND_TYPE_ID <> 1 AND E.EMVS_COMMAND_TYPE_ID <> 1)";

constexpr auto PackColumns = "O.ID, P.PRODUCT_CODE, P.SERIAL_NUMBER, P.BATCH_ID, P.EXPIRY_DATE";

TProductInfo PackOfRow(TQuery& Row)
{
    return {Row.Field(1).AsString(), Row.Field(2).AsString(), Row.Field(3).AsString(),
            Row.Field(4).AsString(), pcsGS1};
}

} // namespace

TBulkOperation TBulkOperation::Register(TCommandType Command, TProductState State,
                                        const QList<TProductInfo>& Products)
{
    TBulkOperation Bulk(Command, State);
    ChangeDatabase(BulkLocks, [&] {
        QList<int> Operations;
        for (const TProductInfo& Product : Products) {
            Bulk.FReply.AddUnanswered(Product);
            const int PackID = RegisterEMVSPack(Product, BuildGS1Text(Product));
            Operations.append(AddPendingPackOperation(PackID, Command, State));
        }
        Bulk.Insert(pdNone, -1, Operations);
    });
    Bulk.FindDoubtful();
    return Bulk;
}

std::optional<TBulkOperation> TBulkOperation::RegisterPending(TPackDocument Document, int DocumentID,
                                                              TProductState TargetState)
{
    const TPackDocumentKind& Kind = KindOf(Document);
    const TProductState State = Document == pdSale      ? psSupplied
                                : Document == pdSaleCor ? psActive
                                                        : TargetState;
    const QString Pending =
        QString(R"(SELECT %1
                   FROM %2 L
                   INNER JOIN %3 I ON I.%4 = L.ID
                   INNER JOIN EMVS_PACK_OPERATION O ON O.ID = I.EMVS_PACK_OPERATION_ID
                   INNER JOIN EMVS_PACK P ON P.ID = O.EMVS_PACK_ID
                   WHERE L.%5 = :DOCUMENT
                     AND O.OPERATION_RESULT IS NULL AND O.EMVS_BULK_OPERATION_ID + 0 IS NULL
                   ORDER BY I.ID)")
            .arg(PackColumns, Kind.Lines, Kind.PacksTable(), Kind.LineColumn(), Kind.Header);
    if (!QueryHasRows(Pending, {{"DOCUMENT", DocumentID}}))
        return {};

    TBulkOperation Bulk(Kind.Command, State);
    ChangeDatabase(BulkLocks, [&] {
        QList<int> Operations;
        QSet<QStringList> Listed;
        for (const auto Rows = OpenQuery(Pending, {{"DOCUMENT", DocumentID}}); !Rows->IsEof(); Rows->Next()) {
            Operations.append(Rows->Field(0).AsInteger());
            if (const TProductInfo Pack = PackOfRow(*Rows); !Listed.contains(Pack.Key())) {
                Listed.insert(Pack.Key());
                Bulk.FReply.AddUnanswered(Pack);
            }
        }
        if (Operations.isEmpty()) // another workstation was first
            return;
        Bulk.Insert(Document, DocumentID, Operations);
    });
    if (Bulk.FID < 0)
        return {};
    Bulk.FindDoubtful();
    return Bulk;
}

void TBulkOperation::DeferLeftBehind()
{
    // How many operations are looked through: the earlier ones needn't be read at each start. A restore
    // leaves a gap behind them.
    constexpr int Latest = 10'000;
    for (const TPackDocument Document : {pdDelivery, pdSale, pdInvCor, pdSaleCor}) {
        const TPackDocumentKind& Kind = KindOf(Document);
        QList<std::pair<int, int>> Left; // documents, and what their packs shall become
        const auto Rows = OpenQuery(QString(R"(SELECT DISTINCT L.%1, O.EMVS_PRODUCT_STATE_ID
                                               FROM EMVS_PACK_OPERATION O
                                               INNER JOIN %2 I ON I.EMVS_PACK_OPERATION_ID = O.ID
                                               INNER JOIN %3 L ON L.ID = I.%4
                                               WHERE (O.ID > GEN_ID(EMVS_PACK_OPERATION_ID, 0) - :LATEST
                                                      OR O.ID BETWEEN GEN_ID(EMVS_PACK_OPERATION_ID, 0) - :GAP - :LATEST
                                                                  AND GEN_ID(EMVS_PACK_OPERATION_ID, 0) - :GAP)
                                                 AND O.OPERATION_RESULT IS NULL AND O.EMVS_BULK_OPERATION_ID + 0 IS NULL
                                                 AND O.EMVS_CLIENT_ID = :CLIENT)")
                                        .arg(Kind.Header, Kind.PacksTable(), Kind.Lines, Kind.LineColumn()),
                                    {{"LATEST", Latest}, {"GAP", GapAfterRestore}, {"CLIENT", LocalClientID()}});
        for (; !Rows->IsEof(); Rows->Next())
            Left.append({Rows->Field(0).AsInteger(), Rows->Field(1).AsInteger()});
        for (const auto& [DocumentID, State] : Left)
            if (auto Bulk = RegisterPending(Document, DocumentID, TProductState(State)))
                Bulk->Defer();
    }
}

// The outer join keeps the server from beginning with all packs that there ever were.
std::unique_ptr<TQuery> TBulkOperation::OpenPacks(const QString& Condition) const
{
    return OpenQuery(QString(R"(SELECT %1
                                FROM EMVS_PACK_OPERATION O
                                LEFT JOIN EMVS_PACK P ON P.ID = O.EMVS_PACK_ID
                                WHERE O.EMVS_BULK_OPERATION_ID = :BULK %2)")
                         .arg(PackColumns, Condition),
                     {{"BULK", FID}});
}

void TBulkOperation::FindDoubtful()
{
    for (const auto Rows = OpenPacks("AND P.LOST_ANSWER = 'T'"); !Rows->IsEof(); Rows->Next())
        FDoubtful.insert(PackOfRow(*Rows).Key());
}

void TBulkOperation::SetLostAnswer(bool IsLost) const
{
    ExecSQL(R"(MERGE INTO EMVS_PACK P
               USING (SELECT DISTINCT EMVS_PACK_ID FROM EMVS_PACK_OPERATION WHERE EMVS_BULK_OPERATION_ID = :BULK) O
               ON P.ID = O.EMVS_PACK_ID
               WHEN MATCHED AND COALESCE(P.LOST_ANSWER, 'F') <> :LOST THEN UPDATE SET LOST_ANSWER = :LOST)",
            {{"LOST", IsLost ? "T" : "F"}, {"BULK", FID}});
}

void TBulkOperation::Insert(TPackDocument Document, int DocumentID, const QList<int>& PackOperations)
{
    FID = NextID("EMVS_BULK_OPERATION_ID");
    FDeferredID = NextID("EMVS_OFFLINE_BULK_OPERATION_ID");
    ExecSQL(R"(INSERT INTO EMVS_BULK_OPERATION (ID, BULK_REQUEST_DATE, EMVS_BULK_STATUS_ID, PROCESSING_DATE,
                                                EMVS_COMMAND_TYPE_ID, EMVS_PRODUCTS_STATE_ID, RESPONSE_INFO)
               VALUES (:ID, CURRENT_TIMESTAMP, 0, CURRENT_TIMESTAMP, :COMMAND, :STATE, :REPLY))",
            {{"ID", FID},
             {"COMMAND", int(FCommand)},
             {"STATE", int(FProductsState)},
             {"REPLY", PackResponse(FReply)}});
    ExecSQL(
        R"(INSERT INTO EMVS_OFFLINE_BULK_OPERATION (ID, EMVS_BULK_OPERATION_ID, IS_PROCESSED, REGISTER_DATE,
                                                    DOCUMENT_TYPE_ID, DOCUMENT_ID, LOCK_DATE, LOCKER_ID,
                                                    EMVS_CLIENT_ID, WARNING_COUNT, ALERT_COUNT)
           VALUES (:ID, :BULK, 'F', :NOW, :KIND, :DOCUMENT, CURRENT_TIMESTAMP, :CLIENT, :CLIENT, 0, 0))",
        {{"ID", FDeferredID},
         {"BULK", FID},
         {"NOW", N18Now()},
         {"KIND", int(Document)},
         {"DOCUMENT", DocumentID},
         {"CLIENT", LocalClientID()}});
    for (const int Operation : PackOperations)
        ExecSQL("UPDATE EMVS_PACK_OPERATION SET EMVS_BULK_OPERATION_ID = :BULK WHERE ID = :ID",
                {{"BULK", FID}, {"ID", Operation}});
}

bool TBulkOperation::HasToWait() const
{
    return QueryHasRows(QString(EarlierCommands).arg(":BULK"), {{"BULK", FID}});
}

// Leaves out packs that their document no longer has. Once they were accepted, it is too late for that.
void TBulkOperation::LeaveOutDeletedLines()
{
    if (!FReply.ResponseLocation.isEmpty())
        return;
    ChangeDatabase(BulkLocks, [this] {
        ExecSQL(R"(DELETE FROM EMVS_PACK_OPERATION O
                   WHERE O.EMVS_BULK_OPERATION_ID = :BULK AND O.OPERATION_RESULT IS NULL
                     AND EXISTS (SELECT 1 FROM EMVS_OFFLINE_BULK_OPERATION
                                 WHERE EMVS_BULK_OPERATION_ID = O.EMVS_BULK_OPERATION_ID AND DOCUMENT_TYPE_ID > 0)
                     AND NOT EXISTS (SELECT 1 FROM EMVS_DELIVERY_ITEM_INFO WHERE EMVS_PACK_OPERATION_ID = O.ID)
                     AND NOT EXISTS (SELECT 1 FROM EMVS_SALE_ITEM_INFO WHERE EMVS_PACK_OPERATION_ID = O.ID)
                     AND NOT EXISTS (SELECT 1 FROM EMVS_INV_COR_ITEM_INFO WHERE EMVS_PACK_OPERATION_ID = O.ID)
                     AND NOT EXISTS (SELECT 1 FROM EMVS_SALE_COR_ITEM_INFO WHERE EMVS_PACK_OPERATION_ID = O.ID))",
                {{"BULK", FID}});
    });
    QSet<QStringList> Left;
    for (const auto Rows = OpenPacks(); !Rows->IsEof(); Rows->Next())
        Left.insert(PackOfRow(*Rows).Key());
    FReply.Operations.removeIf(
        [&](const TBgMVOPackOperationInfo& Pack) { return !Left.contains(Pack.Product.Key()); });
}

std::optional<TBulkOperation> TBulkOperation::TakeDeferred(int DeferredID)
{
    bool IsTaken = false;
    ChangeDatabase(BulkLocks, [&] {
        IsTaken =
            ExecSQL(QString(R"(UPDATE EMVS_OFFLINE_BULK_OPERATION D
                               SET LOCK_DATE = CURRENT_TIMESTAMP, LOCKER_ID = :CLIENT
                               WHERE ID = :ID AND IS_PROCESSED = 'F'
                                 AND (LOCK_DATE IS NULL
                                      OR DATEDIFF(MILLISECOND FROM LOCK_DATE TO CURRENT_TIMESTAMP) >= :TIMEOUT)
                                 AND NOT EXISTS (%1))")
                        .arg(QString(EarlierCommands).arg("D.EMVS_BULK_OPERATION_ID")),
                    {{"ID", DeferredID},
                     {"CLIENT", LocalClientID()},
                     {"TIMEOUT", std::max(30000, GeneralOptions->EMVSOfflineBulkProcessTimeout())}}) > 0;
    });
    if (!IsTaken)
        return {};

    const auto Row = OpenQuery(R"(SELECT B.ID, B.EMVS_PRODUCTS_STATE_ID
                                  FROM EMVS_OFFLINE_BULK_OPERATION D
                                  INNER JOIN EMVS_BULK_OPERATION B ON B.ID = D.EMVS_BULK_OPERATION_ID
                                  WHERE D.ID = :ID)",
                               {{"ID", DeferredID}});
    const TStoredReply Stored = LoadBulkOperationResponse(Row->Field(0).AsInteger());
    TBulkOperation Bulk(Stored.Command, TProductState(Row->Field(1).AsInteger()));
    Bulk.FID = Row->Field(0).AsInteger();
    Bulk.FDeferredID = DeferredID;
    Bulk.FWasDeferred = true;
    Bulk.FReply = Stored.Reply;
    Bulk.LeaveOutDeletedLines();
    Bulk.FindDoubtful();
    return Bulk;
}

void TBulkOperation::Store(TBulkState State, const TBgMVOServerResponseInfo& Reply, bool IsAnswerLost)
{
    const TBgMVOPackOperationInfo First = Reply.Operations.value(0);
    ChangeDatabase(BulkLocks, [&] {
        ExecSQL(R"(UPDATE EMVS_BULK_OPERATION
                   SET EMVS_BULK_STATUS_ID = :STATE, PROCESSING_DATE = CURRENT_TIMESTAMP, RESPONSE_INFO = :REPLY,
                       RESULTS_LOCATION = :LOCATION, OPERATION_CODE = :CODE,
                       ETA = COALESCE(NULLIF(ETA, ''), :ETA), EXPIRES = COALESCE(NULLIF(EXPIRES, ''), :EXPIRES)
                   WHERE ID = :ID)",
                {{"ID", FID},
                 {"STATE", int(State)},
                 {"REPLY", PackResponse(Reply)},
                 {"LOCATION", Storable(Reply.ResponseLocation, 200)},
                 {"CODE", Storable(Reply.GeneralOperationCodeInfo.OperationCode, 10)},
                 {"ETA", Storable(First.Eta, 50)},
                 {"EXPIRES", Storable(First.Expires, 50)}});
        if (IsAnswerLost)
            SetLostAnswer(true);
        if (State == bkResults)
            StoreResults(Reply);
        else // whoever is still at work keeps the operation to himself
            ExecSQL("UPDATE EMVS_OFFLINE_BULK_OPERATION SET LOCK_DATE = CURRENT_TIMESTAMP WHERE ID = :ID",
                    {{"ID", FDeferredID}});
    });
    FReply = Reply;
}

void TBulkOperation::StoreResults(const TBgMVOServerResponseInfo& Results) const
{
    QHash<QStringList, int> Answers;
    for (int Index = 0; Index < Results.Operations.size(); ++Index)
        if (Results.Operations[Index].IsAnswered())
            Answers.insert(Results.Operations[Index].Product.Key(), Index);
    for (const auto Rows = OpenPacks(); !Rows->IsEof(); Rows->Next())
        if (const int Index = Answers.value(PackOfRow(*Rows).Key(), -1); Index >= 0)
            UpdatePackOperationFromBulkReply(Rows->Field(0).AsInteger(), FCommand, Results, Index);

    SetLostAnswer(false);
    if (!FWasDeferred)
        ExecSQL("DELETE FROM EMVS_OFFLINE_BULK_OPERATION WHERE ID = :ID", {{"ID", FDeferredID}});
    else
        ExecSQL(R"(UPDATE EMVS_OFFLINE_BULK_OPERATION
                   SET IS_PROCESSED = 'T', PROCESSING_DATE = CURRENT_TIMESTAMP, LOCK_DATE = NULL,
                       WARNING_COUNT = :WARNINGS, ALERT_COUNT = :ALERTS
                   WHERE ID = :ID)",
                {{"ID", FDeferredID},
                 {"WARNINGS", int(Results.HasProblemOperations(FCommand))},
                 {"ALERTS", Results.CountAlerts()}});
}

void TBulkOperation::Defer()
{
    ChangeDatabase(BulkLocks, [&] {
        Store(bkRegistered, FReply);
        ExecSQL("UPDATE EMVS_OFFLINE_BULK_OPERATION SET LOCK_DATE = NULL WHERE ID = :ID",
                {{"ID", FDeferredID}});
        PostDatabaseEvent("EMVS_BO_REG");
    });
}

TStoredReply LoadBulkOperationResponse(int BulkOperationID)
{
    const auto Row = OpenQuery("SELECT * FROM EMVS_BULK_OPERATION WHERE ID = :ID", {{"ID", BulkOperationID}});
    return Row->IsEmpty() ? TStoredReply() : ReadStoredReply(*Row, "PROCESSING_DATE");
}

int CountPendingOfflineBulkOperations()
{
    const QString Stale =
        "IS_PROCESSED = 'F' AND DATEDIFF(HOUR FROM REGISTER_DATE TO CURRENT_TIMESTAMP) > 24";
    if (QueryHasRows("SELECT 1 FROM EMVS_OFFLINE_BULK_OPERATION WHERE " + Stale))
        ChangeDatabase(BulkLocks, [&] {
            ExecSQL("UPDATE EMVS_OFFLINE_BULK_OPERATION SET IS_PROCESSED = 'T' WHERE " + Stale);
        });
    return GetQueryValue("SELECT COUNT(*) FROM EMVS_OFFLINE_BULK_OPERATION WHERE IS_PROCESSED = 'F'").toInt();
}
