#include "Src/customers/windows/CustomerForm.h"

#include "Src/settings/AppGeneralOptions.h"

TLayoutRows TCustomerForm::InvoiceRows() const
{
    return {
        {"Име на фирмата :", edCompanyName},
        {"Адрес на фирмата :", edCompanyAddress},
        {"Булстат :", edBulstat},
        {"ИН по ДДС :", edVatID},
        {"Данъчен номер :", edTaxNo},
        {"Име на МОЛ :", edMOL},
        {"Име на получателя :", edRecipientName},
        {"ЕГН на получателя :", edRecipientEGN},
        {"Лиценз номер :", edLicenceNo},
        {"Лиценз дата:", dtpLicenceDate},
    };
}

TLayoutRows TCustomerForm::ForeignerRows() const
{
    return {
        {"Име :", edFirstName},
        {"Презиме :", edMiddleName},
        {"Фамилия :", edLastName},
        {"Дата на раждане :", dtpDateOfBirth, "Пол :", cbSex},
        {"Код на държавата :", edCountry, SideButton(acSelectCountry), lblCountry},
        {"Идентиф. номер на осиг. инстит. :", edInsurerNo},
        {"Вид удостовер. док. :", edCertificateType, SideButton(acSelectCertificateType), lblCertificateType},
        {"Дата на издаване на удостоверителен документ:", dtpIssueDate},
        {"Нач. дата на валид. :", dtpValidFrom},
        {"Кр. дата на валид. :", cbHasEndDate, dtpValidTo},
        {"Номер на ЕЗОК :", edCertificateNumber},
        {"Перс. идентиф. (осигур.) номер на ЗЗОЛ :", edPersonalIDNo},
    };
}

TLayoutRows TCustomerForm::VeteranRows() const
{
    return {
        {cbIsVeteran},
        {"Група ветерани :", cbVeteranGroup},
        {"Отстъпка :", edVeteranDiscount, "%"},
        {"Номер на рецепт. книжка:", edVeteranBookletNo},
        {"Дата на рец.книжка :", dtpVeteranBookletDate},
        {"Ном. решение на ТЕЛК :", edTelkNo},
        {"Дата на реш. на ТЕЛК :", dtpTelkDate},
        {"Процент намалена работоспособност :", edDisabPercent, "%"},
        {"Номер на удост. документ:", edVetCertificateNo},
        {"Дата на удост. документ:", dtpVetCertificateDate},
    };
}

TLayoutRows TCustomerForm::MoreRows() const
{
    TLayoutRows Rows{{"E-Мейл :", edEmail}, {"Адр. дост. :", edShipmentAddress}, {"Забележка :", edRemark}};
    if (IsVirelanMode())
        Rows.push_back({"Регион :", acRegion});
    if (GeneralOptions->WholeSalerMode())
        Rows.push_back({"Тип :", cbType});
    else
        cbType->hide();
    Rows.insert(Rows.end(), {{"Група :", cbGroup}, {cbIsInner}});
    return Rows;
}

TLayoutRows TCustomerForm::ConsentRows() const
{
    return {{cbConsent, acDeclaration, acUpdateDeclaration}};
}
