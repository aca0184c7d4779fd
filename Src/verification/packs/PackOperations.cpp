#include "Src/verification/packs/PackOperations.h"

#include "Library/exchange/XMLDocuments.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/verification/packs/PackRegistry.h"

#include <QBuffer>

namespace {

void StoreAnswer(int ID, TCommandType Command, const TBgMVOServerResponseInfo& Reply, int State)
{
    const TBgMVOPackOperationInfo& Answer = Reply.Operations.front();
    ExecSQL(R"(UPDATE EMVS_PACK_OPERATION
               SET OPERATION_RESULT = :RESULT, COLOR_INDEX = :COLOR, ALERT_ID = :ALERT, OPERATION_CODE = :CODE,
                   EMVS_COMMAND_TYPE_ID = :COMMAND, EMVS_PRODUCT_STATE_ID = :STATE, RESPONSE_INFO = :REPLY
               WHERE ID = :ID)",
            {{"ID", ID},
             {"RESULT", Answer.Classify(Command) == TPackOutcome::Success ? "T" : "F"},
             {"COLOR", Answer.OperationCodeInfo.ColorIndex},
             {"ALERT", Answer.AlertID.isEmpty() ? QVariant() : Storable(Answer.AlertID, 200)},
             {"CODE", Storable(Answer.OperationCodeInfo.OperationCode, 50)},
             {"COMMAND", int(Command)},
             {"STATE", State},
             {"REPLY", PackResponse(Reply)}});
}

} // namespace

int AddPendingPackOperation(int PackID, TCommandType Command, TProductState TargetState)
{
    const int ID = NextID("EMVS_PACK_OPERATION_ID");
    ExecSQL(R"(INSERT INTO EMVS_PACK_OPERATION (ID, EMVS_PACK_ID, EMVS_TRANS_DATE, EMVS_COMMAND_TYPE_ID,
                                                EMVS_PRODUCT_STATE_ID, EMVS_CLIENT_ID)
               VALUES (:ID, :PACK, CURRENT_TIMESTAMP, :COMMAND, :STATE, :CLIENT))",
            {{"ID", ID},
             {"PACK", PackID},
             {"COMMAND", int(Command)},
             {"STATE", TargetState == psUnknown ? QVariant() : int(TargetState)},
             {"CLIENT", LocalClientID()}});
    return ID;
}

bool HasWaitingOperation(int PackID)
{
    return QueryHasRows(R"(SELECT 1
                           FROM EMVS_PACK_OPERATION O
                           JOIN EMVS_OFFLINE_BULK_OPERATION D ON D.EMVS_BULK_OPERATION_ID = O.EMVS_BULK_OPERATION_ID
                           WHERE O.EMVS_PACK_ID = :PACK AND O.OPERATION_RESULT IS NULL
                             AND O.EMVS_COMMAND_TYPE_ID <> :VERIFY AND D.IS_PROCESSED = 'F')",
                        {{"PACK", PackID}, {"VERIFY", int(ctVerify)}});
}

TEMVSPackInfo AddEMVSPackOperation(TCommandType Command, const TProductInfo& Product,
                                   TBgMVOServerResponseInfo Reply, const QString& BarcodeText)
{
    TBgMVOPackOperationInfo& Answer = Reply.Operations.front();
    if (Answer.Product.ProductCode.isEmpty())
        Answer.Product = Product;
    TEMVSPackInfo Pack{.CheckedState =
                           Answer.Classify(Command) == TPackOutcome::Success ? csPassed : csFailed};
    ChangeDatabase({lkLineVerification, lkPacks}, [&] {
        Pack.PackID = RegisterEMVSPack(Product, BarcodeText);
        Pack.PackOperationID = AddPendingPackOperation(Pack.PackID, Command, psUnknown);
        StoreAnswer(Pack.PackOperationID, Command, Reply,
                    BgMVOPackStateToProductState(Reply.GeneralOperationCodeInfo.PackState));
    });
    return Pack;
}

void UpdatePackOperationFromBulkReply(int PackOperationID, TCommandType Command,
                                      const TBgMVOServerResponseInfo& Reply, int Index)
{
    StoreAnswer(PackOperationID, Command, Reply.ExtractPackOperation(Index),
                Reply.Operations[Index].OperationCodeInfo.PackState);
}

TStoredReply LoadPackOperationResponse(int PackOperationID)
{
    const auto Row = OpenQuery("SELECT * FROM EMVS_PACK_OPERATION WHERE ID = :ID", {{"ID", PackOperationID}});
    if (Row->IsEmpty())
        return {};
    TStoredReply Stored = ReadStoredReply(*Row, "EMVS_TRANS_DATE");
    Stored.Reply.Operations.resize(1);
    if (TProductInfo& Product = Stored.Reply.Operations.front().Product; Product.ProductCode.isEmpty())
        Product = LoadEMVSPackProductInfo(Row->Field("EMVS_PACK_ID").AsInteger());
    return Stored;
}

QStringList DescribeFailedPacks(const QString& ArticleName, const TEMVSItemInfo& Line)
{
    QStringList Failed;
    for (const TEMVSPackInfo& Pack : Line.Packs())
        if (Pack.CheckedState == csFailed)
            Failed << QString("%1, сериен № %2: %3")
                          .arg(ArticleName, LoadEMVSPackProductInfo(Pack.PackID).Serial,
                               LoadPackOperationResponse(Pack.PackOperationID).Reply.GetOperationMessage(0));
    return Failed;
}

QByteArray PackResponse(const TBgMVOServerResponseInfo& Reply)
{
    QBuffer Packed;
    Packed.open(QIODevice::ReadWrite);
    XMLDocumentToCompressedStream(BgMVOServerResponseToXML(Reply), Packed);
    return Packed.data();
}

TStoredReply ReadStoredReply(TDataSet& Row, const QString& DateColumn)
{
    TStoredReply Stored;
    Stored.Command =
        TCommandType(std::clamp<int>(Row["EMVS_COMMAND_TYPE_ID"].AsInteger(), ctNone, ctHttpPost));
    if (QByteArray Packed = Row["RESPONSE_INFO"].AsBytes(); !Packed.isEmpty()) {
        QBuffer Stream(&Packed);
        Stream.open(QIODevice::ReadOnly);
        Stored.Reply = ParseBgMVOServerResponse(CompressedStreamToXMLDocument(Stream));
        Stored.Reply.ResponseDate = Row[DateColumn].AsDateTime();
    }
    return Stored;
}
