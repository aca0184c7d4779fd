// What a user may change in the article's window.

#include "Src/nomenclatures/article-windows/ArticleNomDetailForm.h"

#include "Src/core/users/UserRights.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QTabWidget>

namespace {

// These are maintained by the updates of the fund's nomenclature.
const QStringList FundProperties{"GENERICA",
                                 "ACTIVE_QUANTITY",
                                 "ATC_CODE",
                                 "NZOK_CODE",
                                 "NZOK_GROUP",
                                 "PRESCRIPTION_TYPE_ID",
                                 "QUANTITY_PER_PACK",
                                 "MAX_PRICE",
                                 "REINBURSEMENT",
                                 "MAX_PATIENT_PRICE",
                                 "PRODUCT_GROUP_ID",
                                 "MEDICAL_ARTICLE_TYPE_ID",
                                 "IS_DIVISIBLE",
                                 "IS_FREE",
                                 "IS_ACTIVE",
                                 "IS_FULLY_PAID",
                                 "IS_CONTRACT_DISCOUNTED"};

// Users without the right to edit articles may change these, if the pharmacy allows it.
const QStringList OpenProperties{"SHELF_ID",
                                 "NZOK_SHELF_ID",
                                 "ADDITIONAL_INFO",
                                 "SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE",
                                 "DEFAULT_DIRECT_SALE_PRICE",
                                 "DEFAULT_NZOK_SALE_PRICE"};

} // namespace

bool TArticleNomDetailForm::MayChange(const QString& Property) const
{
    if (Property.startsWith("DEFAULT_") && Property.endsWith("_SALE_PRICE") && !HasRight(raEditDefaultPrices))
        return false;
    if (!FCanEdit)
        return FIsOpen && OpenProperties.contains(Property);
    if (Property == "IS_SALABLE")
        return HasRight(raActivateArticles);
    if (FIsNZOKArticle && FNZOKLocked &&
        (FundProperties.contains(Property) || (Property == "PRODUCER_ID" && !FIsProducerFree)))
        return false;
    if (Property == "IS_MINISTRY_PRICE")
        return FUsesMinistryPricing;
    if (Property == "BASE_PRICE")
        return FArticle.IS_MINISTRY_PRICE();
    if (Property == "DIRECT_SALE_MAX_PRICE" || Property == "WITH_PRESCRIPTION_ONLY")
        return FArticle.IS_MEDICINE();
    return true;
}

void TArticleNomDetailForm::ApplyRights()
{
    for (QWidget* Widget : findChildren<QWidget*>())
        if (auto* Control = dynamic_cast<IObjectControl*>(Widget);
            Control && Control->Binding().DataObject() == &FArticle)
            Widget->setEnabled(MayChange(Control->Binding().DataProperty()));
    memDescription->setEnabled(true);
    memDescription->setReadOnly(!MayChange("DESCRIPTION"));
    lblPriceGroups->setVisible(FArticle.WITH_PRESCRIPTION_ONLY());
    ApplyPromotionMode();
}

void TArticleNomDetailForm::acEnableOrDisableNZOkActAwareControlsExecute()
{
    FNZOKLocked = !FNZOKLocked;
    ApplyRights();
}

void TArticleNomDetailForm::ServeActions()
{
    const auto When = [](TAction* Action, std::function<bool()> Is) {
        Action->OnUpdate = [=] { Action->setEnabled(Is()); };
    };
    const auto IsOnPage = [this](int Page) { return FPages->currentIndex() == Page; };
    acOK->OnUpdate = [this] {
        ApplyRights(); // a change may open or close other fields
        acOK->setEnabled(FCanEdit || FIsOpen);
    };
    When(acTransToEnglish,
         [this] { return MayChange("ANAME") && edName->text().isEmpty() && !edCyrName->text().isEmpty(); });
    When(acTransToBul, [this] {
        return MayChange("CYR_NAME") && edCyrName->text().isEmpty() && !edName->text().isEmpty();
    });
    // The buttons are closed once the field has a barcode: a second Enter after a scan would press them.
    When(acGenerateBarcode1,
         [this] { return FCanEdit && !FArticle.IsNew() && edBarcode1->text().isEmpty(); });
    When(acGenerateBarcode2,
         [this] { return FCanEdit && !FArticle.IsNew() && edBarcode2->text().isEmpty(); });
    When(acAdditionalBarcodes, [this] { return !FArticle.IsNew(); });
    When(acSuppliersAutoDelMeasures, [this] { return FCanEdit; });
    When(acAddSubst, [=, this] { return FCanEdit && IsOnPage(2); });
    When(acDeleteSubst,
         [=, this] { return FCanEdit && IsOnPage(2) && !dgrSubstitudes->DataSet()->IsEmpty(); });
    When(acHyperJump, [this] { return memDescription->textCursor().hasSelection(); });
    When(acSPFixDenormFields, [this] { return FCanEdit && !FArticle.IsNew(); });
    When(acEnableOrDisableNZOkActAwareControls, [this] { return FCanEdit && FIsNZOKArticle; });
    When(acChangeEMVSProductFlag, [this] { return FCanEdit; });
    When(acAddPromotion, [this] { return MayChangePromotions(); });
    When(acPromoToShelf, [this] { return MayChangePromotions(); });
    for (TAction* Action : {acEditPromotion, acRemovePromotion})
        When(Action, [this] { return MayChangePromotions() && !dgrPromotions->DataSet()->IsEmpty(); });
    if (!IsReportDataClassRegistered("Картон на стока"))
        acLaunchArticleHistoryReport->SetMissing("Справката не е налична.");

    acLaunchArticleHistoryReport->setToolTip("Извиква справката картон на стока");
    acSuppliersAutoDelMeasures->setToolTip("Мярка за автоматично завеждане за конкретен доставчик");
    acAdditionalBarcodes->setToolTip("Допълнителни баркодове");
    acTransToEnglish->setToolTip("Автоматичен превод от кирилица");
    acTransToBul->setToolTip("Автоматичен превод от латиница");
    acGenerateBarcode1->setToolTip("Генерирай баркод");
    acGenerateBarcode2->setToolTip("Генерирай баркод");
    acHyperJump->setToolTip("Прескача на селектираното лекарство");
    acAddPromotion->setToolTip("Добави промоция");
    acEditPromotion->setToolTip("Редактирай промоцията");
    acRemovePromotion->setToolTip("Премахни промоция");
    acPromoToShelf->setToolTip("Приложи текущата промоция за рафт");
    acPrintLabel->setToolTip("Отпечатай етикет");

    if (FArticle.IsNew() && GeneralOptions->AutoCheckNewArticleNameForExistence())
        for (TDVObjectEdit* Edit : {edName, edCyrName})
            Edit->OnValueChanged = [this](const QVariant&, const QVariant&) { WarnOfSimilarNames(); };
}
