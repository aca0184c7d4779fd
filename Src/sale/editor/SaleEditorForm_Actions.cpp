#include "Platform/forms/EnterKey.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/sale/editor/SaleEditorForm.h"

#include "Platform/grid/GridSearch.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/MenuMirror.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/fiscal/documents/TicketTexts.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QApplication>
#include <QKeyEvent>

void TSaleEditorForm::SetUpActions()
{
    const auto Entering = [this] { return IsEditable() && IsOnGoods(); };
    const auto HasLines = [this] { return FSale.Items.Count() > 0; };
    EnableWhen({acAdd}, [=, this] { return Entering() && FEntry->CanAdd(); });
    EnableWhen({acEdit}, [=] { return Entering() && HasLines(); });
    EnableWhen({acDelete}, [=, this] {
        return Entering() && (HasLines() || FEntry->HasArticle()) && !FEntry->IsTakenBack();
    });
    EnableWhen({acDrugReference}, [=, this] { return Entering() && FEntry->HasArticle(); });
    EnableWhen({acShowLots}, [=, this] { return Entering() && FMay.LineDiscounts; });
    EnableWhen({acNextMeasure, acTargetArticles, acShowExpiringArticles}, Entering);
    EnableWhen({acTransfer},
               [=, this] { return Entering() && FEntry->acTransferNZOKQuantities->isVisible(); });
    EnableWhen({acSelectCustomerPrevSaleData}, [this] { return IsEditable(); });
    EnableWhen({acDiscountSumToDiscount}, [this] { return IsEditable() && FMay.TotalDiscount; });
    EnableWhen({acSetPosTOToBuyPrice}, [this] { return IsEditable() && FMay.LineDiscounts; });
    EnableWhen({acChangeAdditionalDiscountState}, [this] { return !cbAdditionalDiscount->isHidden(); });
    EnableWhen({acShowResto}, [=, this] { return HasLines() || FEntry->CanAdd(); });
    EnableWhen({acSticker, acExportToFile, acShowPrintMenu}, HasLines);
    EnableWhen({acPrintProforma}, [this] { return FSale.InvoiceNo().isNull(); });

    for (TAction* Aid : {acDiscountSumToDiscount, acTargetArticles, acShowExpiringArticles, acPrintProforma})
        Aid->setVisible(FRules.HasSellingAids);
    acShowLots->setVisible(FMay.LineDiscounts);
    acSetPosTOToBuyPrice->setVisible(AppOptions->AllowSettingDirectSaleDiscountToBuyPrice());
    acClose->setToolTip(
        "Ctrl+Enter - приключи продажбата; F3 - Отпечатай фискален бон и приключи продажбата.");
    acSetInvoiceRemark->setToolTip(
        "Забележка към фактурата (Ctrl+Shift+бутона за забележка по подразбиране от данните на клиента)");
    cbPrintTicket->setToolTip("F3 - Отпечатай фискален бон и приключи продажбата");

    if (GeneralOptions->ShowBonusInfoPopupInFreeSale())
        mnuSaleItems.addAction(acTargetArticles);
    mnuSaleItems.addActions({acShowExpiringArticles, acDiscountSumToDiscount});
    mnuSaleItems.addSeparator(); // the actions of add-ons follow
    mnuPrint.addAction(acPrintPreview);
    mnuPrint.addSeparator();
    mnuPrint.addAction(acPrintProforma);

    FEntry->OnChanged = [this] { ShowGoods(); };
    FEntry->OnCard = [this](const QString& Code) {
        panCustomerDetails->Patient->edCustomerName->OnTyped(Code);
    };
    dgrSaleItems->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(dgrSaleItems, &QWidget::customContextMenuRequested, this,
            [this](const QPoint& At) { mnuSaleItems.popup(dgrSaleItems->viewport()->mapToGlobal(At)); });
    connect(dgrSaleItems, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        acEdit->Execute();
        if (const auto Click = FColumnClicks.value(Field))
            Guarded(Click);
    });
    connect(&dgrSaleItems->ovSaleItems, &TDataSet::Scrolled, this,
            [this] { FNotes->ShowLine(dgrSaleItems->CurrentLine()); });
}

bool TSaleEditorForm::KeyPreview(QKeyEvent& Key)
{
    QWidget* const From = focusWidget();
    const bool IsPlain = !(Key.modifiers() & ~Qt::KeypadModifier);
    const bool IsInEntry = FEntry->isAncestorOf(From);

    if (Key.key() == Qt::Key_F5 && IsPlain && CanPrintTicketTexts()) { // with nothing to add, F5 finishes
        if (CommitPending())
            Finish(true, true);
        return true;
    }
    if (!IsEditable())
        return FStray.RefuseInStoredSale(Key, From);
    if (!FEntry->ReadsCodes() &&
        FStray.Take(Key, From, [this](const QString& Code) { return TakeStrayCode(Code); }))
        return true;
    if (!IsOnGoods())
        return false;
    if (Key.key() == Qt::Key_F1) {
        FEntry->SelectArticle();
    } else if (IsInEntry && FEntry->HandleKey(Key)) {
        return true;
    } else if (IsInEntry && IsEnter(Key)) { // Enter without an article leads back to the header
        (dtpSaleDate->isEnabled() ? static_cast<QWidget*>(dtpSaleDate) : cbxPaymentType)->setFocus();
    } else if (FEntry->hasFocus() && (Key.key() == Qt::Key_Up || Key.key() == Qt::Key_Down)) {
        TDataSet& Lines = dgrSaleItems->ovSaleItems; // moves the current line, for F6 and F8
        Key.key() == Qt::Key_Up ? Lines.Prior() : Lines.Next();
    } else if (From == dgrSaleItems && Key.key() == Qt::Key_Delete) {
        acDelete->Execute();
    } else if (IsEnter(Key) && !IsPlain && From == dgrSaleItems &&
               FEntry->dgrSaleDeliveryItems->isVisible() && FEntry->dgrSaleDeliveryItems->isEnabled()) {
        FEntry->dgrSaleDeliveryItems->setFocus();
    } else if (IsEnter(Key) && (IsPlain || From == dgrSaleItems) &&
               !(Key.modifiers() & Qt::ControlModifier)) {
        if (CommitPending())
            FEntry->Focus();
    } else {
        return !IsInEntry && LeadScanToArticle(Key);
    }
    return true;
}

// Takes a code that was scanned outside the row for goods: a customer's card, or an article. Both lead back
// to the goods.
bool TSaleEditorForm::TakeStrayCode(const QString& Code)
{
    const bool IsCard = IsCustomerCard(Code);
    const bool IsForCard = focusWidget() == panCustomerDetails->edCustomerBarcode;
    if (!IsCard && !(IsForCard ? FindArticleIDByBarcode(ReadBarcode(Code)) >= 0 : NamesGoods(Code)))
        return false;
    FStray.GiveBack();
    if (IsCard) {
        FEntry->OnCard(Code);
        if (!FRules.StartsOnCustomerPage)
            GoToPage(GoodsPage);
        return true;
    }
    GoToPage(GoodsPage);
    FEntry->TakeScan(Code);
    return true;
}

// Sends digits to the article's field where they mean nothing else: they are the beginning of a scan.
bool TSaleEditorForm::LeadScanToArticle(QKeyEvent& Key)
{
    const QWidget* From = focusWidget();
    const bool TakesDigits = qobject_cast<const QLineEdit*>(From) || From == dtpSaleDate ||
                             (From == dgrSaleItems && dgrSaleItems->Search().IsActive());
    if (TakesDigits || Key.text().size() != 1 || !Key.text()[0].isDigit())
        return false;
    FEntry->Focus();
    if (!FEntry->hasFocus())
        return false;
    QApplication::sendEvent(focusWidget(), &Key);
    return true;
}

void TSaleEditorForm::acAddExecute()
{
    if (FEntry->Commit())
        FEntry->Focus();
}

void TSaleEditorForm::acEditExecute()
{
    if (const TSaleItem* Line = dgrSaleItems->CurrentLine())
        FEntry->TakeBack(*Line);
}

void TSaleEditorForm::acDeleteExecute()
{
    const TSaleItem* Line = dgrSaleItems->CurrentLine();
    const bool IsInList = dgrSaleItems->isAncestorOf(focusWidget());
    if (FEntry->HasArticle() && (!IsInList || !Line)) { // nobody means a line in the list below
        FEntry->Drop();
        return FEntry->Focus();
    }
    if (!Line || !ConfirmDeletion(*Line))
        return;
    if (const QString Why = WhyArticleIsFrozen(Line->Article.ID()); !Why.isEmpty()) {
        if (!FSale.IsNew())
            throw EError(Why);
        if (!Confirm(Why + "\r\nСигурни ли сте, че желаете да изтриете тази позиция?"))
            return;
    }
    dgrSaleItems->DeleteCurrent();
    FNotes->CloseArticle();
    Refresh();
    FEntry->Focus();
}

void TSaleEditorForm::acDrugReferenceExecute()
{
    FEntry->EditArticle();
}

void TSaleEditorForm::acNextPageExecute()
{
    int Next = pcSale->currentIndex();
    do
        Next = (Next + 1) % pcSale->count();
    while (!pcSale->isTabVisible(Next));
    GoToPage(Next);
}

// Without an article in the row, the user means the lots of the current line.
void TSaleEditorForm::acShowLotsExecute()
{
    if (!FEntry->HasArticle() && FSale.Items.Count() > 0) {
        FEntry->dgrSaleDeliveryItems->hide(); // ToggleLots shows them again, with the focus
        acEditExecute();
    }
    FEntry->ToggleLots();
}

void TSaleEditorForm::acNextMeasureExecute()
{
    FEntry->NextMeasure();
}

void TSaleEditorForm::Finish(bool WithTicket, bool AsTexts)
{
    dtpSaleDate->CommitEntry();
    const bool IsInDoubt = FEntry->TakeDoubt(); // shows on the bill first, and the next F3 sells it
    if (!FEntry->EndQuantity() || !FEntry->Commit() || IsInDoubt) // a receipt can't be corrected
        return;
    FWantsTexts = AsTexts;
    if (WithTicket && MayTickReceipt())
        cbPrintTicket->setChecked(true);
    CloseWith(mrOk);
}

void TSaleEditorForm::acEscapeExecute()
{
    if (IsOnGoods() && FEntry->Drop())
        return FEntry->Focus();
    if (!UndoTyping(focusWidget()))
        acClose->Execute();
}

void TSaleEditorForm::acCloseExecute()
{
    if (FEntry->Commit())
        CloseWith(mrCancel);
}

void TSaleEditorForm::acMainMenuExecute()
{
    ShowMenuMirror(*this, *acMainMenu);
}
