#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/stock/issues/Izpisvane.h"

#include <QLabel>

// Distributes the issued quantity of an article over its
// lots. The article changes only when the user confirms.
class TIzpisvaneParcelEditDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrParcels,
            {
                {"PARCEL_NO", "Партида", 10, FooterText("Общо:")},
                {"EXPIRY_DATE", "Годност", 10, "dd.mm.yyyy"},
                {"SUPPLIER_NAME", "Доставчик", 24},
                {"QUANTITY_LEFT_VISUAL", "В опаковки|Налично", 8, Aligned(Qt::AlignRight),
                 SortedBy("QUANTITY_LEFT")},
                {"GIVEN_QUANTITY_VISUAL", "В опаковки|Изписано", 8, Aligned(Qt::AlignRight),
                 SortedBy("GIVEN_QUANTITY"), Editable()},
                {"QUANTITY_LEFT", "В най-малка мярка|Налично", 9},
                {"GIVEN_QUANTITY", "В най-малка мярка|Изписано", 8, Editable(), Sum()},
                {"BUY_PRICE", "Цена|Покупна", 8, "0.00"},
                {"SALE_PRICE", "Цена|Продажна", 8, "0.00"},
                {"TOTAL_BUY_PRICE", "Стойност|Покупна", 8, "0.00", Sum()},
                {"TOTAL_SALE_PRICE", "Стойност|Продажна", 8, "0.00", Sum()},
            });
    CONTROL(QLabel, lblMeasures);
    CONTROL(QLabel, lblLoyaltyBonusArticleTerms);
    CONTROL(QLabel, lblCurrentPackQuantityData);
    CONTROL(QLabel, lblCurrentPointsData);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TIzpisvaneParcelEditDialogForm(const TIzpisvane& Document, TIzpisvaneArticle& Article,
                                   QWidget* Owner = nullptr);

    bool Execute(); // true when the quantities were taken over

private:
    using TLot = TIzpisvaneArticleItem;

    std::vector<TObjectColumn<TLot>> LotColumns();
    void Give(TLot& Lot, int Quantity);
    double Packs() const;
    TLoyaltyBonusArticle Bonus() const { return FDocument.Loyalty->BonusArticles.value(FArticle.ArticleID); }
    void ShowPoints();
    void CheckPoints() const;
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const TIzpisvane& FDocument;
    TIzpisvaneArticle& FArticle;
    TObjectList<TLot> FLots{LotColumns()};
};
