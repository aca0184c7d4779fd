#include "Src/stock/issue-windows/IzpisvaneParcelEditDialogForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/grid/GridSearch.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

TIzpisvaneParcelEditDialogForm::TIzpisvaneParcelEditDialogForm(const TIzpisvane& Document,
                                                               TIzpisvaneArticle& Article, QWidget* Owner)
    : TTVNForm("Редакция на количествата - " + Article.ArticleName, Owner),
      FDocument(Document),
      FArticle(Article)
{
    for (const TLot& Lot : Document.OfferedLots(Article))
        FLots.Add() = Lot;
    ShowObjects(*dgrParcels, FLots);
    DownOnEnter(*dgrParcels);
    dgrParcels->SetReadOnly(Document.HasInvoice());
    dgrParcels->OnCell = [this](TGridCell& Cell) {
        if (Cell.Column.IsEditable && !FDocument.HasInvoice() && Cell.Row >= 0)
            Cell.Font.setBold(true);
        if (Cell["GIVEN_QUANTITY"].toInt() > 0 && Cell["QUANTITY_LEFT"].toInt() < 0)
            Cell.Colour = Qt::red;
    };
    FormStore.Keep({dgrParcels});
    acOk->OnUpdate = [this] { acOk->setEnabled(!dgrParcels->Search().IsActive()); };

    QStringList Names;
    for (const TArticleMeasure& Measure : Article.Measures)
        Names << Measure.Name;
    lblMeasures->setText("Количествата в опаковки се въвеждат като: " + Names.join(" / "));

    for (QLabel* Points : {lblLoyaltyBonusArticleTerms, lblCurrentPackQuantityData, lblCurrentPointsData})
        Points->setVisible(Document.Loyalty.has_value());
    TLayoutRows Rows{{dgrParcels}, {lblMeasures}};
    if (Document.Loyalty) {
        Rows.push_back({lblLoyaltyBonusArticleTerms, "Текущо кол. (опак.) :", lblCurrentPackQuantityData,
                        "Точки :", lblCurrentPointsData});
        ShowPoints();
    }
    Rows.push_back({acOk, acCancel});
    Lay(Rows);
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 22);
    dgrParcels->SetCurrentField("GIVEN_QUANTITY_VISUAL");
    dgrParcels->setFocus();
}

std::vector<TObjectColumn<TIzpisvaneArticleItem>> TIzpisvaneParcelEditDialogForm::LotColumns()
{
    const auto Left = [](const TLot& Lot) { return Lot.QuantityLeft - Lot.QuantityToTake(); };
    const auto GiveText = [this](TLot& Lot, const QVariant& Text) {
        int Quantity = 0;
        if (!Text.toString().trimmed().isEmpty() &&
            !ParseMeasuresQuantity(Text.toString(), Quantity, FArticle.PackMeasure().ID, FArticle.Measures))
            throw EError("Невалидно количество. " + lblMeasures->text());
        Give(Lot, Quantity);
    };
    const auto Total = [this](Currency TLot::*Price) {
        return [=, this](const TLot& Lot) { return Lot.*Price * Lot.GivenQuantity / FArticle.PackFactor(); };
    };
    return {
        {"DELIVERY_ITEM_ID", &TLot::DeliveryItemID},
        {"PARCEL_NO", &TLot::ParcelNo},
        {"EXPIRY_DATE", &TLot::ExpiryDate},
        {"SUPPLIER_NAME", &TLot::SupplierName},
        {"QUANTITY_LEFT", Left},
        {"QUANTITY_LEFT_VISUAL", [=, this](const TLot& Lot) { return FArticle.QuantityText(Left(Lot)); }},
        {"GIVEN_QUANTITY", &TLot::GivenQuantity,
         [this](TLot& Lot, const QVariant& Quantity) { Give(Lot, Quantity.toInt()); }},
        {"GIVEN_QUANTITY_VISUAL",
         [this](const TLot& Lot) { return FArticle.QuantityText(Lot.GivenQuantity); }, GiveText},
        {"BUY_PRICE", &TLot::BuyPrice},
        {"SALE_PRICE", &TLot::SalePrice},
        {"TOTAL_BUY_PRICE", Total(&TLot::BuyPrice)},
        {"TOTAL_SALE_PRICE", Total(&TLot::SalePrice)},
    };
}

bool TIzpisvaneParcelEditDialogForm::Execute()
{
    if (FLots.Count() == 0) {
        ShowInfo("Няма налични количества от тази стока!");
        return false;
    }
    if (ShowModal() != mrOk)
        return false;
    FArticle.Items.clear();
    for (const TLot& Lot : FLots)
        FArticle.Items.push_back(Lot);
    return true;
}

void TIzpisvaneParcelEditDialogForm::Give(TLot& Lot, int Quantity)
{
    CheckArticleMayMove(FArticle.ArticleID, FDocument.FromStore());
    if (Quantity < 0)
        throw EError("Количеството не може да е отрицателно!");
    if (Quantity > Lot.Available())
        throw EError("Оставащото количество не може да е отрицателно!");
    Lot.GivenQuantity = Quantity;
    if (FDocument.Loyalty)
        ShowPoints();
}

double TIzpisvaneParcelEditDialogForm::Packs() const
{
    double Units = 0;
    for (const TLot& Lot : FLots)
        Units += Lot.GivenQuantity;
    return Units / FArticle.PackFactor();
}

void TIzpisvaneParcelEditDialogForm::ShowPoints()
{
    const double Points = Bonus().PointsFor(Packs());
    lblLoyaltyBonusArticleTerms->setText(
        Format("%s бр. опаковки -> %s бр. точки",
               {LoyaltyNumberText(Bonus().PackQuantity), LoyaltyNumberText(Bonus().BonusPoints)}));
    lblCurrentPackQuantityData->setText(LoyaltyNumberText(Packs()));
    lblCurrentPointsData->setNum(IsWholeNumber(Points) ? qRound(Points) : int(Points));
    lblCurrentPointsData->setStyleSheet(IsWholeNumber(Points) ? "" : "color: red");
}

void TIzpisvaneParcelEditDialogForm::CheckPoints() const
{
    const double Points = Bonus().PointsFor(Packs());
    if (!IsWholeNumber(Points))
        throw EError(Format(
            "Указаното количество опаковки (%s) не е кратно на това в условието \r\nза изписването на тази "
            "стока по програма \"Лоялност\" - %s!",
            {LoyaltyNumberText(Packs()), LoyaltyNumberText(Bonus().PackQuantity)}));
    const double Free = FDocument.Loyalty->PointsAccumulated - FDocument.TotalLoyaltyPoints() +
                        FDocument.LoyaltyPointsOf(FArticle);
    if (std::round(Points) > Free)
        throw EError(Format(
            "Указаното количество опаковки е равностойно на повече точки от оставащите \r\nпо сметката на "
            "клиента!\r\nМожете да отпуснете количество, съответстващо на максимум %d точки.",
            {int(Free)}));
}

void TIzpisvaneParcelEditDialogForm::acOkExecute()
{
    dgrParcels->DataSet()->CheckBrowse();
    if (FDocument.Loyalty)
        CheckPoints();
    CloseWith(mrOk);
}
