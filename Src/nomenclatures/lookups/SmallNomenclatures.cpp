#include "Src/nomenclatures/lookups/SmallNomenclatures.h"

#include "Library/texts/Texts.h"
#include "Library/values/Variants.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/LookupID.h"

namespace {

// Finds the only row with that ID or code. The query has its columns in the order of TCodedName.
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

bool DoctorSpecialtyExists(const QString& Text)
{
    return RecordExistsByKey("N_DOCTOR_SPECIALTY", "ID", VarAsIntDef(Text, -1));
}

QString GetDoctorSpecialtyName(int ID)
{
    return GetQueryValue("SELECT NAME FROM N_DOCTOR_SPECIALTY WHERE ID = :ID", {{"ID", ID}}).toString();
}
