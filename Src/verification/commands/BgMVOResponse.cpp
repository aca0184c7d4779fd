#include "Src/verification/commands/BgMVOResponse.h"

namespace {

const struct {
    const char* Name;
    const char* Caption;
    TProductState ProductState;
} PackStates[] = {{"UNKNOWN", "", psUnknown},
                  {"ACTIVE", "активна", psActive},
                  {"SUPPLIED", "отпусната", psSupplied},
                  {"STOLEN", "открадната", psStolen},
                  {"DESTROYED", "унищожена", psDestroyed},
                  {"SAMPLE", "мостра", psSample},
                  {"FREE_SAMPLE", "безплатна мостра", psFreeSample},
                  {"LOCKED", "блокирана", psLocked},
                  {"EXPORTED", "експортирана от ЕС", psExported},
                  {"CHECKED_OUT", "заключена", psCheckedOut},
                  {"EXPIRED", "изтекъл срок", psExpired},
                  {"RECALLED", "изтеглена", psRecalled},
                  {"WITHDRAWN", "прекратено разр. за употреба", psWithdrawn}};

} // namespace

QString BgMVOPackStateName(TBgMVOPackState State)
{
    return PackStates[State].Name;
}

QString BgMVOPackStateCaption(TBgMVOPackState State)
{
    return PackStates[State].Caption;
}

TProductState BgMVOPackStateToProductState(TBgMVOPackState State)
{
    return PackStates[State].ProductState;
}

TPackOutcome TBgMVOPackOperationInfo::Classify(TCommandType Command) const
{
    const TBgMVOOperationCodeInfo& Info = OperationCodeInfo;
    if (Info.ResponseStatus < 200 || Info.ResponseStatus > 299)
        return TPackOutcome::Failure;
    if (Command == ctVerify && Info.PackState != ppsActive)
        return TPackOutcome::Warning;
    if (Command == ctSupply && Info.PackState != ppsSupplied)
        return TPackOutcome::Failure;
    return TPackOutcome::Success;
}

bool TBgMVOPackOperationInfo::IsRefused() const
{
    return IsAnswered() && OperationCodeInfo.ResponseStatus < 500 &&
           Classify(ctSupply) == TPackOutcome::Failure;
}

void TBgMVOServerResponseInfo::AddUnanswered(const TProductInfo& Product)
{
    Operations.emplace_back().Product = Product;
}

QList<TProductInfo> TBgMVOServerResponseInfo::Products() const
{
    QList<TProductInfo> All;
    for (const TBgMVOPackOperationInfo& Operation : Operations)
        All.append(Operation.Product);
    return All;
}

QString TBgMVOServerResponseInfo::GetOperationMessage(int Index) const
{
    const TBgMVOPackOperationInfo& Operation = Operations[Index];
    for (const QString& Text :
         {Operation.Warning, Operation.LocalizedDescription, Operation.OperationCodeInfo.Description})
        if (!Text.isEmpty())
            return Text;
    return GeneralOperationCodeInfo.Description;
}

int TBgMVOServerResponseInfo::CountAlerts() const
{
    return int(std::ranges::count_if(Operations, [](const auto& Each) { return !Each.AlertID.isEmpty(); }));
}

bool TBgMVOServerResponseInfo::HasProblemOperations(TCommandType Command) const
{
    return std::ranges::any_of(
        Operations, [&](const auto& Each) { return Each.Classify(Command) != TPackOutcome::Success; });
}

TBgMVOServerResponseInfo TBgMVOServerResponseInfo::ExtractPackOperation(int Index) const
{
    TBgMVOServerResponseInfo One;
    One.Operations = {Operations[Index]};
    One.GeneralOperationCodeInfo = Operations[Index].OperationCodeInfo;
    One.ResponseDate = ResponseDate;
    return One;
}
