#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/DeliveryArticles.h"
#include "Src/deliveries/editor/LineColours.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/parcels/Batches.h"

namespace {

QString StockText(const TArticle& Article, TDeliveryKind Kind)
{
    const int Left = GetArticleQuantityLeft(Article.ID(), Kind);
    if (Left <= 0)
        return "Няма нал. кол.";
    QStringList Names;
    for (const TArticleMeasure& Measure : Article.Measures())
        Names += Measure.ShortName;
    const QString Counts = QuantityToMeasuresText(Left, Article.PackMeasureID(), Article.Measures());
    return Counts + ' ' + Names.mid(0, Counts.count('/') + 1).join('/');
}

QString LastPricesText(int ArticleID, TDeliveryKind Store)
{
    const auto Text = [](const TDeliveryPrices& Of) {
        return Format("%.2f / %.2f", {Of.SupplierUnitPrice, Of.SalePrice});
    };
    const QString Last = Text(GetArticleLastDeliveryPrices(ArticleID, Store));
    if (!AppOptions->ShowBeforeLastArticlePricesInDelivery())
        return Last;
    return Last + " (" + Text(GetArticleBeforeLastDeliveryPrices(ArticleID, Store)) + ')';
}

// Whether anything has happened to a lot: that ties it to its article.
bool HasLotHistory(int LotID)
{
    return QueryHasRows(R"(SELECT 1 FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :ID
                           UNION ALL SELECT 1 FROM INV_COR_ITEM WHERE DELIVERY_ITEM_ID = :ID
                           UNION ALL SELECT 1 FROM SALE_PRICE_COR_ITEM WHERE DELIVERY_ITEM_ID = :ID)",
                        {{"ID", LotID}});
}

} // namespace

void TDeliveryEditDlgForm::SetUpArticleEntry()
{
    edArticle->setMaxLength(500);
    edArticle->setToolTip("Стока (F3 -> смяна флага \"Търси по код на доставчика\")");
    cbxLookUpBySupplierCode->setToolTip(
        "Позволява търсене по код на доставчика с цел по-лесното му намиране, ако няма наличен файл за автом. завеждане");
    if (ReadScannedCodes)
        ReadScannedCodes(*edArticle);
    edArticle->OnValueChanged = [this](const QVariant&, const QVariant& Text) {
        TakeArticleText(Text.toString().trimmed());
    };

    edQuantity->setMaxLength(15);
    edQuantity->setAlignment(Qt::AlignRight);
    edQuantity->setToolTip("Доставено количество");
    edQuantity->OnValueChanged = [this](const QVariant&, const QVariant& Text) {
        TakeQuantity(Text.toString());
    };
    connect(cbMeasure, &QComboBox::activated, this, [this] { ShowQuantity(); });

    cbParcelNo->setEditable(true);
    cbParcelNo->setInsertPolicy(QComboBox::NoInsert);
    // A completed text would get in the way: a new number may be the beginning of an old one.
    cbParcelNo->setCompleter(nullptr);
    cbParcelNo->setToolTip("Номер на партидата");
    connect(cbParcelNo, &QComboBox::editTextChanged, this, &TDeliveryEditDlgForm::FollowParcelNo);
    edeExpiryDate->setToolTip("Срок на годност на партидата (мм:гг)");
    edeCertificateDate->setToolTip("Дата на сертификата (мм:гг)");
    edCertificateNo->setMaxLength(50);
}

bool TDeliveryEditDlgForm::CanAssignBarcodes() const
{
    return HasRight(raEditArticles) && !AppOptions->DenyNewBarcodeAssignment();
}

bool TDeliveryEditDlgForm::IsStickerRequired() const
{
    const QDate Day =
        FDelivery.INVOICE_DATE().isValid() ? FDelivery.INVOICE_DATE() : FDelivery.DEL_DATE().date();
    return !FDelivery.IsNZOK() || Day < GetNZOKWholesalerCodeNotRequiredStartDate();
}

// Begins a line with the article of a typed or scanned text. Raises to keep the user in the box.
void TDeliveryEditDlgForm::TakeArticleText(const QString& Text)
{
    if (HasArticle()) {
        if (Text == QString::number(FArticle->ID()))
            return;
        edArticle->SetValue(QString::number(FArticle->ID()));
        throw EError(
            "Опитвате да промените стоката на съществуваща позиция от доставка!\r\nПърво изтрийте позицията, след което въведете нова!");
    }
    edArticle->SetValue({});
    if (Text.isEmpty())
        return;
    try {
        FindAndBeginLine(Text);
    } catch (const EError& Failure) {
        if (IsLostConnection(Failure)) { // the text stays, so that Enter takes it when the connection is back
            ClearLine();
            edArticle->setText(Text);
            edArticle->selectAll();
        }
        throw;
    }
}

void TDeliveryEditDlgForm::FindAndBeginLine(const QString& Text)
{
    int ID = FindArticleForDelivery(
        Text, cbxLookUpBySupplierCode->isChecked() ? std::optional(FDelivery.SUPPLIER_ID()) : std::nullopt);
    const bool WasFound = ID > 0;
    if (ID < 1 && CanAssignBarcodes() && IsValidBarcode(Text))
        ID = OfferToAssignBarcode(Text, FDelivery.IsNZOK());
    if (ID < 1)
        ID = ChooseArticle(Text);
    if (ID < 1)
        throw EAbort();
    BeginLine(ID);
    if (WasFound)
        TakeScannedPack(Text);
}

// Begins the next line with goods that were scanned into another field.
bool TDeliveryEditDlgForm::TakeStrayCode(const QString& Code)
{
    if (focusWidget() == edArticle || !NamesGoods(Code))
        return false;
    FStray.GiveBack();
    if (!HasArticle() || (CommitPending() && PostLine()))
        TakeArticleText(Code);
    return true;
}

int TDeliveryEditDlgForm::ChooseArticle(const QString& Search)
{
    if (Search.isEmpty() && cbxLookUpBySupplierCode->isChecked())
        return ChooseArticleBySupplierCode(FDelivery.SUPPLIER_ID(), FDelivery.DeliveryKind());
    return ChooseArticleForDelivery(ProductCodeOrText(Search), FDelivery.DeliveryKind());
}

void TDeliveryEditDlgForm::acSelectArticleExecute()
{
    const int ID = ChooseArticle({});
    if (ID < 1)
        return;
    if (HasArticle() && ID == FArticle->ID())
        return edQuantity->setFocus();
    if (FEdited && HasLotHistory(FEdited->ID))
        throw EError("Не може да се промени стоката! Има направени продажби от тази позиция.");
    BeginLine(ID);
}

void TDeliveryEditDlgForm::acNewArticleExecute()
{
    TArticle().AddNew();
}

// Begins a line with the article, with one pack and no prices. Raises when the article can't be received.
void TDeliveryEditDlgForm::BeginLine(int ArticleID)
{
    FArticle = LoadArticleForDelivery(ArticleID, FDelivery.DeliveryKind());
    FPrices.SetArticle(*FArticle);
    FPrices.ResetValues();
    FPrices.Overrate = FPrices.DefaultOverrate();
    FQuantity = FArticle->AtomicMeasureFactor();
    ClearLineControls();
    edArticle->SetValue(QString::number(ArticleID));
    FLinePanel->setEnabled(true);
    ShowArticleDetails();
    if (IsStickerRequired() && FDelivery.IsNZOK() && !FArticle->HAS_STICKER() &&
        cbSticker->currentText() == "00")
        cbSticker->setCurrentText(DistributorSticker);
    edQuantity->setFocus();
    edQuantity->selectAll();
    WarnOfMissingPrices();
}

void TDeliveryEditDlgForm::ClearLine()
{
    FArticle.reset();
    FEdited = nullptr;
    FPacks = {};
    FQuantity = 0;
    FPrices.ResetValues();
    ClearLineControls();
    edArticle->SetValue({});
    edArticle->setFocus();
    FLinePanel->setEnabled(false);
    lblEdit->hide();
    lblArticleName->setText("Изберете стока");
    lblArticleName->setToolTip({});
    lblArticleName->setStyleSheet({});
    for (QLabel* Fact : {lblBasePrice, lblVAT, lblNZOKPrice, lblMaxPrice, lblRealOverrate,
                         lblLastSupplierPrice, lblArticleQLeft})
        Fact->clear();
    UpdateVerificationButton();
}

void TDeliveryEditDlgForm::ClearLineControls()
{
    for (TDVEdit* Box : {edSupplierPrice, edDiscount, edBuyPrice, edOverrate, edSalePrice})
        Box->SetValue(0.0);
    edQuantity->SetValue("0");
    cbMeasure->clear();
    cbParcelNo->clear();
    cbParcelNo->clearEditText();
    cbParcelNo->lineEdit()->setMaxLength(20);
    FOwnExpiry.reset();
    edeExpiryDate->SetValue({});
    edCertificateNo->SetValue({});
    edeCertificateDate->SetValue({});
    cbShelf->setCurrentIndex(0);
    cbSticker->setCurrentIndex(cbSticker->findText(FSupplierSticker));
}

void TDeliveryEditDlgForm::ShowArticleDetails()
{
    const TArticle& Article = *FArticle;
    const bool IsNZOK = FDelivery.IsNZOK();
    FMeasures = Article.Measures();
    ShowMeasures(cbMeasure->KeyValue());
    ShowParcels();

    const bool IsFullyPaid = IsNZOK && Article.IS_FULLY_PAID();
    lblArticleName->setText(Article.CYR_NAME());
    lblArticleName->setToolTip(Article.CYR_NAME() + (IsFullyPaid ? " (Заплаща се напълно от НЗОК)" : ""));
    lblArticleName->setStyleSheet(IsFullyPaid ? "color: " + FullyPaidText.name() : QString());
    lblBasePrice->setText(AppOptions->ShowArticleGroupInsteadOfBasePriceInDeliveryEdit()
                              ? GetArticleGroupName(Article.GROUP_ID())
                              : Format("%.2f", {Article.BASE_PRICE()}));
    lblNZOKPrice->setText(AppOptions->AdvancedOptions()->ShowReimbursementInDelivery()
                              ? Format("%.2f / %.2f", {Article.MAX_PRICE(), Article.REINBURSEMENT()})
                              : Format("%.2f", {Article.MAX_PRICE()}));
    lblLastSupplierPrice->setText(LastPricesText(Article.ID(), FDelivery.DeliveryKind()));
    if (AppOptions->ShowArticleQuantityLeftInDeliveryEdit())
        lblArticleQLeft->setText(StockText(Article, FDelivery.DeliveryKind()));
    FOverrateLabel->setText(FPrices.MinistryBasePrice > 0 ? "Надценка аптека:" : "Търг.надценка:");

    const int ShelfID = IsNZOK ? Article.NZOK_SHELF_ID() : Article.SHELF_ID();
    cbShelf->setCurrentIndex(ShelfID == 0 ? 0 : cbShelf->findData(ShelfID));
    cbSticker->setEnabled(IsNZOK && (Article.HAS_STICKER() || FSupplierSticker == "00"));
    const Currency FixedPrice =
        IsNZOK ? Article.DEFAULT_NZOK_SALE_PRICE() : Article.DEFAULT_DIRECT_SALE_PRICE();
    edSalePrice->setEnabled(FixedPrice < Currency(0.01) || FCanChangeDefaultSalePrice);
    ShowPrices();
}

// Lists the article's known batches. What was typed stays.
void TDeliveryEditDlgForm::ShowParcels()
{
    const QSignalBlocker Quiet(cbParcelNo);
    const QString Typed = cbParcelNo->currentText();
    cbParcelNo->clear();
    FillWithBatches(*cbParcelNo, FArticle->ID());
    cbParcelNo->setCurrentIndex(-1);
    cbParcelNo->setEditText(Typed);
}

// Shows the expiry of a known batch, and takes it away again when the typing goes on to another number.
void TDeliveryEditDlgForm::FollowParcelNo(const QString& No)
{
    if (const QDate Known = ExpiryInList(*cbParcelNo, No); Known.isValid()) {
        if (!FOwnExpiry && focusWidget() == cbParcelNo)
            FOwnExpiry = edeExpiryDate->Value();
        edeExpiryDate->SetValue(Known);
    } else if (FOwnExpiry) {
        edeExpiryDate->SetValue(*std::exchange(FOwnExpiry, {}));
    }
}

void TDeliveryEditDlgForm::WarnOfMissingPrices()
{
    TAppAdvancedOptions& Advanced = *AppOptions->AdvancedOptions();
    const TArticle& Article = *FArticle;
    const auto IsUnwanted = [&](const char* Pattern) {
        return ShowMessageDontShowAgain(Format(Pattern, {Article.CYR_NAME()}), "Не показвай повече", false);
    };
    if (Article.IS_MINISTRY_PRICE() && Article.BASE_PRICE() == 0 && Advanced.ShowDeliveryNoBasePrice())
        Advanced.SetShowDeliveryNoBasePrice(!IsUnwanted(
            "Базовата цена на %s не е въведена!\n\nЩе се доверим на цената на доставчика при ценообразуването."));
    if (Article.IS_MEDICINE() && !Article.WITH_PRESCRIPTION_ONLY() && Article.DIRECT_SALE_MAX_PRICE() == 0 &&
        !Advanced.DoNotShowDeliveryNoMedicMaxPrice())
        Advanced.SetDoNotShowDeliveryNoMedicMaxPrice(IsUnwanted(
            "Лекарството %s се отпуска без лекарско предписание, но за него не е въведена максимална продажна цена. Ще бъде използвано стандартно ценообразуване!"));
}

// Lists the article's measures, and chooses the given one, or the pack when it is not among them.
void TDeliveryEditDlgForm::ShowMeasures(int MeasureID)
{
    cbMeasure->clear();
    for (const TArticleMeasure& Measure : FMeasures)
        cbMeasure->AddKeyItem(Measure.ShortName, Measure.ID);
    cbMeasure->setCurrentIndex(qMax(0, cbMeasure->findData(MeasureID)));
    ShowQuantity();
}

void TDeliveryEditDlgForm::acNextMeasureExecute()
{
    cbMeasure->setCurrentIndex((cbMeasure->currentIndex() + 1) % qMax(1, cbMeasure->count()));
    ShowQuantity();
    edQuantity->selectAll();
}

void TDeliveryEditDlgForm::ShowQuantity()
{
    edQuantity->SetValue(QuantityToMeasuresText(FQuantity, cbMeasure->KeyValue(), FMeasures));
    cbMeasure->setToolTip(cbMeasure->currentText() + " (F12)");
    UpdateVerificationButton();
}

// Takes over the typed quantity. Text that is none becomes
// one of the measure, and the user stays to look at it.
void TDeliveryEditDlgForm::TakeQuantity(const QString& Text)
{
    if (!HasArticle())
        return;
    const bool IsRead =
        ParseMeasuresQuantity(Text, FQuantity, cbMeasure->KeyValue(), FMeasures) && FQuantity > 0;
    if (IsRead && !Text.isEmpty())
        return UpdateVerificationButton();
    ParseMeasuresQuantity("1", FQuantity, cbMeasure->KeyValue(), FMeasures);
    ShowQuantity();
    ShowError(Text.isEmpty() ? "Не е въведена стойност!"
                             : QString("„%1“ не е количество. Въведете число над нулата.").arg(Text));
    throw EAbort();
}
