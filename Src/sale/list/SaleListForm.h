#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/core/users/Rights.h"
#include "Src/counter/closing/KeysAhead.h"
#include "Src/fiscal/documents/PaymentTypes.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QMenu>

// What sets the list of one type of sale apart.
struct TSaleListRules {
    QString Caption;
    int SaleType;
    // The rights to see the list, to see the sales of others, and to change the mark of the receipt.
    int SeeRight, AllSellersRight, TicketMarkRight;
    int ChangeRight = raChangeStoredSales; // the right to void and to storno
};

// The sales of a period, with what can be done to a stored sale of any type: its receipt, its storno, its
// payment and its invoice. A list brings its grid, its query and its own actions. The query has the columns
// SALE_ID, SALE_DOCUMENT_NO, SALE_DATE, CUSTOMER_ID, SALE_INVOICE_NO, SALE_PAYMENT_TYPE_ID,
// IS_TICKET_PRINTED, SALE_TOTAL_DISCOUNTED, N18_SALE_ID and N18_IS_STORNED: "T", or "P" where the customer
// keeps a part.
class TSaleListForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStart, {}, "dd.MM.yyyy HH:mm");
    CONTROL(TDVObjectDateTimePicker, dtpEnd, TSince(dtpStart), {}, "dd.MM.yyyy HH:mm");
    CONTROL(QComboBox, cbxSaleType);
    CONTROL(QLabel, lblNoRights, "Отнето право за преглед на списъка");

public:
    ACTION(acAdd, "&Добави F5", "F5");
    ACTION(acEdit, "&Редактирай F6", "F6");
    ACTION(acDelete, "&Изтрий F8", "F8");
    ACTION(acRefresh, "Опресни F11", "F11");
    ACTION(acClose, "За&твори", "Esc"); // the menu uses the letter З
    ACTION(acSalesByCustomer, "&Клиент сума", "Shift+F9");
    ACTION(acPrintSaleTicket, "Фискален бон F3", "F3");
    ACTION(acPrintDuplicateReceipt, "Дубликат", "");
    ACTION(acRegisterVoidSale, "Анулирай продажба без бон", "Ctrl+Shift+X");
    ACTION(acStornSale, "Сторнирай", "");
    ACTION(acShowStornoSales, "Сторно документи към продажбата", "");
    ACTION(acChangeTicketPrinted, "Промени флаг \"Отпечатан фискален бон\"", "");
    ACTION(acChangeSalePaymentType, "Промени тип плащане", "");
    ACTION(acDeleteSaleInvoice, "Изтр. на &фактура", "");
    ACTION(acCancelNHISDispense, "Анулиране на отпускане по е-рецепта (НЗИС)", "");

    // Stays on the current sale. Where the period follows the clock, ResetPeriod moves it on.
    void LoadSales(bool ResetPeriod);

protected:
    TSaleListForm(TSaleListRules Rules, QWidget* Owner);

    // Filter stands beside the period; a null among the actions leaves a gap.
    void List(TGrid* Grid, const TLayoutRow& Filter, const std::vector<TAction*>& Buttons,
              const std::vector<TAction*>& Menu);

    // Selects from SALE S and N18_SALE N18S, with Conditions behind its WHERE.
    virtual QString Select(const QString& Conditions) const = 0;
    virtual void PaintRow(TGridCell& Cell) const = 0;
    // Sums up another column of the query in the footer, which leaves out what has come back.
    TColumnWord SumOfKept(const QString& Field) const;
    // The fund's part of the current sale; with one a deferred payment gets a receipt, too.
    virtual Currency FundShare() const { return 0; }
    virtual bool PrintReceiptOfRow() = 0;
    virtual bool VoidRow() = 0;
    virtual void acAddExecute() = 0;
    virtual void acEditExecute() = 0;
    virtual void acDeleteExecute() = 0;
    virtual void SellScanned(TKeyPresses Scan) = 0; // begins a direct sale with the scan

    static bool May(int Right);
    bool MayChangeSales() const;
    bool MayTakeBackRow() const; // by a storno under the ordinance, else by deleting it
    static void When(TAction* Action, std::function<bool()> Condition);
    bool IsShown() const { return !ServedGrid().isHidden(); }
    bool HasRow() const { return IsShown() && FSales->IsOpen() && !FSales->IsEmpty(); }
    TField Row(const QString& Field) const { return FSales->Field(Field); }
    int SaleID() const { return Row("SALE_ID").AsInteger(); }
    TPaymentType PaymentType() const { return TPaymentType(Row("SALE_PAYMENT_TYPE_ID").AsInteger()); }
    bool HasReceipt() const { return Row("IS_TICKET_PRINTED").AsString() == "T"; }
    TQuery& Sales() const { return *FSales; }
    QDateTime Start() const;
    QDateTime End() const;                      // covers the last minute to its end
    void ShowNewestSale(bool IsEntered = true); // called after an editor; without a new sale the row stays
    void DeleteRow(); // asks first, and refuses when other documents depend on the sale

    void DoAfterShow() override;
    void OpenRow() override { acEdit->Execute(); }
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void SetDefaultPeriod();
    void FocusList();
    void SetUpActions();
    bool IsCashChangeAsked() const;

    void acRefreshExecute()
    {
        LoadSales(false);
        FocusList();
    }
    void acCloseExecute() { CloseWith(mrCancel); }

    // SaleListForm_Actions.cpp
    void acSalesByCustomerExecute();
    void acPrintSaleTicketExecute();
    void acPrintDuplicateReceiptExecute();
    void acRegisterVoidSaleExecute();
    void acStornSaleExecute();
    void acShowStornoSalesExecute();
    void acChangeTicketPrintedExecute();
    void acChangeSalePaymentTypeExecute();
    void acDeleteSaleInvoiceExecute();
    void acCancelNHISDispenseExecute();

    const TSaleListRules FRules;
    const bool FMaySee;
    const std::unique_ptr<TQuery> FSales;
    QMenu mnuSales;
    QWidget* panTop = nullptr;
    TScanWatch FScanner;
    QDate FToday; // the day on which the period was last set
};

// The colour by which a sale of controlled drugs or to a veteran is known in lists; invalid for others.
QColor SaleKindColour(int DrugTypeID, bool IsVeteranSale);
