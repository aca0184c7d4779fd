#include "Src/deliveries/payments/PaymentForm.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/values/Rounding.h"
#include "Platform/forms/Guard.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/ComingBack.h"
#include "Src/shared-ui/forms/Today.h"
#include "Src/shared-ui/lists/QueryPickList.h"

namespace {

class TPaymentTypeDialog : public TDVDialog {
public:
    PARAMETER(int, PaymentTypeID, "Тип :", 1, FillKeyedListsFromQuery(SelectPaymentTypes, "ID", "NAME"));

    TPaymentTypeDialog() : TDVDialog("Тип на плащането") {}
};

} // namespace

TPaymentForm::TPaymentForm(const TPayment& Payment, bool IsConsignment, QWidget* Owner)
    : TGridForm("Плащания към доставчиците", Owner),
      FSupplierID(Payment.SupplierID),
      FDocuments(
          OpenSupplierDocuments(Payment.SupplierID, Payment.StartDate, Payment.EndDate, IsConsignment)),
      FPayments({{"ID", TFieldType::Integer},
                 {"PAYMENT_DATE", TFieldType::Date},
                 {"AMOUNT", TFieldType::Currency},
                 {"PAYMENT_TYPE_ID", TFieldType::Integer}})
{
    edPayAmount->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    QWidget* Below = Beside(
        {{{"Дата:", dtpPayDate}, {"Сума:", edPayAmount}, {"Плащ:", cbPaymentTypeID}}, {{dgrPayments}}});
    Below->setMaximumHeight(fontMetrics().height() * 11);
    Lay({{lblSupplier}, {dgrDocuments}, {Below}, {acPay, acChangePaymentType, acDelete, acClose}});
    IgnoreSecondClick(*acPay);
    lblSupplier->setText(
        Format("%s, от %s до %s%s",
               {Payment.SupplierID == AllProducers ? "Компенсации от производители"
                                                   : GetSupplierName(Payment.SupplierID),
                FormatDateTime("dd.mm.yyyy", Payment.StartDate),
                FormatDateTime("dd.mm.yyyy", Payment.EndDate), IsConsignment ? ", консигнация" : ""}));
    for (const TKeyItem& Type : FillKeyedListsFromQuery(SelectPaymentTypes, "ID", "NAME"))
        cbPaymentTypeID->AddKeyItem(Type.Text, Type.Key);
    ShowToday({dtpPayDate});

    for (const TGridColumn& Column : TGridColumns(dgrDocuments->Columns())) // keeps each type together
        dgrDocuments->Change(Column.Field, SortedBy("DOCUMENT_TYPE_ID, ORIG_DOCUMENT_ID, " + Column.Field));
    dgrDocuments->Change("DEL_PAYMENT_TYPE_ID", QueryPickList(SelectPaymentTypes));
    dgrDocuments->SetDataSet(FDocuments.get());
    dgrDocuments->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrDocuments->addActions({acPay, acDelete});
    ServeGrid(dgrDocuments);
    connect(dgrDocuments, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field == "DEL_PAYMENT_TYPE_ID")
            acChangePaymentType->Execute();
    });
    for (const auto Moved : {&TDataSet::Scrolled, &TDataSet::Opened, &TDataSet::Rearranged})
        connect(FDocuments.get(), Moved, this, [this] { Guarded([this] { ShowDocument(); }); });

    FPayments.Open();
    dgrPayments->Change("PAYMENT_TYPE_ID", QueryPickList(SelectPaymentTypes));
    dgrPayments->SetDataSet(&FPayments);
    FormStore.Keep({dgrPayments});
    FPayments.BeforePost = [this] {
        if (FPayments["PAYMENT_TYPE_ID"].IsNull())
            throw EError("Моля, изберете начин на плащане!");
        ChangePaymentType(FPayments["ID"].AsInteger(),
                          TDeliveryPaymentType(FPayments["PAYMENT_TYPE_ID"].AsInteger()));
    };

    EnableWhen({acPay},
               [this] { return !FDocuments->IsEmpty() && (*FDocuments)["NOT_PAID"].AsCurrency() != 0; });
    EnableWhen({acDelete}, [this] { return !FPayments.IsEmpty(); });
    EnableWhen({acChangePaymentType}, [this] { return MayChangePaymentType(); });
    OnComingBack(*this, [this] { DatabaseChanged(); });
    ShowDocument();
    dgrDocuments->setFocus();
}

void TPaymentForm::ShowDocument()
{
    FPayments.CheckBrowse();
    FPayments.Clear();
    if (!FDocuments->IsOpen() || FDocuments->IsEmpty())
        return edPayAmount->SetValue({});
    TQuery& Document = *FDocuments;
    const auto Rows =
        OpenQuery("SELECT * FROM SP_GET_DOC_PAYMENT_DETAILS (:ID, :TYPE) ORDER BY PAYMENT_DATE, ID",
                  {{"ID", Document["DOCUMENT_ID"].Value()}, {"TYPE", Document["DOCUMENT_TYPE_ID"].Value()}});
    const auto Writes = std::exchange(FPayments.BeforePost, {});
    FPayments.CopyFrom(*Rows);
    FPayments.BeforePost = Writes;
    FPayments.First();
    edPayAmount->SetValue(Document["NOT_PAID"].AsCurrency().ToDouble());
    cbPaymentTypeID->setCurrentIndex(
        qMax(0, cbPaymentTypeID->findData(Document["DEL_PAYMENT_TYPE_ID"].AsInteger())));
}

void TPaymentForm::Reread()
{
    FDocuments->Refresh();
    ShowDocument();
}

// Reads the list anew, but not while the user is entering a payment.
void TPaymentForm::DatabaseChanged()
{
    if (dgrDocuments->hasFocus())
        Reread();
}

bool TPaymentForm::CloseQuery(int& Result)
{
    FPayments.CheckBrowse();
    return TGridForm::CloseQuery(Result);
}

bool TPaymentForm::MayChangePaymentType() const
{
    return !FDocuments->IsEmpty() && HasRight(raEditDeliveries) &&
           HasRight((*FDocuments)["DEL_TYPE_ID"].AsInteger() == 2 ? raFundReceipts : raReceipts);
}

// What is still owed for the current document, which another workstation may have paid or deleted. Null when
// it is gone.
QVariant TPaymentForm::OwedNow()
{
    TQuery& Document = *FDocuments;
    return GetQueryValue(R"(SELECT NOT_PAID
                            FROM SP_DELIVERY_DOCS_PAYMENT (:DAY_OF, :DAY_OF, :SUPPLIER)
                            WHERE DOCUMENT_ID = :ID AND DOCUMENT_TYPE_ID = :TYPE)",
                         {{"DAY_OF", Document["DOCUMENT_DATE"].Value()},
                          {"SUPPLIER", FSupplierID},
                          {"ID", Document["DOCUMENT_ID"].Value()},
                          {"TYPE", Document["DOCUMENT_TYPE_ID"].Value()}});
}

void TPaymentForm::acPayExecute()
{
    TQuery& Document = *FDocuments;
    const Currency Unpaid = Document["NOT_PAID"].AsCurrency();
    const Currency Amount = RoundCurrencyTo2(rmHalfUp, Currency(edPayAmount->Value().toDouble()));
    if (Amount.IsZero() || (Amount < 0) != (Unpaid < 0)) {
        edPayAmount->SetValue(Unpaid.ToDouble());
        edPayAmount->setFocus(Qt::TabFocusReason);
        throw EError("Невалидна сума за плащане!");
    }
    if (dtpPayDate->date() < Document["DOCUMENT_DATE"].AsDate()) {
        dtpPayDate->setFocus();
        throw EError("Посочената дата на плащане е по-ранна от датата на фактурата.");
    }
    bool IsPaid = false;
    ChangeDatabase({lkStock}, [&] {
        const QVariant Owed = OwedNow();
        IsPaid = !Owed.isNull() && Owed.value<Currency>() == Unpaid;
        if (IsPaid)
            AddPayment(Document["DOCUMENT_ID"].AsInteger(), Document["DOCUMENT_TYPE_ID"].AsInteger(),
                       TDeliveryPaymentType(cbPaymentTypeID->KeyValue()), dtpPayDate->date(), Amount);
    });
    Reread();
    dgrDocuments->setFocus();
    if (!IsPaid)
        throw EError("Документът междувременно е платен, променен или изтрит от друго работно място.\r\n"
                     "Нищо не е записано. Вижте какво се дължи сега.");
}

void TPaymentForm::acChangePaymentTypeExecute()
{
    TQuery& Document = *FDocuments;
    const int ID = Document["DOCUMENT_ID"].AsInteger(), Type = Document["DOCUMENT_TYPE_ID"].AsInteger();
    TPaymentTypeDialog Dialog;
    Dialog.PaymentTypeID = Document["DEL_PAYMENT_TYPE_ID"].AsInteger();
    if (!Dialog.Execute() || Dialog.PaymentTypeID() <= 0)
        return;
    ChangeDocumentPaymentType(ID, Type, TDeliveryPaymentType(Dialog.PaymentTypeID()));
    Reread();
}

void TPaymentForm::acDeleteExecute()
{
    if (!ConfirmWithCare(Format("Сигурни ли сте, че желаете да изтриете плащането от %s за %.2f лв.?",
                                {FormatDateTime("dd.mm.yyyy", FPayments["PAYMENT_DATE"].AsDateTime()),
                                 FPayments["AMOUNT"].AsCurrency()})))
        return;
    DeletePayment(FPayments["ID"].AsInteger());
    Reread();
}
