#include "Src/special-sales/drugs/DrugSaleEditDlgForm.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Focus.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/list/SaleListForm.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/special-sales/drugs/DispenserUIN.h"
#include "Src/special-sales/drugs/DrugLine.h"

static std::unique_ptr<TDrugSale> OpenDrugSale(int SaleID)
{
    if (SaleID < 0)
        return std::make_unique<TDrugSale>();
    auto Sale = std::make_unique<TDrugSale>(SaleID);
    if (Sale->Lines().isEmpty())
        throw EError("Продажбата е анулирана и в рецептата няма лекарства.");
    return Sale;
}

TDrugSaleEditDlgForm::TDrugSaleEditDlgForm(int SaleID, QWidget* Owner)
    : TBlankEditorForm(ESaleKind::Drug, "Рецептурна бланка за упойващи и психотропни вещества",
                       OpenDrugSale(SaleID), Owner),
      FMayChangeDate(!N18Mode && UserHasRight(GetCurrentUserID(), raChangeSaleDate)),
      FMayPostdate(UserHasRight(GetCurrentUserID(), raPostdateSales))
{
    SetUpFields();
    LayOut();
    if (FSale.IsNew())
        return;
    if ((HasContract(cpPfizer) && !FSale.PfizerCustomerCard().isEmpty()) || IsN18AuditorLoggedIn)
        MakeReadOnly();
    FIsInventoried = TellIfInventoried();
}

void TDrugSaleEditDlgForm::SetUpFields()
{
    cbxPrescriptionType->SetKeyItems(
        FillKeyedListsFromQuery("SELECT ID, NAME FROM N_DRUG_TYPE ORDER BY ID", "ID", "NAME"));
    connect(cbxPrescriptionType, &QComboBox::activated, this, [this] {
        FSale.SetDrugSaleTypeID(cbxPrescriptionType->KeyValue());
        Guarded([this] { Refresh(); });
    });
    EnableWhen({acChangeNumber}, [this] { return IsHeadEditable(); });
    FDoctor->UnknownQuestion = "Непознат лекар!\r\n\r\nЖелаете ли да го добавите като нов?";

    AllowTyping(*edTotalTO, UserHasRight(GetCurrentUserID(), raDiscountSale));
    edTotalTO->OnConvert = ReadDiscount;
    edTotalTO->OnValueChanged = [this](const QVariant&, const QVariant&) { Refresh(); };
    dtpSaleDate->setKeyboardTracking(false);
    connect(dtpSaleDate, &QDateTimeEdit::dateChanged, this,
            [this](QDate Date) { Guarded([&] { SetSaleDate(Date); }); });

    edDispenserUIN->OnConvert = [](const QString& Typed) { return Typed.trimmed().toUpper(); };
    edDispenserUIN->OnValueChanged = [this](const QVariant& Old, const QVariant& New) {
        ShowHeadAndFoot();
        if (FSale.IsNew() && !AcceptDispenserUIN(FSale.UserID(), Old.toString(), New.toString()))
            throw EAbort(); // keeps the user in the field
    };
}

void TDrugSaleEditDlgForm::LayOut()
{
    Enlarge(*lblDrugSaleNo, 1.5);
    Enlarge(*edPatientTotal, 2.5);
    SetTextColour(*edPatientTotal, QColor(192, 0, 0));
    FillRow(*edPatientTotal);
    edPatientTotal->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    LayBlank({{"Rp. тип:", cbxPrescriptionType, "Rp. дата:", dtpPrescriptionDate,
               "рец. бланка №:", Narrow(edFormNo, 12), "Номер:", lblDrugSaleNo, Narrow(edNewDrugSaleNo, 5)},
              {"лекар УИН:", FDoctor},
              {"клиент ЕГН:", FPatient}},
             [this](int Index) { return new TDrugLine(*this, FSale, Index); },
             {{"ТО %:", Narrow(edTotalTO, 6), edPatientTotal},
              {"дата на обслужване:", dtpSaleDate, "УИН на фармацевта:", Narrow(edDispenserUIN, 13)},
              {"плащане:", cbxPaymentType, cbPrintTicket, cbPrintInvoice}});
    edFormNo->setMaxLength(12);
    edDispenserUIN->setMaxLength(12);
    edNewDrugSaleNo->setMaxLength(5);
    edNewDrugSaleNo->hide();
}

// Lines can't change any more when an inventory, an invoice or a credit note counts on them.
bool TDrugSaleEditDlgForm::IsEditable() const
{
    return TBlankEditorForm::IsEditable() && !FIsInventoried && FSale.InvoiceNo().isNull() &&
           !FSale.HasCorrection;
}

// Under Ordinance N-18 the sale has its receipt already,
// but the data for the register can still be corrected.
bool TDrugSaleEditDlgForm::IsHeadEditable() const
{
    return !IsReadOnly() && (N18Mode || TBlankEditorForm::IsEditable());
}

void TDrugSaleEditDlgForm::ShowHeadAndFoot()
{
    SetPaperColour(SaleKindColour(FSale.DrugSaleTypeID(), false));
    for (QWidget* Field :
         QWidgetList{cbxPrescriptionType, dtpPrescriptionDate, edFormNo, edNewDrugSaleNo, FDoctor, FPatient})
        Field->setEnabled(IsHeadEditable());
    edTotalTO->setEnabled(IsEditable());
    edDispenserUIN->setEnabled(IsEditable() ||
                               (IsHeadEditable() && !IsValidDispenserUIN(FSale.DispenserUIN())));
    dtpSaleDate->setEnabled(IsEditable() && FMayChangeDate);
    dtpSaleDate->SetValue(FSale.SaleDate());
    edPatientTotal->setText("всичко: " + MoneyText(FSale.GetTotalPrice()));
    FDoctor->edDoctorUIN->MarkWrong(FSale.Doctor.ID() >= 0 && FSale.Doctor.UIN().isEmpty());
    edDispenserUIN->MarkWrong(!IsValidDispenserUIN(FSale.DispenserUIN()));
}

// Gives the sale the patient's discount when it is higher. If the patient was typed, a discount that the sale
// has already stays.
void TDrugSaleEditDlgForm::PatientChanged(bool WasTyped)
{
    const double Own = FSale.Customer.Discount();
    if (IsEditable() && Own > FSale.Discount() && (!WasTyped || FSale.Discount() == 0))
        FSale.SetDiscount(Own);
}

int TDrugSaleEditDlgForm::LastSaleID() const
{
    return GetQueryValue("SELECT COALESCE(MAX(ID), -1) FROM DRUG_SALE").toInt();
}

void TDrugSaleEditDlgForm::SetSaleDate(QDate Date)
{
    const QDate Before = FSale.SaleDate().date();
    if (Date == Before)
        return;
    if (!FMayPostdate)
        Date = std::min(Date, FSale.IsNew() ? N18Date() : FInitialSaleDate);
    FSale.SetSaleDate({Date, FSale.SaleDate().time()});
    FSale.SetPaymentDate(Date);
    if (FSale.IsNew() && Date.year() != Before.year())
        FSale.AssignNextSaleDocNo();
    DayChanged();
}

void TDrugSaleEditDlgForm::acChangeNumberExecute()
{
    const bool Typing = edNewDrugSaleNo->isHidden();
    lblDrugSaleNo->setHidden(Typing);
    edNewDrugSaleNo->setVisible(Typing);
    Refresh();
    TrySetFocus(Typing ? edNewDrugSaleNo : edFormNo);
    edNewDrugSaleNo->selectAll();
}

void TDrugSaleEditDlgForm::ImportLines(const QList<TImportedLine>& Lines)
{
    for (const TImportedLine& Line : Lines) {
        const int Free = FSale.Lines().size();
        if (Free == TDrugSale::ItemsCount)
            throw EError("В една рецепта се изписват най-много три лекарства.");
        static_cast<TDrugLine&>((*FLines)[Free]).Import(Line.ArticleID, Line.Quantity);
    }
}

void TDrugSaleEditDlgForm::FocusField(const QString& Property)
{
    if (Property == "EGN")
        TrySetFocus(FDoctor);
    else
        TBlankEditorForm::FocusField(Property);
}

bool TDrugSaleEditDlgForm::Check()
{
    if (!FSale.IsNew() && FSale.IsSaleDocNoUsed()) {
        ShowError("Продажба с избрания номер вече съществува!");
        return false;
    }
    OfferPapers();
    const std::optional<TFaultyField> Fault = FSale.FindFault();
    if (Fault && Fault->Line < 0) {
        FocusField(Fault->Property);
    } else if (Fault) {
        const TBlankLine& Line = (*FLines)[Fault->Line];
        (Fault->Property == "Quantity" ? Line.edQuantity : Line.edArticle)->Enter();
    }
    return !Fault;
}
