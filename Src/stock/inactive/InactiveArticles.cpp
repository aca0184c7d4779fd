#include "Src/stock/inactive/InactiveArticles.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/issues/Izpisvane.h"

namespace {

constexpr int ArticlesInProtocol = 50;
constexpr int ReportWidth = 100;

// The lots are read under the locks, so that none is sold in between.
QString CreateZeroingIssueProtocol(const QList<int>& ArticleIDs, bool IsNZOK, const QString& Remark)
{
    TIzpisvane Protocol(ikProtocol, IsNZOK);
    ChangeDatabase({lkStock, lkIssueDocuments, lkMoves}, [&] {
        Protocol.PrepareNew(Remark);
        for (int ID : ArticleIDs)
            Protocol.AddArticleAllLots(ID);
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
    QStringList Outcomes;
    for (qsizetype First = 0; First < ArticleIDs.size(); First += ArticlesInProtocol) {
        Wait.SetProgress(First, ArticleIDs.size());
        try {
            Outcomes += CreateZeroingIssueProtocol(ArticleIDs.mid(First, ArticlesInProtocol), IsNZOK, Remark);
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
