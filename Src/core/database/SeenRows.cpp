#include "Src/core/database/SeenRows.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <set>

TSeenRows& TSeenRows::operator=(const TSeenRows& Other)
{
    *FSources = TSources(*Other.FSources);
    return *this;
}

void TSeenRows::See(const TSeenTable& Table, const QVariant& Key)
{
    FSources->append({Table, Key, Read(Table, Key)});
}

void TSeenRows::SeeAgain()
{
    KeepUntilRollback();
    for (TSource& Source : *FSources)
        Source.Rows = Read(Source.Table, Source.Key);
}

void TSeenRows::SeeAgain(const QList<int>& IDs)
{
    KeepUntilRollback();
    for (TSource& Source : *FSources) {
        const TRows Present = Read(Source.Table, Source.Key);
        for (const int ID : IDs)
            if (Present.contains(ID))
                Source.Rows.insert(ID, Present[ID]);
            else
                Source.Rows.remove(ID);
    }
}

void TSeenRows::KeepUntilRollback()
{
    OnRollback([Sources = std::weak_ptr(FSources), Before = *FSources] {
        if (const auto Alive = Sources.lock())
            *Alive = Before;
    });
}

TSeenRows::TRows TSeenRows::Read(const TSeenTable& Table, const QVariant& Key)
{
    const QStringList Columns = QStringList("ID") + Table.Columns;
    const auto Found = OpenQuery(QString("SELECT %1, RDB$RECORD_VERSION FROM %2 WHERE %3 = :KEY")
                                     .arg(Columns.join(", "), Table.Name, Table.Key),
                                 {{"KEY", Key}});
    TRows Rows;
    for (; !Found->IsEof(); Found->Next()) {
        TRow Row{Found->Value(Found->Row(), "RDB$RECORD_VERSION"), {}};
        for (const QString& Column : Columns)
            Row.Values.insert(Column, Found->Value(Found->Row(), Column));
        Rows.insert(Row.Values["ID"].toInt(), Row);
    }
    return Rows;
}

QList<QMap<int, QVariant>> TSeenRows::PresentVersions() const
{
    QList<QMap<int, QVariant>> Versions(FSources->size());
    QStringList Selects;
    TParams Keys;
    for (const TSource& Source : *FSources) {
        const QString Key = QString("KEY_%1").arg(Selects.size());
        Selects += QString("SELECT %1 SOURCE, ID, RDB$RECORD_VERSION ROW_VERSION FROM %2 WHERE %3 = :%4")
                       .arg(Selects.size())
                       .arg(Source.Table.Name, Source.Table.Key, Key);
        Keys.append({Key, Source.Key});
    }
    if (Selects.isEmpty())
        return Versions;
    for (const auto Rows = OpenQuery(Selects.join(" UNION ALL "), Keys); !Rows->IsEof(); Rows->Next())
        Versions[(*Rows)["SOURCE"].AsInteger()].insert((*Rows)["ID"].AsInteger(),
                                                       Rows->Value(Rows->Row(), "ROW_VERSION"));
    return Versions;
}

QList<TRowChange> TSeenRows::Changes() const
{
    QList<TRowChange> Result;
    const QList<QMap<int, QVariant>> Versions = PresentVersions();
    for (qsizetype At = 0; At < FSources->size(); ++At) {
        const auto& [Table, Key, Seen] = FSources->at(At);
        const auto IsAsSeen = [&](int ID) { return Versions[At].value(ID) == Seen.value(ID).Version; };
        if (Versions[At].keys() == Seen.keys() && std::ranges::all_of(Seen.keys(), IsAsSeen))
            continue;
        const TRows Present = Read(Table, Key);
        std::set<int> IDs;
        for (const TRows* Rows : {&Seen, &Present})
            IDs.insert(Rows->keyBegin(), Rows->keyEnd());
        for (const int ID : IDs) {
            const TRow Was = Seen.value(ID), Is = Present.value(ID);
            if (Was.Values != Is.Values || (Table.Columns.isEmpty() && Was.Version != Is.Version))
                Result.append({Table.Name, ID, Was.Values, Is.Values});
        }
    }
    return Result;
}

void TSeenRows::RefuseChanges(const QString& Message) const
{
    if (!Changes().isEmpty())
        throw EError(Message);
}
