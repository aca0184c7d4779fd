#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/counter/people/PatientField.h"
#include "Src/counter/saving/AutoRecover.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/sale/editor/VeteranChecks.h"
#include "Src/sale/entry/EntryRules.h"
#include "Src/sale/entry/SaleLinesGrid.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/Sale.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QMenu>
#include <QTabWidget>

class QBoxLayout;
class TArticleNotes;
class TCustomerPanel;
class TDoctorField;
class TEntryRow;
class TInvoicePanel;
class TPharmacistField;

// What sets one editor of a TSale apart from the others. The editor they share goes by these rules; only add-ons
// ask for the kind.
struct TSaleEditorRules {
    ESaleKind Kind;
    QString Caption;
    QString RecoveryFileName;
    std::function<TPersonRules(TCustomer& Customer)> Customer; // how the customer is found
    std::function<void(TSale& Sale)> CustomerBrings;           // what he brings beside his discounts
    // Whether everybody may move the sale's date between these days. The right 1011 allows any change.
    std::function<bool(QDate From, QDate To)> IsFreeDateChange;

    std::function<TSaleLinesGrid*(TSale& Sale)> LinesGrid = [](TSale& Sale) {
        return new TSaleLinesGrid(Sale);
    };
    std::function<bool(int& ID)> FirstCustomer = {};  // chooses the buyer before the window shows
    bool AsksPaymentType = true;                      // asks on confirming, where the workstation is set so
    EEarlierSales EarlierSales = EEarlierSales::Free; // sales of the customer whose goods can be taken again

    TEntryRules Entry = {};
    // What a doctor brings beside the prescription's number.
    std::function<void(TSale& Sale)> DoctorBrings = [](TSale&) {};
    std::function<QWidget*(TSale& Sale)> CustomerPapers = [](TSale&) {
        return nullptr;
    }; // shown in place of the customer's details
    // Shown under the prescription's number and date.
    std::function<QWidget*(TSale& Sale)> PrescriptionPapers = {};
    std::function<bool(const TSale& Sale)> Check = CheckVeteranSale; // the last check before saving
    bool StartsOnCustomerPage = false;
    bool LimitsDiscount = true; // limits the discount of the whole sale by what the goods have cost
    // The choice of the discount's method, a discount from a sum, offers of articles, the pro forma invoice.
    bool HasSellingAids = true;
};

// The window of a sale that is entered line by line: the header on top, a page for the goods and one for the
// customer and his papers, the actions on the right, and below all the sum. It is made for one sale:
//
//     TSaleEditDlgForm Editor;
//     Editor.LoadSale(ID); // or LoadAutoRecover; neither for a new sale
//     if (Editor.Execute()) ...
//
// Whatever changes the sale ends in Refresh, which shows it and settles what may be done next.
class TSaleEditorForm : public TTVNForm, public TSaleHost {
    Q_OBJECT

protected:
    TSale FSale; // declared before the controls that show it
    QMenu mnuPrint;

private:
    const TSaleEditorRules FRules;

    CONTROL(QLabel, lblSaleNum);
    CONTROL(TDVObjectDateTimePicker, dtpSaleDate);
    CONTROL(TDVObjectEdit, edTotalDiscount, "Discount", "0.##");
    CONTROL(TDVObjectComboBox, cbxDiscountMethod, {}, {{"Търговски", 0}, {"Матем.", 1}});
    CONTROL(TDVObjectComboBox, cbxPaymentType);
    CONTROL(TDVEdit, edPaymentAfter, etInteger);
    CONTROL(QTabWidget, pcSale);
    TSaleLinesGrid* const dgrSaleItems = TakeControl("dgrSaleItems", FRules.LinesGrid(FSale));
    CONTROL(TDVObjectEdit, edPrescriptionNo, "PrescriptionNo", "#");
    CONTROL(TDVObjectDateTimePicker, dtpPrescriptionDate, "PrescriptionDate");
    CONTROL(TDVObjectEdit, edPatientAge, "PatientAge", "#.##");
    CONTROL(TDVObjectEdit, edSaleRemark, "Remark");
    CONTROL(QCheckBox, cbPrintTicket, "Фиск. бон F3");
    CONTROL(QCheckBox, cbAdditionalDiscount, "доп. ТО %");
    CONTROL(QLabel, lblPromDiscount);
    CONTROL(QLabel, lblItemsCount);
    CONTROL(QLabel, lblCustomer);
    CONTROL(QLabel, pnlBlackText);
    CONTROL(QLabel, lblRedText);
    CONTROL(QLabel, lblKeys);

    ACTION(acAdd, "Добави F5", "F5");
    ACTION(acEdit, "Редактирай F6", "F6");
    ACTION(acDelete, "&Изтрий F8", "F8");
    ACTION(acDrugReference, "Лек. справ. F7", "F7");
    ACTION(acNextPage, "Клиент / стоки", "F2");
    ACTION(acShowLots, "Отстъпка", "F4");
    ACTION(acNextMeasure, "Мярка", "F12");
    ACTION(acShowResto, "Ресто", "F10");
    ACTION(acFinishWithTicket, "Бон и край", "F3");
    ACTION(acFinish, "Край", "Ctrl+Return");
    ACTION(acEscape, "Отказ", "Esc");
    ACTION(acClose, "&Приключи", "");
    ACTION(acMainMenu, "Главно &меню", "");

    ACTION(acMixedPayments, "&Смесено пл.", "");
    ACTION(acChangeAdditionalDiscountState, "Допълнителна ТО", "Ctrl+Shift+F4");
    ACTION(acDiscountSumToDiscount, "Преобразуване на сума в %ТО", "Ctrl+Shift+P");
    ACTION(acSetPosTOToBuyPrice, "ТО% - пок.цени", "");

    ACTION(acTransfer, "Прехвърляне на количества от склад НЗОК", "Ctrl+Shift+M");
    ACTION(acTargetArticles, "Стоки с таргет", "");
    ACTION(acShowExpiringArticles, "Стоки с изтичащ срок на годност", "");
    ACTION(acSelectCustomerPrevSaleData, "Стоки от предишна рецепта", "Ctrl+Ins");

    ACTION(acShowPrintMenu, "Пе&чат", "");
    ACTION(acPrintPreview, "На екран", "");
    ACTION(acPrintProforma, "Проформа", "");
    ACTION(acSticker, "Сти&кери", "");
    ACTION(acExportToFile, "&Експорт", "");
    ACTION(acSetInvoiceRemark, "&Забележка", "");
    ACTION(acTest, "Суми", "Ctrl+Shift+Alt+U");

public:
    ~TSaleEditorForm() override;

    void LoadSale(int ID);
    void LoadAutoRecover();
    void SetSource(std::unique_ptr<TSaleSource> Source) { FSource = std::move(Source); }
    bool Execute(); // true when there is a complete sale

    const TSale& Sale() const { return FSale; }
    TEnteredSale Outcome(bool IsConfirmed) const
    {
        return {IsConfirmed, FSale.Doctor.ID() >= 0 ? FSale.PrescriptionNo() : 0};
    }

    ESaleKind Kind() const override { return FRules.Kind; }
    TForm& Window() override { return *this; }
    TSaleDocument& Document() override { return FSale; }
    TSaleSource* Source() const override { return FSource.get(); }
    bool IsEditable() const override;
    TSaleLine* WorkingLine() override;
    TSaleLine* CurrentLine() override;
    void Offer(EOfferPlace Place, TAction* Action) override;
    void AddLineWidget(const TLineWidgetMaker& Make) override;
    void AddLineColumn(const TGridColumn& Column, const std::function<void()>& DoubleClicked) override;
    void AddPage(const QString& Title, QWidget* Page) override;
    void ShowPage(QWidget* Page, bool Visible) override;
    void SetCustomer(int ID) override;
    void SetDoctor(int ID) override;
    void ImportLines(const QList<TImportedLine>& Lines) override;
    void FocusField(const QString& Property) override;
    void Refresh() override;

protected:
    TSaleEditorForm(TSaleEditorRules Rules, QWidget* Owner);

    virtual void Opened() {} // the window shows and works: a kind may fill the sale, or give it up
    virtual void TakeEarlierSale(int SaleID); // its goods are sold once more
    void EnterArticle(int ArticleID);         // as if the user had typed it

    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

private:
    enum TPageIndex { GoodsPage, CustomerPage };
    struct TRights {
        bool TotalDiscount, SaleDate, AnyDate, LineDiscounts, Customers, StoredSales;
    };

    // SaleEditorForm.cpp: opening, and what may be done
    static TRights ReadRights();
    void TakeStoredSale();
    bool BeginWithCustomer();
    void ApplyN18Mode();
    void ShowGoods(); // shows all that a scan can change
    void ShowState();
    bool MayTickReceipt() const;
    bool IsOnGoods() const { return pcSale->currentIndex() == GoodsPage; }
    void GoToPage(int Index);

    // SaleEditorForm_Layout.cpp
    void LayOut();
    QWidget* MakeHeader();
    QWidget* MakeCustomerPage();
    QLayout* MakeButtons();
    QWidget* MakeFooter();
    void ShowKeys();

    // SaleEditorForm_Actions.cpp: lines and keys
    void SetUpActions();
    bool LeadScanToArticle(QKeyEvent& Key);
    bool TakeStrayCode(const QString& Code);
    void Finish(bool WithTicket, bool AsTexts = false);
    void acAddExecute();
    void acEditExecute();
    void acDeleteExecute();
    void acDrugReferenceExecute();
    void acNextPageExecute();
    void acShowLotsExecute();
    void acNextMeasureExecute();
    void acFinishWithTicketExecute() { Finish(true); }
    void acFinishExecute() { Finish(false); }
    void acEscapeExecute();
    void acCloseExecute();
    void acMainMenuExecute();

    // SaleEditorForm_People.cpp
    void SetUpPeople();
    void CustomerChanged();
    void ApplyReceiptRule();
    void ApplyCustomerDiscounts();
    void DoctorChanged();
    void CheckPrescriptionNo();

    // SaleEditorForm_Money.cpp
    void SetUpMoney();
    void ShowMoney();
    bool IsPaymentOpen() const; // stays true when points were taken off, which closes the lines
    bool IsMoneyEditable() const;
    void SetPaymentType(TPaymentType Type);
    void SetPaymentDelay(int Days);
    void SetSaleDate(QDate Date);
    void SetAdditionalDiscount(bool Given);
    bool SplitPayment(); // false when the user gave it up
    void acShowRestoExecute();
    void acMixedPaymentsExecute();
    void acChangeAdditionalDiscountStateExecute() { cbAdditionalDiscount->click(); }
    void acDiscountSumToDiscountExecute();
    void acSetPosTOToBuyPriceExecute();

    // SaleEditorForm_Closing.cpp
    TClosingSteps ClosingSteps();
    bool CheckSale();
    bool ConfirmPaymentType();
    bool CheckMixedPayments();
    bool CheckArticlesNotLocked();
    bool WantsReceipt();
    void FocusInvoiceData();
    bool MayPrintInvoice();
    bool PrintWantedInvoice();
    void WriteRecovery(TDVWriter& Writer) const;
    void ReadRecovery(TDVReader& Reader);

    // SaleEditorForm_Imports.cpp
    void acTransferExecute();
    void acTargetArticlesExecute();
    void acShowExpiringArticlesExecute();
    void acSelectCustomerPrevSaleDataExecute();

    // SaleEditorForm_Prints.cpp
    void Print(bool IsProforma);
    void acShowPrintMenuExecute();
    void acPrintPreviewExecute() { Print(false); }
    void acPrintProformaExecute() { Print(true); }
    void acStickerExecute();
    void acExportToFileExecute();
    void acSetInvoiceRemarkExecute();
    void acTestExecute();

    const TRights FMay = ReadRights();
    std::unique_ptr<TSaleSource> FSource;
    TSaleAddOns FAddOns;
    TSaleClosing FClosing{*this, FAddOns, ClosingSteps()};
    TAutoRecover FRecovery;
    TStrayScans FStray;

    TArticleNotes* FNotes;
    TEntryRow* FEntry;
    TCustomerPanel* panCustomerDetails;
    TDoctorField* FDoctor;
    TPharmacistField* FPharmacist;
    TInvoicePanel* panInvoice;
    TInvoiceOffer FInvoiceOffer;
    QWidget* panTop = nullptr;
    QWidget* panPrescriptionInfo = nullptr;
    QBoxLayout* FOfferedButtons = nullptr;
    QMenu mnuSaleItems;
    QHash<QString, std::function<void()>> FColumnClicks; // of add-ons, by column

    bool FIsBegun = false;         // the sale was loaded or recovered
    bool FMayChangeStored = false; // whether the user might change the stored sale when it was opened
    bool FCanPrintTicket = false;  // the user may tick the receipt's box
    bool FWantsTexts = false;      // in place of a fiscal receipt
    bool FHasCustomerPayments = false;
    bool FWasChanged = false; // the sale was changed since it was opened
    QDate FInitialSaleDate;
};
