#include "Src/deliveries/receipt/DeliveryParamsDlg.h"

#include "Platform/forms/FormPart.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/nomenclatures/lookups/MasterData.h"

TDeliveryParamsDlgForm::TDeliveryParamsDlgForm(TDelivery& Delivery, QWidget* Owner)
    : TTVNForm({}, Owner), FDelivery(Delivery)
{
    Lay({
        {"Складова разписка № :", lblDelNo},
        {"Скл. разписка дата :", dtpDelDate},
        {"Доставчик :", edSupplier, SideButton(acSupplierLookup)},
        {"", lblSupplierName},
        {"Фактура № :", edInvoiceNo},
        {"Фактура дата :", dtpInvoiceDate},
        {"ТО за доставката :", edSupplierDiscount, "%"},
        {cbIsTaxed},
        {cbIsRebate},
        {cbSpecialForm},
        {"Специален формуляр № :", edSpecialFormNo},
        {"Специален формуляр дата :", dtpSpecialFormDate},
        {acOK, acCancel},
    });
    const std::pair<TDVEdit*, int> Lengths[] = {{edSupplier, 9},
                                                {edInvoiceNo, qMax(10, int(Delivery.INVOICE_NO().size()))},
                                                {edSupplierDiscount, 9},
                                                {edSpecialFormNo, 10}};
    for (const auto& [Box, Length] : Lengths) {
        Box->setMaxLength(Length);
        Box->setFixedWidth(fontMetrics().horizontalAdvance('0') * 16);
    }
    lblSupplierName->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 36);
    acSupplierLookup->setToolTip("Избор на доставчик");
    cbIsRebate->setToolTip(
        "Сложете отметка когато в доставката има рабат (вместо отстъпка).\n   Тогава програмата натрупва дължимия рабат от доставчика и\n"
        "   го показва в справка \"Дневник на Покупки - Рабат\".\n\nСАМИЯТ РАБАТ СЕ ВКАРВА ПО ДРУГ НАЧИН.\n"
        "   Когато Покупната цена е 0 лв. се приема, че това е въведен рабат.");
    FormStore.StoredProps = sfpLeft | sfpTop;

    edSupplier->OnValueChanged = [this](const QVariant&, const QVariant& Text) {
        const QString Typed = Text.toString().trimmed().toUpper();
        TakeSupplier(FindSupplierByNumberOrSticker(Typed, FDelivery.IsNZOK()));
        if (!FSupplier && !Typed.isEmpty())
            lblSupplierName->setText(Format("Няма доставчик \"%s\"%s. Изберете с F1.",
                                            {Typed, FDelivery.IsNZOK() ? " със стикер" : ""}));
    };
    for (QWidget* Part : QList<QWidget*>{edSpecialFormNo, dtpSpecialFormDate}) {
        Part->setEnabled(false);
        connect(cbSpecialForm, &QCheckBox::toggled, Part, &QWidget::setEnabled);
    }
    // OK is open to text that is still being typed: it may yet name a supplier.
    acOK->OnUpdate = [this] { acOK->setEnabled(FSupplier || edSupplier->isModified()); };
    InitForm();
    edSupplier->setFocus();
    edSupplier->selectAll();
}

void TDeliveryParamsDlgForm::InitForm()
{
    lblDelNo->setText(QString::number(FDelivery.DOCUMENT_NO()));
    dtpDelDate->SetValue(FDelivery.DEL_DATE());
    dtpDelDate->setEnabled(UserHasRight(GetCurrentUserID(), raChangeSaleDate));
    if (!UserHasRight(GetCurrentUserID(), raPostdateSales))
        dtpDelDate->setMaximumDate(FDelivery.DEL_DATE().date());
    edInvoiceNo->SetValue(FDelivery.INVOICE_NO());
    dtpInvoiceDate->SetValue(FDelivery.INVOICE_DATE().startOfDay());
    edSupplierDiscount->SetValue(FDelivery.SUPPLIER_DISCOUNT());
    cbIsTaxed->setChecked(FDelivery.IS_TAXED());
    cbIsRebate->setChecked(FDelivery.IS_REBATE());
    cbSpecialForm->setChecked(!FDelivery.SPECIAL_FORM_NO().isNull());
    edSpecialFormNo->SetValue(FDelivery.SPECIAL_FORM_NO().toString());
    dtpSpecialFormDate->SetValue(
        (FDelivery.SPECIAL_FORM_DATE().isValid() ? FDelivery.SPECIAL_FORM_DATE() : N18Date()).startOfDay());
    for (TDVCheck* Box : {cbIsRebate, cbSpecialForm})
        Box->setEnabled(FDelivery.DeliveryKind() != dkConsignment);
    if (FDelivery.SUPPLIER_ID() != -1)
        FSupplier = {FDelivery.SUPPLIER_ID(), FDelivery.SupplierName, FDelivery.IS_TAXED()};
    ShowSupplier();
}

void TDeliveryParamsDlgForm::TakeSupplier(const std::optional<TFoundSupplier>& Supplier)
{
    constexpr int CodeTransfers = -100; // the only reserved supplier that has deliveries
    FSupplier = Supplier && (Supplier->ID > 0 || Supplier->ID == CodeTransfers) ? Supplier : std::nullopt;
    cbIsTaxed->setChecked(FSupplier && FSupplier->IsTaxRegistered);
    ShowSupplier();
}

void TDeliveryParamsDlgForm::ShowSupplier()
{
    edSupplier->SetValue(FSupplier ? QString::number(FSupplier->ID) : QString());
    lblSupplierName->setText(FSupplier ? FSupplier->Name : "Въведете стикер или код на доставчик");
    const bool IsInternal =
        FSupplier && FDelivery.DeliveryKind() == dkFreeSale && IsSupplierOwnCompany(FSupplier->ID);
    setWindowTitle(IsInternal ? "Вътрешно заприходяване" : DeliveryCaption(FDelivery.DeliveryKind()));
}

bool TDeliveryParamsDlgForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.key() != Qt::Key_F1 || focusWidget() != edSupplier)
        return false;
    acSupplierLookup->Execute();
    return true;
}

void TDeliveryParamsDlgForm::acSupplierLookupExecute()
{
    if (const auto Supplier = PickSupplier(FSupplier ? FSupplier->ID : -1, FDelivery.IsNZOK())) {
        TakeSupplier(Supplier);
        edSupplier->CommitEntry();
        edInvoiceNo->setFocus();
    }
}

void TDeliveryParamsDlgForm::acOKExecute()
{
    const auto Refuse = [](QWidget* Control, const QString& Message) {
        Control->setFocus();
        throw EError(Message);
    };
    if (!FSupplier)
        return edSupplier->setFocus();
    if (dtpInvoiceDate->date() > N18Date()) {
        dtpInvoiceDate->SetValue(N18Now());
        Refuse(dtpInvoiceDate, "Датата на фактурата не може да бъде по-късна от текущата!");
    }
    if (const double Discount = edSupplierDiscount->Value().toDouble(); Discount < 0 || Discount > 100) {
        edSupplierDiscount->SetValue(qBound(0.0, Discount, 100.0));
        Refuse(edSupplierDiscount, Discount < 0 ? "Отстъпката не може да е отрицателна!"
                                                : "Отстъпката не може да е повече от 100%!");
    }
    if (cbSpecialForm->isChecked() && edSpecialFormNo->text().trimmed().isEmpty())
        Refuse(
            edSpecialFormNo,
            "Номерът на специалния формуляр трябва да е попълнен!\r\nВъведете номер на специалния формуляр за поръчка на наркотични вещества.");
    try {
        FDelivery.RefuseDayAfterFirstMove(dtpDelDate->Value().date());
    } catch (const EWrongDay& Wrong) {
        Refuse(dtpDelDate, Wrong.Message());
    }
    const QString InvoiceNo = edInvoiceNo->text().trimmed();
    const bool IsOther = FDelivery.IsNew() || InvoiceNo != FDelivery.INVOICE_NO().trimmed() ||
                         FSupplier->ID != FDelivery.SUPPLIER_ID();
    if (IsOther && TDelivery::NewestOfInvoice(InvoiceNo, FSupplier->ID, FDelivery.ID()) > 0 &&
        !ConfirmDuplicateDeliveryInvoice(InvoiceNo, FSupplier->ID))
        return edInvoiceNo->setFocus();
    CloseWith(mrOk);
}

bool TDeliveryParamsDlgForm::Execute()
{
    if (ShowModal() != mrOk)
        return false;
    ApplyForm();
    return true;
}

void TDeliveryParamsDlgForm::ApplyForm()
{
    const double Discount = edSupplierDiscount->Value().toDouble();
    const bool TermsChanged =
        Discount != FDelivery.SUPPLIER_DISCOUNT() || cbIsTaxed->isChecked() != FDelivery.IS_TAXED();
    const bool HasForm = cbSpecialForm->isChecked();
    const QDate OldDay = FDelivery.DEL_DATE().date(), Due = FDelivery.PAYMENT_DATE();
    if (const QDate Day = dtpDelDate->Value().date(); Day.isValid() && Day != OldDay) {
        // Moves the day of payment when it was the day of delivery, or would now come before it. A debt that
        // falls due later keeps its day.
        if (Due <= Day || Due == OldDay)
            FDelivery.SetPAYMENT_DATE(Due.addDays(OldDay.daysTo(Day)));
        FDelivery.SetDEL_DATE(QDateTime(Day, FDelivery.DEL_DATE().time()));
    }
    FDelivery.SetINVOICE_NO(edInvoiceNo->text().trimmed());
    FDelivery.SetINVOICE_DATE(dtpInvoiceDate->Value().date());
    FDelivery.SetSUPPLIER_ID(FSupplier->ID);
    FDelivery.SupplierName = FSupplier->Name;
    FDelivery.SetSUPPLIER_DISCOUNT(Discount);
    FDelivery.SetIS_TAXED(cbIsTaxed->isChecked());
    FDelivery.SetIS_REBATE(cbIsRebate->isChecked());
    if (HasForm || !FDelivery.SPECIAL_FORM_NO().isNull())
        FDelivery.SetSPECIAL_FORM_NO(HasForm ? edSpecialFormNo->text().trimmed() : QVariant());
    FDelivery.SetSPECIAL_FORM_DATE(HasForm ? dtpSpecialFormDate->Value().date() : QDate());
    if (TermsChanged)
        RepriceItems(FDelivery);
}
