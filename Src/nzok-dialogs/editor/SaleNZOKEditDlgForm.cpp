#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"

#include "Platform/forms/HeldTimers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Focus.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/counter/people/PharmacistField.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/nzok-dialogs/editor/PrescriptionLine.h"
#include "Src/nzok-dialogs/editor/ProtocolField.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/settings/AppGeneralOptions.h"

// The blanks that are in use today, and that of a stored prescription.
static TKeyItems BlankTypes(TFundBlank Own)
{
    return FillKeyedListsFromQuery(R"(SELECT ID, NAME
                                      FROM N_PRESCRIPTION_TYPE
                                      WHERE ID IN (1, 2, 5, 6, :OWN)
                                      ORDER BY ID NOT IN (1, 6), ID)",
                                   "ID", "NAME", {{"OWN", int(Own)}});
}

TSaleNZOKEditDlgForm::TSaleNZOKEditDlgForm(QWidget* Owner)
    : TBlankEditorForm(ESaleKind::Prescription, "Рецептурна бланка на НЗОК",
                       std::make_unique<TPrescription>(), Owner),
      FProtocol(new TProtocolField(FSale)),
      FPharmacist(new TPharmacistField),
      FMayChangeDate(!N18Mode && UserHasRight(GetCurrentUserID(), raChangeSaleDate))
{
    SetUpHead();
    SetUpFoot();
    LayOut();
    SetUpActions();
}

void TSaleNZOKEditDlgForm::LoadSale(int ID)
{
    FSale.Load(ID);
    if (FSale.Items().isEmpty())
        throw EError("Продажбата е анулирана и в рецептата няма лекарства.");
    FPatientsDiscount = {FSale.Customer.ID(), FSale.Customer.DiscountNZOK()};
    if (!FSale.IsChecked()) // the fund's report leaves it out until somebody has checked it
        cbIsChecked->show();
    cbxPrescriptionType->SetKeyItems(BlankTypes(FSale.PrescriptionTypeID()));
    if (!UserHasRight(GetCurrentUserID(), raChangeStoredPrescriptions) || IsN18AuditorLoggedIn)
        MakeReadOnly();
    if (TellIfInventoried())
        MakeReadOnly();
}

// Lines can't change any more when an invoice or a credit note was made of them.
bool TSaleNZOKEditDlgForm::IsEditable() const
{
    return TBlankEditorForm::IsEditable() && FSale.InvoiceNo().isNull() && !FSale.HasCorrection;
}

TPrescriptionLine& TSaleNZOKEditDlgForm::LineAt(int Index) const
{
    return static_cast<TPrescriptionLine&>((*FLines)[Index]);
}

void TSaleNZOKEditDlgForm::SetUpHead()
{
    cbxPrescriptionType->SetKeyItems(BlankTypes(fbWhite));
    for (TDVObjectComboBox* Choice : {cbxPrescriptionType, cbxPart})
        connect(Choice, &QComboBox::activated, this, [this] {
            Guarded([this] { SetType(TFundBlank(cbxPrescriptionType->KeyValue()), cbxPart->KeyValue()); });
        });
    edPrescriptionNo->Required = true;
    edPrescriptionNo->OnValueChanged = [this](const QVariant&, const QVariant&) {
        if (const std::optional<QDateTime> Used = FSale.PrescriptionNoUsedOn())
            ShowWarning(Format("В базата данни вече съществува обслужена рецепта с номер %u от дата %s",
                               {FSale.PrescriptionNo(), FormatDateTime("dd.mm.yyyy", *Used)}));
    };
    connect(dtpPrescriptionDate, &QDateTimeEdit::dateChanged, this,
            [this] { CallSoon(this, [this] { FProtocol->Refresh(); }); });
    edPatientBookletNo->OnConvert = [](const QString& Typed) {
        const QString Number = Typed.trimmed();
        if (Number.size() > 7 || !std::ranges::all_of(Number, [](QChar Sign) { return Sign.isDigit(); }))
            throw EError("Номерът на рецептурната книжка е до седем цифри.");
        return Number;
    };
    edPatientBookletNo->OnValueChanged = [this](const QVariant&, const QVariant&) { ShowHead(); };
    cbSpecialPrescription->setHidden(!GeneralOptions->UseSpecialSupplierForNZOKPrescr());
    cbSpecialPrescription->setToolTip("Лекарствата се вземат от специалните доставчици");
    dtpDispDatePrevPart->setToolTip("Дата на обслужване на предишната част");
    connect(cbSIndex, &QCheckBox::clicked, this, [this] { ShowHead(); });
    edAmbSheetPrescrNo->setToolTip("Номер на рецептата в амбулаторния лист");
    edFormNo->setMaxLength(50);
    edAmbSheetNo->setMaxLength(20);
    edAmbSheetPrescrNo->setMaxLength(20);
}

void TSaleNZOKEditDlgForm::SetUpFoot()
{
    AllowTyping(*edTotalTO, UserHasRight(GetCurrentUserID(), raDiscountPrescription));
    edTotalTO->OnConvert = ReadDiscount;
    edTotalTO->OnValueChanged = [this](const QVariant&, const QVariant&) { Recalculate(); };

    const double Additional = GeneralOptions->AdditionalDiscountNZOK().ToDouble();
    cbAdditionalDiscount->setHidden(Additional <= 0.01);
    cbAdditionalDiscount->setToolTip(Format("Допълнителна ТО %.2f %%", {Additional}));
    connect(cbAdditionalDiscount, &QCheckBox::clicked, this, [this, Additional](bool Given) {
        Guarded([&] {
            FSale.SetAdditionalDiscountAdded(Given ? Additional : 0);
            Recalculate();
        });
    });

    dtpSaleDate->setKeyboardTracking(false);
    connect(dtpSaleDate, &QDateTimeEdit::dateChanged, this, [this](QDate Date) {
        Guarded([&] { SetSaleDate(Date); }, [this] { dtpSaleDate->SetValue(FSale.SaleDate()); });
    });
    cbIsChecked->setHidden(!AppOptions->AdvancedOptions()->UseUncheckedPrescriptionsMode());
    FPharmacist->OnChanged = [this](const QString& UIN) { FSale.SetPharmacistUIN(UIN); };
    edRemark->setMaxLength(2000);
    connect(&FSale, &TPrescription::BuyPriceTotalsChanged, this, [this] {
        acBuyPriceTotals->setText(
            Format("пок. цени: %.2f + %.2f", {FSale.PatientBuyPriceTotal(), FSale.ReimbBuyPriceTotal()}));
    });
}

void TSaleNZOKEditDlgForm::LayOut()
{
    Enlarge(*lblReimbursationTotal, 1.25);
    Enlarge(*lblPatientTotal, 2.2);
    SetTextColour(*lblPatientTotal, QColor(192, 0, 0));
    for (QLabel* Label : {lblPatientTotal, lblRecipesLeft}) {
        FillRow(*Label);
        Label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    }
    LayBlank(
        {
            {"Rp. тип:", cbxPrescriptionType, "част:", cbxPart, "пред. част:", dtpDispDatePrevPart,
             "бланка №:", Narrow(edFormNo, 7), cbSIndex, cbSpecialPrescription},
            {"Rp. №:", Narrow(edPrescriptionNo, 5), "Rp. дата:", dtpPrescriptionDate,
             "валидна дни:", Narrow(edPrescriptionPeriod, 3), "амб. лист №:", Narrow(edAmbSheetNo, 9),
             "рец. №:", Narrow(edAmbSheetPrescrNo, 8)},
            {"лекар УИН:", FDoctor},
            {"пациент ЕГН:", FPatient},
            {"книжка №:", Narrow(edPatientBookletNo, 7), SmallButton(acChangeBooklet),
             "протокол:", FProtocol},
        },
        [this](int Index) { return new TPrescriptionLine(*this, FSale, Index); },
        {
            {"ТО %:", Narrow(edTotalTO, 5), cbAdditionalDiscount, lblReimbursationTotal,
             SmallButton(acBuyPriceTotals), lblPatientTotal},
            {"плащане:", cbxPaymentType, cbPrintTicket, cbPrintInvoice, "дата:", dtpSaleDate, cbIsChecked,
             lblRecipesLeft},
            {"фармацевт:", FPharmacist, "забележка:", edRemark},
        });
    for (QWidget* Number : QWidgetList{edAmbSheetNo, edAmbSheetPrescrNo}) // electronic ones are longer
        Number->setMaximumWidth(fontMetrics().horizontalAdvance('0') * 14);
}

void TSaleNZOKEditDlgForm::ShowHeadAndFoot()
{
    ShowHead();
    ShowFoot();
}

void TSaleNZOKEditDlgForm::ShowHead()
{
    const TFundBlank Type = FSale.PrescriptionTypeID();
    const bool IsOpen = !IsReadOnly();
    SetPaperColour(PrescriptionColour(Type, FSale.PartID()));
    cbxPrescriptionType->SetKeyValue(int(Type));
    cbxPart->SetKeyValue(FSale.PartID());
    FProtocol->Refresh();

    for (QWidget* Field :
         QWidgetList{cbxPrescriptionType, edPrescriptionNo, dtpPrescriptionDate, edPrescriptionPeriod,
                     cbSIndex, edAmbSheetNo, edAmbSheetPrescrNo, FProtocol})
        Field->setEnabled(IsOpen);
    cbxPart->setEnabled(IsOpen && Type == fbChronic);
    dtpDispDatePrevPart->setEnabled(IsOpen && FSale.NamesPreviousPart());
    edFormNo->setEnabled(IsOpen && (Type == fbYellow || Type == fbGreen));
    cbSpecialPrescription->setEnabled(IsEditable() && FSale.Items().isEmpty()); // it decides on the lots
    FDoctor->setEnabled(IsOpen && !(FSale.IsHeaderPreset && FSale.Doctor.ID() > 0));
    FPatient->setEnabled(IsOpen && !(FSale.IsHeaderPreset && FSale.Customer.ID() > DefaultCustomerID));

    const bool HasPatient = FSale.Customer.ID() > DefaultCustomerID;
    edPatientBookletNo->setEnabled(IsOpen && HasPatient);
    edPatientBookletNo->MarkWrong(HasPatient && FSale.PatientBookletNo().isEmpty());
}

void TSaleNZOKEditDlgForm::ShowFoot()
{
    edTotalTO->setEnabled(IsEditable());
    cbAdditionalDiscount->setEnabled(IsEditable());
    cbAdditionalDiscount->setChecked(FSale.AdditionalDiscountAdded() > 0);
    dtpSaleDate->setEnabled(IsEditable() && FMayChangeDate);
    dtpSaleDate->SetValue(FSale.SaleDate());
    for (QWidget* Field : QWidgetList{cbIsChecked, FPharmacist, edRemark})
        Field->setEnabled(!IsReadOnly());
    FPharmacist->ShowPharmacist(FSale.PharmacistUIN());
    lblReimbursationTotal->setText("НЗОК: " + MoneyText(FSale.ReimbursationTotal()));
    lblPatientTotal->setText("пациент: " + MoneyText(FSale.PatientTotal()));
}

void TSaleNZOKEditDlgForm::Opened()
{
    lblRecipesLeft->setText(Format("оставащи рецепти: %d", {PrescriptionsLeft()}));
    if (FPreviousPartID >= 0)
        CopyLines(FPreviousPartID);
    else if (Source()) // the source has only brought the protocol's number
        FProtocol->PatientChanged();
}

void TSaleNZOKEditDlgForm::SetType(TFundBlank Type, int PartID)
{
    FSale.SetPrescriptionTypeID(Type);
    FSale.SetPartID(Type == fbChronic ? std::max(1, PartID) : 0);
    FSale.ApplyDefaultPrescriptionPeriod();
    Refresh();
}

void TSaleNZOKEditDlgForm::PatientChanged(bool)
{
    FSale.UpdatePatientBookletID();
    FProtocol->PatientChanged();
    const std::pair Brought(FSale.Customer.ID(), FSale.Customer.DiscountNZOK());
    if (std::exchange(FPatientsDiscount, Brought) == Brought || !IsEditable())
        return;
    FSale.SetDiscount(
        std::max(GeneralOptions->PRESCR_STANDARD_DISCOUNT().ToDouble(), FSale.Customer.DiscountNZOK()));
    FSale.Recalculate();
}

int TSaleNZOKEditDlgForm::LastSaleID() const
{
    return GetQueryValue("SELECT COALESCE(MAX(ID), -1) FROM PRESCRIPTION WHERE DOCTOR_ID + 0 > 0").toInt();
}

void TSaleNZOKEditDlgForm::SetSaleDate(QDate Date)
{
    const QDate Before = FSale.SaleDate().date();
    if (Date == Before)
        return;
    if (IsBeforeAllNHIFPeriods(Date))
        throw EError(Format("Датата на изпълнение %s е преди първия период на НЗОК, за който има цени.",
                            {FormatDateTime("dd.mm.yyyy", Date.startOfDay())}));
    if (Date > N18Date() && GetNHIFPeriodIDForDate(Date) == -1)
        throw EError(Format("Датата на изпълнение %s е след периодите на НЗОК, за които има цени.",
                            {FormatDateTime("dd.mm.yyyy", Date.startOfDay())}));
    FSale.SetSaleDate({Date, FSale.SaleDate().time()});
    FSale.SetPaymentDate(Date);
    if (FSale.IsNew() && Date.year() != Before.year())
        FSale.AssignNextPrescriptionNo();
    DayChanged();
}

void TSaleNZOKEditDlgForm::DayChanged()
{
    for (TPrescriptionItem* Item : FSale.Items())
        Item->Article.LoadForNHIFDate(Item->Article.ID(), FSale.SaleDate().date());
    Recalculate({.ForceReload = true});
}

void TSaleNZOKEditDlgForm::Recalculate(const TRecalculation& How)
{
    FSale.Recalculate(How);
    Refresh();
}

void TSaleNZOKEditDlgForm::FocusField(const QString& Property)
{
    const QHash<QString, QWidget*> Unbound{
        {"EGN", FDoctor}, {"SALE_DATE", dtpSaleDate}, {"ProtocolNo", FProtocol->edProtocolNo}};
    if (!Unbound.contains(Property))
        TBlankEditorForm::FocusField(Property);
    else if (!TrySetFocus(Unbound[Property]))
        TrySetFocus(dtpPrescriptionDate);
}
