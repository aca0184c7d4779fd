#include "Src/nzok-reporting/notices/EDocumentSettings.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

namespace {

struct TEDocumentSetting {
    const char *Name, *Description;
    int MinLength, MaxLength; // 0 for no limit
    std::function<QString(const TAppGeneralOptions& Company)> Default = {};
};

const TEDocumentSetting EDocumentSettings[] = {
    {"issuer_type", "Тип издател: 0 - Юридическо лице; 1 - физическо лице", 1, 1, [](auto&) { return "0"; }},
    {"legal_form",
     "Код на Юридическа форма - ЕТ, ЕООД, ООД, АД, ЕАД  и т.н. по номенклатура NOM_LEGAL_ENTITIES_TYPES. "
     "Задължителен за Тип издател “0 - Юридическо лице“.",
     0, 20, [](auto& G) { return LegalFormOf(G.NAME()); }},
    {"company_name", "Съкратено име на практика (фирмата), съгласно декларация към договора", 1, 2000,
     [](auto& G) { return G.NAME(); }},
    {"address_by_contract", "Адрес за кореспонденция.", 0, 2000, [](auto& G) { return G.ADDRESS(); }},
    {"address_by_activity",
     "Адрес по място на изпълнение на дейността. Задължителен само за всички булстат-и, за които има повече от "
     "един договор - Аптеки, ВМА, санаториуми и др.",
     0, 2000, [](auto& G) { return G.PHARMACY_ADDRESS(); }},
    {"registration_by_VAT", "Тип издател: 1 - регистриран; 0 - не е регистриран", 1, 1,
     [](auto& G) { return G.IS_TAX_REGISTERED() ? "1" : "0"; }},
    {"grounds_for_not_charging_VAT",
     "Основание за неначисляване на ДДС. По номенклатура NOM_GROUNDS_NOCHARGE_VAT - чл. 113 ЗДДС, чл. 39 ЗДДС и "
     "т.н.",
     1, 200, [](auto&) { return "Аптеки"; }},
    {"issuer_bulstat", "Булстат/ЕИК на издателя. Задължителен за Тип издател “0 - юридическо лице“", 0, 13,
     [](auto& G) { return G.BULSTAT(); }},
    {"issuer_bulstat_no_vat",
     "Издател - ИН по ДДС (BGЕИК - юридическо лице; BGЕГН - физическо лице). Задължителен за регистрирани по ДДС.",
     0, 20, [](auto& G) { return G.VAT_ID(); }},
    {"self_insured", "Самоосигуряващ се (флаг - Y или N). Попълва се за Тип издател “1 - физическо лице“.", 0,
     1, [](auto&) { return "N"; }},
    {"self_insured_declaration",
     "Задължителен за издател физическо лице, който се самоосигурява. Попълва се Декларация по чл.43,ал.5 от "
     "ЗДДФЛ, че съм самоосигуряващо се лице по смисъла на КСО",
     0, 2000},
    {"Person_Info.Identifier.grao_no", "ФЛ - ЕГН", 0, 10},
    {"Person_Info.Identifier.foreign_no", "ФЛ - ЛНЧ", 0, 10},
    {"Person_Info.Identifier.foreign_social_no", "ФЛ - Номер от НАП", 0, 20},
    {"Person_Info.Identifier.first_name", "ФЛ - Име на лицето.", 0, 120},
    {"Person_Info.Identifier.second_name", "ФЛ - Презиме на лицето.", 0, 120},
    {"Person_Info.Identifier.last_name", "ФЛ - Фамилия на лицето.", 0, 120},
};

QString ReadColumn(const char* Column, const QString& Name)
{
    return GetQueryValue(QString("SELECT %1 FROM NHIF_EDOC_SETTINGS WHERE NAME = :NAME").arg(Column),
                         {{"NAME", Name}})
        .toString();
}

} // namespace

void EnsureEDocumentSettings()
{
    QMap<QString, QString> Copied;
    for (const auto Rows = OpenQuery("SELECT NAME, COPIED_DATA FROM NHIF_EDOC_SETTINGS"); !Rows->IsEof();
         Rows->Next())
        Copied[(*Rows)["NAME"].AsString()] = (*Rows)["COPIED_DATA"].AsString();
    const auto Name = [](const TEDocumentSetting& Setting) {
        return QString("Invoice_Issuer.") + Setting.Name;
    };
    const auto Present = [](const TEDocumentSetting& Setting) {
        return Setting.Default ? Setting.Default(*GeneralOptions) : QString("");
    };
    if (std::ranges::all_of(EDocumentSettings, [&](const TEDocumentSetting& Setting) {
            return Copied.contains(Name(Setting)) && Copied[Name(Setting)] == Present(Setting);
        }))
        return;
    ChangeDatabase({lkSettings}, [&] {
        for (const TEDocumentSetting& Setting : EDocumentSettings) {
            const TParams Row{{"NAME", Name(Setting)}, {"DATA", Present(Setting)}};
            if (QueryHasRows("SELECT 1 FROM NHIF_EDOC_SETTINGS WHERE NAME = :NAME", Row.mid(0, 1)))
                ExecSQL(R"(UPDATE NHIF_EDOC_SETTINGS
                           SET SETTING_DATA = IIF(SETTING_DATA IS DISTINCT FROM COPIED_DATA, SETTING_DATA, :DATA), COPIED_DATA = :DATA
                           WHERE NAME = :NAME)",
                        Row);
            else
                ExecSQL(
                    R"(INSERT INTO NHIF_EDOC_SETTINGS (ID, NAME, DESCRIPTION, SETTING_DATA, COPIED_DATA, MIN_LENGTH, MAX_LENGTH)
                       VALUES (NEXT VALUE FOR NHIF_EDOC_SETTINGS_ID, :NAME, :DESCRIPTION, :DATA, :DATA, :LEAST, :MOST))",
                    Row + TParams{{"DESCRIPTION", Setting.Description},
                                  {"LEAST", Setting.MinLength},
                                  {"MOST", Setting.MaxLength}});
        }
    });
}

QString ReadEDocumentSetting(const QString& Name)
{
    return ReadColumn("SETTING_DATA", Name);
}

QString ReadRequiredEDocumentSetting(const QString& Name)
{
    const QString Data = ReadEDocumentSetting(Name);
    if (!Data.isEmpty())
        return Data;
    const QString Description = ReadColumn("DESCRIPTION", Name);
    throw EError("Некоректни данни за \"" + (Description.isEmpty() ? Name : Description) +
                 "\"!\rНеобходимо е да бъдат коригирани в настройките за Е-документи!");
}

void WriteEDocumentSetting(const QString& Name, const QString& Data)
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE NHIF_EDOC_SETTINGS SET SETTING_DATA = :DATA WHERE NAME = :NAME",
                {{"DATA", Data.left(2000)}, {"NAME", Name}});
    });
}

QString LegalFormOf(const QString& CompanyName)
{
    static const QRegularExpression Form(R"((?<!\w)(ЕООД|ООД|ЕАД|АД|ЕТ)(?!\w))",
                                         QRegularExpression::CaseInsensitiveOption |
                                             QRegularExpression::UseUnicodePropertiesOption);
    return Form.match(CompanyName).captured(1).toUpper();
}
