#include "Src/customers/discounts/PromotionSettingsForm.h"

#include "Src/customers/Customers.h"
#include "Src/customers/discounts/ClientsPromDialogForm.h"
#include "Src/customers/discounts/CustomerCardTypesForm.h"
#include "Src/customers/discounts/PrescriptionPosDiscountsNZOKForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"

#include <QMetaProperty>

void EditPromotionSettings(TSettingsPages& Pages)
{
    TPromotionSettings Settings;
    const QMetaObject& Class = *Settings.metaObject();
    for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At)
        Class.property(At).write(&Settings, Pages.Entered(Class.property(At).name()));
    if (TAppGeneralOptionsPromDialogForm(Settings, Pages.window()).ShowModal() != mrOk)
        return;
    for (int At = Class.propertyOffset(); At < Class.propertyCount(); ++At)
        Pages.Enter(Class.property(At).name(), Class.property(At).read(&Settings));
}

TAppGeneralOptionsPromDialogForm::TAppGeneralOptionsPromDialogForm(TPromotionSettings& Settings,
                                                                   QWidget* Owner)
    : TTVNForm("Настройки на промоциите", Owner)
{
    const auto Typed = [](const QString& Text) { return qAbs(TextToValue(Text, etFloat).toDouble()); };
    for (TDVObjectEdit* Edit : {edStandardSaleDiscount, edStandardNZOKDiscount})
        Edit->OnConvert = [Typed](const QString& Text) -> QVariant { return qMin(Typed(Text), 100.0); };
    for (TDVObjectEdit* Edit :
         {edGiftDirectSales, edGiftPrescriptions, edAdditionalDiscountDirectSale, edAdditionalDiscountNZOK})
        Edit->OnConvert = [Typed](const QString& Text) -> QVariant {
            return qRound(qMin(Typed(Text), 100000.0));
        };
    rgSalePriceLimitation->setEnabled(GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale());
    for (QWidget* Choice : {rgSalePriceLimitation, rgDiscountLimitation})
        Choice->setToolTip(
            "Зависи от разширената настройка, която ограничава цената в свободна продажба до ЦТЕ с ДДС.");
    Edit(Settings);
    Lay({
        {"Стандартна ТО в директни продажби :", edStandardSaleDiscount, "%"},
        {"Стандартна ТО в рецептите по НЗОК :", edStandardNZOKDiscount, "%"},
        {Group("Известяване за даване на подарък на всяка n-та продажба / рецепта НЗОК",
               {{"Директни продажби :", edGiftDirectSales, "Рецепти НЗОК :", edGiftPrescriptions},
                {"Оставете 0 ако не желаете да бъдете известявани."}})},
        {Group("Позволи залагането на допълнителни отстъпки в продажбите :",
               {{"Директни продажби :", edAdditionalDiscountDirectSale, "%",
                 "Рецепти НЗОК :", edAdditionalDiscountNZOK, "%"}})},
        {Group("Промоции на стоки", {{rgSalePriceLimitation}, {rgDiscountLimitation}})},
        {acPositionDiscountNZOK, acClientsPromotions, acCustomerCardTypes},
        {acOK, acCancel},
    });
}

void TAppGeneralOptionsPromDialogForm::acPositionDiscountNZOKExecute()
{
    TPrescriptionPosDiscountsNZOKForm(this).ShowModal();
}

void TAppGeneralOptionsPromDialogForm::acClientsPromotionsExecute()
{
    TAppGeneralOptionsClientsPromDialogForm(this).ShowModal();
}

void TAppGeneralOptionsPromDialogForm::acCustomerCardTypesExecute()
{
    TCustomerCardTypesForm(this).ShowModal();
}
