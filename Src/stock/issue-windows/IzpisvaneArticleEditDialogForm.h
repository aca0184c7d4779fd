#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/lists/GridScan.h"
#include "Src/stock/issues/IssueRows.h"
#include "Src/verification/windows/PackStatus.h"

#include <QCheckBox>

struct TPharmacyOrderInvCorInfo;

// The editor of an issue document, with a row for each article. The window closes with OK when the document
// is saved, and stays with all its entries when that fails. With an order of the chain, the chain's service
// gets the lots instead.
class TIzpisvaneArticleEditDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrArticles,
            {
                {"ARTICLE_ID", "Код", 7},
                {"NZOK_CODE", "НЗОК код", 9},
                {"ARTICLE_NAME", "Наименование", 32, Count("0 стоки|1 стока")},
                {"GIVEN_QUANTITY_VISUAL", "Количество", 10, Aligned(Qt::AlignRight),
                 SortedBy("GIVEN_QUANTITY")},
                {"MEASURE_NAME_PACK", "Мярка", 6},
                {"BUY_PRICE_NO_VAT", "По покупни цени|Без ДДС", 9, "0.00", Sum()},
                {"VAT", "По покупни цени|ДДС", 8, "0.00", Sum()},
                {"BUY_PRICE", "По покупни цени|Общо", 9, "0.00", Sum()},
                {"SALE_PRICE", "По прод.|цени", 9, "0.00", Sum()},
                {"EMVS_BARCODES_STATUS", "Верификация|Статус", 6, PackStatusPictures()},
                {"EMVS_BARCODES_INFO", "Верификация|Опак.", 7},
            });
    CONTROL(QCheckBox, cbPrintInvoice, "Отпеч. фактура (F3)");
    CONTROL(QCheckBox, cbEMVSVerify, "Верифицирай");
    CONTROL(QLabel, panLoyaltyInfo);

    ACTION(acAdd, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acAddGS1Barcode, "Баркод", "Ctrl+1");
    ACTION(acExport, "&Експорт", "");
    ACTION(acPrint, "Разпечатай", "Ctrl+P");
    ACTION(acPrintPackingList, "Оп. лист", "");
    ACTION(acMenu, "&Меню", "");
    ACTION(acPaymentInfo, "Данни пл&ащане", "");
    ACTION(acLoyaltyInvCorRemark, "&Коментар", "");
    ACTION(acTransferToSale, "К&ъм продажба", "");
    ACTION(acToggleInvoice, "Отпеч. фактура", "F3");
    ACTION(acDeleteInvoice, "Изтр. на фактура", "");
    ACTION(acClose, "&Приключи", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TIzpisvaneArticleEditDialogForm(TIzpisvane& Document, TPharmacyOrderInvCorInfo* Order = nullptr,
                                             QWidget* Owner = nullptr);

    TIssueRows Rows; // in the order that the user chose
    std::function<void()> OnChanged;

protected:
    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

private:
    void SetUpActions();
    void SetUpPacks();
    void ShowDocument(int ArticleID = -1);
    TIzpisvaneArticle& CurrentArticle();
    bool MayChangeLines() const;
    bool SelectArticleToIssue(int& ID) const;
    void AddScanned(const QString& Code);
    void EditLots(int ArticleID);
    void EditInvoiceData();

    bool VerifiesPacks() const;
    bool WantsToScanMore() const;
    bool PrepareInvoice();
    bool SaveDocument();
    bool SendEMVSOperations();
    bool SendToChain();

    void acAddExecute();
    void acEditExecute() { EditLots(CurrentArticle().ArticleID); }
    void acDeleteExecute();
    void acAddGS1BarcodeExecute();
    void acExportExecute();
    void acPrintExecute() { Rows.Print(); }
    void acPrintPackingListExecute();
    void acMenuExecute();
    void acPaymentInfoExecute();
    void acLoyaltyInvCorRemarkExecute();
    void acTransferToSaleExecute();
    void acToggleInvoiceExecute() { cbPrintInvoice->click(); }
    void acDeleteInvoiceExecute();
    void acCloseExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TIzpisvane& FDocument;
    TPharmacyOrderInvCorInfo* const FOrder;
    TGridScan FScan{*dgrArticles};
    QStringList FImportLog; // shown when the window appears
    bool FReadOnly = false;
    bool FPacksScanned = false; // packs were scanned and are not saved yet
    bool FReopened = false;     // the document is saved, and the user has stayed for its packs
};
