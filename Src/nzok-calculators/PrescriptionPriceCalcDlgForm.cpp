#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/values/Variants.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FormPart.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/TabOrder.h"
#include "Src/verification/PackScanning.h"
#include "Src/verification/windows/PackStatus.h"

#include <QScopeGuard>

namespace {

int ReadPacks(const TCalculatorLine& Line, const QString& Typed)
{
    int Quantity = 0;
    if (IsValidBarcode(Typed) ||
        (!Typed.isEmpty() &&
         !ParseMeasuresQuantity(Typed, Quantity, Line.MeasureID(), Line.Article.Measures())) ||
        Quantity < 0)
        throw EError(
            Format("\"%s\" не е количество. Въведете брой опаковки, а части от опаковка – след наклонена "
                   "черта: 1/5.",
                   {Typed.left(20)}));
    if (Quantity == 0)
        throw EError("Количеството не може да бъде 0!");
    return Quantity;
}

void CheckPriceLimits(TCalculatorLine& Line)
{
    Line.CheckPriceAboveReimbursement();
    Line.CheckPriceBelowMaximum();
}

// Reads a number that was typed into a cell. Refuses a barcode, which was meant for the next line.
Currency ReadCellNumber(const QVariant& Typed)
{
    if (std::abs(VarToFloatDef(Typed, 0)) >= ImplausibleAmount.ToDouble())
        throw EError("Това не е сума. Въведете я отново.");
    return Currency(VarToFloatDef(Typed, 0));
}

std::vector<TObjectColumn<TCalculatorLine>> PriceCalcColumns()
{
    using TLine = TCalculatorLine;
    return {
        {"ARTICLE_ID", [](const TLine& Line) { return Line.Article.ID(); }},
        {"NZOK_CODE", [](const TLine& Line) { return Line.Article.NZOK_CODE(); }, 5},
        {"ARTICLE_NAME", [](const TLine& Line) { return Line.Article.CYR_NAME(); }, 100},
        {"QUANTITY_VISUAL", [](const TLine& Line) { return Line.QuantityText(Line.Quantity()); },
         [](TLine& Line, const QVariant& Typed) {
             const int Quantity = std::max(ReadPacks(Line, Typed.toString().trimmed()), Line.AtomicFactor());
             Line.SetQuantity(DivisibleQuantity(Line.Article, Quantity));
         },
         100},
        {"MEASURE_NAME", [](const TLine& Line) { return Line.Measure().ShortName; }, 100},
        {"TOTAL_PRICE", &TLine::TotalPrice,
         [](TLine& Line, const QVariant& Typed) {
             Line.SetTotalPrice(ReadCellNumber(Typed));
             CheckPriceLimits(Line);
         }},
        {"DISCOUNT", &TLine::Discount,
         [](TLine& Line, const QVariant& Typed) {
             Line.SetDiscount(ReadDiscount(Typed.toString()).toDouble());
         }},
        {"PATIENT_PRICE", [](const TLine& Line) { return Line.Shares().Patient; }},
        {"REIMB_PRICE", [](const TLine& Line) { return Line.Shares().Reimbursation; }},
        {"IS_FULLY_PAID", [](const TLine& Line) { return Line.Article.IS_FULLY_PAID(); }},
        {"EMVS_BARCODES_INFO", &TLine::EMVSBarcodesInfo, 20},
        {"EMVS_BARCODES_STATUS", &TLine::EMVSBarcodesStatus},
    };
}

class TPricedLinesView : public TObjectView {
public:
    TPricedLinesView(std::function<void()> Edited, QObject* Owner)
        : TObjectView(Owner), FEdited(std::move(Edited))
    {}

protected:
    void DoSetValue(int Row, int Field, const QVariant& Typed) override
    {
        TObjectView::DoSetValue(Row, Field, Typed);
        FEdited();
    }
    // Esc keeps the values of the row. If its old total was
    // written back, the discount would be taken off once more.
    void DoCancel(int Row, bool IsNew, const QVariantList& Values) override { DoPost(Row, IsNew, Values); }

private:
    const std::function<void()> FEdited;
};

} // namespace

TPrescriptionPriceCalcDlgForm::TPrescriptionPriceCalcDlgForm(QWidget* Owner)
    : TCalculatorForm("Калкулатор - НЗОК", PriceCalcColumns(), Owner)
{
    setObjectName("PrescriptionPriceCalcDlgForm");
    FCalc.Discount = GeneralOptions->PRESCR_STANDARD_DISCOUNT().ToDouble();
    FCalc.ShowsLineDiscounts = false;

    if (ReadScannedCodes)
        ReadScannedCodes(*edArticleCode);
    edArticleCode->OnTyped = [this](const QString& Typed) {
        SetEditArticle(Typed.isEmpty() ? TNamedMedicine() : FindMedicine(Typed));
    };
    edArticleQuantity->OnTyped = [this](const QString& Typed) {
        if (FEntry.HasArticle())
            FEntry.SetQuantity(DivisibleQuantity(FEntry.Article, ReadPacks(FEntry, Typed)));
        Refresh();
    };
    edDiscount->OnTyped = [this](const QString& Typed) {
        FCalc.Discount = std::min(std::abs(ReadDiscount(Typed).toDouble()), 100.0);
        ShowTotals();
    };

    AllowTyping(*edDiscount, HasRight(raDiscountPrescription));

    acConfirm->setText("&Приключи");
    if (N18Mode)
        acDelete->setText("Анулирай F8");
    acAddGS1Barcode->setToolTip("Добави баркод за верификация (Ctrl+1)");
    acAddGS1Barcode->setVisible(GeneralOptions->IsEMVSVerifyPrescrCalcOn());
    EnableWhen({acSelectArticle, acAdd}, [this] { return IsEditable(); });
    EnableWhen({acSelectDiscount},
               [this] { return IsEditable() && CurrentLine() && HasRight(raDiscountPrescriptionLines); });
    EnableWhen({acDelete}, [this] { return IsEditable() && (CurrentLine() || FEntry.HasArticle()); });
    EnableWhen({acAddGS1Barcode},
               [this] { return IsEditable() && CurrentLine() && CurrentLine()->Article.EMVS_PRODUCT(); });
    SetUpGrid();
    LayOut();
    FormStore.Keep({dgrdPrescriptionsItems});
}

void TPrescriptionPriceCalcDlgForm::SetUpGrid()
{
    TGrid& Grid = *dgrdPrescriptionsItems;
    auto* Lines = new TPricedLinesView([this] { ShowTotals(); }, &Grid);
    Grid.SetDataSet(Lines);
    Lines->Open(FCalc.Items);
    Grid.setSelectionBehavior(QAbstractItemView::SelectItems); // shows what typed digits would change
    Grid.Change("QUANTITY_VISUAL", Coloured(edDiscount->FocusColor));
    for (const char* Money : {"TOTAL_PRICE", "DISCOUNT"})
        if (HasRight(raDiscountPrescriptionLines))
            Grid.Change(Money, Coloured(edDiscount->FocusColor));
        else
            Grid.Change(Money, Editable(false));
    // The fund pays a lev more for each medicine that is free of charge.
    Grid.Change("REIMB_PRICE", FooterBy([this] {
                    return FormatFloat("0.00",
                                       (FCalc.ReimbursationTotal() + FCalc.FreeItemsCount()).ToDouble());
                }));
    if (GeneralOptions->IsEMVSVerifyPrescrCalcOn()) {
        Grid.AddColumn({"EMVS_BARCODES_STATUS", "Състояние", 9, PackStatusPictures()});
        Grid.AddColumn({"EMVS_BARCODES_INFO", "Баркодове", 9, Aligned(Qt::AlignCenter)});
    }
    Grid.OnCell = [](TGridCell& Cell) {
        if (Cell.Is("ARTICLE_NAME") && Cell["IS_FULLY_PAID"].toBool()) {
            Cell.Font.setBold(true);
            Cell.Colour = FullyPaidColour;
        }
    };
    connect(&Grid, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field == "EMVS_BARCODES_STATUS" && CurrentLine()->Article.EMVS_PRODUCT())
            Guarded([this] { ShowEMVSPackResults(CurrentLine()->EMVSInfo); });
    });
}

void TPrescriptionPriceCalcDlgForm::LayOut()
{
    Enlarge(*lblArticleName, 1.25);
    Enlarge(*lblTotal, 2);
    SetTextColour(*lblWarning, FullyPaidColour);
    for (QLabel* Label : {lblArticleName, lblQuantityLeft, lblWarning})
        FillRow(*Label);
    lblTotal->setAlignment(Qt::AlignRight);

    auto* Lines = new QVBoxLayout;
    Lines->addWidget(Panel({
        {"Стока :", Narrow(edArticleCode, 14), SideButton(acSelectArticle), lblArticleName},
        {"Количество :", Narrow(edArticleQuantity, 14), lblQuantityLeft},
    }));
    Lines->addWidget(lblWarning);
    Lines->addWidget(dgrdPrescriptionsItems, 1);
    Lines->addWidget(
        Panel({{"Обща &ТО (%):", Narrow(edDiscount, 6), "П&лащане:", cbxPaymentType, PatientButtons()}}));
    Lines->addWidget(lblTotal);

    auto* Buttons = new QVBoxLayout;
    for (TAction* Action : {acAdd, acDelete, acSelectDiscount, acAddGS1Barcode})
        Buttons->addWidget(SideButton(Action));
    Buttons->addStretch();
    for (TAction* Action : {acPrintTicket, acConfirm, acClose})
        Buttons->addWidget(SideButton(Action));

    auto* Whole = new QHBoxLayout(this);
    Whole->addLayout(Lines, 1);
    Whole->addLayout(Buttons);
    SetTabOrder(TabStopsAsLaidOut(*Lines));
    resize((QSize(68, 36) * fontMetrics().height()).boundedTo(screen()->availableSize() * 0.96));
}

TCalculatorLine* TPrescriptionPriceCalcDlgForm::CurrentLine() const
{
    TDataSet& Rows = *dgrdPrescriptionsItems->DataSet();
    return Rows.IsEmpty() ? nullptr : FCalc.FindItemByArticle(Rows.Field("ARTICLE_ID").AsInteger());
}

void TPrescriptionPriceCalcDlgForm::Refresh()
{
    const TArticle& Article = FEntry.Article;
    edArticleCode->Show(Article.NZOK_CODE());
    lblArticleName->setText(Article.CYR_NAME());
    SetTextColour(*lblArticleName,
                  Article.IS_FULLY_PAID() ? FullyPaidColour : palette().color(QPalette::WindowText));
    edArticleQuantity->Show(FEntry.HasArticle() ? FEntry.QuantityText(FEntry.Quantity()) : QString());
    lblQuantityLeft->setText(FEntry.HasArticle() ? QuantitiesLeft() : QString());
    cbxPaymentType->SetKeyValue(int(FCalc.PaymentType));
    for (QWidget* Field : QWidgetList{edArticleCode, edArticleQuantity, edDiscount, cbxPaymentType})
        Field->setEnabled(IsEditable());
    dgrdPrescriptionsItems->SetReadOnly(!IsEditable());
    RefreshInPlace(*dgrdPrescriptionsItems->DataSet());
    ShowTotals();
}

QString TPrescriptionPriceCalcDlgForm::QuantitiesLeft() const
{
    const auto Left = [this](TDeliveryKind Store) {
        const int Quantity = GetArticleQuantityLeft(FEntry.Article.ID(), Store);
        return GeneralOptions->UsePackAvailQtysInPrescriptions() ? FEntry.QuantityText(Quantity)
                                                                 : QString::number(Quantity);
    };
    return "Налично: " + Left(dkNZOK) + " / Своб. прод.: " + Left(dkFreeSale);
}

void TPrescriptionPriceCalcDlgForm::ShowTotals()
{
    const Currency Total = IsEditable() ? FCalc.GetTotalAfterDiscounts() : Document().GetTotalPrice();
    lblTotal->setText("Общо след отстъпки: " + MoneyText(Total));
    edDiscount->Show(FormatFloat("0.##", FCalc.Discount));
    dgrdPrescriptionsItems->RenewFooter();
}

void TPrescriptionPriceCalcDlgForm::SetEditArticle(const TNamedMedicine& Medicine)
{
    auto IsBrokenOff = qScopeGuard([this] { FEntry.Clear(); }); // no half line stays after a failure
    FEntry.Clear();
    FEntryScan = Medicine;
    if (Medicine.ArticleID >= 0)
        FEntry.SetArticle(Medicine.ArticleID);
    if (const TCalculatorLine* Listed = FCalc.FindItemByArticle(Medicine.ArticleID))
        FEntry.SetQuantity(Listed->Quantity() +
                           (IsAnotherPack(*Listed, Medicine) ? FEntry.AtomicFactor() : 0));
    Refresh();
    bool IsElsewhere = false;
    if (FEntry.HasArticle()) {
        WarnIfInactive(FEntry.Article);
        IsElsewhere = GetArticleQuantityLeft(Medicine.ArticleID, dkNZOK,
                                             GeneralOptions->UseGeneralStoreForNZOK()) <= 0 &&
                      HasNZOKStockForMappedCodes(FEntry.Article.NZOK_CODE());
    }
    IsBrokenOff.dismiss();
    if (IsElsewhere)
        acTransferNZOKCodes->Execute();
}

void TPrescriptionPriceCalcDlgForm::acSelectArticleExecute()
{
    TArticle Chosen;
    if (!Chosen.SelectInStock())
        return;
    SetEditArticle({Chosen.ID()});
    edArticleQuantity->Enter();
}

void TPrescriptionPriceCalcDlgForm::acAddExecute()
{
    FocusCode();
    if (!FEntry.HasArticle())
        return;
    const int ArticleID = FEntry.Article.ID();
    TCalculatorLine* Line = FCalc.FindItemByArticle(ArticleID);
    if (!Line) {
        auto Added = std::make_unique<TCalculatorLine>(FCalc);
        Added->SetArticle(ArticleID);
        Added->SetDefaultUnitSalePrice();
        CheckPriceLimits(*Added);
        Line = &FCalc.Items.Add(std::move(Added));
    }
    Line->SetQuantity(FEntry.Quantity());
    lblWarning->setText(Line->WarningMessage.isEmpty()
                            ? QString()
                            : Format("%s (%s)", {Line->WarningMessage, Line->Article.NZOK_CODE()}));
    const TNamedMedicine Scan = FEntryScan;
    if (Scan.PackID >= 0)
        Line->ScannedPacks += Scan.PackID;
    SetEditArticle({});
    dgrdPrescriptionsItems->DataSet()->Locate("ARTICLE_ID", ArticleID);
    if (!Scan.PackCode.isEmpty() && StoresPrescriptions())
        ScanPack(*Line, Scan.PackCode);
}

void TPrescriptionPriceCalcDlgForm::acDeleteExecute()
{
    const bool IsInList = dgrdPrescriptionsItems->isAncestorOf(focusWidget());
    if ((!IsInList || !CurrentLine()) && DropEntry())
        return;
    TCalculatorLine& Line = *CurrentLine();
    VoidLines({&Line});
    FCalc.Items.Delete(FCalc.Items.IndexOf(Line));
    lblWarning->clear();
    Refresh();
}

void TPrescriptionPriceCalcDlgForm::acSelectDiscountExecute()
{
    dgrdPrescriptionsItems->setFocus();
    dgrdPrescriptionsItems->SetCurrentField("DISCOUNT");
}

// Enter goes from the code to the quantity, from there into
// the list, and from any other place back to the code.
bool TPrescriptionPriceCalcDlgForm::KeyPreview(QKeyEvent& Key)
{
    if (TCalculatorForm::KeyPreview(Key))
        return true;
    QWidget* const From = focusWidget();
    if (!IsEditable() || Key.modifiers() & ~Qt::KeypadModifier)
        return false;
    if (From == edArticleCode && (Key.key() == Qt::Key_Up || Key.key() == Qt::Key_Down)) {
        TDataSet& Lines = *dgrdPrescriptionsItems->DataSet(); // moves the current line, for F4 and F8
        Key.key() == Qt::Key_Up ? Lines.Prior() : Lines.Next();
        return true;
    }
    if (!IsEnter(Key))
        return false;
    if (!CommitPending())
        return true;
    if (From == edArticleCode && FEntry.HasArticle())
        edArticleQuantity->Enter();
    else if (From == edArticleQuantity)
        acAdd->Execute();
    else
        FocusCode();
    return true;
}

void TPrescriptionPriceCalcDlgForm::TakeStrayCode(const QString& Code)
{
    acAddExecute();
    edArticleCode->Type(Code);
    edArticleCode->TakeTyped();
    if (FEntry.HasArticle())
        edArticleQuantity->Enter();
}

bool TPrescriptionPriceCalcDlgForm::TakesEscape()
{
    return UndoTyping(focusWidget()) || DropEntry();
}

bool TPrescriptionPriceCalcDlgForm::DropEntry()
{
    if (!FEntry.HasArticle())
        return false;
    SetEditArticle({});
    FocusCode();
    return true;
}

// Adds a line that is still being entered, and stays: it may only have been looked up, and its price isn't in
// the sum that the patient was told.
bool TPrescriptionPriceCalcDlgForm::MayEnd()
{
    if (FEntry.HasArticle()) {
        acAddExecute();
        return false;
    }
    FocusCode();
    return N18Mode || !StoresPrescriptions() || FCalc.Items.Count() > 0;
}

bool TPrescriptionPriceCalcDlgForm::MayGiveUp()
{
    return FCalc.Items.Count() == 0 || Confirm("Въведени са данни за позиции, които ще бъдат загубени.\r\n"
                                               "Сигурни ли сте, че желаете да затворите прозореца?");
}

void TPrescriptionPriceCalcDlgForm::BeforeSale()
{
    if (FCalc.Items.Count() <= TPrescription::LineCount)
        OfferLinkedArticlesTransfer(FCalc);
}
