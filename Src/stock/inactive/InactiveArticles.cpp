#include "Src/stock/inactive/InactiveArticles.h"

#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/issues/Izpisvane.h"

namespace {

constexpr int ArticlesInProtocol = 50;
constexpr int ReportWidth = 100;

// Asks the database, since another workstation may have the article sold again. An article that only the fund
// has dropped is still sold freely, and for the fund until the coming list takes effect.
bool IsInactive(int ArticleID, bool IsNZOK)
{
    return QueryHasRows(R"(SELECT 1
                           FROM ARTICLE A
                           LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
                           WHERE A.ID = :ID AND (A.IS_SALABLE IS DISTINCT FROM 'T'
                                                 OR :FUND = 'T' AND N.ID IS NOT NULL AND N.IS_ACTIVE IS DISTINCT FROM 'T'
                                                    AND FN_IS_LISTED(A.ID, :TODAY) IS DISTINCT FROM 'T'))",
                        {{"ID", ArticleID}, {"FUND", IsNZOK ? "T" : "F"}, {"TODAY", N18Date()}});
}

// Reads articles and lots under the locks, so that none is sold in between.
QString CreateZeroingIssueProtocol(const QList<int>& ArticleIDs, bool IsNZOK, const QString& Remark,
                                   QStringList& StillSold)
{
    TIzpisvane Protocol(ikProtocol, IsNZOK);
    ChangeDatabase({lkStock, lkIssueDocuments, lkMoves}, [&] {
        Protocol.PrepareNew(Remark);
        for (int ID : ArticleIDs)
            if (IsInactive(ID, IsNZOK))
                Protocol.AddArticleAllLots(ID);
            else if (GetArticleQuantityLeft(ID, Protocol.FromStore()) > 0)
                StillSold +=
                    GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", ID}}).toString();
        Protocol.Save();
    });
    return Protocol.IsNew() ? QString() : QString::number(Protocol.DocumentNo);
}

} // namespace

QString GenerateZeroingIssueProtocols(const QList<int>& ArticleIDs, bool IsNZOK, const QString& Remark)
{
    const QString Store = IsNZOK ? "НЗОК " : "своб. продажба ";
    TDVExecWaitForm Wait("Нулиране " + Store);
    Wait.Show();
    QStringList Outcomes, StillSold;
    for (qsizetype First = 0; First < ArticleIDs.size(); First += ArticlesInProtocol) {
        Wait.SetProgress(First, ArticleIDs.size());
        try {
            Outcomes += CreateZeroingIssueProtocol(ArticleIDs.mid(First, ArticlesInProtocol), IsNZOK, Remark,
                                                   StillSold);
        } catch (const EError& Failure) {
            Outcomes += Failure.Message().simplified();
        }
    }
    Outcomes.removeAll(QString());
    const QString Report =
        Outcomes.isEmpty() ? QString() : "Протокол(и) за изписване " + Store + "No. : " + Outcomes.join(", ");
    QString Lines;
    for (qsizetype At = 0; At < Report.size(); At += ReportWidth)
        Lines += Report.mid(At, ReportWidth) + "\r\n";
    if (!StillSold.isEmpty())
        Lines += "Остават в склад " + Store.trimmed() + ", защото там се продават:\r\n" +
                 FirstFew(StillSold).join("\r\n") + "\r\n";
    return Lines;
}

bool TArticleSuccession::HasSameMeasures() const
{
    return std::ranges::equal(LoadArticleMeasures(Source.ID), LoadArticleMeasures(Destination.ID),
                              [](const TArticleMeasure& A, const TArticleMeasure& B) {
                                  return A.Factor == B.Factor && A.IsAtomic == B.IsAtomic;
                              });
}

QString TArticleSuccession::Transfer() const
{
    QHash<QString, QVariant> Answer;
    ChangeDatabase({lkSales, lkStock, lkArticles, lkDenials}, [&] {
        Answer = ExecStoredProc(
            "SP_TRANSFER_ARTICLE_INTO_OTHER",
            {{"SOURCE_ARTICLE_ID", Source.ID},
             {"DESTINATION_ARTICLE_ID", Destination.ID},
             {"KEEP_DESTINATION_CODES", GeneralOptions->ArticleTransferUseDestinationArticleDataAsValid()}});
    });
    if (!IsTrue(Answer["RESULT"].toString()))
        throw EError(Answer["DESCRIPTION"].toString());
    return Answer["DESCRIPTION"].toString();
}
