#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/core/users/Rights.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/shared-ui/forms/TVNForm.h"

class QTabWidget;

// The window of an article. It changes the article and never saves it: whoever
// opened it does, when Execute answers true. The suppliers' codes and the
// additional barcodes, which have windows of their own, are stored at once.
//
// What a user may change follows from his rights, from the options and from the fund, which maintains some of
// the data of its medicines: MayChange is the one place for that.
class TArticleNomDetailForm : public TTVNForm {
    Q_OBJECT

    static constexpr TNumberRange Reserve{0, 999'999}; // no order could be proposed for a scanned barcode

    CONTROL(TDVObjectLabel, lblArticleName, "CYR_NAME");

    // Основни данни
    CONTROL(TDVObjectEdit, edName, "ANAME");
    CONTROL(TDVObjectEdit, edCyrName, "CYR_NAME");
    CONTROL(TDVObjectEdit, edGenerica, "GENERICA");
    CONTROL(TDVObjectEdit, edActiveQuantity, "ACTIVE_QUANTITY");
    CONTROL(TDVObjectEdit, edATCCode, "ATC_CODE");
    CONTROL(TDVObjectComboBox, cbxProducer, "PRODUCER_ID");
    CONTROL(TDVObjectComboBox, cbxGroup, "GROUP_ID");
    CONTROL(TDVObjectComboBox, cbxShelf, "SHELF_ID");
    CONTROL(TDVObjectComboBox, cbxVATLevel, "VATLevel");
    CONTROL(TDVObjectComboBox, cbxDrugType, "DRUG_TYPE_ID");
    CONTROL(TDVObjectCheckBox, cbIsSalable, "Активна стока", "IS_SALABLE");
    CONTROL(TDVObjectCheckBox, cbIsMedicine, "Стоката е лекарство", "IS_MEDICINE");
    CONTROL(TDVObjectCheckBox, cbWithPrescriptionOnly, "Изписва се с лекарско предписание",
            "WITH_PRESCRIPTION_ONLY");
    CONTROL(TDVObjectCheckBox, cbEMVSProduct, "Подлежи на верифициране", "EMVS_PRODUCT");
    CONTROL(TDVObjectEdit, edBarcode1, "BARCODE1");
    CONTROL(TDVObjectEdit, edBarcode2, "BARCODE2");
    CONTROL(TDVObjectCheckBox, cbPrintBarcode, "Печат на баркод", "PRINT_BARCODE");
    CONTROL(TDVObjectComboBox, cbxSaleDefaultMeasure, "SALE_DEFAULT_MEASURE_ID");
    CONTROL(TDVObjectComboBox, cbxAutoDeliveryMeasure, "AUTO_DELIVERY_MEASURE_ID");
    CONTROL(TDVObjectEdit, edMinReserve, "MIN_RESERVE", "0.##", Reserve);
    CONTROL(TDVObjectEdit, edMaxReserve, "MAX_RESERVE", "0.##", Reserve);
    CONTROL(TDVObjectComboBox, cbxMinReserveMeasure, "MIN_RESERVE_MEASURE_ID");
    CONTROL(TDVObjectEdit, edMaxOverrate, "MAX_OVERRATE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edDefaultDiscount, "DEFAULT_DISCOUNT", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edDirectSaleMaxPrice, "DIRECT_SALE_MAX_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectCheckBox, cbIsMinistryPrice, "Ценообразуване по МЗ", "IS_MINISTRY_PRICE");
    CONTROL(TDVObjectEdit, edBasePrice, "BASE_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectLabel, lblDeliveryPriceLimit, "DeliveryPriceLimit", "0.00");
    CONTROL(QLabel, lblPriceGroups, "Макс. продажна цена - спрямо надценките на ценовите групи");

    // НЗОК
    CONTROL(TDVObjectEdit, edNZOKCode, "NZOK_CODE");
    CONTROL(TDVObjectComboBox, cbxNZOKGroup, "NZOK_GROUP");
    CONTROL(TDVObjectComboBox, cbxPrescriptionType, "PRESCRIPTION_TYPE_ID");
    CONTROL(TDVObjectEdit, edQuantityPerPack, "QUANTITY_PER_PACK", "", NotNegative);
    CONTROL(TDVObjectComboBox, cbxProductGroup, "PRODUCT_GROUP_ID");
    CONTROL(TDVObjectComboBox, cbxMedicalArticleType, "MEDICAL_ARTICLE_TYPE_ID");
    CONTROL(TDVObjectEdit, edMaxPrice, "MAX_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edReinbursement, "REINBURSEMENT", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edMaxPatientPrice, "MAX_PATIENT_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edDefaultDiscountNZOK, "DEFAULT_DISCOUNT_NZOK", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edPrescriptionPeriod, "PRESCRIPTION_PERIOD", "", NotNegative);
    CONTROL(TDVObjectEdit, edDayDoseAllowed, "DAY_DOSE_ALLOWED", "0.##", NotNegative);
    CONTROL(TDVObjectLabel, lblAtomicMeasureName, "AtomicMeasureName");
    CONTROL(TDVObjectEdit, edMinReserveNZOK, "MIN_RESERVE_NZOK", "0.##", Reserve);
    CONTROL(TDVObjectEdit, edMaxReserveNZOK, "MAX_RESERVE_NZOK", "0.##", Reserve);
    CONTROL(TDVObjectComboBox, cbxMinReserveNZOKMeasure, "MIN_RESERVE_NZOK_MEASURE_ID");
    CONTROL(TDVObjectComboBox, cbxNZOKShelf, "NZOK_SHELF_ID");
    CONTROL(TDVObjectCheckBox, cbIsActive, "Активна в списъка на НЗОК", "IS_ACTIVE");
    CONTROL(TDVObjectCheckBox, cbIsFree, "Заплаща се от ЦУ на НЗОК", "IS_FREE");
    CONTROL(TDVObjectCheckBox, cbIsFullyPaid, "Напълно платена от НЗОК", "IS_FULLY_PAID");
    CONTROL(TDVObjectCheckBox, cbIsContractDiscounted, "С договорена отстъпка", "IS_CONTRACT_DISCOUNTED");
    CONTROL(TDVObjectCheckBox, cbIsDivisible, "Опаковката се дели", "IS_DIVISIBLE");
    CONTROL(TDVObjectCheckBox, cbIsControlledDose, "Контролирана доза", "IS_CONTROLLED_DOSE");
    CONTROL(TDVObjectCheckBox, cbHasSticker, "Със стикер", "HAS_STICKER");
    CONTROL(TGrid, dgrAgeRestrictions,
            {{"MKB", "МКБ", 8}, {"MIN_AGE", "Възраст|От", 8, "0.##"}, {"MAX_AGE", "Възраст|До", 8, "0.##"}});

    // Лекарствен справочник
    CONTROL(TDVObjectMemo, memDescription, "DESCRIPTION");
    CONTROL(TGrid, dgrSubstitudes, {{"ArticleID", "Код", 8}, {"CyrName", "Заместител", 36}});
    CONTROL(TGrid, dgrLastPrices,
            {{"KIND", "Последни цени", 16},
             {"BUY", "Дост.", 9, "0.00"},
             {"SALE", "Прод.", 9, "0.00"},
             {"PATIENT", "За пациента", 11, "0.00"}});
    CONTROL(TDVObjectMemo, memAdditionalInfo, "ADDITIONAL_INFO");
    CONTROL(TDVObjectCheckBox, cbShowAdditionInfoInDirectSale, "Покажи доп. инф. в своб. прод.",
            "SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE");
    CONTROL(TDVObjectCheckBox, cbExportToServices, "Експортирай към външни услуги", "EXPORT_TO_SERVICES");

    // Цени и промоции
    CONTROL(TDVObjectEdit, edDefaultDirectSalePrice, "DEFAULT_DIRECT_SALE_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edDefaultNZOKSalePrice, "DEFAULT_NZOK_SALE_PRICE", "0.00", NotNegative);
    CONTROL(TGrid, dgrPromotions,
            {
                {"DISCOUNT_PERCENT", "Отстъпка (%)", 12, "0.00", Editable()},
                {"PROMOTION_SALE_PRICE", "Пром. цена", 11, "0.00", Editable()},
                {"START_DATE", "Валидна|От", 19, "dd.mm.yyyy hh:nn:ss", Editable()},
                {"END_DATE", "Валидна|До", 19, "dd.mm.yyyy hh:nn:ss", Editable()},
                {"PERIOD_OF_PROMOTION", "Дни", 6, "0", Editable()},
                {"IS_S_PR_LIMITTED_TO_SUPP_PRICE", "Огр. прод. цена в своб. прод. до ЦТЕ с ДДС", 14,
                 CheckBox()},
                {"IS_HARD_DISCOUNT_PERCENT", "Не вземай предвид залож. отст. за клиент и гр. стоки", 21,
                 CheckBox()},
            });
    CONTROL(TDVObjectCheckBox, cbUseRepeatablePromotions, "Позволи ежедневни промоции",
            "GiveRepeatablePromotion");
    CONTROL(TDVObjectRadioGroup, gbRepeatablePromotionMode, "Разреши промоцията", "RepeatablePromotionsType",
            {"Седмично", "Дневно", "Смесено"});
    CONTROL(TDVObjectDateTimePicker, dtpStartTime, "DaylyTimeFilterStartTime", "HH:mm:ss");
    CONTROL(TDVObjectDateTimePicker, dtpEndTime, "DaylyTimeFilterEndTime", "HH:mm:ss");
    CONTROL(TDVObjectEdit, edRepeatableDiscount, "RepeatableDiscount", "0.##", UpTo100Percent);
    CONTROL(TDVObjectEdit, edRepeatablePromSalePrice, "RepeatablePromSalePrice", "0.00", NotNegative);
    CONTROL(TDVObjectCheckBox, cbLimitSalePriceToSupplierPrice,
            "Ограничи продажната цена в своб. прод. до ЦТЕ с ДДС", "IsSalePriceLimittedToSuppPrice");
    CONTROL(TDVObjectCheckBox, chbIsHardDiscountPercent,
            "Не вземай предвид заложените отстъпки за клиент и група стоки", "IsHardDiscountPercent");

    // Други
    CONTROL(TDVObjectCheckBox, cbBlockOrdersAndDels, "Блокирай за заявки и доставки",
            "BLOCK_ORDERS_AND_DELS");
    CONTROL(TDVObjectCheckBox, cbDoNotUseClientCardDiscount, "Не използвай отстъпки от клиентски карти",
            "DO_NOT_USE_CLIENT_CARD_DISCOUNT");
    CONTROL(TDVObjectEdit, edIALName, "IAL_NAME");
    CONTROL(TDVObjectEdit, edIALInn, "IAL_INN");
    CONTROL(TDVObjectEdit, edIALPru, "IAL_PRU");
    CONTROL(TDVObjectEdit, edNSCRLPCode, "NSCRLP_CODE");
    CONTROL(TDVObjectEdit, edNSCRLPMaxPrice, "NSCRLP_MAX_PRICE", "0.00", NotNegative);
    CONTROL(TDVObjectCheckBox, cbNSCRLPIsPril1, "Приложение 1", "NSCRLP_IS_PRIL1");
    CONTROL(TDVObjectCheckBox, cbNSCRLPIsPril2, "Приложение 2", "NSCRLP_IS_PRIL2");
    CONTROL(TDVObjectCheckBox, cbNSCRLPIsPril3, "Приложение 3", "NSCRLP_IS_PRIL3");
    CONTROL(TDVObjectCheckBox, cbNSCRLPIsPril4, "Приложение 4", "NSCRLP_IS_PRIL4");

public:
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acMeasures, "&Мерки", "F11");
    ACTION(acSupplierCodes, "&Кодове", "");
    ACTION(acLaunchArticleHistoryReport, "Ка&ртон", "");
    ACTION(acSuppliersAutoDelMeasures, "По доставчици...", "");
    ACTION(acAdditionalBarcodes, "Други баркодове...", "");
    ACTION(acTransToEnglish, "От кирилица", "");
    ACTION(acTransToBul, "От латиница", "");
    ACTION(acGenerateBarcode1, "Генерирай", "");
    ACTION(acGenerateBarcode2, "Генерирай", "");
    ACTION(acAddSubst, "Добави", "F5");
    ACTION(acDeleteSubst, "Изтрий", "F8");
    ACTION(acHyperJump, "Отвори", "");
    ACTION(acSPFixDenormFields, "Преизчисли", "");
    ACTION(acAddPromotion, "Добави", "");
    ACTION(acEditPromotion, "Редактирай", "");
    ACTION(acRemovePromotion, "Премахни", "");
    ACTION(acPromoToShelf, "За рафт...", "");
    ACTION(acPrintLabel, "Етикет...", "");
    ACTION(acEnableOrDisableNZOkActAwareControls, "", "Ctrl+Shift+Alt+N");
    ACTION(acChangeEMVSProductFlag, "", "Ctrl+Shift+F2");

    explicit TArticleNomDetailForm(TArticle& Article, bool DrugReferenceMode = false,
                                   QWidget* Owner = nullptr);

    bool Execute() { return ShowModal() == mrOk; }

protected:
    void DoAfterShow() override;
    bool IsEntered() const override;
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
    void acMeasuresExecute();
    void acSupplierCodesExecute();
    void acLaunchArticleHistoryReportExecute();
    void acSuppliersAutoDelMeasuresExecute();
    void acAdditionalBarcodesExecute();
    void acTransToEnglishExecute();
    void acTransToBulExecute();
    void acGenerateBarcode1Execute() { GenerateBarcode("BARCODE1"); }
    void acGenerateBarcode2Execute() { GenerateBarcode("BARCODE2"); }
    void acAddSubstExecute();
    void acDeleteSubstExecute();
    void acHyperJumpExecute();
    void acSPFixDenormFieldsExecute();
    void acAddPromotionExecute() { dgrPromotions->AppendRow(); }
    void acEditPromotionExecute() { dgrPromotions->EditRow(); }
    void acRemovePromotionExecute() { dgrPromotions->DataSet()->Delete(); }
    void acPromoToShelfExecute();
    void acPrintLabelExecute();
    void acEnableOrDisableNZOkActAwareControlsExecute();
    void acChangeEMVSProductFlagExecute();

    void FillLists();
    void FillMeasures();
    void LayPages();
    TLayoutRows GeneralPage();
    TLayoutRows FundPage();
    TLayoutRows ReferencePage();
    TLayoutRows PricesPage();
    TLayoutRows OtherPage();
    void ServeActions();

    bool MayChange(const QString& Property) const;
    bool MayChangePromotions() const;
    void ApplyRights();

    bool TakeStrayCode(const QString& Code);
    void GenerateBarcode(const char* Property);
    void WarnOfSimilarNames();
    QString FindDoubtful() const;
    void ShowLastPrices();
    void ShowAgeRestrictions();

    void ServePromotions();
    void ApplyPromotionMode();
    QWidget* FaultyWeekday(); // the field of a weekday whose discount can't be; null when all can

    TArticle& FArticle;
    const bool FDrugReferenceMode;
    const bool FCanEdit;
    const bool FIsOpen; // some fields may be changed without the right to edit articles
    const bool FIsProducerFree;
    const bool FUsesMinistryPricing;
    const bool FWasSalable;
    const QStringList FOldNames, FOldBarcodes; // a new article has none, whoever has filled them in
    const bool FIsFilledIn;                    // a new article, by whoever has opened its card
    const bool FIsNZOKArticle;                 // it had the fund's data when it was loaded
    bool FNZOKLocked;                          // what the fund maintains
    TArticleRepeatablePromotions FRepeatable;  // the article gets it when the user confirms
    std::array<TDVObjectCheckBox*, 7> FWeekdays{};
    std::array<TDVObjectEdit*, 7> FWeekdayDiscounts{};
    std::array<TDVObjectEdit*, 7> FWeekdayPrices{};
    TMemTable FAges{
        {{"MKB", TFieldType::String, 10}, {"MIN_AGE", TFieldType::Float}, {"MAX_AGE", TFieldType::Float}}};
    TMemTable FLastPrices{{{"KIND", TFieldType::String, 30},
                           {"BUY", TFieldType::Currency},
                           {"SALE", TFieldType::Currency},
                           {"PATIENT", TFieldType::Currency}}};
    TStrayScans FStray;
    QTabWidget* FPages = nullptr;
};
