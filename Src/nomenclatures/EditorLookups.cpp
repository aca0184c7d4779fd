#include "Src/nomenclatures/EditorLookups.h"

#include "Src/core/DatabaseRoutines.h"
#include "Src/shared-ui/DocumentLookup.h"

int PickSalableArticle()
{
    const TPickedRow Article = ExecuteDocumentLookup({
        .Caption = "Стоки",
        .Key = "ArticleSelect",
        .Sql = "SELECT A.ID, A.CYR_NAME, N.NZOK_CODE FROM ARTICLE A LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID "
               "AND N.IS_ACTIVE = "
               "'T' WHERE A.IS_SALABLE = 'T' ORDER BY A.CYR_NAME",
        .Columns = {{"ID", "Код", 8, SortedBy("A.ID")},
                    {"CYR_NAME", "Наименование", 50, SortedBy("A.CYR_NAME")},
                    {"NZOK_CODE", "НЗОК код", 10, SortedBy("N.NZOK_CODE")}},
    });
    return Article ? Article["ID"].toInt() : 0;
}

int PickShelf()
{
    const TPickedRow Shelf = ExecuteDocumentLookup({
        .Caption = "Рафтове",
        .Key = "ShelfSelect",
        .Sql = "SELECT ID, NAME, DESCRIPTION FROM SHELF WHERE ID > 0 ORDER BY NAME",
        .Columns = {{"ID", "Код", 8}, {"NAME", "Рафт", 20}, {"DESCRIPTION", "Описание", 40}},
    });
    return Shelf ? Shelf["ID"].toInt() : 0;
}

QString PickRegisterCode(const QString& Current)
{
    const TPickedRow Goods = ExecuteDocumentLookup({
        .Caption = "Номенклатура стоки (НЗИС)",
        .Key = "NHISArticleSelect",
        .Sql = "SELECT KEY_DATA, DATA1, DATA2 FROM NHIS_CL009 ORDER BY KEY_DATA",
        .Columns = {{"KEY_DATA", "Код", 14}, {"DATA1", "Данни 1", 50}, {"DATA2", "Данни 2", 30}},
        .Current = Current,
        .KeyField = "KEY_DATA",
    });
    return Goods ? Goods["KEY_DATA"].toString().trimmed() : QString();
}

QString DescribeSimilarArticles(const QString& LatinName, const QString& CyrillicName)
{
    constexpr int Most = 11;
    QStringList Lines;
    for (const QString& Name : {LatinName, CyrillicName}) {
        const QString Beginning = Name.trimmed().section(' ', 0, 1);
        if (Beginning.size() < 3)
            continue;
        const auto Similar =
            OpenQuery("SELECT ID, CYR_NAME FROM ARTICLE WHERE IS_SALABLE = 'T' AND (NAME CONTAINING :NAME OR "
                      "CYR_NAME CONTAINING :NAME) ORDER BY ID",
                      {{"NAME", Beginning}});
        for (; !Similar->IsEof() && Lines.size() <= Most; Similar->Next())
            if (const QString Line = Similar->Field(0).AsString() + " \t " + Similar->Field(1).AsString();
                !Lines.contains(Line))
                Lines += Line;
    }
    if (Lines.isEmpty())
        return {};
    if (Lines.size() > Most)
        Lines.last() = "и други...";
    return "Стоки с подобни имена: \r\nКод \t Наименование (Кир.) \r\n" + Lines.join("\r\n");
}
