#include "Src/nomenclatures/distributor/Catalogue.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const TEnvVar<QDateTime> LastUpdate{"LastArticleOrvelUpdateDate"};

// Deletes codes of goods that the distributor has dropped: nothing can be ordered by them any more.
void DeleteLostSupplierCodes()
{
    ExecSQL(R"(DELETE FROM SUPPLIER_CODE C
               WHERE C.SUPPLIER_ID IN (SELECT ID FROM SUPPLIER WHERE STICKER = 'LA')
                 AND NOT EXISTS (SELECT 1
                                 FROM ARTICLE_ORVEL A
                                 WHERE A.ID = CASE WHEN TRIM(C.SUPPLIER_CODE) SIMILAR TO '[0-9]{1,9}'
                                                   THEN CAST(C.SUPPLIER_CODE AS INTEGER) END))");
}

void CheckLists(TCatalogueLists& Lists)
{
    QStringList Faults;
    for (TCatalogueList& List : Lists) {
        const TRowFaults Found = CheckRows(*List.Rows, List.File);
        if (!Found.IsEmpty())
            Faults += Found.ToText();
        else if (Found.Rows == 0 && !List.MayBeEmpty)
            Faults += QString("Във файл \"%1\" няма %2.").arg(Found.FileName, List.File.Label);
    }
    if (!Faults.isEmpty())
        throw EError(Faults.join("\r\n"));
}

void TakeList(TCatalogueList& List, const TRowProgress& Progress)
{
    for (const QString& Table : List.Tables)
        ExecSQL("DELETE FROM " + Table);
    TakeRows(*List.Rows, List.File, Progress).Refuse();
    if (List.Finish)
        List.Finish();
}

} // namespace

void ReplaceDistributorCatalogue(TCatalogueLists Lists)
{
    CheckLists(Lists);
    const QDateTime Today = N18Date().startOfDay();
    ChangeDatabase("Актуализиране на номенклатурата на КВАРНЕЛ Фарма...", {}, [&](const TProgress& Progress) {
        constexpr qint64 Share = 1000; // the same share of the progress for each list
        for (size_t At = 0; At < Lists.size(); ++At)
            TakeList(Lists[At], [&](qint64 Done, qint64 Total) {
                Progress(At * Share + Share * Done / std::max<qint64>(Total, 1), Lists.size() * Share);
            });
        if (GeneralOptions->AutoDeleteSupplCodesToMissingOrvelArticles())
            DeleteLostSupplierCodes();
        if (const Currency Discount = GeneralOptions->ArticleOrvelPriceAdditionalDiscount(); Discount > 0)
            ApplyChainPriceDiscount(Discount.ToDouble());
        LastUpdate.Write(Today);
    });
    GeneralOptions->SetLastArticleOrvelUpdateDate(Today);
}

QDate DistributorCatalogueDate()
{
    return LastUpdate().date();
}

bool IsDistributorCatalogueDue()
{
    const QDate Last = DistributorCatalogueDate();
    return !Last.isValid() || Last.daysTo(N18Date()) >= GeneralOptions->ArticleOrvelUpdateDaysInterval();
}

void ApplyChainPriceDiscount(double Percent)
{
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE ARTICLE_ORVEL
                   SET PRICE = CAST(PRICE * CAST(:RATE AS NUMERIC(9,6)) AS NUMERIC(15,2)),
                       NZOK_PRICE = CAST(NZOK_PRICE * CAST(:RATE AS NUMERIC(9,6)) AS NUMERIC(15,2)))",
                {{"RATE", 1 - Percent / 100}});
    });
}
