#include "Src/nomenclatures/articles/ArticleBarcodes.h"

#include "Library/texts/Texts.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

namespace {

int FindArticle(const QString& Sql, const QString& Barcode)
{
    for (const QString& Form : BarcodeForms(Barcode))
        if (const QVariant ID = GetQueryValue(Sql, {{"BARCODE", Form}}); !ID.isNull())
            return ID.toInt();
    return -1;
}

} // namespace

QString ReadBarcode(const QString& Text)
{
    return ProductCodeOrText(Text).trimmed().left(BarcodeLength);
}

QStringList BarcodeForms(const QString& Barcode)
{
    QStringList Forms{Barcode.left(BarcodeLength)};
    if (!IsDigitsOnly(Barcode) || Barcode.size() < 8)
        return Forms;
    static const QRegularExpression LeadingZeros("^0+");
    for (QString Form = QString(Barcode).remove(LeadingZeros); Form.size() <= 14; Form.prepend('0'))
        if (Form != Barcode && QList<qsizetype>{8, 12, 13, 14}.contains(Form.size()))
            Forms += Form;
    return Forms;
}

int FindArticleIDByBarcode(const QString& Barcode)
{
    if (Barcode.isEmpty())
        return -1;
    const int ID = FindArticle(
        "SELECT FIRST 1 ID FROM ARTICLE WHERE BARCODE1 = :BARCODE OR BARCODE2 = :BARCODE", Barcode);
    return ID > 0 ? ID : FindArticleIDByAdditionalBarcode(Barcode);
}

int FindArticleIDByAdditionalBarcode(const QString& Barcode)
{
    return FindArticle("SELECT FIRST 1 ARTICLE_ID FROM ARTICLE_BARCODE WHERE BARCODE = :BARCODE", Barcode);
}

QString DescribeBarcodeUse(const QString& Barcode, int ExceptArticleID)
{
    const char* const Roles[] = {"основен баркод 1", "основен баркод 2", "допълнителен баркод", "код"};
    // Digits as short as these are first looked up as the number of an article.
    const bool IsCode = Barcode.size() < GeneralOptions->BarcodeMinLength() && IsDigitsOnly(Barcode);
    // A scan finds an article by each form of its code. But an article keeps what it has: data of other
    // programs may hold two forms in two articles, and both can still be saved.
    const bool IsKept = QueryHasRows(
        "SELECT 1 FROM ARTICLE WHERE ID = :EXCEPT AND (BARCODE1 = :BARCODE OR BARCODE2 = :BARCODE)",
        {{"EXCEPT", ExceptArticleID}, {"BARCODE", Barcode}});
    for (const QString& Form : IsKept ? QStringList{Barcode} : BarcodeForms(Barcode)) {
        const auto Use = OpenQuery(R"(
            SELECT ID, CYR_NAME, IIF(BARCODE1 = :BARCODE, 0, 1)
            FROM ARTICLE
            WHERE (BARCODE1 = :BARCODE OR BARCODE2 = :BARCODE) AND ID <> :EXCEPT
            UNION ALL
            SELECT A.ID, A.CYR_NAME, 2
            FROM ARTICLE_BARCODE B
            INNER JOIN ARTICLE A ON A.ID = B.ARTICLE_ID
            WHERE B.BARCODE = :BARCODE AND A.ID <> :EXCEPT
            UNION ALL
            SELECT ID, CYR_NAME, 3
            FROM ARTICLE
            WHERE ID = :CODE AND ID <> :EXCEPT)",
                                   {{"BARCODE", Form},
                                    {"EXCEPT", ExceptArticleID},
                                    {"CODE", IsCode ? QVariant(Barcode.toInt()) : QVariant()}});
        if (!Use->IsEmpty())
            return QString("Избраният баркод - %1 вече се използва в стока \r\nс код %2 - %3\r\nкато %4!")
                .arg(Barcode, Use->Field(0).AsString(), Use->Field(1).AsString(),
                     Roles[Use->Field(2).AsInteger()]);
    }
    return {};
}

bool IsMaimedBarcode(const QString& Barcode)
{
    return (Barcode.size() == 8 || Barcode.size() == 13) && IsDigitsOnly(Barcode) &&
           !IsMakersBarcode(Barcode);
}

bool ConfirmBarcode(const QString& Barcode)
{
    if (!IsMaimedBarcode(Barcode))
        return true;
    return ConfirmWithCare(QString("Последната цифра на баркода %1 не отговаря на останалите. Вероятно е "
                                   "сгрешен.\r\nСигурни ли сте, че желаете да го запишете?")
                               .arg(Barcode));
}

void AddAdditionalBarcode(const QString& Barcode, int ArticleID)
{
    ChangeDatabase({lkBarcodes}, [&] {
        if (const QString Use = DescribeBarcodeUse(Barcode); !Use.isEmpty()) // taken since the user looked
            throw EError(Use);
        ExecSQL(
            R"(
            INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE)
            VALUES (GEN_ID(ARTICLE_BARCODE_ID, 1), :ARTICLE_ID, :BARCODE))",
            {{"ARTICLE_ID", ArticleID}, {"BARCODE", Barcode}});
    });
}

void DeleteAdditionalBarcode(const QString& Barcode, int ArticleID)
{
    ChangeDatabase({lkBarcodes}, [&] {
        ExecSQL("DELETE FROM ARTICLE_BARCODE WHERE ARTICLE_ID = :ARTICLE_ID AND BARCODE = :BARCODE",
                {{"ARTICLE_ID", ArticleID}, {"BARCODE", Barcode}});
    });
}

QString MakeDeliveryItemBarcode(int LotID)
{
    const QString Mark = GetDeliveryItemBarcodeMark();
    if (Mark.isEmpty() || std::ranges::any_of(Mark, [](QChar Sign) { return Sign.isLetterOrNumber(); }))
        throw EError(
            "Първият знак в баркода на партида не може да липсва, нито да е буква или цифра: касата би "
            "намерила друга стока. Променете го в общите настройки.");
    return Mark + QString::number(LotID);
}

std::optional<TLotBarcode> ParseDeliveryItemBarcode(const QString& Text)
{
    if (!AppOptions->AllowDIBC())
        return {};
    const QString Mark = GetDeliveryItemBarcodeMark();
    const QString Code = Text.trimmed();
    bool IsNumber = false;
    const int ID = Code.mid(Mark.size()).toInt(&IsNumber);
    if (Mark.isEmpty() || !Code.startsWith(Mark) || !IsNumber)
        return {};
    const QVariantList Lot = GetQueryValue(R"(SELECT D.DEL_TYPE_ID, DI.ARTICLEID
                                              FROM DELIVERY_ITEM DI
                                              JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                                              WHERE DI.ID = :ID)",
                                           {{"ID", ID}})
                                 .toList();
    if (Lot.isEmpty())
        return {};
    return TLotBarcode{ID, KindOfStore(Lot[0].toInt()), Lot[1].toInt()};
}
