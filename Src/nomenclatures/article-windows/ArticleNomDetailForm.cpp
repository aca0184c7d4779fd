#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/texts/CheckedCode.h"
#include "Library/texts/Texts.h"
#include "Platform/values/Format.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/UserRights.h"
#include "Src/nomenclatures/article-windows/ArticleAdditionalBarcodesForm.h"
#include "Src/nomenclatures/article-windows/ArticleNomMeasureForm.h"
#include "Src/nomenclatures/article-windows/ArticleSupplierCodesEditDlgForm.h"
#include "Src/nomenclatures/article-windows/SupplierAutoDelMeasureForm.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/lookups/NameSearch.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QKeyEvent>
#include <QTabWidget>

TArticleNomDetailForm::TArticleNomDetailForm(TArticle& Article, bool DrugReferenceMode, QWidget* Owner)
    : TTVNForm("Данни за стоката", Owner),
      FArticle(Article),
      FDrugReferenceMode(DrugReferenceMode),
      FCanEdit(HasRight(raEditArticles) && Article.NHIF_PERIOD_ID() < 0),
      FIsOpen(GeneralOptions->UnlockArticlePropsWhenUserHasNoRights() && Article.NHIF_PERIOD_ID() < 0),
      FIsProducerFree(GeneralOptions->DoNotLockNZOKProducers()),
      FUsesMinistryPricing(UseMinistryPricing()),
      FWasSalable(Article.IS_SALABLE()),
      FOldNames(Article.ID() > 0 ? QStringList{Article.CYR_NAME(), Article.ANAME()} : QStringList()),
      FOldBarcodes(Article.ID() > 0 ? QStringList{Article.BARCODE1(), Article.BARCODE2()} : QStringList()),
      FIsFilledIn(Article.IsNew() && Article.IsModified()),
      FIsNZOKArticle(Article.HasNZOKData()),
      FNZOKLocked(GetDisableArticleNZOKActualizationAwareControls())
{
    if (DrugReferenceMode)
        setWindowTitle(windowTitle() + " - " +
                       (Article.IsNew() ? QString() : QString("%1 / ").arg(Article.ID())) +
                       Article.CYR_NAME());
    if (Article.NHIF_PERIOD_ID() >= 0)
        setWindowTitle(windowTitle() + " за период " + Article.PeriodText());
    FormStore.DefaultWidth = 980;
    FormStore.DefaultHeight = 640;
    FRepeatable.Assign(Article.RepeatablePromotions);
    FillLists();
    FillMeasures();
    ServePromotions();
    Edit(Article);
    for (TDVObjectEdit* Barcode : {edBarcode1, edBarcode2}) {
        // A scan enters the whole code of a pack; the article keeps its product code.
        Barcode->setMaxLength(255);
        if (ReadScannedCodes)
            ReadScannedCodes(*Barcode);
    }
    edNZOKCode->OnValueChanged = [&Article](const QVariant&, const QVariant& Code) {
        Article.SetNZOK_CODE(Code.toString().toUpper());
    };
    LayPages();
    ShowLastPrices();
    ShowAgeRestrictions();
    ShowObjects(*dgrSubstitudes, Article.GetSubstitudes());
    ServeActions();
    ApplyRights();
    AskBeforeDropping();
}

void TArticleNomDetailForm::DoAfterShow()
{
    FPages->setCurrentIndex(FDrugReferenceMode ? 2 : 0);
    (FDrugReferenceMode ? static_cast<QWidget*>(memDescription) : edName)->setFocus();
}

// Measures, barcodes and substitutes are changed without touching a field.
bool TArticleNomDetailForm::IsEntered() const
{
    return TTVNForm::IsEntered() || (!FIsFilledIn && FArticle.IsModified());
}

void TArticleNomDetailForm::acOKExecute()
{
    dgrPromotions->DataSet()->CheckBrowse(); // takes over the row that the user is still in
    if (!FArticle.ConfirmDeactivation(FWasSalable))
        return;
    if (!FArticle.HasAtomicMeasure())
        throw EError("Няма указана атомарна мярка!");
    if (QWidget* Faulty = FaultyWeekday()) {
        FPages->setCurrentIndex(3);
        Faulty->setFocus();
        throw EError("Въвели сте невалидна стойност за седмичните отстъпки!");
    }
    FArticle.SetRepeatablePromotions(FRepeatable);
    if (!FArticle.IsModified())
        return CloseUnchanged();
    FArticle.SetNZOK_CODE(FArticle.NZOK_CODE().toUpper());
    if (const QString Faulty = FArticle.Validate(); !Faulty.isEmpty())
        return FocusDataProperty(*this, Faulty);
    if (const QString Doubtful = FindDoubtful(); !Doubtful.isEmpty())
        return FocusDataProperty(*this, Doubtful);
    CloseWith(mrOk);
}

// Asks about names and barcodes that are new and may be wrong. Answers the property that the user wants to
// look at again.
QString TArticleNomDetailForm::FindDoubtful() const
{
    if (QStringList{FArticle.CYR_NAME(), FArticle.ANAME()} != FOldNames && FArticle.NameExists() &&
        !ConfirmWithCare(QString("Вече има друга стока с наименование „%1“.\r\n"
                                 "Сигурни ли сте, че желаете да запишете и тази?")
                             .arg(FArticle.CYR_NAME())))
        return "CYR_NAME";
    for (const char* Property : {"BARCODE1", "BARCODE2"})
        if (const QString Barcode = FArticle.property(Property).toString();
            !FOldBarcodes.contains(Barcode) && !ConfirmBarcode(Barcode))
            return Property;
    return {};
}

void TArticleNomDetailForm::acMeasuresExecute()
{
    if (TArticleNomMeasureForm(FArticle, FCanEdit, this).ShowModal() != mrOk)
        return;
    FillMeasures();
    RefreshBoundControls(*this);
}

void TArticleNomDetailForm::acSupplierCodesExecute()
{
    EditArticleSupplierCodes(FArticle, FCanEdit, this);
}

void TArticleNomDetailForm::acSuppliersAutoDelMeasuresExecute()
{
    TSupplierAutoDelMeasureForm(FArticle, this).ShowModal();
}

void TArticleNomDetailForm::acAdditionalBarcodesExecute()
{
    TArticleAdditionalBarcodesForm(FArticle.ID(), FCanEdit, this).ShowModal();
}

void TArticleNomDetailForm::acLaunchArticleHistoryReportExecute()
{
    PreviewReport("Картон на стока - пълен", &FArticle);
}

void TArticleNomDetailForm::acTransToEnglishExecute()
{
    FArticle.SetANAME(TransToEnglish(FArticle.CYR_NAME()));
    RefreshBoundControls(*this);
}

void TArticleNomDetailForm::acTransToBulExecute()
{
    FArticle.SetCYR_NAME(TransToBul(FArticle.ANAME()));
    RefreshBoundControls(*this);
}

// Makes a barcode of the article's number. If another article
// has it, the number 1000 higher is tried, and so on.
void TArticleNomDetailForm::GenerateBarcode(const char* Property)
{
    QString Barcode;
    for (int Number = FArticle.ID();
         Barcode.isEmpty() || !DescribeBarcodeUse(Barcode, FArticle.ID()).isEmpty(); Number += 1000)
        Barcode = BuildCheckedCode(Number);
    FArticle.setProperty(Property, Barcode);
    FArticle.SetPRINT_BARCODE(true);
    RefreshBoundControls(*this);
}

void TArticleNomDetailForm::WarnOfSimilarNames()
{
    if (const QString Similar = FindSimilarArticleNames(FArticle.ANAME(), FArticle.CYR_NAME());
        !Similar.isEmpty())
        ShowInfo(Similar);
}

void TArticleNomDetailForm::acChangeEMVSProductFlagExecute()
{
    FArticle.SetEMVS_PRODUCT(!FArticle.EMVS_PRODUCT());
    RefreshBoundControls(*this);
    acOK->Execute();
}

// Takes the barcode of a pack that is scanned into another field, such as the name or the minimum stock.
bool TArticleNomDetailForm::TakeStrayCode(const QString& Code)
{
    const QWidget* Field = focusWidget();
    if (Field == edBarcode1 || Field == edBarcode2 || FPages->currentIndex() != 0 || !NamesGoods(Code))
        return false;
    FStray.GiveBack();
    const QString Barcode = ReadBarcode(Code);
    if (Barcode == FArticle.BARCODE1() || Barcode == FArticle.BARCODE2())
        return true;
    for (TDVObjectEdit* Free : {edBarcode1, edBarcode2})
        if (Free->isEnabled() && Free->text().isEmpty()) {
            FArticle.setProperty(Free->Binding().DataProperty().toLatin1(), Barcode);
            Free->RefreshFromObject();
            return true;
        }
    throw EError(
        Format("Кодът \"%s\" не е въведен: в картата на стоката няма свободно поле за баркод.", {Code}));
}

bool TArticleNomDetailForm::KeyPreview(QKeyEvent& Key)
{
    if (FStray.Take(Key, focusWidget(), [this](const QString& Code) { return TakeStrayCode(Code); }))
        return true;
    if (Key.key() != Qt::Key_F1 || focusWidget() != edNSCRLPCode || !edNSCRLPCode->isEnabled())
        return false;
    if (QString Code = FArticle.NSCRLP_CODE(); SelectNHISArticleCode(Code) && !Code.trimmed().isEmpty()) {
        FArticle.SetNSCRLP_CODE(Code);
        RefreshBoundControls(*this);
    }
    return true;
}
