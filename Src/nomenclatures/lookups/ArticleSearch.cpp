#include "Src/nomenclatures/lookups/ArticleSearch.h"

#include "Library/texts/Texts.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr int NZOKCodeSize = 5;
constexpr int NameSize = 200;

// Conditions that use an index, since a scan waits for them.
// With IN or outer joins the server would look at every article.
const char ByBarcode[] = "(A.BARCODE1 = :TEXT OR A.BARCODE2 = :TEXT)",
           ByAnotherBarcode[] = "A.ID = (SELECT ARTICLE_ID FROM ARTICLE_BARCODE WHERE BARCODE = :TEXT)",
           ByNZOKCode[] = "A.ID = (SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :TEXT) AND AN.ID = A.ID";

bool FitsBarcode(const QString& Text)
{
    return std::all_of(Text.begin(), Text.end(),
                       [](QChar Char) { return Char > ' ' && Char.unicode() < 128; });
}

int Find(const TArticleConditions& Of, const QString& Condition, const QVariant& Text)
{
    const QVariant ID = GetQueryValue("SELECT FIRST 1 A.ID " + Of.From(Condition.contains("AN.")) + "WHERE " +
                                          Condition + " AND " + Of.Where(),
                                      Of.Params() << std::pair<QString, QVariant>("TEXT", Text));
    return ID.isNull() ? -1 : ID.toInt();
}

} // namespace

int FindArticleIDByText(const QString& Text, const TArticleConditions& Of)
{
    QString Code = ReadBarcode(Text);
    const bool IsBarcode = Code.startsWith('-');
    if (IsBarcode)
        Code.remove(0, 1);
    if (Code.isEmpty())
        return -1;
    int ID = -1;
    if (!IsBarcode && Code.size() < GeneralOptions->BarcodeMinLength() && IsDigitsOnly(Code))
        ID = Find(Of, "A.ID = :TEXT", Code.toInt());
    if (FitsBarcode(Code))
        for (const QString& Form : BarcodeForms(Code))
            for (const char* Condition : {ByBarcode, ByAnotherBarcode})
                if (ID < 0)
                    ID = Find(Of, Condition, Form);
    if (ID < 0 && !IsBarcode && Code.size() == NZOKCodeSize)
        ID = Find(Of, ByNZOKCode, ReadTypedCode(Code, IsKnownNZOKCode));
    if (ID < 0 && !IsBarcode && !IsDigitsOnly(Code) && Text.size() <= NameSize)
        ID = Find(Of, "(UPPER(A.CYR_NAME) = :TEXT OR UPPER(A.NAME) = :TEXT)", Text.trimmed().toUpper());
    return ID;
}

TFoundArticle FindArticleIDAndSalableByText(const QString& Text)
{
    const int ID = FindArticleIDByText(Text, {.IncludeNotSalable = true});
    const QVariant Salable = GetQueryValue("SELECT IS_SALABLE FROM ARTICLE WHERE ID = :ID", {{"ID", ID}});
    return {ID, IsTrue(Salable.toString())};
}

int FindArticleIDByNZOKCode(const QString& NZOKCode)
{
    const QVariant ID =
        GetQueryValue("SELECT FIRST 1 ID FROM ARTICLE_NZOK WHERE NZOK_CODE = CAST(:CODE AS VARCHAR(255))",
                      {{"CODE", NZOKCode}});
    return ID.isNull() ? -1 : ID.toInt();
}

bool ConfirmNewBarcode(const QString& ScannedCode)
{
    const QString Code = ReadBarcode(ScannedCode);
    return ConfirmWithCare(
        Format("Въведеният баркод %s не отговаря на никоя стока!\r\n", {Code}) +
            (IsMaimedBarcode(Code)
                 ? "Последната му цифра не отговаря на останалите: вероятно е прочетен грешно.\r\n"
                 : "") +
            "Желаете ли да го присвоите на съществуваща стока?",
        mtConfirmation);
}

void MoveBarcode(const QString& Barcode, int ToArticleID)
{
    if (TArticle Owner; Owner.Load(FindArticleIDByBarcode(Barcode))) {
        const QStringList Forms = BarcodeForms(Barcode);
        if (Forms.contains(Owner.BARCODE2()))
            Owner.SetBARCODE2({});
        if (Forms.contains(Owner.BARCODE1()))
            Owner.SetBARCODE1({});
        Owner.Save();
        for (const QString& Form : Forms)
            DeleteAdditionalBarcode(Form, Owner.ID());
    }
    if (TArticle Article; Article.Load(ToArticleID) && Article.AddBarcode(Barcode))
        Article.Save();
}

bool IsKnownNZOKCode(const QString& Code)
{
    return Code.size() == NZOKCodeSize &&
           QueryHasRows("SELECT 1 FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", Code}});
}

bool IsKnownMKB(const QString& Code)
{
    return QueryHasRows("SELECT 1 FROM SP_GET_NHIF_DISEASE(:DAY, UPPER(:CODE))",
                        {{"DAY", N18Date()}, {"CODE", Code.left(10)}});
}
