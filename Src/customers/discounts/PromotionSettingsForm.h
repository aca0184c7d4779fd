#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"
#include "Src/shared-ui/forms/TVNForm.h"

// The general settings with the same names, while their dialog is open.
class TPromotionSettings : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(Currency, SALE_STANDARD_DISCOUNT)
    PUBLISHED(Currency, PRESCR_STANDARD_DISCOUNT)
    PUBLISHED(int, GIFT_PROMOTION_SALE_COUNT)
    PUBLISHED(int, GIFT_PROMOTION_PRESCR_COUNT)
    PUBLISHED(Currency, AdditionalDiscountDirectSale)
    PUBLISHED(Currency, AdditionalDiscountNZOK)
    PUBLISHED(int, SingleArticlePromOptions)
    PUBLISHED(int, ArticlePromotionDiscountLimitationOptions)
};

// The settings for all that a pharmacy gives away. The three windows that open from here save by themselves.
class TAppGeneralOptionsPromDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edStandardSaleDiscount, "SALE_STANDARD_DISCOUNT", "0.00", DiscountOrSurcharge);
    CONTROL(TDVObjectEdit, edStandardNZOKDiscount, "PRESCR_STANDARD_DISCOUNT", "0.00", DiscountOrSurcharge);
    CONTROL(TDVObjectEdit, edGiftDirectSales, "GIFT_PROMOTION_SALE_COUNT");
    CONTROL(TDVObjectEdit, edGiftPrescriptions, "GIFT_PROMOTION_PRESCR_COUNT");
    CONTROL(TDVObjectEdit, edAdditionalDiscountDirectSale, "AdditionalDiscountDirectSale", "0.00",
            UpTo100Percent);
    CONTROL(TDVObjectEdit, edAdditionalDiscountNZOK, "AdditionalDiscountNZOK", "0.00", UpTo100Percent);
    CONTROL(TDVObjectRadioGroup, rgSalePriceLimitation, "Ограничаване на прод. цена",
            "SingleArticlePromOptions",
            {"Не позволявай прод. цена в своб. прод. да пада под ЦТЕ с ДДС",
             "Позволявай прод. цена в своб. прод. да пада под ЦТЕ с ДДС", "Зависи от артикула"});
    CONTROL(TDVObjectRadioGroup, rgDiscountLimitation, "Ограничаване на процент отстъпка",
            "ArticlePromotionDiscountLimitationOptions",
            {"Използвай по-високата отстъпка от промоцията и тази на клиента",
             "Използвай твърдата отстъпка (%) в позиц. от продажбите", "Зависи от артикула"});
    ACTION(acPositionDiscountNZOK, "Позиционни ТО в рецепти &НЗОК", "");
    ACTION(acClientsPromotions, "Отстъпки по &клиенти", "");
    ACTION(acCustomerCardTypes, "&Типове карти", "");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TAppGeneralOptionsPromDialogForm(TPromotionSettings& Settings, QWidget* Owner);

private:
    void acPositionDiscountNZOKExecute();
    void acClientsPromotionsExecute();
    void acCustomerCardTypesExecute();
    void acOKExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
