#include "Src/nomenclatures/lookups/RecordLookups.h"

#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/lookups/LookupID.h"

bool SelectSupplier(int& ID)
{
    return SelectIDFromLookup(
        ID, {
                .Caption = "Доставчици",
                .Key = "SupplierSelect",
                .Sql = "SELECT ID, STICKER, NAME FROM SUPPLIER ORDER BY NAME",
                .Columns = {{"ID", "Код", 8}, {"STICKER", "Стикер", 8}, {"NAME", "Име", 44}},
            });
}

bool SelectShelf(int& ID)
{
    return SelectIDFromLookup(
        ID, {
                .Caption = "Рафтове",
                .Key = "ShelfSelect",
                .Sql = "SELECT ID, NAME, DESCRIPTION FROM SHELF ORDER BY NAME",
                .Columns = {{"ID", "Код", 8}, {"NAME", "Рафт", 24}, {"DESCRIPTION", "Описание", 40}},
            });
}

bool SelectNHISArticleCode(QString& Code)
{
    const TPickedRow Article = ExecuteDocumentLookup({
        .Caption = "Номенклатура стоки (НЗИС)",
        .Key = "NHISArticleSelect",
        .Sql = "SELECT KEY_DATA, DATA1, DATA2 FROM NHIS_CL009 ORDER BY KEY_DATA",
        .Columns = {{"KEY_DATA", "Код", 12}, {"DATA1", "Данни 1", 40}, {"DATA2", "Данни 2", 40}},
        .Current = Code,
        .KeyField = "KEY_DATA",
    });
    if (Article)
        Code = Article["KEY_DATA"].toString();
    return static_cast<bool>(Article);
}

std::optional<TPickedDoctor> SelectDoctor(int CurrentID)
{
    TDoctor Doctor;
    Doctor.SetID(CurrentID);
    if (!Doctor.SelectByEGN())
        return {};
    return TPickedDoctor{Doctor.ID(), Doctor.Name(), Doctor.UIN()};
}

std::optional<TPickedPharmacist> SelectPharmacist()
{
    const TPickedRow User = ExecuteDocumentLookup({
        .Caption = "Фармацевти...",
        .Key = "PharmacistSelect",
        .Sql = "SELECT ID, NAME, USER_UIN FROM APP_USER WHERE COALESCE(USER_UIN, '') <> '' ORDER BY NAME",
        .Columns = {{"NAME", "Име", 40}, {"USER_UIN", "УИН", 12}},
    });
    if (!User)
        return {};
    return TPickedPharmacist{User["USER_UIN"].toString(), User["NAME"].toString()};
}

void ShowArticlePreferredSuppliers()
{
    ExecuteDocumentLookup({
        .Caption = "Стоки с предпочитан доставчик",
        .Key = "ArticlePreferredSupplierSelect",
        .Sql = R"(
            SELECT A.ID, A.CYR_NAME NAME, AN.NZOK_CODE, A.BARCODE1, A.BARCODE2, S.ID SUPPLIER_ID,
                S.NAME SUPPLIER_NAME, IIF(S.ID IS NULL, 'F', 'T') IS_KNOWN
            FROM ARTICLE_PREF_SUPPLIER PS
            INNER JOIN ARTICLE A ON A.ID = PS.ARTICLE_ID
            LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
            LEFT JOIN SUPPLIER S ON S.ID = PS.SUPPLIER_ID
            ORDER BY A.CYR_NAME)",
        .Columns = {{"ID", "Стока|Код", 8},
                    {"NAME", "Стока|Наименование", 40},
                    {"NZOK_CODE", "Стока|НЗОК код", 9},
                    {"BARCODE1", "Стока|Баркод 1", 14},
                    {"BARCODE2", "Стока|Баркод 2", 14},
                    {"SUPPLIER_ID", "Доставчик|Код", 8},
                    {"SUPPLIER_NAME", "Доставчик|Наименование", 30},
                    {"IS_KNOWN", "Доставчик|В номенклатурата", 15, CheckBox()}},
    });
}
