#include "Src/special-sales/veterans/VetSaleEditDlgForm.h"

#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/sale/list/SaleListForm.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/special-sales/veterans/Entitlement.h"
#include "Src/special-sales/veterans/VeteranLines.h"
#include "Src/special-sales/veterans/VeteranPapers.h"
#include "Src/special-sales/veterans/VeteranValidation.h"
#include "Src/stock/Stock.h"

TVetSaleEditDlgForm::TVetSaleEditDlgForm(QWidget* Owner)
    : TSaleEditorForm({.Kind = ESaleKind::Veteran,
                       .Caption = "Рецепта - ветеран",
                       .RecoveryFileName = VeteranRecoveryFileName,
                       .Customer = VeteranPatient,
                       .CustomerBrings = [this](TSale&) { PatientChanged(); },
                       .IsFreeDateChange = [](QDate From, QDate To) { return To <= From; },
                       .LinesGrid = NewVeteranLinesGrid,
                       .AsksPaymentType = false,
                       .EarlierSales = EEarlierSales::OfVeteran,
                       .Entry = VeteranEntryRules(),
                       .DoctorBrings =
                           [this](TSale&) {
                               if (IsFundPaying() != FWasFundPaying)
                                   ApplyVeteranDiscount();
                           },
                       .CustomerPapers = NewPatientsPapers,
                       .PrescriptionPapers = NewPrescriptionsPapers,
                       .Check = [this](const TSale&) { return Validate(); },
                       .StartsOnCustomerPage = true,
                       .LimitsDiscount = false, // the fund pays what the discount takes off
                       .HasSellingAids = false},
                      Owner)
{
    setObjectName("VetSaleEditDlgForm");
    FSale.SetIsVeteranSale(true);
    FSale.SetModified(false);

    QPalette Colours = palette();
    Colours.setColor(QPalette::Window, SaleKindColour(0, true));
    setPalette(Colours);

    acSplitQuantities->setToolTip("Прехвърли нал. количества по стоки - ветерани (Ctrl+Shift+M)");
    EnableWhen({acSplitQuantities}, [this] { return IsEditable(); });
    Offer(EOfferPlace::Buttons, acSplitQuantities);
    for (TAction* Mark : {acSetStorned, acSetUnstorned, acSetAllStorned, acSetAllUnstorned}) {
        EnableWhen({Mark}, [this] { return FSale.Items.Count() > 0; });
        Offer(EOfferPlace::LinesMenu, Mark);
    }
}

void TVetSaleEditDlgForm::Refresh()
{
    FShownPatientID = FSale.Customer.ID();
    FWasFundPaying = IsFundPaying();
    TSaleEditorForm::Refresh();
}

void TVetSaleEditDlgForm::PatientChanged()
{
    const bool IsAnother = FSale.Customer.ID() != FShownPatientID;
    if (IsAnother || FSale.PatientBookletNo().isEmpty())
        FSale.SetPatientBookletNo(FSale.Customer.VeteranBookletNo().left(7));
    if (IsAnother && FSale.IsNew() && FSale.Doctor.ID() >= 0)
        FSale.AssignNextPrescriptionNo(); // the patient's category may count in another series
    if (FSale.Customer.IsVeteran())
        ApplyVeteranDiscountRules(FSale);
    if (IsFundPaying() || FWasFundPaying)
        ApplyVeteranDiscount();
}

void TVetSaleEditDlgForm::ApplyVeteranDiscount()
{
    FSale.SetDiscount(IsFundPaying() ? TEntitlement(FSale.Customer).Discount() : 0);
}

bool TVetSaleEditDlgForm::Validate()
{
    const QString Faulty = ValidateVeteranPrescription(FSale);
    if (!Faulty.isEmpty())
        FocusField(Faulty);
    return Faulty.isEmpty();
}

// Takes over an earlier prescription and its goods. The
// prescription stays even when none of them can be sold now.
void TVetSaleEditDlgForm::TakeEarlierSale(int SaleID)
{
    TSale Earlier;
    Earlier.Load(SaleID);
    if (Earlier.Doctor.ID() >= 0) {
        FSale.SetPrescriptionDate(Earlier.PrescriptionDate());
        FSale.SetAmbSheetNo(Earlier.AmbSheetNo());
        FSale.SetAmbSheetPrescrNo(Earlier.AmbSheetPrescrNo());
        SetDoctor(Earlier.Doctor.ID());
    }
    TSaleEditorForm::TakeEarlierSale(SaleID);
    for (const TSaleItem& Prescribed : Earlier.Items) {
        TSaleItem* Line = FSale.FindItemByArticleID(Prescribed.Article.ID());
        if (!Line)
            continue;
        for (TDeliverySale& Part : Line->DeliverySales)
            Part.PrescribedQuantity = Prescribed.DeliverySales[0].PrescribedQuantity;
        if (Prescribed.Period() > 0)
            Line->SetPeriod(Prescribed.Period());
    }
    Refresh();
}

// Marks lines, including the copy that is being edited:
// stored back without the mark, it would take it away again.
void TVetSaleEditDlgForm::MarkStorned(bool Is, const TSaleLine* Only)
{
    for (TSaleLine* Line : FSale.Lines() + QList{WorkingLine()})
        if (Line && (!Only || Line->Article.ID() == Only->Article.ID()))
            Line->SetIsStorned(Is);
    FSale.SetModified(true);
    Refresh();
}

void TVetSaleEditDlgForm::acSplitQuantitiesExecute()
{
    if (int ArticleID = -1; ExecuteArticlesFreeSaleTransfer(ArticleID, TEntitlement(FSale.Customer).Marker()))
        EnterArticle(ArticleID);
}
