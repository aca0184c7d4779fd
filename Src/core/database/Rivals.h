#pragma once

#include "Platform/db/Routines.h"

// Two workstations at one row. Records with a TRecordTable have all this already, documents their TSeenRows.

[[noreturn]] void RefuseLaterChange(const QString& Of, const QVariant& Stored);

// One value of the row: who has changed nothing takes over what others have stored, and of two different
// changes the later one is refused. Of names the value in the refusal.
//
//     Settle(Lot.SALE_PRICE, Loaded.SALE_PRICE, Stored.SALE_PRICE, "продажната цена на " + Lot.ARTICLE_NAME);
template <typename T>
void Settle(T& Mine, const T& Loaded, const T& Stored, const QString& Of)
{
    if (Mine == Loaded)
        Mine = Stored;
    else if (Stored != Loaded && Stored != Mine)
        RefuseLaterChange(Of, QVariant::fromValue(Stored));
}

// Settles all published properties of settings that are kept in one row. Loaded and Stored are objects of the
// same class. The refusal tells no value: one may be a password.
void SettleProperties(QObject& Mine, const QObject& Loaded, const QObject& Stored, const QString& Of);

// Stores a record of a few columns and answers its key: a new one, with an ID below 1, under the next key,
// and one that was loaded in its row. Raises where another workstation has deleted that row. Loaded are the
// columns that the user may have changed, as they were: each is settled as above.
int StoreRow(const QString& Table, int ID, TParams Values, const TParams& Loaded = {});
