#pragma once

#include <QStringList>
#include <QVariant>

#include <memory>

// The rows that a document finds by the value of a column, such as the lines of an order.
struct TSeenTable {
    QString Name;
    QString Key = "ID";
    QStringList Columns = {}; // whose change counts; without any, each new version of a row does
};

struct TRowChange {
    QString Table;
    int ID = -1;
    QVariantMap Was, Is; // ID and the columns that count; empty where there was no row, or is none any more
};

// What an open document stands on, as it was when the document was opened. Others go on working meanwhile, so
// the unit that saves asks under its locks what they have changed, and the document says what that means: it
// reckons anew and shows it, or refuses.
//
//     FSeen.See({"DELIVERY_ORDER"}, ID);                  // before it is loaded
//     FSeen.See({"DELIVERY_ORDER_ITEM", "ORDER_ID"}, ID); // all its lines
//
//     ChangeDatabase({lkOrders}, [&] {
//         FSeen.RefuseChanges("Поръчката е променена на друго работно място. Отворете я отново.");
//         ... store it ...
//         FSeen.SeeAgain(); // where it stays open
//     });
//
// Rows are known by their versions, which one statement compares. A lot gets
// a new version with each sale, and so does every row that an update passes,
// even if nothing in it changes: for such, name the columns that count.
class TSeenRows {
public:
    TSeenRows() = default;
    TSeenRows(const TSeenRows& Other) : FSources(std::make_shared<TSources>(*Other.FSources)) {}
    TSeenRows& operator=(const TSeenRows& Other);

    void See(const TSeenTable& Table, const QVariant& Key); // as they are now
    void SeeAgain(); // everything, at the end of the unit that saved it
    void SeeAgain(const QList<int>& IDs); // only these rows: all that it has saved
    void Forget() { FSources->clear(); }
    bool IsEmpty() const { return FSources->isEmpty(); }

    QList<TRowChange> Changes() const;
    void RefuseChanges(const QString& Message) const; // raises it when there are any

private:
    struct TRow {
        QVariant Version;
        QVariantMap Values;
    };
    using TRows = QMap<int, TRow>;
    struct TSource {
        TSeenTable Table;
        QVariant Key;
        TRows Rows;
    };
    using TSources = QList<TSource>;

    static TRows Read(const TSeenTable& Table, const QVariant& Key);
    void KeepUntilRollback();
    QList<QMap<int, QVariant>> PresentVersions() const; // by source and row

    std::shared_ptr<TSources> FSources = std::make_shared<TSources>(); // a rollback may outlive the document
};
