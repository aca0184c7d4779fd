#include "Src/sale/corrections/CorrectionLinesForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/windows/PackStatus.h"

#include <QScreen>
#include <QToolTip>

static TStornoCase StornoCase(const TSaleCorrection& Note)
{
    TStornoCase Case{.SaleUNP = Note.N18Document.N18UNP(), .HasInvoice = Note.BearsInvoiceNo()};
    for (const TSaleCorrectionItem& Item : Note.Items) {
        Case.LowersPrices |= Item.DeltaPrice() < 0;
        Case.ReturnsGoods |= Item.DeltaQuantity() < 0;
    }
    return Case;
}

TCorrectionLinesForm::TCorrectionLinesForm(const QString& Caption, TSaleCorrection& Note, QWidget* Owner)
    : TTVNForm(Caption, Owner), FNote(Note)
{
    if (const QString UNP = Note.N18Document.N18UNP(); !UNP.isEmpty())
        setWindowTitle(Caption + " ( " + UNP + " )");

    const bool Verifies = IsEMVSVerifyOn(pdSaleCor) && Note.Sale().HasEMVSItems();
    dgrItems->Change("EMVS_BARCODES_STATUS", PackStatusPictures(), Hidden(!Verifies), Optional(false));
    dgrItems->Change("EMVS_BARCODES_INFO", Hidden(!Verifies), Optional(false));
    dgrItems->Change("TOTAL_DELTA_PRICE", FooterBy([&Note] {
                         return "Общо: " + FormatFloat("#0.00", Note.GetTotalDeltaPrice());
                     }));
    dgrItems->Change("TOTAL_DELTA_PRICE_WITH_TO", FooterBy([&Note] {
                         return "Общо с ТО: " + FormatFloat("#0.00", Note.GetTotalWithDiscount());
                     }));
    dgrItems->setTabKeyNavigation(false);
    DownOnEnter(*dgrItems);
    connect(&ShowObjects(*dgrItems, Note.Items), &TDataSet::FieldChanged, dgrItems, &TGrid::RenewFooter);
    connect(dgrItems, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field == "EMVS_BARCODES_STATUS" && CurrentItem()->Line.Article.EMVS_PRODUCT())
            Guarded([this] { ShowEMVSPackResults(CurrentItem()->Packs); });
    });
    FormStore.Keep({dgrItems});
    FormStore.DefaultWidth =
        std::min(fontMetrics().horizontalAdvance('0') * 150, screen()->availableSize().width() * 98 / 100);
    FormStore.DefaultHeight = fontMetrics().lineSpacing() * 28;

    acAddGS1Barcode->setToolTip("Добави баркод за верификация");
    acAddGS1Barcode->setVisible(Verifies);
}

void TCorrectionLinesForm::LetEdit(const QStringList& Fields)
{
    for (const QString Field : {"DELTA_QUANTITY", "DELTA_PRICE"}) {
        const bool May = Fields.contains(Field);
        dgrItems->Change(Field, Editable(May),
                         Coloured(May ? QToolTip::palette().color(QPalette::ToolTipBase) : QColor()));
    }
}

void TCorrectionLinesForm::DoAfterShow()
{
    dgrItems->setFocus();
    dgrItems->SetCurrentField("DELTA_QUANTITY");
}

bool TCorrectionLinesForm::KeyPreview(QKeyEvent& Key)
{
    return FStray.TakeInCells(Key, *dgrItems, [this](const QString& Code) { GoToScanned(Code); });
}

// Goes to the line of the pack that was scanned, which is returned next. Of several lots that is the one of
// the pack's batch, else the first that the customer still has something of.
void TCorrectionLinesForm::GoToScanned(const QString& Code)
{
    if (!CommitPending())
        return;
    const int ArticleID = ArticleOfCode(Code);
    const QString Batch = ScannedProductCode(Code).isEmpty() ? QString() : TGS1Barcode(Code).Product().Batch;
    int Best = -1, BestRank = -1;
    for (int At = 0; At < FNote.Items.Count(); ++At) {
        const TSaleCorrectionItem& Item = FNote.Items[At];
        const bool IsOfBatch =
            !Batch.isEmpty() && Item.Part.ParcelNo.compare(Batch, Qt::CaseInsensitive) == 0;
        const int Rank = 2 * IsOfBatch + (Item.DeltaQuantity() > -Item.Quantity);
        if (Item.Line.Article.ID() == ArticleID && Rank > BestRank)
            Best = At, BestRank = Rank;
    }
    if (Best < 0 || !dgrItems->DataSet()->Locate("ITEM_INDEX", Best))
        throw EError(Format("Стоката с код \"%s\" не е от тази продажба.", {Code}));
    dgrItems->SetCurrentField("DELTA_QUANTITY");
}

TSaleCorrectionItem* TCorrectionLinesForm::CurrentItem() const
{
    TDataSet& Rows = *dgrItems->DataSet();
    return Rows.IsEmpty() ? nullptr : &FNote.Items[Rows["ITEM_INDEX"].AsInteger()];
}

void TCorrectionLinesForm::StornoAll()
{
    FNote.StornoAll();
    FNote.Items.Refresh();
}

TProductCheck TCorrectionLinesForm::ProductCheck(int ArticleID) const
{
    return ArticleProductCheck(ArticleID, HasRight(raEditArticles));
}

void TCorrectionLinesForm::acAddGS1BarcodeExecute()
{
    TSaleCorrectionItem& Item = *CurrentItem();
    if (!ScanEMVSPack(Item.Packs, {}, IsEMVSRealtimeCheckOn(pdSaleCor), ProductCheck(Item.Line.Article.ID())))
        return;
    FNote.SetModified(true);
    RefreshInPlace(*dgrItems->DataSet());
}

bool TCorrectionLinesForm::StaysToScan()
{
    if (!IsEMVSVerifyOn(pdSaleCor) || !FNote.GetMissingPacks().WantsToScan())
        return false;
    // Opens the window for the scan at once: a code that is
    // scanned in the list would be taken for a quantity.
    for (int At = 0; At < FNote.Items.Count(); ++At)
        if (FNote.Items[At].LacksPacks()) {
            dgrItems->DataSet()->Locate("ITEM_INDEX", At);
            acAddGS1Barcode->Execute();
            break;
        }
    return true;
}

bool TCorrectionLinesForm::OwesReceipt() const
{
    return FNote.NeedsReceipt() && FNote.HasDeltas() &&
           (FNote.IsNew() || SettleReceipt(FNote.ID, dtSaleCor) != EReceipt::Printed);
}

bool TCorrectionLinesForm::CloseQuery(int& Result)
{
    if (Result != mrOk)
        return GiveUp();
    const bool Owes = OwesReceipt();
    if (!Owes && (!FNote.IsModified() || (FNote.IsNew() && !FNote.HasDeltas()))) {
        TellOthers();
        Result = FIsMadeHere && !FNote.IsNew() ? mrOk : mrCancel;
        return true;
    }
    return Finish(Owes);
}

bool TCorrectionLinesForm::Finish(bool WithReceipt)
{
    TFDStornoType Reason = stReturn;
    if ((WithReceipt && !CheckN18DeviceConnection()) || (FNote.IsModified() && StaysToScan()) ||
        (WithReceipt && !SelectN18StornoType(StornoCase(FNote), Reason)) ||
        (FNote.IsNew() && FNote.BearsInvoiceNo() && !BeginInvoiceNumbering()))
        return false;
    if (FNote.IsModified())
        FNote.Save();
    FIsUntold = !FNote.IsNew();
    if (WithReceipt) {
        LetEdit({});
        if (PrintReceipt(FNote.Receipt(Reason), FNote.N18Document) != EReceipt::Printed)
            return false;
    }
    TellOthers();
    return true;
}

void TCorrectionLinesForm::TellOthers()
{
    if (std::exchange(FIsUntold, false))
        FNote.TellOthers();
}

bool TCorrectionLinesForm::GiveUp()
{
    if (FNote.IsNew())
        return true;
    if (FNote.HasUnstoredPacks()) { // the packs lie on the counter, whatever comes of the rest
        FNote.SavePacks();
        FNote.RegisterPacks();
    }
    if (!FNote.NeedsReceipt() || !FIsMadeHere)
        return true;
    if (SettleReceipt(FNote.ID, dtSaleCor) != EReceipt::NotPrinted) {
        TellOthers();
        return true;
    }
    if (!AskN18Warning(
            "Сторно бонът не е отпечатан и документът ще бъде изтрит.\nСигурни ли сте, че се отказвате от него?"))
        return false;
    FNote.Delete();
    return true;
}
