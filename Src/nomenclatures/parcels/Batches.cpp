#include "Src/nomenclatures/parcels/Batches.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"

int FindOrCreateParcel(int ArticleID, const QString& No, QDate& Expiry, bool IsAgreed, int LotID)
{
    const QVariantList Found =
        GetQueryValue("EXECUTE PROCEDURE SP_FIND_PARCEL (:ARTICLE, :NO, :EXPIRY, :AGREED, :LOT)",
                      {{"ARTICLE", ArticleID},
                       {"NO", No.isEmpty() ? QVariant() : No},
                       {"EXPIRY", Expiry},
                       {"AGREED", IsAgreed ? "T" : "F"},
                       {"LOT", LotID}})
            .toList();
    Expiry = Found[1].toDate();
    return Found[0].toInt();
}

QDate KnownExpiry(int ArticleID, const QString& No, QDate Entered, int ExceptLotID)
{
    return GetQueryValue("SELECT FN_KNOWN_EXPIRY(:ARTICLE, :NO, :OWN, :ENTERED) FROM RDB$DATABASE",
                         {{"ARTICLE", ArticleID}, {"NO", No}, {"OWN", ExceptLotID}, {"ENTERED", Entered}})
        .toDate();
}

bool SettleExpiry(const QString& No, const QDate& Known, QDate& Entered)
{
    const auto Shown = [](const QDate& Date) { return Date.toString("dd.MM.yyyy"); };
    if (!Known.isValid() || Entered == Known)
        return false;
    if (Entered.isValid() &&
        ConfirmWithCare(Format("Партида %s вече е записана със срок на годност %s, а тук е %s.\r\n"
                               "Да стане ли срокът ѝ навсякъде %s?",
                               {No, Shown(Known), Shown(Entered), Shown(Entered)})))
        return true;
    Entered = Known;
    return false;
}

void FillWithBatches(QComboBox& List, int ArticleID)
{
    const auto Batches = OpenQuery(R"(SELECT PARCEL_NO, COALESCE(MAX(ON_SHELF), MAX(EXPIRY_DATE)) EXPIRY
                                      FROM (SELECT PARCEL_NO, IIF(BATCH = FN_NAMED_BATCH(PARCEL_NO), EXPIRY_DATE, NULL) EXPIRY_DATE,
                                                   FN_KNOWN_EXPIRY(ARTICLE_ID, PARCEL_NO, NULL, NULL) ON_SHELF
                                            FROM PARCEL
                                            WHERE ARTICLE_ID = :ID AND PARCEL_NO IS NOT NULL)
                                      GROUP BY PARCEL_NO
                                      ORDER BY 2)",
                                   {{"ID", ArticleID}});
    for (; !Batches->IsEof(); Batches->Next())
        List.addItem(Batches->Field(0).AsString(), Batches->Field(1).AsDate());
}

QDate ExpiryInList(const QComboBox& List, const QString& No)
{
    const int At = List.findText(No.trimmed(), Qt::MatchFixedString);
    return At < 0 ? QDate() : List.itemData(At).toDate();
}

TKnownBatch FindBatch(int ArticleID, const QString& No, QDate Expiry)
{
    return {KnownExpiry(ArticleID, No, Expiry, -1),
            QueryHasRows(R"(SELECT 1 FROM PARCEL
                            WHERE ARTICLE_ID = :ARTICLE AND IS_BLOCKED = 'T'
                              AND FN_IS_SAME_BATCH(PARCEL_NO, EXPIRY_DATE, :NO, :EXPIRY))",
                         {{"ARTICLE", ArticleID}, {"NO", No}, {"EXPIRY", Expiry}})};
}

bool IsSameBatch(const QString& No, const QString& OtherNo)
{
    return QueryHasRows("SELECT 1 FROM RDB$DATABASE WHERE FN_NAMED_BATCH(:NO) = FN_NAMED_BATCH(:OTHER)",
                        {{"NO", No}, {"OTHER", OtherNo}});
}

void KeepBlocked(int OldParcelID, int NewParcelID)
{
    ExecSQL(R"(UPDATE PARCEL SET IS_BLOCKED = 'T'
               WHERE ID = :NEW_PARCEL AND IS_BLOCKED = 'F'
                 AND EXISTS (SELECT 1 FROM PARCEL WHERE ID = :OLD_PARCEL AND IS_BLOCKED = 'T'))",
            {{"NEW_PARCEL", NewParcelID}, {"OLD_PARCEL", OldParcelID}});
}
