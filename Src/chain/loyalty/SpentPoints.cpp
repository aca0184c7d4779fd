#include "Src/chain/loyalty/SpentPoints.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

namespace {

const QString HasGotDiscount = R"(
    EXISTS (SELECT 1
            FROM SALE S
            JOIN LOYALTY_SALE L ON L.ID = S.ID
            WHERE S.ENTRY_KEY = P.ENTRY_KEY AND L.LOYALTY_DISCOUNT_SUM > 0))";

} // namespace

void NoteSpentPoints(const TSpentPoints& Spent)
{
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE OR INSERT INTO LOYALTY_SPENT_POINTS
                       (ENTRY_KEY, CARD, POINTS_BEFORE, POINTS_GIVEN, DISCOUNT_SUM, EVENT_ID, SPENT_ON, CONNECTION_ID)
                   VALUES (:ENTRY_KEY, :CARD, :BEFORE, :GIVEN, :DISCOUNT_SUM, :EVENT, CURRENT_TIMESTAMP,
                           CURRENT_CONNECTION))",
                {{"ENTRY_KEY", Spent.EntryKey},
                 {"CARD", Spent.Card},
                 {"BEFORE", Spent.Before},
                 {"GIVEN", Spent.Given},
                 {"DISCOUNT_SUM", Spent.Sum},
                 {"EVENT", Spent.EventID < 0 ? QVariant() : Spent.EventID}});
    });
}

bool ConfirmSpentPoints(const TSpentPoints& Spent)
{
    int Found = 0;
    ChangeDatabase({}, [&] {
        Found = ExecSQL("UPDATE LOYALTY_SPENT_POINTS SET EVENT_ID = :EVENT WHERE ENTRY_KEY = :KEY",
                        {{"EVENT", Spent.EventID}, {"KEY", Spent.EntryKey}});
    });
    return Found > 0;
}

void ForgetSpentPoints(qint64 EntryKey)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM LOYALTY_SPENT_POINTS WHERE ENTRY_KEY = :KEY", {{"KEY", EntryKey}});
    });
}

std::optional<TSpentPoints> FindSpentPoints(const QString& Card, qint64 EntryKey)
{
    std::optional<TSpentPoints> Found;
    ChangeDatabase({}, [&] { // only a new transaction sees who is connected now
        const auto Rows = OpenQuery(R"(
            SELECT FIRST 1 P.*
            FROM LOYALTY_SPENT_POINTS P
            WHERE P.CARD = :CARD AND NOT )" +
                                        HasGotDiscount + R"(
              AND (P.ENTRY_KEY = :KEY OR P.EVENT_ID IS NULL
                   OR EXISTS (SELECT 1 FROM SALE S WHERE S.ENTRY_KEY = P.ENTRY_KEY)
                   OR NOT EXISTS (SELECT 1
                                  FROM MON$ATTACHMENTS A
                                  WHERE A.MON$ATTACHMENT_ID = P.CONNECTION_ID AND A.MON$TIMESTAMP <= P.SPENT_ON
                                    AND A.MON$ATTACHMENT_ID <> CURRENT_CONNECTION))
            ORDER BY IIF(P.ENTRY_KEY = :KEY, 0, 1), P.SPENT_ON DESC)",
                                    {{"CARD", Card}, {"KEY", EntryKey}});
        if (TDataSet& Row = *Rows; !Row.IsEmpty())
            Found = {
                Row["ENTRY_KEY"].AsInt64(),       Card,
                Row["POINTS_BEFORE"].AsFloat(),   Row["POINTS_GIVEN"].AsFloat(),
                Row["DISCOUNT_SUM"].AsCurrency(), Row["EVENT_ID"].IsNull() ? -1 : Row["EVENT_ID"].AsInteger(),
                Row["SPENT_ON"].AsDateTime()};
    });
    return Found;
}

void PassSpentPoints(qint64 From, qint64 To)
{
    if (From == To)
        return;
    ChangeDatabase({lkSales}, [&] { // a till may just be storing the sale that has them
        if (ExecSQL(R"(UPDATE LOYALTY_SPENT_POINTS P
                       SET ENTRY_KEY = :NEW, SPENT_ON = CURRENT_TIMESTAMP, CONNECTION_ID = CURRENT_CONNECTION
                       WHERE ENTRY_KEY = :OLD AND NOT )" +
                        HasGotDiscount,
                    {{"NEW", To}, {"OLD", From}}) == 0)
            throw EError("Отстъпката току-що беше използвана в друга продажба.");
    });
}

bool HasSpentPoints(qint64 EntryKey)
{
    return QueryHasRows("SELECT 1 FROM LOYALTY_SPENT_POINTS WHERE ENTRY_KEY = :KEY", {{"KEY", EntryKey}});
}
