#include "Src/nomenclatures/lookups/SmallNomenclatures.h"

#include "Library/texts/Texts.h"
#include "Library/values/Variants.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/LookupID.h"

namespace {

// The only row with that ID or that code; the columns stand in the order of TCodedName.
bool Find(const QString& Sql, const QString& CodeColumn, const QString& Text, TCodedName& Found)
{
    Found = {};
    const QString Code = Text.trimmed().toUpper();
    if (Code.isEmpty())
        return false;
    const auto Rows = IsDigitsOnly(Code)
                          ? OpenQuery(Sql + " WHERE ID = :ID", {{"ID", VarAsIntDef(Code, -1)}})
                          : OpenQuery(Sql + " WHERE UPPER(" + CodeColumn + ") = :CODE", {{"CODE", Code}});
    if (Rows->RowCount() != 1)
        return false;
    Found = {Rows->Field(0).AsInteger(), Rows->Field(1).AsString(), Rows->Field(2).AsString()};
    return true;
}

} // namespace

bool FindISOCountry(const QString& Text, TCodedName& Country)
{
    return Find("SELECT ID, COUNTRY_CODE, COUNTRY_NAME FROM N_ISO_COUNTRY_CODE", "COUNTRY_CODE", Text,
                Country);
}

bool SelectCountry(TCodedName& Country)
{
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = "Държави",
        .Key = "CountryCode",
        .Sql = "SELECT COUNTRY_NAME, COUNTRY_CODE, ID FROM N_ISO_COUNTRY_CODE ORDER BY COUNTRY_NAME",
        .Columns = {{"COUNTRY_NAME", "Държава", 40}, {"COUNTRY_CODE", "Код", 8}},
        .Current = Country.ID,
    });
    if (Picked)
        Country = {Picked["ID"].toInt(), Picked["COUNTRY_CODE"].toString(),
                   Picked["COUNTRY_NAME"].toString()};
    return bool(Picked);
}

bool FindCertificateDocType(const QString& Text, TCodedName& Type)
{
    return Find("SELECT ID, NAME, DESCRIPTION FROM N_CERTIFICATE_DOC_TYPE", "NAME", Text, Type);
}

bool SelectCertificateDocType(TCodedName& Type)
{
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = "Удостоверителни документи",
        .Key = "CertificateType",
        .Sql = R"(
            SELECT NAME, DESCRIPTION, ID
            FROM N_CERTIFICATE_DOC_TYPE
            WHERE IS_ACTIVE = 'T'
            ORDER BY DESCRIPTION)",
        .Columns = {{"DESCRIPTION", "Удостоверителен документ", 50}, {"NAME", "Код", 10}},
        .Current = Type.ID,
    });
    if (Picked)
        Type = {Picked["ID"].toInt(), Picked["NAME"].toString(), Picked["DESCRIPTION"].toString()};
    return bool(Picked);
}

bool SelectDoctorSpecialty(int& ID)
{
    return SelectIDFromLookup(ID, {
                                      .Caption = "Специалности",
                                      .Key = "DoctorSpecialtySelect",
                                      .Sql = "SELECT ID, NAME FROM N_DOCTOR_SPECIALTY ORDER BY ID",
                                      .Columns = {{"ID", "Код", 8}, {"NAME", "Специалност", 50}},
                                  });
}

bool DoctorSpecialtyExists(const QString& Text)
{
    return RecordExistsByKey("N_DOCTOR_SPECIALTY", "ID", VarAsIntDef(Text, -1));
}

QString GetDoctorSpecialtyName(int ID)
{
    return GetQueryValue("SELECT NAME FROM N_DOCTOR_SPECIALTY WHERE ID = :ID", {{"ID", ID}}).toString();
}

bool SelectPharmacistUIN(int& UserID, QString& Name, QString& UIN)
{
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = "УИН кодове на фармацевти",
        .Key = "AppUserUINSelect",
        .Sql = R"(
            SELECT ID, NAME, USER_UIN
            FROM APP_USER
            WHERE GROUP_ID IS NOT NULL AND USER_UIN IS NOT NULL
            ORDER BY ID)",
        .Columns = {{"NAME", "Потребител/фармацевт", 40}, {"USER_UIN", "УИН Код", 14}},
        .Current = UserID,
    });
    if (!Picked)
        return false;
    UserID = Picked["ID"].toInt();
    Name = Picked["NAME"].toString();
    UIN = Picked["USER_UIN"].toString();
    return true;
}

bool SelectPharmacistUINText(QString& UIN)
{
    int UserID = -1;
    QString Name;
    return SelectPharmacistUIN(UserID, Name, UIN);
}

bool SelectEnvVar(int& ID)
{
    return SelectIDFromLookup(ID, {
                                      .Caption = "Разширени настройки",
                                      .Key = "TvnEnvVarSelect",
                                      .Sql = "SELECT ID, VAR_NAME FROM TVN_ENV_VARS ORDER BY ID",
                                      .Columns = {{"ID", "Код", 8}, {"VAR_NAME", "Наименование", 60}},
                                  });
}

void GetEnvVarByID(int ID, QString& Name, QString& Value)
{
    const QVariantList Setting =
        GetQueryValue("SELECT VAR_NAME, VAR_VALUE FROM TVN_ENV_VARS WHERE ID = :ID", {{"ID", ID}}).toList();
    Name = Setting.value(0).toString();
    Value = Setting.value(1).toString();
}
