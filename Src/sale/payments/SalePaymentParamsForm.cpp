#include "Src/sale/payments/SalePaymentParamsForm.h"

#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"

TSalePaymentParamsForm::TSalePaymentParamsForm(const QString& Caption, QWidget* Owner)
    : TTVNForm(Caption, Owner)
{
    QDate First, Today;
    GetMonthToDatePeriod(First, Today);
    dtpStartDate->SetValue(First.startOfDay());
    dtpEndDate->LooksAhead = true; // to what falls due
    dtpEndDate->SetValue(Today.addYears(1).startOfDay());
    connect(dtpStartDate, &QDateTimeEdit::editingFinished, this,
            [this] { dtpEndDate->setDate(std::max(dtpStartDate->date(), dtpEndDate->date())); });
    connect(dtpEndDate, &QDateTimeEdit::editingFinished, this,
            [this] { dtpStartDate->setDate(std::min(dtpStartDate->date(), dtpEndDate->date())); });

    lblCustomer->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 40);
    edCustomer->setMaxLength(100);
    edCustomer->setProperty(TakesCodes, true);
    edCustomer->setToolTip(TypedCustomerHint);
    edCustomer->OnValueChanged = [this](const QVariant&, const QVariant& Typed) {
        TCustomer Customer;
        if (!Typed.toString().trimmed().isEmpty())
            Customer.LoadByIDBarcodeOrName(Typed.toString());
        ShowCustomer(Customer);
    };
    ShowCustomer(TCustomer());

    Lay({{"Клиент:", edCustomer, acSelectCustomer},
         {"", lblCustomer},
         {"От дата:", dtpStartDate},
         {"До дата:", dtpEndDate},
         {acOk, acCancel}});
}

void TSalePaymentParamsForm::ShowCustomer(const TCustomer& Customer)
{
    FCustomerID = Customer.ID();
    edCustomer->SetValue(FCustomerID < 0 ? QVariant() : QString::number(FCustomerID));
    lblCustomer->setText(FCustomerID < 0 ? "Изберете клиент" : Customer.Name());
    lblCustomer->setToolTip(lblCustomer->text());
}

void TSalePaymentParamsForm::acSelectCustomerExecute()
{
    int ID = FCustomerID;
    if (TCustomer Customer; SelectClientByEGN(ID) && Customer.Load(ID)) {
        ShowCustomer(Customer);
        dtpStartDate->setFocus();
    }
}

void TSalePaymentParamsForm::acOkExecute()
{
    if (FCustomerID >= 0)
        return CloseWith(mrOk);
    ShowError("Не е въведен клиент!");
    edCustomer->setFocus();
}
