#include "Src/partners/shared-list/SharedLists.h"

#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

QString Searched(QString Words)
{
    Words.replace(' ', '%');
    for (const char* LeftOut : {".", ",", "ТАБЛ", "ТБЛ", "TABL", "TBL"})
        Words.remove(LeftOut);
    return '%' + Words + '%';
}

// The whole name, or its first two words that mean something, wherever they stand.
QStringList SimilarTo(const QString& Name)
{
    constexpr int ShortestWord = 3;
    const QString Whole = Name.trimmed().toUpper();
    if (Whole.isEmpty())
        return {};
    QStringList Words = Whole.split(' ', Qt::SkipEmptyParts);
    if (Words[0].size() < ShortestWord && Words.size() > 1)
        Words.removeFirst();
    QStringList Patterns{Searched(Whole)};
    if (Words[0].size() >= ShortestWord)
        Patterns += Searched(Words.mid(0, 2).join(' '));
    return Patterns;
}

QString PickProduct(const QStringList& Patterns)
{
    QStringList Conditions;
    TParams Params;
    for (const QString& Pattern : Patterns) {
        const QString Parameter = QString("NAME%1").arg(Conditions.size());
        Conditions += "UPPER(P.NAME) LIKE :" + Parameter;
        Params.append({Parameter, Pattern});
    }
    const TPickedRow Product = ExecuteDocumentLookup({
        .Caption = "UPL - Стоки",
        .Key = "UPLProductSelect",
        .Sql = R"(SELECT P.ID, P.UPC, P.NAME, P.NHIF_CODE, P.BARCODE1, P.BARCODE2, M.NAME MANUFACTURER_NAME
                  FROM UPL_PRODUCT P
                  LEFT JOIN UPL_MANUFACTURER M ON M.ID = P.MANUFACTURER_ID
                  WHERE P.IS_ACTIVE = 'T')" +
               (Conditions.isEmpty() ? QString() : " AND (" + Conditions.join(" OR ") + ")") +
               "\nORDER BY P.UPC",
        .Params = Params,
        .Columns = {{"UPC", "UPC", 12, SortedBy("P.UPC")},
                    {"NAME", "Наименование", 40, SortedBy("P.NAME")},
                    {"NHIF_CODE", "НЗОК код", 9, SortedBy("P.NHIF_CODE")},
                    {"BARCODE1", "Баркод1", 14, SortedBy("P.BARCODE1")},
                    {"BARCODE2", "Баркод2", 14, SortedBy("P.BARCODE2")},
                    {"MANUFACTURER_NAME", "Производител", 25, SortedBy("M.NAME")}},
        .NeedsChoice = Patterns.isEmpty(),
    });
    return Product ? Product["UPC"].toString() : QString();
}

} // namespace

QString SelectUPLProduct()
{
    return PickProduct({});
}

QString SelectUPLProductBySimilarName(const QString& Name, const QString& CyrName)
{
    return PickProduct(SimilarTo(Name) + SimilarTo(CyrName));
}
