#include "Platform/forms/Guard.h"
#include "Src/core/users/Rights.h"
#include "Src/counter/saving/RightToSell.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/Sale.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/issues/ProtocolToSale.h"

// Packs that were refused are left out: the sale may try them again.
static QList<TEMVSPackInfo> PacksGivenOut(const TIzpisvaneArticle& Article)
{
    QList<TEMVSPackInfo> Packs;
    for (const TEMVSPackInfo& Pack : Article.EMVSInfo.Packs())
        if (Pack.CheckedState != csFailed)
            Packs.append({.PackOperationID = Pack.PackOperationID,
                          .CheckedState = Pack.CheckedState,
                          .PackID = Pack.PackID});
    return Packs;
}

static TDocumentToSaleTransferInfo GoodsOfProtocol(int InvCorID)
{
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.Load(InvCorID);
    TDocumentToSaleTransferInfo Goods{
        .CustomerID = Protocol.CustomerID.isNull() ? -1 : Protocol.CustomerID.toInt(), .Items = {}};
    for (const TIzpisvaneArticle& Article : Protocol.Articles)
        for (const TIzpisvaneArticleItem& Issued : Article.Items) {
            const TLot Lot = LoadLot(Issued.DeliveryItemID); // gives today's price
            Goods.Items.append({.DeliveryItemID = Lot.ID,
                                .Quantity = Issued.GivenQuantity,
                                .ArticleID = Article.ArticleID,
                                .SalePrice = Lot.SalePrice,
                                .BuyPrice = Issued.BuyPrice,
                                .SupplierUnitPrice = Issued.SupplierUnitPrice,
                                .VAT = Lot.VAT,
                                .Packs = PacksGivenOut(Article)});
        }
    return Goods;
}

namespace {

// After a crash this sale is not offered again: the protocol takes its goods back, and the sale would take
// them a second time.
struct TProtocolSource : TSaleSource {
    bool MayBeResumed() const override { return false; }
};

class TProtocolSaleForm : public TSaleEditDlgForm {
public:
    TProtocolSaleForm(int InvCorID, const TDocumentToSaleTransferInfo& Goods)
    {
        SetSource(std::make_unique<TProtocolSource>());
        SetTransfer(Goods);
        AnnounceSaleOfProtocol(InvCorID, FSale.ReserveID());
    }
};

} // namespace

// Sells the goods of a protocol. A sale that holds goods counts, however its window has ended.
int TransferIssueDocumentToSale(int InvCorID)
{
    CheckRightToSell({raSales, raDirectSales});
    OfferInterruptedSale();
    const TDocumentToSaleTransferInfo Goods = GoodsOfProtocol(InvCorID);
    TProtocolSaleForm Editor(InvCorID, Goods);
    Guarded([&] {
        Editor.Execute();
        RefreshOpenSalesLists();
    });
    return SaleHasItems(Editor.Sale().ID()) ? Editor.Sale().ID() : -1;
}

void PrintIssuePackingList(const TIzpisvane& Document)
{
    TSale Sale;
    Sale.UseSaveTimeAsSaleDate = false;
    Sale.SetDocumentNo(Document.DocumentNo);
    Sale.SetSaleDate(Document.DocumentDate);
    Sale.SetRemark(Document.Remark);
    Sale.Customer.Load(Document.CustomerID.toInt());
    for (const TIzpisvaneArticle& Article : Document.Articles)
        for (const TIzpisvaneArticleItem& Lot : Article.Items)
            if (Lot.GivenQuantity > 0)
                Sale.AddIssuedBatchPart(Article.ArticleID, Article.PackMeasure().ID, Lot.ExpiryDate,
                                        Lot.ParcelNo, Lot.GivenQuantity);
    Sale.PrintPackingList();
}
