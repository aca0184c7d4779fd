#include "Src/partners/shared-list/LocalRecords.h"

#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/nomenclatures/suppliers/Producer.h"
#include "Src/partners/shared-list/SharedLists.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

int CountOf(const QString& Procedure, const TParams& Params = {})
{
    return ExecStoredProc(Procedure, Params).value("ACOUNT").toInt();
}

// The barcode, or nothing when another article has it.
QString FreeBarcode(const QString& Barcode)
{
    return FindArticleIDByBarcode(Barcode) > 0 ? QString() : Barcode;
}

// Asks the chain's central server for the record. That may
// end in a message, so it runs outside of any unit of work.
void Request(TNomenklatureObject& Record)
{
    if (const QString Why = Record.WhyNotRequested(); !Why.isEmpty())
        throw EError(Why);
    Record.Save(false);
}

void Fill(TArticle& Article, TDataSet& Product)
{
    const QString Name = Product["NAME"].AsString();
    Article.SetANAME(Name.left(Article.TextLength("ANAME")));
    Article.SetCYR_NAME(Name.left(Article.TextLength("CYR_NAME")));
    Article.SetPRODUCER_ID(Product["PRODUCER_ID"].AsInteger());
    Article.SetBARCODE1(FreeBarcode(Product["BARCODE1"].AsString()));
    Article.SetBARCODE2(FreeBarcode(Product["BARCODE2"].AsString()));
    Article.MakeNew();
}

// False when another workstation has linked the product meanwhile.
bool AddArticle(TDataSet& Product)
{
    TArticle Article;
    if (IsVirelanMode()) {
        Fill(Article, Product);
        Request(Article);
        return true;
    }
    const QString UPC = Product["UPC"].AsString();
    ChangeDatabase({lkArticles}, [&] {
        if (QueryHasRows("SELECT 1 FROM ARTICLE_INFO WHERE UPC = :UPC", {{"UPC", UPC}}))
            return;
        Fill(Article, Product);
        Article.Save(false);
        LinkSharedProduct(Article.ID(), UPC);
    });
    return Article.ID() > 0;
}

void TellLeftOut(const QStringList& Failures)
{
    if (!Failures.isEmpty())
        ShowError(FirstFew(Failures).join("\r\n"));
}

} // namespace

int MatchSharedProducts()
{
    TDVExecWaitForm Wait("Автоматично съответстване...");
    Wait.Show();
    int Matched = 0;
    ChangeDatabase({lkArticles}, [&] {
        for (const int Type : {1, 2}) {
            Wait.SetMessage(QString("Авт. съотв. - тип %1...").arg(Type));
            Matched += CountOf("SP_UPL_SAVE_AUTOMATCHING", {{"MATCH_TYPE", Type}});
        }
    });
    return Matched;
}

int AddSharedProducers()
{
    int Added = 0;
    QStringList Failures;
    const auto AddAll = [&] {
        TDVExecWaitForm Wait("Авт. създаване на производители...");
        Wait.Show();
        const QStringList Names = FillStringsFromQuery(R"(
            SELECT MIN(M.NAME) NAME
            FROM UPL_MANUFACTURER M
            WHERE M.IS_ACTIVE = 'T' AND M.NAME <> ''
              AND NOT EXISTS (SELECT 1 FROM PRODUCER P WHERE UPPER(P.NAME) = UPPER(M.NAME))
            GROUP BY UPPER(M.NAME))",
                                                       "NAME");
        for (int Done = 0; const QString& Name : Names) {
            TProducer Producer;
            Producer.SetProdName(Name.left(Producer.TextLength("ProdName")));
            try {
                IsVirelanMode() ? Request(Producer) : Producer.Save(false);
                ++Added;
            } catch (const EError& Error) {
                if (!IsVirelanMode())
                    throw;
                Failures += Name + ": " + Error.Message();
            }
            Wait.SetProgress(++Done, Names.size());
        }
    };
    IsVirelanMode() ? AddAll() : ChangeDatabase({lkArticles}, AddAll);
    TellLeftOut(Failures);
    return Added;
}

int AddSharedArticles()
{
    const auto Products = OpenQuery(R"(
        SELECT P.UPC, P.NAME, P.BARCODE1, P.BARCODE2,
               COALESCE((SELECT MIN(R.ID) FROM PRODUCER R WHERE UPPER(R.NAME) = UPPER(M.NAME)), 0) PRODUCER_ID
        FROM UPL_PRODUCT P
        LEFT JOIN UPL_MANUFACTURER M ON M.ID = P.MANUFACTURER_ID
        WHERE P.IS_ACTIVE = 'T' AND NOT EXISTS (SELECT 1 FROM ARTICLE_INFO I WHERE I.UPC = P.UPC)
        ORDER BY P.UPC)");
    const int Total = Products->RowCount();
    QStringList Names;
    for (int Row = 0; Row < Total; ++Row)
        Names += Products->Value(Row, "NAME").toString();
    if (!ConfirmArticleNames(Names))
        return 0;
    int Added = 0;
    QStringList Failures;
    {
        TDVExecWaitForm Wait("Авт. създаване на стоки");
        Wait.SetAllowCancel(true);
        Wait.Show();
        for (int Done = 0; !Products->IsEof() && !Wait.Cancelled(); Products->Next()) {
            try {
                Added += AddArticle(*Products);
            } catch (const EError& Error) {
                Failures += (*Products)["NAME"].AsString() + ": " + Error.Message();
            }
            Wait.SetProgress(++Done, Total);
        }
    }
    TellLeftOut(Failures);
    return Added;
}

int AddSharedSupplierCodes()
{
    int Added = 0;
    ChangeDatabase({lkArticles}, [&] { Added = CountOf("SP_UPL_INSERT_SUPPLIER_CODES"); });
    return Added;
}
