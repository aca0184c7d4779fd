#include "Src/customers/windows/CustomerEditDlgForm.h"

#include <QTabBar>
#include <QTabWidget>

bool TCustomer::EditPatientData(int PageIndex, bool ReadOnlyGeneral, const QString& ProtocolNo,
                                QWidget* Owner)
{
    return TCustomerEditDlgForm(*this, PageIndex, ReadOnlyGeneral, ProtocolNo, Owner).ShowModal() == mrOk;
}

TCustomerEditDlgForm::TCustomerEditDlgForm(TCustomer& Customer, int PageIndex, bool ReadOnlyGeneral,
                                           const QString& ProtocolNo, QWidget* Owner)
    : TCustomerForm("Данни за пациента", Customer, Owner)
{
    FProtocolNo = ProtocolNo;
    LayPages({
        {"Общи данни",
         {
             {"Име :", edName},
             {"Адрес :", edAddress},
             {"Отстъпка :", edDiscountNZOK, "%"},
             {"Баркод :", edBarcode, acGenerateBarcode},
             {"ЕГН :", edEGN, acBirthDate},
             {"Телефон :", edTel},
             {"Баркод - рец. книжка:", edBarcodeBook},
             {"Майчинство :", cbMaternity},
             {"Номер на рецепт. книжка:", edBookletNo},
             ConsentRows().front(),
             {acProtocols, acDiseases},
         }},
        {"Данни за фактура", InvoiceRows()},
        {"Данни за ЗЗОЛ от ЕС", ForeignerRows()},
        {"Доп информация", VeteranRows()},
        {"Още данни", MoreRows()},
        {"Данни СЕСПА", {{"Пощенски код :", edPostCode}}},
    });
    FPages->widget(cpGeneral)->setEnabled(!ReadOnlyGeneral);
    FPages->setCurrentIndex(PageIndex);
    QWidget* const FirstOfPage[] = {edName, edCompanyName, edFirstName, cbIsVeteran, edEmail, edPostCode};
    QWidget* First = FirstOfPage[FPages->currentIndex()];
    (First->isEnabled() ? First : FPages->tabBar())->setFocus();
}
