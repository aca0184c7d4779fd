// What makes an article valid, and what the user is asked before it changes.

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"

#include <QRegularExpression>

namespace {

bool IsNZOKCode(const QString& Code)
{
    static const QRegularExpression Form("^[A-Z][A-Z0-9]{4}$");
    return Form.match(Code).hasMatch();
}

int GetQuantityLeft(int ArticleID)
{
    return GetQueryValue("SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = :ID",
                         {{"ID", ArticleID}})
        .toInt();
}

} // namespace

QString TArticle::Validate()
{
    if (CYR_NAME().trimmed().isEmpty())
        return Refuse("CYR_NAME", "Въведете наименование на стоката на кирилица.");
    if (ANAME().trimmed().isEmpty())
        return Refuse("ANAME", "Въведете наименование на стоката на латиница.");
    for (const char* Property : {"BARCODE1", "BARCODE2"})
        if (const QString Barcode = property(Property).toString(); !Barcode.isEmpty())
            if (const QString Use = DescribeBarcodeUse(Barcode, ID()); !Use.isEmpty())
                return Refuse(Property, Use);
    if (MAX_RESERVE() > 0 && MAX_RESERVE() < MIN_RESERVE())
        return Refuse("MAX_RESERVE", "Максималният запас е по-малък от минималния.");
    if (!HasNZOKData()) {
        const bool HadNZOKData = QueryHasRows(
            "SELECT ID FROM ARTICLE_NZOK WHERE ID = :ID AND QUANTITY_LEFT_SALE_NZOK > 0", {{"ID", ID()}});
        return HadNZOKData
                   ? Refuse("NZOK_CODE", "Има наличност по здравна каса от тази стока. Оставете НЗОК кода й.")
                   : QString();
    }
    if (!IsNZOKCode(NZOK_CODE()) && !IsEditArticleWithInvalidNZOKCodeAllowed())
        return Refuse("NZOK_CODE",
                      "Невалиден НЗОК код. Той се състои от 5 знака и започва с латинска буква.");
    if (QueryHasRows("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE AND ID <> :ID",
                     {{"CODE", NZOK_CODE()}, {"ID", ID()}}))
        return Refuse("NZOK_CODE", "Вече има друга стока с този НЗОК код.");
    if (MAX_RESERVE_NZOK() > 0 && MAX_RESERVE_NZOK() < MIN_RESERVE_NZOK())
        return Refuse("MAX_RESERVE_NZOK", "Максималният запас по НЗОК е по-малък от минималния.");
    return {};
}

bool TArticle::NameExists() const
{
    return QueryHasRows(
        R"(
        SELECT ID
        FROM ARTICLE
        WHERE ID <> :ID AND (UPPER(CYR_NAME) = UPPER(:CYR_NAME) OR UPPER(NAME) = UPPER(:NAME)))",
        {{"ID", ID()}, {"CYR_NAME", CYR_NAME()}, {"NAME", ANAME()}});
}

bool TArticle::ConfirmDeactivation(bool WasSalable)
{
    return !WasSalable || IS_SALABLE() || GetQuantityLeft(ID()) <= 0 ||
           Confirm("Все още има наличност за тази стока! Сигурни ли сте, че искате да я деактивирате?");
}

TCentralRecord TArticle::CentralRecord() const
{
    return {
        1, "стока",
        QString("Вече е създадена заявка за добавяне на стока \"%1\", но не е обработена все още!\rАко я "
                "добавите отново "
                "ще се получи дублиране на стоката в централната номенклатура!")
            .arg(CYR_NAME()),
        QString(
            "Вече съществува стока с наименование \"%1\" в базата данни!\rАко я добавите отново ще се получи "
            "дублиране на стоката в централната номенклатура!")
            .arg(CYR_NAME())};
}

bool TArticle::AreNamePropertiesIdentical(const TNomenklatureObject& Other) const
{
    const auto& Article = static_cast<const TArticle&>(Other);
    return IsSameName(CYR_NAME(), Article.CYR_NAME()) || IsSameName(ANAME(), Article.ANAME());
}

void TArticle::MakeNew(int AtomicFactor, const QString& AtomicMeasureName)
{
    SetID(-1);
    constexpr int Pack = 1;
    TArticleMeasures Measures{MakeMeasure(NextID("MEASURE_ID"), Pack, 1)};
    if (AtomicFactor > 1) {
        const int NameID = GetQueryValue(R"(
            SELECT FIRST 1 ID
            FROM MEASURE_NAME
            WHERE UPPER(NAME) = UPPER(:NAME) OR UPPER(SHORT_NAME) = UPPER(:NAME))",
                                         {{"NAME", AtomicMeasureName}})
                               .toInt();
        if (NameID == 0)
            throw EError(QString("Няма мярка с наименование „%1“.").arg(AtomicMeasureName));
        Measures.push_back(MakeMeasure(NextID("MEASURE_ID"), NameID, AtomicFactor));
    }
    SetMeasures(Measures);
    SetSALE_DEFAULT_MEASURE_ID(PackMeasureID());
    SetAUTO_DELIVERY_MEASURE_ID(PackMeasureID());
    SetMIN_RESERVE_MEASURE_ID(PackMeasureID());
    SetMIN_RESERVE_NZOK_MEASURE_ID(PackMeasureID());
}
