#include "Src/chain/loyalty/LoyaltySale.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/WS/chain/service/ChainService.h"

namespace {

bool IsPromoted(const TArticle& Article, const QDateTime& Date)
{
    const auto Promotion = Article.GetPromotionForDate(Date);
    return Promotion && (Promotion->DiscountPercent > 0 || Promotion->SalePrice > 0);
}

int SupplierOfLot(int DeliveryItemID)
{
    const QVariant ID =
        GetQueryValue("SELECT SUPPLIER_ID FROM LOT WHERE ID = FN_FIRST_LOT(:ID)", {{"ID", DeliveryItemID}});
    return ID.isNull() ? -1 : ID.toInt();
}

Currency AverageBuyPrice(const TSaleItem& Line)
{
    Currency Sum;
    for (const TDeliverySale& Part : Line.DeliverySales)
        Sum += Part.BuyPrice;
    return Sum / std::max(1, int(Line.DeliverySales.Count()));
}

void DescribeLoyaltyLine(TXMLNode& Node, const TSaleItem& Line)
{
    SetValues(Node, {{"article_id", Line.Article.ID()},
                     {"quantity", Line.Quantity()},
                     {"factor", Line.AtomicFactor()},
                     {"unit_sale_price", Line.UnitPriceWithPosDiscount()},
                     {"unit_buy_price", AverageBuyPrice(Line)},
                     {"total_discount", Line.TotalPriceNoDiscount() - Line.GetTotalPrice()},
                     {"total", Line.GetTotalPrice()}});
    TXMLNode* Parts = Node.AddChild("delivery_sale_items");
    for (const TDeliverySale& Part : Line.DeliverySales)
        SetValues(*Parts->AddChild("delivery_sale_items"), // the service gives each part the list's name
                  {{"id", Part.ID},
                   {"quantity", Part.GivenQuantity()},
                   {"unit_sale_price", Part.UnitSalePrice()},
                   {"unit_buy_price", Part.BuyPrice},
                   {"total_discount", Part.GetTotalPriceNoDiscount() - Part.TotalPrice()},
                   {"total", Part.TotalPrice()},
                   {"delivery_item_id", Part.DeliveryItemID},
                   {"supplier_id", SupplierOfLot(Part.DeliveryItemID)},
                   {"unit_supplier_price_vat", Part.SupplierUnitPriceVAT},
                   {"vat", Part.VAT},
                   {"discount_percent", Part.Discount()}});
}

} // namespace

TXMLDocument DescribeLoyaltySale(const TSale& Sale, const TLoyaltySaleTerms& Terms)
{
    const int UserID = GetCurrentUserID();
    TXMLDocument Document("loyalty_sale");
    SetValues(*Document.Root(),
              {{"customer_barcode", Sale.Customer.Barcode()},
               {"id", Terms.IsPreview ? -1 : Sale.ID()},
               {"document_no", Sale.DocumentNo()},
               {"sale_type_id", 1},
               {"user_id", UserID},
               {"user_name", GetUserName(UserID)},
               {"sale_date", Sale.SaleDate()},
               {"total_amount", Sale.GetTotalPrice()},
               {"total_discount_sum", ToCents(Sale.GetTotalPriceNoDiscount()) - Sale.GetTotalPrice()},
               {"sale_discount_percent", Sale.Discount()},
               {"discount_sum_event_id", Sale.LoyaltyDiscountSumEventID()},
               {"remark", Sale.LoyaltySaleRemark()}});
    TXMLNode* Lines = Document.Root()->AddChild("sale_items");
    for (const TSaleItem& Line : Sale.Items)
        if (Terms.WithPromotions || !IsPromoted(Line.Article, Sale.SaleDate()))
            DescribeLoyaltyLine(*Lines->AddChild("sale_item"), Line);
    return Document;
}
