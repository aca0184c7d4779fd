#include "Src/add-ons/PartnerOrderAddOn.h"

#include "Src/chain/orders/PartnerOrderSale.h"
#include "Src/core/Messages.h"
#include "Src/sale/model/RetailSale.h"

namespace {

class TPartnerOrderAddOn : public TSaleAddOn {
public:
    explicit TPartnerOrderAddOn(TSaleHost& Host)
        : FHost(Host),
          FSale(static_cast<TSale&>(Host.Document())),
          FOrder(dynamic_cast<const TPartnerOrderSource*>(Host.Source()))
    {
        if (FOrder)
            FSale.SetPartnerOrderID(FOrder->OrderID);
    }

    void Shown() override
    {
        if (!FOrder)
            return;
        if (FOrder->CustomerID >= 0 && FOrder->CustomerID != FSale.Customer.ID())
            FHost.SetCustomer(FOrder->CustomerID);
        QList<TImportedLine> Lines;
        for (const TGrantedArticle& Article : FOrder->Granted)
            if (Article.Quantity > 0)
                Lines.append({Article.ArticleID, Article.Quantity});
        FHost.ImportLines(Lines);
    }

    // The order may have been refused meanwhile, here or by the partner. A service that doesn't answer stops
    // no sale, and isn't asked again for it.
    bool BeforeSave() override
    {
        if (FIsReported)
            return true;
        TPartnerOrder Order;
        QString Reason;
        FIsSilent = true;
        try {
            Order = GetPartnerOrder(FSale.PartnerOrderID());
            FIsSilent = false;
        } catch (const EAbort&) { // the user didn't want to wait
        } catch (const EError& Error) {
            Reason = Error.Message() + "\r\n\r\n";
        }
        if (FIsSilent)
            ShowWarning(Reason +
                        "Продажбата ще бъде записана, без веригата да научи за нея.\r\nПо-късно отворете "
                        "заявката от списъка със заявки от партньори, за да бъде отчетена.");
        const bool IsOurs = !FSale.IsNew() && Order.SaleID == FSale.ID();
        if (Order.OrderStatus < 1 || IsOurs)
            return true;
        ShowError("Заявката вече е със статус \"" + Order.OrderStatusName + "\".\r\nОткажете продажбата.");
        return false;
    }

    // The order counts as sold as soon as the sale is stored, whatever happens next.
    void Store() override
    {
        RefuseSoldPartnerOrder(FSale.PartnerOrderID(), FSale.ID());
        FSale.InsertPartnerSale();
    }

    bool AfterReceipt() override
    {
        if (!FIsReported && !FIsSilent)
            FIsReported =
                Guarded([this] { ReportPartnerOrder(FSale.PartnerOrderID(), FSale.ID(), Result()); });
        return FIsReported || FIsSilent;
    }

private:
    // A resumed sale no longer knows what was ordered.
    EPartnerOrderResult Result() const
    {
        if (!FOrder)
            return EPartnerOrderResult::Unknown;
        QMap<int, int> Ordered; // an order may list an article twice
        for (const TGrantedArticle& Article : FOrder->Granted)
            Ordered[Article.ArticleID] += Article.Ordered;
        const auto IsSold = [this](int Quantity, int ArticleID) {
            const TSaleItem* Line = FSale.FindItemByArticleID(ArticleID);
            return Line && Line->Quantity() >= Quantity;
        };
        const bool IsWhole = std::ranges::all_of(
            Ordered.keys(), [&](int ArticleID) { return IsSold(Ordered[ArticleID], ArticleID); });
        return IsWhole ? EPartnerOrderResult::Whole : EPartnerOrderResult::InPart;
    }

    TSaleHost& FHost;
    TSale& FSale;
    const TPartnerOrderSource* const FOrder; // null in a resumed sale
    bool FIsReported = false;
    bool FIsSilent = false; // the service didn't answer when it was asked about the order
};

} // namespace

std::unique_ptr<TSaleAddOn> MakePartnerOrderAddOn(TSaleHost& Host)
{
    if (Host.Kind() != ESaleKind::Retail && Host.Kind() != ESaleKind::Wholesale)
        return {};
    const auto& Sale = static_cast<const TSale&>(Host.Document());
    const bool IsOrder = dynamic_cast<TPartnerOrderSource*>(Host.Source()) || Sale.PartnerOrderID() >= 0;
    return Sale.IsCreatedNew && IsOrder ? std::make_unique<TPartnerOrderAddOn>(Host) : nullptr;
}
