#include "Src/sale/entry/EntryRow.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/texts/Texts.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/stock/Stock.h"

#include <QHBoxLayout>
#include <QScopedValueRollback>

TEntryRow::TEntryRow(TSale& Sale, TSaleAddOns& AddOns, TArticleNotes& Notes, const TEntryRules& Rules)
    : FSale(Sale), FLine(Sale.EditItem()), FAddOns(AddOns), FNotes(Notes), FRules(Rules)
{
    edArticle->OnTyped = [this](const QString& Text) { Typed(Text); };
    edArticle->setToolTip("Баркод, код или част от името на стоката");
    if (ReadScannedCodes)
        ReadScannedCodes(*edArticle);
    acSelectArticle->setToolTip("F1 - Избор на стока от списъка на стоките");
    acTransferNZOKQuantities->setToolTip("Прехвърляне на количества от склад НЗОК (Ctrl+Shift+M)");
    acTransferNZOKQuantities->setVisible(Rules.TakesFromFundStore &&
                                         AppOptions->AdvancedOptions()->EnableNZOKToFreeSaleTransfer());
    SetUpQuantity();

    for (QWidget* Large : std::initializer_list<QWidget*>{edArticle, lblArticleName, edQuantity, lblEdit})
        Enlarge(*Large, 1.25);
    edArticle->setFixedWidth(edArticle->fontMetrics().horizontalAdvance('0') * 16);
    edQuantity->setFixedWidth(edQuantity->fontMetrics().horizontalAdvance('0') * 7);
    edQuantity->setAlignment(Qt::AlignCenter);
    cbxMeasure->setMinimumContentsLength(7);
    lblArticleName->setWordWrap(true); // strength and form stand at the name's end
    lblArticleFacts->setTextFormat(Qt::RichText);
    FillRow(*lblArticleName);
    FillRow(*lblArticleFacts);
    SetTextColour(*lblEdit, Qt::darkRed);

    auto* panQuantity = new QWidget;
    panQuantity->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    auto* Fields = new QHBoxLayout(panQuantity);
    Fields->setContentsMargins({});
    Fields->addWidget(edQuantity);
    Fields->addWidget(cbxMeasure);
    Fields->addLayout(FMoreFields = new QHBoxLayout);
    Fields->addWidget(lblArticleFacts, 1);
    Fields->addWidget(lblEdit);
    if (Rules.Fields) {
        AddField(FOwnFields = Rules.Fields(FLine));
        FEnterPath << FOwnFields->EnterStop();
    }
    Lay({
        {"Стока:", edArticle, SideButton(acSelectArticle), SideButton(acTransferNZOKQuantities),
         lblArticleName},
        {"Количество:", panQuantity},
        {dgrSaleDeliveryItems},
    });
    static_cast<QGridLayout*>(layout())->setRowStretch(2, 0);
    dgrSaleDeliveryItems->hide();
    setFocusProxy(edArticle);
}

void TEntryRow::AddField(QWidget* Field)
{
    FMoreFields->addWidget(Field);
    if (Field->focusPolicy() & Qt::TabFocus)
        FEnterPath << Field;
}

TDirectSaleType TEntryRow::Mode() const
{
    return FImportLog ? dstStandard : TDirectSaleType(AppOptions->DirectSaleType());
}

bool TEntryRow::HasArticle() const
{
    return FLine.HasArticle();
}

bool TEntryRow::IsUsable() const
{
    return FIsTakenBack || (HasArticle() && FLine.QuantityLeft > 0 && !FLine.Article.IS_DRUG());
}

bool TEntryRow::CanAdd() const
{
    return !FIsTakenBack && IsUsable() && FLine.Quantity() > 0;
}

void TEntryRow::Refresh()
{
    if (std::exchange(FShownArticleID, FLine.Article.ID()) != FLine.Article.ID() && HasArticle())
        ShowArticle();
    edArticle->Show(HasArticle() ? QString::number(FLine.Article.ID()) : QString());
    lblArticleName->setText(FLine.Article.CYR_NAME());
    lblEdit->setVisible(FIsTakenBack);
    edQuantity->Show(HasArticle() ? FLine.QuantityVisual() : QString());
    cbxMeasure->SetKeyValue(FLine.MeasureID());
    if (FOwnFields)
        FOwnFields->Refresh();
    lblArticleFacts->setText(HasArticle() ? ArticleFacts() : QString());
    // Widgets of add-ons are left alone: they know by themselves when they are of use, also for an article
    // that is lacking.
    for (QWidget* Field :
         std::initializer_list<QWidget*>{edQuantity, cbxMeasure, FOwnFields, lblArticleFacts})
        if (Field)
            Field->setEnabled(IsUsable());
    dgrSaleDeliveryItems->setEnabled(IsUsable());
    RefreshLots();
}

QString TEntryRow::ArticleFacts() const
{
    const auto Fact = [](const QString& Caption, const QString& Value) {
        return "&nbsp;&nbsp;&nbsp;" + Caption + " <b>" + Value.toHtmlEscaped() + "</b>";
    };
    const Currency LastPrice = FLine.Article.LAST_DELIVERY_ITEM_SALE_PRICE();
    const int Factor = FLine.Measure().Factor;
    QString Facts = Fact("Налично:", FLine.QuantityLeftVisual());
    if (AppOptions->AdvancedOptions()->ShowQuantityLeftNZOKInDirectSale())
        Facts += Fact("НЗОК:", FLine.QuantityLeftNZOKVisual());
    Facts +=
        Fact("Посл. ц.:", MoneyText(LastPrice) + (Factor > 1 ? " / " + MoneyText(LastPrice / Factor) : ""));
    return FShelf.isEmpty() ? Facts : Facts + Fact("Рафт:", FShelf);
}

void TEntryRow::Changed()
{
    Refresh();
    OnChanged();
}

void TEntryRow::Typed(const QString& Text)
{
    const bool IsShortNumber = Text.size() <= 3 && IsDigitsOnly(Text);
    const bool MayMeanOther = IsShortNumber && FSale.Items.Count() > 0;
    if (Text.isEmpty())
        FNotes.CloseArticle();
    else if (FIsTakenBack && IsShortNumber) { // that is the quantity
        QuantityTyped(Text);
        if (!ApplyQuantity()) {
            edQuantity->Enter(); // it may be corrected there, and the next pack agrees to it
            throw EAbort();      // the key that brought it does no more
        }
    } else if (const std::optional<TScanned> Scanned = ResolveArticle(Text, FRules.Range(FSale));
               Scanned && !Scanned->IsCard) {
        // A pack is the next article. A typed number corrects the one in the row. The label of an article
        // without a barcode has its number, too: there only the scanner's speed tells.
        const bool IsPack =
            IsValidBarcode(Text) && (FIsScanned || Text != QString::number(Scanned->ArticleID));
        if (!FIsCorrected && CanAdd() && (IsPack || Scanned->LotID >= 0))
            EndLine(Text);
        SetArticle(*Scanned);
        FIsInDoubt = MayMeanOther;
    } else {
        if (Scanned)
            OnCard(Text);
        throw EAbort(); // without an article the key that brought the text does no more
    }
}

void TEntryRow::Enter(int ArticleID)
{
    if (ArticleID == FLine.Article.ID() && IsUsable() && FLine.Quantity() > 0) {
        FLine.RefreshQuantityLeft(); // after a transfer there may be enough for a quantity that was cut
        Changed();
        return edQuantity->Enter();
    }
    if (!Commit())
        return;
    Focus();
    SetArticle({ArticleID});
    MoveOn();
}

void TEntryRow::acSelectArticleExecute()
{
    edArticle->Revert();
    if (!edArticle->hasFocus() && !Commit())
        return;
    Focus();
    const int Picked = SelectArticleFull(FLine.Article.ID(), FRules.Range(FSale));
    if (Picked >= 0 && Picked != FLine.Article.ID())
        SetArticle({Picked});
    MoveOn();
}

void TEntryRow::acTransferNZOKQuantitiesExecute()
{
    int ArticleID = HasArticle() ? FLine.Article.ID() : FShortArticleID;
    if (ExecuteNZOKToFreeSaleTransfer(ArticleID, 0))
        Enter(ArticleID);
}

void TEntryRow::SetArticle(const TScanned& Scanned, int Quantity)
{
    Finish();
    FNotes.CloseArticle();
    try {
        Bring(Scanned, Quantity);
    } catch (const EError& Failure) {
        if (IsLostConnection(Failure)) // whoever scans the article again finds no half of it
            Empty();
        throw;
    }
}

void TEntryRow::Bring(const TScanned& Scanned, int Quantity)
{
    CheckArticleMayMove(Scanned.ArticleID);
    FShortArticleID = -1;
    if (!Scanned.PackCode.isEmpty() && !FAddOns.AllAgree(&TSaleAddOn::AcceptPackCode, Scanned.PackCode))
        return Changed();
    if (const TSaleItem* Sold = FSale.FindItemByArticleID(Scanned.ArticleID))
        Open(*Sold);
    else if (!Begin(Scanned.ArticleID))
        return Changed();

    const int PacksBefore = FLine.EMVSBarcodesCount();
    const bool IsAskedFor = !FAddOns.AllAgree(&TSaleAddOn::IsUnasked, Scanned.PackCode);
    if (!Scanned.PackCode.isEmpty() && !FAddOns.AllAgree(&TSaleAddOn::AcceptPack, FLine, Scanned.PackCode))
        return Clear();
    FAddOns.Tell(&TSaleAddOn::ArticleSet, FLine, Scanned.PackCode);
    const int Packs = FLine.EMVSBarcodesCount();
    const bool LackedScan = IsAskedFor || (Packs > PacksBefore && Packs <= FLine.GivenPacksCount());
    if (FIsTakenBack && LackedScan) {
        if (Mode() == dstStandard)
            Commit();
    } else if (FIsTakenBack) {
        TakeMore(Scanned.LotID, Quantity);
    } else {
        TakeFirstQuantity(Scanned.LotID, Quantity);
    }
    if (HasArticle() && !FGoesStraightIn)
        Changed();
}

// False for an article that shows in the row but can't be sold.
bool TEntryRow::Begin(int ArticleID)
{
    FIsCorrected = false;
    if (!FLine.SetArticle(ArticleID))
        throw EError(Format("Стока с код %d вече не съществува. Изберете друга.", {ArticleID}));
    const TArticle& Article = FLine.Article;
    int MeasureID = Article.SALE_DEFAULT_MEASURE_ID();
    if (const int NameID = Article.GetMeasureNameID(MeasureID); NameID < 0 || !IsMeasureOffered(NameID))
        MeasureID = Article.GetFirstDirectSaleMeasure();
    if (MeasureID < 0) {
        FLine.Clear();
        throw EError("Стоката няма мерки, позволени за използване в директна продажба!");
    }
    FLine.SetQuantityInMeasure(1, MeasureID);
    FRules.Begun(FLine);
    FLine.RefreshQuantityLeft();
    FNotes.ShowArticle(Article, FSale.SaleDate());
    WarnAboutArticle();
    FQuantityTyped = IsUsable();
    return IsUsable();
}

bool TEntryRow::IsMeasureOffered(int MeasureNameID) const
{
    return !FRules.HidesBlockedMeasures || !FLine.Article.BlockedForDirectSale().IsBlocked(MeasureNameID);
}

void TEntryRow::WarnAboutArticle()
{
    const TArticle& Article = FLine.Article;
    const bool ComesFromPrescription = FSale.IsVeteranSale() || (FImportLog && FSale.Doctor.ID() >= 0);
    const bool NeedsPrescription = Article.WITH_PRESCRIPTION_ONLY() && !ComesFromPrescription &&
                                   !AppOptions->DoNotShowWithPrescrOnlyWarning();
    if (NeedsPrescription || Article.IS_DRUG())
        Refresh(); // the article shows behind the warning
    if (NeedsPrescription)
        ShowWarning(Format("Внимание: Лекарството %s се изписва само срещу рецепта!", {Article.CYR_NAME()}));
    if (Article.IS_DRUG())
        WarnOfControlledDrug(Article.CYR_NAME());
    if (FLine.QuantityLeft < 1)
        OfferTransfer();
    if (FLine.QuantityLeft < 1) {
        FLine.SetQuantity(0);
        TellShortage();
    }
}

void TEntryRow::TakeBack(const TSaleItem& Line)
{
    if (!Commit())
        return;
    CheckArticleMayMove(Line.Article.ID());
    FShortArticleID = -1; // who agreed to a quantity that was cut agreed to no later change
    Open(Line);
    Changed();
    Focus();
}

void TEntryRow::Open(const TSaleItem& Line)
{
    FLine.Assign(Line);
    FLine.RefreshQuantityLeft();
    FLine.SetModified(false);
    FIsTakenBack = true;
    FQuantityTyped = false;
}

// Shows what is read only once for an article in the row: its measures and its shelf.
void TEntryRow::ShowArticle()
{
    const TArticle& Article = FLine.Article;
    TKeyItems Measures;
    for (const TArticleMeasure& Measure : Article.Measures())
        if (IsMeasureOffered(Measure.MeasureNameID))
            Measures.push_back({Measure.ShortName, Measure.ID});
    cbxMeasure->SetKeyItems(Measures);
    FShelf.clear();
    if (Mode() != dstStandard || FIsTakenBack)
        FShelf = DescribeShelf(Article.SHELF_ID());
}

void TEntryRow::Restore(const TState& State)
{
    FIsTakenBack = State.IsTakenBack && FSale.FindItemByArticleID(FLine.Article.ID());
    FQuantityTyped = State.QuantityTyped && HasArticle();
    Refresh();
}

bool TEntryRow::Commit()
{
    FIsInDoubt = false;
    if (!HasArticle())
        return true;
    if (!dgrSaleDeliveryItems->CommitEntry())
        return false;
    edQuantity->TakeTyped();
    if (FQuantityTyped) {
        ApplyQuantity();
        if (FLine.Quantity() == 0)
            return false;
    }
    FLastArticleID = FLine.Article.ID();
    if (IsUsable() && FLine.Quantity() > 0) {
        if (!FAddOns.AllAgree(&TSaleAddOn::AcceptLine, FLine))
            return false;
        if (FIsTakenBack) {
            StoreBack();
        } else {
            FRules.Joins(FLine);
            FSale.AddEditItemToItems();
        }
    }
    // In the standard mode the article has only just come, and nobody has read its notes.
    if (Mode() != dstStandard)
        FNotes.CloseArticle();
    Clear();
    return true;
}

void TEntryRow::StoreBack()
{
    if (!FLine.IsModified())
        return;
    TSaleItem* Sold = FSale.FindItemByArticleID(FLine.Article.ID());
    if (!Sold) {
        ShowError("Продажната позиция не е намерена.");
        return;
    }
    FLine.EnsureMinimumTotal();
    Sold->Assign(FLine);
    FSale.SetModified(true);
}

void TEntryRow::Finish()
{
    if (!HasArticle())
        return;
    const bool IsAgreed = FShortArticleID == FLine.Article.ID(); // to the quantity that was cut
    if (FIsTakenBack && FLine.IsModified() &&
        (IsAgreed ||
         Confirm("Направени са промени по продажната позиция.\r\n\r\nЖелаете ли да запазите промените?"))) {
        if (!Commit())
            throw EAbort();
    } else {
        Clear();
    }
}

bool TEntryRow::Drop()
{
    if (!HasArticle() && edArticle->text().isEmpty())
        return false;
    edArticle->Revert();
    edQuantity->Revert();
    if (FOwnFields)
        FOwnFields->Revert();
    FNotes.CloseArticle();
    Clear();
    return true;
}

void TEntryRow::Empty()
{
    FQuantityTyped = FIsInDoubt = false;
    if (isAncestorOf(window()->focusWidget()))
        Focus();
    ovSaleDeliveryItems->Cancel();
    FLine.Clear();
    FIsTakenBack = false;
}

// Clears the row in any case: the line is already where it belongs, also when that can't be shown yet.
void TEntryRow::Clear()
{
    Empty();
    Insist([this] { Changed(); });
}

void TEntryRow::EditArticle()
{
    TArticle Article;
    if (!Article.Load(FLine.Article.ID()) || !Article.Edit(true))
        return;
    Article.Load(Article.ID()); // in a chain the change is only a request yet
    if (Article.AtomicMeasureFactor() != FLine.Article.AtomicMeasureFactor()) {
        // The article's quantities are counted in another unit now: what was entered means nothing any more.
        if (const TSaleItem* Sold = FSale.FindItemByArticleID(Article.ID())) {
            LogN18VoidSaleItem(FSale, *Sold);
            FSale.DeleteItem(FSale.Items.IndexOf(*Sold));
        }
        Clear();
        return Enter(Article.ID());
    }
    for (TSaleItem* Line : {&FLine, FSale.FindItemByArticleID(Article.ID())})
        if (Line) {
            Line->Article.Assign(Article);
            if (IndexOfMeasure(Article.Measures(), Line->MeasureID()) < 0)
                Line->SetMeasureID(Article.AtomicMeasureID());
        }
    ShowArticle();
    Changed();
}

QStringList TEntryRow::Import(const QList<TImportedLine>& Lines)
{
    if (!Commit())
        throw EAbort();
    QStringList Log;
    const QScopedValueRollback Importing(FImportLog, &Log);
    for (const TImportedLine& Line : Lines) {
        if (!Line.WhyMissing.isEmpty()) {
            Log << Line.WhyMissing;
            continue;
        }
        try {
            SetArticle({Line.ArticleID, Line.LotID}, Line.Quantity);
            if (!Commit())
                Clear();
        } catch (const EAbort&) {
            Clear();
        } catch (const EError& Refusal) {
            Log << Format("Стока %d ", {Line.ArticleID}) + Refusal.Message();
            Clear();
        }
    }
    return Log;
}
