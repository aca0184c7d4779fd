#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVExpiryDateEdit.h"
#include "Library/Controls/ValueControls.h"
#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/grid/Grid.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/editor/DeliveryLines.h"
#include "Src/deliveries/prices/LinePricing.h"
#include "Src/deliveries/receipt/Release.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"

#include <QTimer>

// Where goods are typed or scanned in. The window works on a copy of the delivery's lines and hands them back
// when it is confirmed; it saves nothing. Above the grid stands one line in work: none while no article is
// chosen, a new one, or one of the grid that is being edited.
//
// DeliveryEditDlg.cpp lays it out and closes it; the files beside it choose
// the article (_Article), price and check the line (_Prices), put it among
// the others (_Lines), scan its packs (_Packs) and bring the tools (_Tools).
class TDeliveryEditDlgForm : public TTVNForm {
    Q_OBJECT

    CONTROL(TDVEdit, edArticle, etString);
    CONTROL(QCheckBox, cbxLookUpBySupplierCode, "Търси по код на доставчика");
    CONTROL(QLabel, lblArticleName);
    CONTROL(QLabel, lblEdit, "РЕДАКЦИЯ");

    CONTROL(TDVEdit, edQuantity, etString);
    CONTROL(TDVCombo, cbMeasure);
    CONTROL(TDVEdit, edSupplierPrice, etFloat, "0.00");
    CONTROL(TDVEdit, edDiscount, etFloat);
    CONTROL(TDVEdit, edBuyPrice, etFloat, BuyPriceMask());
    CONTROL(TDVEdit, edOverrate, etFloat);
    CONTROL(TDVEdit, edSalePrice, etFloat, "0.00");
    CONTROL(TDVCombo, cbParcelNo);
    CONTROL(TDVExpiryDateEdit, edeExpiryDate);
    CONTROL(TDVCombo, cbShelf);
    CONTROL(TDVCombo, cbSticker);
    CONTROL(TDVEdit, edCertificateNo, etString);
    CONTROL(TDVExpiryDateEdit, edeCertificateDate, domStartOfMonth);

    CONTROL(QLabel, lblBasePrice);
    CONTROL(QLabel, lblVAT);
    CONTROL(QLabel, lblNZOKPrice);
    CONTROL(QLabel, lblMaxPrice);
    CONTROL(QLabel, lblRealOverrate);
    CONTROL(QLabel, lblLastSupplierPrice);
    CONTROL(QLabel, lblArticleQLeft);
    CONTROL(QLabel, lblTotals);

    CONTROL(TGrid, dgrDeliveryItems,
            {
                {"ARTICLE_ID", "Код", 5},
                {"NZOK_CODE", "НЗОК Код", 6},
                {"ARTICLE_NAME", "Наименование", 32},
                {"PARCEL_NO", "Партида", 8},
                {"QUANTITY_VISUAL", "Кол.", 5, Aligned(Qt::AlignRight), SortedBy("QUANTITY")},
                {"MEASURE_NAME", "Мярка", 9},
                {"BUY_PRICE", "Пок. цена", 7, BuyPriceMask()},
                {"SUPPLIER_DISCOUNT", "ТО (%)", 5, "0.00"},
                {"REBATE", "Рабат (%)", 6, "0.00"},
                {"OVERRATE", "Надц. апт. (%)", 7, "0.00"},
                {"SALE_PRICE", "Прод. цена", 7, "0.00", Sum()},
                {"SHELF_ID", "Рафт", 6},
                {"IS_FOR_SALE", "Разр. за изписване", 9, CheckBox()},
                {"EXPIRATION_DATE", "Срок на годност", 8, Aligned(Qt::AlignHCenter), SortedBy("EXPIRY_DATE")},
                {"MAX_PRICE_NZOK", "Макс. цена НЗОК", 9, "0.00;;#"},
                {"TOTAL_BUY_PRICE", "Обща пок. стойност", 9, BuyPriceMask()},
            });

    ACTION(acSelectArticle, "...", "");
    ACTION(acNewArticle, "Нова стока Ctrl+F7", "Ctrl+F7");
    ACTION(acArticleInfo, "Лек. справочник", "F7");
    ACTION(acNextMeasure, "Следваща мярка", "F12");
    ACTION(acAdd, "Добави", "F5");
    ACTION(acEdit, "Редакция", "F6");
    ACTION(acDelete, "&Изтриване", "F8");
    ACTION(acConfirm, "&Потвърди", "");
    ACTION(acCancel, "&Откажи", "");
    ACTION(acFinish, "При&ключване", "");
    ACTION(acFocusGrid, "Фокусирай таблицата", "F2");
    ACTION(acSetOverrateForAllItems, "Обща ТН %", "");
    ACTION(acAllowForSale, "Разреши за изп.", "F9");
    ACTION(acBarcodeFind, "Търсене", "F4");
    ACTION(acChangeCheckedState, "Проверено", "F11");
    ACTION(acExport, "Експорт", "Ctrl+S");
    ACTION(acBarcodes, "Баркодове", "");
    ACTION(acBarcodeItem, "Печат на баркод", "");
    ACTION(acShowLastPrices, "Посл. дост/прод цени", "");
    ACTION(acCheckItemsPrice, "Провери цени", "");
    ACTION(acArticleHistory, "История", "Ctrl+Shift+F7");
    ACTION(acCheckAvailability, "Наличности", "");
    ACTION(acChangeSalePricesAsModal, "Промяна на продажни цени", "");
    ACTION(acChangeArticleSalePrices, "...", "");
    ACTION(acMenu, "Меню", "F10");
    ACTION(acGS1Barcodes, "0 / 0", "");
    ACTION(acAddGS1Barcode, "Добави баркод за верификация", "Ctrl+1");

public:
    explicit TDeliveryEditDlgForm(TDelivery& Delivery, QWidget* Owner = nullptr);

    bool Execute(); // true when the delivery has got the lines and is to be saved
    const std::optional<TRelease>& Release() const { return FRelease; }
    std::vector<TDeliveryItem> Lines() const { return FLines.Items(); } // without the line in work
    std::function<void()> OnLinesChanged;

protected:
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

private:
    // Document:
    void LayOut();
    QWidget* HeaderPanel();
    QWidget* LinePanel();
    void SetUpGrid();
    void SetUpActions();
    void FillLists();
    void ShowTotals();
    void Escape();
    bool SettleLineInWork();
    bool AcceptLines(bool AllMustBeFree);
    void acFinishExecute() { CloseWith(mrOk); }
    void acFocusGridExecute() { dgrDeliveryItems->setFocus(); }

    // Article of the line in work:
    void SetUpArticleEntry();
    bool HasArticle() const { return FArticle != nullptr; }
    void TakeArticleText(const QString& Text);
    void FindAndBeginLine(const QString& Text);
    bool TakeStrayCode(const QString& Code);
    int ChooseArticle(const QString& Search);
    void BeginLine(int ArticleID);
    void ClearLine();
    void ClearLineControls();
    void ShowArticleDetails();
    void ShowParcels();
    void FollowParcelNo(const QString& No);
    void WarnOfMissingPrices();
    void ShowMeasures(int MeasureID);
    void ShowQuantity();
    void TakeQuantity(const QString& Text);
    bool IsStickerRequired() const;
    bool CanAssignBarcodes() const;
    void acSelectArticleExecute();
    void acNewArticleExecute();
    void acNextMeasureExecute();

    // Its prices and checks:
    void SetUpPriceEntry();
    void ShowPrices();
    bool ProposePrice(int Key);
    bool CheckPriceBox(TDVEdit* Box);
    void OfferMaxSalePrice();
    bool CheckSticker();
    bool CheckLine();
    void CheckExpiry();
    void acSetOverrateForAllItemsExecute();

    // Lines:
    TDeliveryLine* CurrentLine() const { return CurrentObject(FLines, FView); }
    void ShowLines(const TDeliveryLine* Current);
    void LinesChanged(const TDeliveryLine* Current);
    bool PostLine();
    bool FollowMeasures();
    bool KeepsWhatWasTaken();
    void WriteLine(TDeliveryLine& Line);
    void OpenClickedLine(const QString& Field);
    void Rescale(TDeliveryLine& Line);
    void FollowVAT(TDeliveryLine& Line);
    void acAddExecute() { PostLine(); }
    void acConfirmExecute() { PostLine(); }
    void acCancelExecute() { ClearLine(); }
    void EditLine(TDeliveryLine& Line);
    void acEditExecute() { OpenClickedLine({}); }
    void acDeleteExecute();
    void acArticleInfoExecute();

    // Packs of lines:
    void SetUpPacks();
    void TakeScannedPack(const QString& Text);
    void UpdateVerificationButton();
    void ShowLinePacks();
    void acGS1BarcodesExecute();
    void acAddGS1BarcodeExecute();

    // Tools:
    QList<const TDeliveryLine*> ShownLines() const;
    void acAllowForSaleExecute();
    void acBarcodeFindExecute();
    void acChangeCheckedStateExecute();
    void acExportExecute();
    void acBarcodesExecute();
    void acBarcodeItemExecute();
    void acShowLastPricesExecute();
    void acCheckItemsPriceExecute();
    void acArticleHistoryExecute();
    void acCheckAvailabilityExecute() { FAvailability.Toggle(); }
    void acChangeSalePricesAsModalExecute();
    void acChangeArticleSalePricesExecute();
    void acMenuExecute();

    TDelivery& FDelivery;
    TDeliveryLines FLines;
    TObjectView FView;
    bool FLinesChanged;
    const bool FCanChangeDefaultSalePrice;
    std::optional<TRelease> FRelease;
    QString FSupplierSticker;
    QWidget* FLinePanel = nullptr;
    QWidget* FPacksButton = nullptr;
    QLabel* FOverrateLabel = nullptr;

    // Line in work:
    std::unique_ptr<TArticle> FArticle;
    TDeliveryLine* FEdited = nullptr; // null while the line is a new one
    TArticleMeasures FMeasures;
    int FQuantity = 0;
    std::optional<QVariant> FOwnExpiry; // the expiry that the line had before a known batch was typed
    TStrayScans FStray;
    bool FIsExpiryAgreed = false; // the whole batch gets this expiry
    TLinePricing FPrices;
    TEMVSDeliveryItemInfo FPacks;

    TAvailabilityCheck FAvailability{
        *acCheckAvailability, [this] {
            return FArticle ? TAskedArticle{FArticle->ID(), FArticle->CYR_NAME()} : TAskedArticle();
        }};
};
