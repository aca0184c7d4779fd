#include "Src/verification/packs/EMVSInfo.h"

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/verification/packs/PackOperations.h"

namespace {

// %1 becomes the document's table of packs, %2 its column that names the line.
QString OnPacksOf(TPackDocument Document, const QString& Sql)
{
    return Sql.arg(KindOf(Document).PacksTable(), KindOf(Document).LineColumn());
}

} // namespace

const TEMVSPackInfo* TEMVSItemInfo::FindPack(int PackID) const
{
    const auto Found = std::ranges::find(FPacks, PackID, &TEMVSPackInfo::PackID);
    return Found == FPacks.end() ? nullptr : &*Found;
}

void TEMVSItemInfo::AddPack(const TEMVSPackInfo& Pack)
{
    const auto Known = std::ranges::find(FPacks, Pack.PackID, &TEMVSPackInfo::PackID);
    if (Known == FPacks.end())
        FPacks.append(Pack);
    else if (Known->CheckedState == csNoResult && Pack.CheckedState != csNoResult)
        *Known = Pack;
}

bool TEMVSItemInfo::Has(TCheckedState State) const
{
    return std::ranges::count(FPacks, State, &TEMVSPackInfo::CheckedState) > 0;
}

TBarcodesStatus TEMVSItemInfo::GetBarcodesStatus() const
{
    if (Has(csFailed))
        return Has(csNoResult) ? bsFailedAndWaiting : bsFailed;
    return FPacks.isEmpty() || Has(csNoResult) ? bsWaiting : bsPassed;
}

void TEMVSItemInfo::LoadFromDB(int ItemID, bool ClearFirst)
{
    Check(ItemID >= 0, "The packs of an unsaved line can't be loaded");
    if (ClearFirst)
        Clear();
    FItemID = ItemID;
    const auto Rows = OpenQuery(OnPacksOf(FDocument, R"(
        SELECT I.ID, O.ID, CASE O.OPERATION_RESULT WHEN 'T' THEN 1 WHEN 'F' THEN 0 ELSE -1 END, O.EMVS_PACK_ID
        FROM %1 I
        INNER JOIN EMVS_PACK_OPERATION O ON O.ID = I.EMVS_PACK_OPERATION_ID
        WHERE I.%2 = :ITEM
        ORDER BY I.ID)"),
                                {{"ITEM", ItemID}});
    for (; !Rows->IsEof(); Rows->Next())
        FPacks.append({Rows->Field(0).AsInteger(), ItemID, Rows->Field(1).AsInteger(),
                       TCheckedState(Rows->Field(2).AsInteger()), Rows->Field(3).AsInteger()});
}

void TEMVSItemInfo::SaveToDB(int ItemID, TProductState TargetState)
{
    Check(ItemID >= 0, "Packs can't be saved before their line");
    Check(FDocument != pdInvCor || TargetState != psUnknown, "Packs are issued into a state");
    // A line that is saved for the first time has no stored packs to lose.
    if (FItemID == ItemID)
        DeleteEMVSItemInfo(FDocument, ItemID);
    FItemID = ItemID;

    for (TEMVSPackInfo& Pack : FPacks) {
        if (Pack.CheckedState == csNoResult &&
            !RecordExistsByKey("EMVS_PACK_OPERATION", "ID", Pack.PackOperationID))
            Pack.PackOperationID =
                AddPendingPackOperation(Pack.PackID, KindOf(FDocument).Command, TargetState);
        if (Pack.CheckedState != csNoResult)
            ExecSQL("UPDATE EMVS_PACK SET LOST_ANSWER = 'F' WHERE ID = :ID AND LOST_ANSWER = 'T'",
                    {{"ID", Pack.PackID}});
        if (Pack.ID < 0)
            Pack.ID = NextID(KindOf(FDocument).PacksTable() + "_ID");
        Pack.ItemID = ItemID;
        ExecSQL(OnPacksOf(FDocument, R"(UPDATE OR INSERT INTO %1 (ID, %2, EMVS_PACK_OPERATION_ID)
                                        VALUES (:ID, :ITEM, :OPERATION))"),
                {{"ID", Pack.ID}, {"ITEM", ItemID}, {"OPERATION", Pack.PackOperationID}});
    }
}

void TEMVSItemInfo::WriteToStream(TDVWriter& Writer) const
{
    if (FDocument == pdDelivery)
        Writer.WriteInteger(FItemID);
    Writer.WriteInteger(ItemsCount());
    for (const TEMVSPackInfo& Pack : FPacks)
        for (const int Value :
             {Pack.ID, Pack.ItemID, Pack.PackOperationID, int(Pack.CheckedState), Pack.PackID})
            Writer.WriteInteger(Value);
}

void TEMVSItemInfo::ReadFromStream(TDVReader& Reader)
{
    Clear();
    if (FDocument == pdDelivery)
        FItemID = Reader.ReadInteger();
    for (int Left = Reader.ReadInteger(); Left > 0; --Left) {
        FPacks.append({Reader.ReadInteger(), Reader.ReadInteger(), Reader.ReadInteger(),
                       TCheckedState(std::clamp(Reader.ReadInteger(), -1, 1)), Reader.ReadInteger()});
        FItemID = std::max(FItemID, FPacks.last().ItemID);
    }
}

void DeleteEMVSItemInfo(TPackDocument Document, int ItemID)
{
    ExecSQL(OnPacksOf(Document, "DELETE FROM %1 WHERE %2 = :ITEM"), {{"ITEM", ItemID}});
}
