#include "Src/sale/list/SaleListForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentLogs.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/documents/PaymentTypes.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/list/ComboBoxSelectForm.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Src/sale/Sale.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QGuiApplication>

void TSaleListForm::SetUpActions()
{
    // Rights are read each time: the list stays open all day, and meanwhile they are given and taken.
    const auto OwesReceipt = [this] {
        // Sales of other programs have no row in N18_SALE.
        const auto IsOurs = [this] { return !N18Mode || !Row("N18_SALE_ID").IsNull(); };
        return HasRow() && !HasReceipt() && IsOurs() && Row("N18_IS_STORNED").AsString() != "T" &&
               (PaymentType() != ptDeferred || FundShare() > 0);
    };
    const auto MayChangeMark = [this] {
        return !N18Mode && HasRow() && May(FRules.TicketMarkRight) &&
               (May(raChangeOlderReceiptMarks) || Row("SALE_DATE").AsDateTime().date() >= N18Date());
    };
    When(acSalesByCustomer, [this] { return HasRow(); });
    When(acPrintSaleTicket, [=, this] { // under the ordinance a sale that is paid by bank gets no receipt
        return OwesReceipt() && (!N18Mode || IsFiscalReceiptPaymentType(PaymentType(), FundShare()));
    });
    When(acRegisterVoidSale, [=, this] { return N18Mode && MayChangeSales() && OwesReceipt(); });
    When(acDelete, [this] { return MayTakeBackRow(); });
    When(acStornSale, [this] { return N18Mode && MayChangeSales() && HasRow(); });
    When(acShowStornoSales, [this] { return N18Mode && HasRow(); });
    When(acChangeTicketPrinted, MayChangeMark);
    When(acChangeSalePaymentType, MayChangeMark);
    When(acCancelNHISDispense,
         [this] { return MayChangeSales() && HasRow() && SalesListHooks.AnnulDispense; });
    When(acDeleteSaleInvoice, [this] {
        acDeleteSaleInvoice->setText(IsCashChangeAsked() ? "Пром. типа п&лащ." : "Изтр. на &фактура");
        return acDeleteSaleInvoice->isVisible() && May(raDeleteInvoices) && HasRow() &&
               (!Row("SALE_INVOICE_NO").IsNull() || IsCashChangeAsked());
    });

    acChangeTicketPrinted->setVisible(!N18Mode);
    acChangeSalePaymentType->setVisible(!N18Mode);
    acDeleteSaleInvoice->setVisible(!N18Mode && May(raDeleteInvoices));
    acShowStornoSales->setVisible(N18Mode);
    acRefresh->setToolTip("Опресняване");
    acPrintDuplicateReceipt->setToolTip("Отпечатване на дубликат на последно издаден фискален бон");
}

bool TSaleListForm::MayChangeSales() const
{
    return May(FRules.ChangeRight) && !IsN18AuditorLoggedIn;
}

bool TSaleListForm::MayTakeBackRow() const
{
    const auto MayDelete = [this] {
        return !HasReceipt() && Row("SALE_INVOICE_NO").IsNull() &&
               (May(raDeleteNonCashSales) || PaymentType() == ptCash);
    };
    return HasRow() && MayChangeSales() && (N18Mode || MayDelete());
}

// With Ctrl held, the button that deletes invoices changes the payment to cash where the sale has no invoice.
bool TSaleListForm::IsCashChangeAsked() const
{
    return QGuiApplication::queryKeyboardModifiers() & Qt::ControlModifier && HasRow() &&
           Row("SALE_INVOICE_NO").IsNull() && PaymentType() != ptCash;
}

void TSaleListForm::DeleteRow()
{
    const int ID = SaleID();
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете тази продажба?"))
        return;
    if (SaleHasInventoriedArticles(ID))
        throw EError("Тази продажба съдържа стоки, които са в режим на инвентаризация в момента. Всякакви "
                     "манипулации върху подобни стоки са забранени.");
    DeleteSaleDocument(ID);
    LoadSales(true);
}

void TSaleListForm::acSalesByCustomerExecute()
{
    TMultipleSalesByCustomerForm(Row("CUSTOMER_ID").AsInteger(), Row("SALE_DATE").AsDateTime().date(),
                                 Start(), End(), this)
        .ShowModal();
}

void TSaleListForm::acPrintSaleTicketExecute()
{
    if (!Confirm("Сигурни ли сте, че желаете да отпечатате фискален бон към продажбата?"))
        return;
    if (!N18Mode && !AppOptions->IsCashRegisterConnected())
        throw EError("Към това работно място не е свързан касов апарат. Посочете го в локалните настройки.");
    if (CheckN18DeviceConnection())
        PrintReceiptOfRow();
    LoadSales(true);
}

void TSaleListForm::acPrintDuplicateReceiptExecute()
{
    PrintLastTicketDuplicate();
}

void TSaleListForm::acRegisterVoidSaleExecute()
{
    if (VoidRow())
        ShowN18Message("Продажбата е анулирана!");
    else
        ShowN18Error("Продажбата няма уникален номер и не може да бъде анулирана.");
    LoadSales(false);
}

void TSaleListForm::acStornSaleExecute()
{
    OpenStornoOfSale(SaleID());
    LoadSales(false);
}

void TSaleListForm::acShowStornoSalesExecute()
{
    int CorrectionID = -1;
    if (GetSaleCorrectionCount(SaleID()) == 0)
        return ShowN18Message("Не са открити сторно документи към продажбата!");
    if (SelectSaleStornoDocument(SaleID(), CorrectionID) && CorrectionID > 0)
        OpenStornoOfSale(SaleID(), CorrectionID);
    LoadSales(false);
}

void TSaleListForm::acChangeTicketPrintedExecute()
{
    QString Note;
    if (AppOptions->AdvancedOptions()->DoNotEnterNoteOnTicketPrintedChange())
        Note = "Промяна от: " + AppOptions->LastLoginName();
    else if (!InputQueryDlg("Въведете забележка", "Забележка: ", Note))
        throw EError("Не можете да променяте флаг \"Отпечатан фискален бон\" без да сте въвели забележка!");
    const bool IsPrinted = !HasReceipt();
    ChangeDatabase({lkSales}, [&] {
        LogTicketPrintedChange(GetCurrentUserID(), SaleID(), Row("SALE_DOCUMENT_NO").AsInteger(),
                               Row("SALE_DATE").AsDateTime(), Row("SALE_TOTAL_DISCOUNTED").AsCurrency(), Note,
                               FRules.SaleType == stFreeSale, IsPrinted);
        ExecSQL("UPDATE SALE SET IS_TICKET_PRINTED = :MARK WHERE ID = :ID",
                {{"MARK", IsPrinted ? "T" : "F"}, {"ID", SaleID()}});
    });
    LoadSales(true);
}

void TSaleListForm::acChangeSalePaymentTypeExecute()
{
    int Type = int(PaymentType());
    const TKeyItems Types = SinglePaymentTypeItems();
    if (!TComboBoxSelectForm::Execute("Изберете тип плащане...", "Тип плащане:", Type, Types) ||
        !Confirm("Сигурни ли сте, че желаете да промените типа на плащането за продажбата?"))
        return;
    SetSalePaymentType(SaleID(), TPaymentType(Type));
    LoadSales(false);
}

void TSaleListForm::acDeleteSaleInvoiceExecute()
{
    const QVariant InvoiceNo = Row("SALE_INVOICE_NO").Value();
    const int DocumentNo = Row("SALE_DOCUMENT_NO").AsInteger();
    if (InvoiceNo.isNull()) {
        if (!Confirm(
                "Сигурни ли сте, че желаете да промените типа на плащане на избраната продажба на \"В брой\"?"))
            return;
        SetSalePaymentType(SaleID(), ptCash);
        LoadSales(false);
        ShowInfo("Типът на плащане е променен на \"В брой\"!");
    } else if (ConfirmWithCare(
                   Format("Сигурни ли сте, че желаете да изтриете фактурата %s към продажба номер %d ?",
                          {InvoiceNo.toString(), DocumentNo}))) {
        DeleteSaleInvoice(InvoiceNo, FRules.SaleType, GetCurrentUserID());
        LoadSales(false);
        ShowInfo(Format("Фактурата към продажба номер %d е изтрита!", {DocumentNo}));
    }
}

void TSaleListForm::acCancelNHISDispenseExecute()
{
    SalesListHooks.AnnulDispense(SaleID());
    LoadSales(false);
}
