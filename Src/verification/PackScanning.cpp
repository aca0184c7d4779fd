#include "Src/verification/PackScanning.h"

#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/PackInfoForm.h"
#include "Src/WS/gateway/ServiceCheck.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QElapsedTimer>

namespace {

// When the user last waited for the gateway in vain. For a while the next packs are put off instead, until
// the gateway may have come back.
QElapsedTimer WaitedInVain;

bool IsGatewayResting()
{
    return WaitedInVain.isValid() && WaitedInVain.elapsed() < GatewayTimes.Rest;
}

} // namespace

TProductCheck ArticleProductCheck(int ArticleID, bool CanAssignBarcodes)
{
    return [=](const QString& ProductCode, QString& Message) {
        if (const int Found = FindArticleIDByBarcode(ProductCode); Found >= 0) {
            Message = "Сканираният баркод е асоцииран с друга стока.";
            return Found == ArticleID;
        }
        Message = "Неустановена стока от номенклатурата.";
        TArticle Article;
        if (!CanAssignBarcodes || AppOptions->DenyNewBarcodeAssignment() ||
            !Confirm("Сканираният баркод не е асоцииран към стока от номенклатурата.\r\n"
                     "Желаете ли да бъде добавен към текущо-избраната?") ||
            !Article.Load(ArticleID) || !Article.AddBarcode(ProductCode))
            return false;
        Article.Save();
        return true;
    };
}

TProductCheck AskingProductCheck(int ArticleID, bool CanAssignBarcodes)
{
    return [ArticleID, Usual = ArticleProductCheck(ArticleID, CanAssignBarcodes)](const QString& Code,
                                                                                  QString& Message) {
        if (Usual(Code, Message))
            return true;
        const int Other = FindArticleIDByBarcode(Code);
        return Other >= 0 && CustomWarningConfirm("Сканираният баркод е асоцииран с друга стока - \n" +
                                                  FormatArticleIdentity(Other) +
                                                  " \n\nСигурни ли сте, че желаете да използвате данните \n"
                                                  "при верифициране на текущо-избраната - \n" +
                                                  FormatArticleIdentity(ArticleID) + " ? ");
    };
}

bool IsEMVSVerifyOn(TPackDocument Document)
{
    switch (Document) {
    case pdDelivery:
        return GeneralOptions->IsEMVSVerifyDeliveriesOn();
    case pdSale:
        return GeneralOptions->IsEMVSVerifySalesOn();
    case pdInvCor:
        return GeneralOptions->IsEMVSVerifyInvCorsOn();
    case pdSaleCor:
        return GeneralOptions->IsEMVSVerifySaleCorsOn();
    default:
        return false;
    }
}

bool IsEMVSRealtimeCheckOn(TPackDocument Document)
{
    return Document == pdDelivery && IsEMVSVerifyOn(Document) && AppOptions->EMVSUseRealtimeCheck();
}

bool ScanEMVSPack(TEMVSItemInfo& Line, const QString& Barcode, bool Online, const TProductCheck& Check,
                  TProductState TargetState, const QList<const TEMVSItemInfo*>& OtherLines)
{
    const TCommandType Command = Online && !IsGatewayResting() ? KindOf(Line.Document()).Command : ctNone;
    const auto IsWanted = [&](const TProductInfo& Product, QString& Message) {
        // Refuses a pack that another line has: supplied a second time, a good pack would raise an alarm.
        const int PackID = FindEMVSPack(Product);
        if (std::ranges::any_of(OtherLines, [&](const auto* Other) { return Other->FindPack(PackID); })) {
            Message = "Тази опаковка вече е сканирана към друга позиция.";
            return false;
        }
        const TEMVSPackInfo* Known = Line.FindPack(PackID);
        if (Online && Known && Known->CheckedState != csNoResult) {
            Message = "Тази опаковка вече е сканирана към позицията.";
            return false;
        }
        return !Check || Check(Product.ProductCode, Message);
    };
    const auto Scan = TBgMVOPackInfoForm::ExecuteSinglePackScan(
        {Command, Line.Document() == pdSaleCor ? psActive : TargetState, Barcode, IsWanted, &Line});
    if (!Scan.IsAccepted())
        return false;
    if (Scan.Status == hsLocalConnectionError)
        WaitedInVain.start();
    const int PackID = RegisterEMVSPack(Scan.Product, Scan.Barcode);
    const TEMVSPackInfo Pack = Scan.Reply
                                   ? AddEMVSPackOperation(Command, Scan.Product, *Scan.Reply, Scan.Barcode)
                                   : TEMVSPackInfo{.PackID = PackID};
    Line.AddPack(Pack);
    const bool IsCarriedOut = Command != ctVerify && Pack.CheckedState == csPassed;
    if (Scan.Reply && !IsCarriedOut && IsUnsettled(PackID)) // else the pack is settled when its line is saved
        SetUnsettled(PackID, false);
    return true;
}

void SendEMVSPendingPacks(TPackDocument Document, int DocumentID, TProductState TargetState)
{
    auto Bulk = TBulkOperation::RegisterPending(Document, DocumentID, TargetState);
    if (!Bulk)
        return;
    if (!IsGatewayResting() && !Bulk->HasToWait()) {
        if (IsTVNConnectServiceThere(TServiceWait("Проверка на TVNConnect...").Gateway()))
            return TBgMVOBulkInfoForm::Run(*Bulk, true);
        WaitedInVain.start();
    }
    Bulk->Defer();
}

void WarnOfPacks(const QString& What, const QList<int>& PackIDs)
{
    QStringList Serials;
    for (const int PackID : PackIDs)
        Serials += LoadEMVSPackProductInfo(PackID).Serial;
    if (!Serials.isEmpty())
        ShowWarning(What + "\r\nСерийни номера: " + Serials.join(", ") +
                    "\r\n\r\n"
                    "Сканирайте ги с \"ВРЪЩАНЕ В ПРОДАЖБА\" в прозореца \"Верификация\".");
}

QStringList DescribeSurplusPacks(const QString& ArticleName, const TEMVSItemInfo& Line, int Packs)
{
    QStringList Serials;
    for (const TEMVSPackInfo& Pack : Line.Packs())
        if (Pack.CheckedState == csPassed)
            Serials += LoadEMVSPackProductInfo(Pack.PackID).Serial;
    if (Serials.size() <= Packs)
        return {};
    return {
        QString("%1: %2 вместо %3, серийни номера %4")
            .arg(ArticleName, QString::number(Serials.size()), QString::number(Packs), Serials.join(", "))};
}

void WarnOfSurplusPacks(const QStringList& Surplus)
{
    if (!Surplus.isEmpty())
        ShowWarning(
            "В БОВЛ са изведени от продажба повече опаковки, отколкото има в документа:\r\n" +
            Surplus.join("\r\n") +
            "\r\n\r\nСканирайте онези, които остават в аптеката, с \"ВРЪЩАНЕ В ПРОДАЖБА\" в прозореца "
            "\"Верификация\".");
}

void ShowEMVSPackResults(const TEMVSItemInfo& Line)
{
    TStoredReply All{KindOf(Line.Document()).Command, {}};
    for (const TEMVSPackInfo& Pack : Line.Packs()) {
        const TBgMVOServerResponseInfo Reply = LoadPackOperationResponse(Pack.PackOperationID).Reply;
        if (Reply.Operations.isEmpty())
            All.Reply.AddUnanswered(LoadEMVSPackProductInfo(Pack.PackID));
        All.Reply.Operations += Reply.Operations;
        QDateTime& Earliest = All.Reply.ResponseDate;
        if (Reply.ResponseDate.isValid() && (!Earliest.isValid() || Reply.ResponseDate < Earliest))
            Earliest = Reply.ResponseDate;
    }
    TBgMVOBulkInfoForm::ShowStored(All);
}
