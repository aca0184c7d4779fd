#include "Src/stock/availability/StockCard.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/MasterData.h"

void TStockCardSide::operator+=(const TStockCardSide& Other)
{
    Quantity += Other.Quantity;
    AtBuyPrice += Other.AtBuyPrice;
    AtSalePrice += Other.AtSalePrice;
}

TStockCard::TStockCard()
    : Lines({
          {"DOCUMENT_NO", &TStockCardLine::DocumentNo},
          {"DOCUMENT_DATE", &TStockCardLine::DocumentDate},
          {"SUPPLIER_CUSTOMER_NAME", &TStockCardLine::Partner},
          {"PARCEL_NO", &TStockCardLine::ParcelNo},
          {"DEL_INV_NO_INV_DATE", &TStockCardLine::SupplierInvoice},
          {"N_DELIVERY_TYPE_NAME", &TStockCardLine::StoreName},
          {"BUY_PRICE", &TStockCardLine::BuyPrice},
          {"SALE_ITEM_UNIT_SALE_PRICE", &TStockCardLine::SalePrice},
          {"IN_QUANTITY_VIS",
           [this](const TStockCardLine& Line) {
               return Line.In.Quantity ? QuantityText(Line.In.Quantity) : "";
           }},
          {"DEL_TOTAL_BUY_PRICE", [](const TStockCardLine& Line) { return Line.In.AtBuyPrice; }},
          {"DEL_TOTAL_SALE_PRICE", [](const TStockCardLine& Line) { return Line.In.AtSalePrice; }},
          {"OUT_QUANTITY_VIS",
           [this](const TStockCardLine& Line) {
               return Line.Out.Quantity ? QuantityText(Line.Out.Quantity) : "";
           }},
          {"SALE_TOTAL_BUY_PRICE", [](const TStockCardLine& Line) { return Line.Out.AtBuyPrice; }},
          {"SALE_TOTAL_SALE_PRICE", [](const TStockCardLine& Line) { return Line.Out.AtSalePrice; }},
          {"QUANTITY_AFTER_VIS", [this](const TStockCardLine& Line) { return QuantityText(Line.Balance); }},
          {"APP_USER_NAME", &TStockCardLine::UserName},
      })
{}

QString TStockCard::QuantityText(int Quantity) const
{
    return InPacks ? Format("%.2f", {double(Quantity) / FFactor}) : QString::number(Quantity);
}

Currency TStockCard::Worth(Currency Price, int Quantity) const
{
    return RoundCurrencyTo2(rmHalfUp, Price * Quantity / FFactor);
}

void TStockCard::Load(int ArticleID, QDate From, QDate To, int Store)
{
    constexpr int CreditNote = 6;
    const TParams Asked{{"ID", ArticleID},
                        {"START_DATE", From},
                        {"FIRST_STORE", Store == 0 ? 1 : Store},
                        {"LAST_STORE", Store == 0 ? 3 : Store}};
    const int Balance = GetQueryValue(R"(SELECT NACHALNO_SALDO
                                         FROM SP_SPR_KARTON_STOKA_NACH_SALDO(:ID, :START_DATE, :FIRST_STORE,
                                                                             :LAST_STORE))",
                                      Asked)
                            .toInt();
    const auto Moves = OpenQuery(R"(SELECT SP.*, (SELECT NAME FROM APP_USER WHERE ID = SP.USER_ID) USER_NAME
                                    FROM SP_SPR_KARTON_NA_STOKA_MAIN(:ID, :START_DATE, :END_DATE) SP
                                    WHERE SP.DELIVERY_TYPE_ID BETWEEN :FIRST_STORE AND :LAST_STORE
                                       OR (SP.DELIVERY_TYPE_ID = 3 AND CAST(:FIRST_STORE AS INTEGER) = 1))",
                                 Asked + TParams{{"END_DATE", To}});
    Moves->RowCount(); // reads all rows, so that a failure comes before the card changes
    FFactor = std::max(1, GetAtomicMeasureFactor(ArticleID));
    Opening = Balance;
    In = Out = {};
    Lines.Clear();

    for (TDataSet& Move = *Moves; !Move.IsEof(); Move.Next()) {
        TStockCardLine& Line = Lines.Add();
        Line.DocumentNo = Move["DOCUMENT_NO_SALE_DELIV_INV_COR"].AsInteger();
        Line.DocumentDate = Move["DOCUMENT_DATE"].AsDateTime();
        Line.Partner = Move["SUPPLIER_OR_CUSTOMER_NAME"].AsString();
        Line.ParcelNo = Move["PARCEL_NO"].AsString();
        if (const QString Invoice = Move["DELIVERY_INVOICE_NO"].AsString(); !Invoice.isEmpty())
            Line.SupplierInvoice =
                Invoice + " / " + FormatDateTime("dd.mm.yyyy", Move["INVOICE_DATE"].AsDate());
        Line.StoreName = Move["N_DELIVERY_TYPE_NAME"].AsString();
        Line.UserName = Move["USER_NAME"].AsString();
        Line.BuyPrice = Move["BUY_PRICE"].AsCurrency();
        Line.SalePrice = Move["SALE_ITEM_UNIT_SALE_PRICE"].AsCurrency();

        const int Came = Move["QUANTITY"].AsInteger(), Went = Move["GIVEN_QUANTITY"].AsInteger();
        const Currency Correction = Move["DELTA_PRICE"].AsCurrency();
        const Currency Paid = Move["SALE_ITEM_SPR_UNIT_TOTAL_PRICE"].AsCurrency();
        Line.In = {Came,
                   Correction.IsZero() ? Worth(Line.BuyPrice, Came)
                                       : Worth(Correction, Move["OLD_QUANTITY_LEFT"].AsInteger()),
                   Worth(Move["DELIVERY_ITEM_SALE_PRICE"].AsCurrency(), Came)};
        Line.Out = {Went, Worth(Line.BuyPrice, Went),
                    Move["DOCUMENT_TYPE_INFO_ID"].AsInteger() == CreditNote ? RoundCurrencyTo2(rmHalfUp, Paid)
                                                                            : Worth(Paid, Went)};
        In += Line.In;
        Out += Line.Out;
        Line.Balance = Closing();
    }
    Lines.Refresh();
}
