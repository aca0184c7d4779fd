#include "Src/back-office/DBClearOptionsForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

struct TClearOption {
    QString Name;
    QString Script;
    QStringList Settings = {}; // named settings that are emptied
};

const TClearOption ClearOptions[] = {
    {"Данни за фирмата -> Аптека",
     R"(UPDATE COMPANY_DATA
        SET PHARMACY_NAME = '', PHARMACY_ADDRESS = NULL, MANAGER_NAME = '', MANAGER_EGN = '', PHARMACY_NO = '010001',
            LICENCE = NULL, LICENCE_DRUGS = NULL, TEL = NULL, EMAIL_ACCOUNT = NULL;
        DELETE FROM SESPA_SETTINGS;
        DELETE FROM NHIF_EDOC_SETTINGS)"}, // the drug agency and the fund know the pharmacy by these
    {"Данни за фирмата -> Фирма",
     R"(UPDATE COMPANY_DATA
        SET NAME = '', ADDRESS = NULL, MOL = '', VAT_ID = '', BULSTAT = NULL, IS_TAX_REGISTERED = 'T')"},
    {"Данни за фирмата -> Банка (Продажби)",
     R"(UPDATE COMPANY_DATA
        SET BANK_NAME = NULL, BANK_BRANCH = NULL, BANK_MUNICIPALITY = NULL, IBAN_BANK_CODE = NULL,
            IBAN_BANK_ACCOUNT = NULL)"},
    {"Данни за фирмата -> Банка (Отчет НЗОК)",
     {},
     {"CompanyNZOKBankName", "CompanyNZOKBankBranch", "CompanyNZOKIBANBankCode",
      "CompanyNZOKIBANBankAccount"}},
    {"Настройки за проверка на наличностите във верига",
     "UPDATE PHARMACY_WORKING_MODE SET WS_SERVER_ADDRESS = NULL, WS_USER_NAME = NULL, WS_PASSWORD = NULL"},
    {"Номер на следваща фактура", "UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = 0"},
    {"Настройки за автоматични заявки през Интернет",
     R"(UPDATE COMPANY_DATA SET AUTOMATIC_ORDER_PASS = NULL;
        UPDATE SUPPLIER SET PHARMACY_CODE = 0 WHERE STICKER = 'LA')"},
    {"Настройки за заявки към доставчици през Интернет",
     R"(UPDATE WS_ORDER_SETTINGS
        SET USER_NAME = NULL, PWD = NULL, CUSTOMER_CODE = NULL, IS_ACTIVE_FOR_ORDERS = 'F', STORE_CODE = 1,
            LAST_NOM_UPDATE_DATE = NULL
        WHERE ID > 0)"},
    {"Номенклатура -> Лекари", "DELETE FROM DOCTOR WHERE ID > 0"},
    {"Номенклатура -> Клиенти, пациенти, фактури",
     R"(DELETE FROM PATIENT_BOOKLET;
        DELETE FROM PATIENT_DISEASE;
        DELETE FROM PATIENT_PROTOCOL;
        DELETE FROM PATIENT_EU_INFO;
        DELETE FROM PATIENT WHERE ID > 0;
        DELETE FROM CUSTOMER_FILES;
        DELETE FROM CUSTOMER_GROUP WHERE ID > 0;
        DELETE FROM CUSTOMER_ADD WHERE ID > 1;
        DELETE FROM CUSTOMER WHERE ID > 1;
        DELETE FROM INVOICE)"},
    {"Номенклатура -> Групи (Макс.надценка и ТО % по Своб,НЗОК,Карти)",
     R"(UPDATE ARTICLE_GROUP
        SET MAX_OVERRATE = 0, DEFAULT_DISCOUNT = 0, DEFAULT_NZOK_DISCOUNT = 0, CUSTOM_CARDS_DISCOUNT = 0,
            TICKET_GROUP = 1
        WHERE ID > 0)"},
    {"Данни за договори с НЗОК",
     "UPDATE RZOK SET COMPANY_CONTRACT_NO = NULL, COMPANY_CONTRACT_DATE = NULL",
     {"RZOKVeteranContractNo", "RZOKWarSufferedContractNo"}},
    {"Рафтове",
     R"(UPDATE ARTICLE SET SHELF_ID = 1 WHERE ID > 0;
        UPDATE ARTICLE_NZOK SET NZOK_SHELF_ID = 1 WHERE ID > 0;
        UPDATE DELIVERY_ITEM SET SHELF_ID = 1 WHERE ID > 0;
        DELETE FROM SHELF WHERE ID > 1)"},
    {"Промоции заложени по стоки", "DELETE FROM ARTICLE_PROMOTIONS"},
    {"Данни за спецификация НЗОК",
     {},
     {"SpecMasterPharmacistName", "SpecMasterPharmacistUIN", "SpecDistrict", "SpecMunicipality", "SpecCity",
      "SpecStreet", "SpecStreetNo", "SpecResidentialArea", "SpecBlock", "SpecEntrance", "SpecFloor",
      "SpecApartment"}},
    {"Настройки на услугата за проверка на здравноосиг. статус на физ. лица",
     {},
     {"NRAHltInsCheck51User", "NRAHltInsCheck51Password", "NRAHltInsCheck51Bulstat"}},
};

std::vector<TCheckedItem> ClearOptionItems()
{
    std::vector<TCheckedItem> Items;
    for (const TClearOption& Option : ClearOptions)
        Items.push_back({Option.Name, {}});
    return Items;
}

} // namespace

TDBClearOptionsForm::TDBClearOptionsForm()
    : TCheckedListForm("Изберете желаните опции за нулиране на базата", ClearOptionItems(), nullptr)
{
    acAll->setText("&Избери всички");
    resize(fontMetrics().averageCharWidth() * 90, fontMetrics().height() * 28);
}

bool TDBClearOptionsForm::CloseQuery(int& Result)
{
    if (Result != mrOk)
        return true;
    QStringList Cleared;
    ChangeDatabase({lkStock, lkArticles, lkSettings}, [&] {
        for (int At = 0; const TClearOption& Option : ClearOptions)
            if (IsChecked(At++)) {
                ExecuteSQLScript(Option.Script);
                for (const QString& Name : Option.Settings)
                    WriteEnvVar(Name, QString(""));
                Cleared += "> " + Option.Name;
            }
    });
    GeneralOptions->Load();
    if (!Cleared.isEmpty())
        ShowInfo("Успешно са изтрити следните данни:\r\n" + Cleared.join("\r\n"));
    return true;
}
