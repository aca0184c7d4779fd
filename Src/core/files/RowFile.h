#pragma once

#include "Platform/values/Errors.h"

#include <QVariant>

#include <climits>
#include <functional>
#include <vector>

class TRowReader;

// Files of rows that another program wrote: what stands in them, and where it goes. A file is an entry, a
// value is a line in it, and only what looks something up is code.
//
//     const TRowFile Producers{"OrvelProducer.XML", "производители", {
//         {"ID", "ID", vkInteger},
//         {"NAME", "NAME", vkText, 100},
//     }, IntoTable("PRODUCER_ORVEL")};
//
//     TTaggedRows Rows(Folder.filePath(Producers.Name));
//     CheckRows(Rows, Producers).Refuse();
//     ChangeDatabase(Title, {}, [&](const TProgress& Progress) {
//         ExecSQL("DELETE FROM PRODUCER_ORVEL");
//         TakeRows(Rows, Producers, Progress).Refuse();
//     });

enum TValueKind { vkText, vkTrimmed, vkInteger, vkNumber, vkMoney, vkDate, vkTime, vkFlag };

inline constexpr char RowNumber[] = "#"; // in place of a value: how many rows there have been, with this one

struct TRowValue {
    const char*
        From; // its tag, its attribute, or its place in the line ("7"); "" where only the rule gives it
    const char*
        To; // column or published property; "" where only the rule reads it, by the name it comes from
    TValueKind Kind = vkText;
    int Length = 0;        // a longer text is cut
    QVariant IfEmpty = {}; // unset: the reader's style decides between null and a fault
};

class TRow {
public:
    TRow(const std::vector<TRowValue>& Layout, std::vector<QVariant>& Values)
        : FLayout(Layout), FValues(Values)
    {}

    QVariant& operator[](const char* Name) { return FValues[Place(Name)]; }
    const QVariant& operator[](const char* Name) const { return FValues[Place(Name)]; }
    const std::vector<QVariant>& Values() const { return FValues; }
    void CopyTo(QObject& Record) const;

private:
    size_t Place(const char* Name) const;

    const std::vector<TRowValue>& FLayout;
    std::vector<QVariant>& FValues;
};

// Raised by a rule or a store: only this row is left out, and listed.
class ERowFault : public EError {
public:
    using EError::EError;
};

// The row was read well and can't be stored: whoever knows that may leave it out.
class ERowUnusable : public ERowFault {
public:
    using ERowFault::ERowFault;
};

struct TRowFile;

// Says where the rows go: into a table, into records, or to a function. It begins anew with each file.
class TRowTarget {
public:
    using TKeep = std::function<void(TRow&)>;
    using TBegin = std::function<TKeep(const TRowFile&)>;

    template <std::invocable<TRow&> TFunction>
    TRowTarget(TFunction Keep) : Begin([Keep](const TRowFile&) { return Keep; })
    {}
    explicit TRowTarget(TBegin ABegin) : Begin(std::move(ABegin)) {}

    TBegin Begin;
};

// Every value that has a column, with one prepared insert; Next gives the row an ID of its table's sequence.
enum class TRowID { InFile, Next };
TRowTarget IntoTable(const QString& Table, TRowID ID = TRowID::InFile);

// Runs the statements for each row, one after the other; :COLUMN is the value of that name.
TRowTarget ByStatements(const QStringList& Statements);

// A new record for each row, for Save to store.
template <typename TRecord>
TRowTarget AsRecord(std::function<void(TRecord&)> Save)
{
    return [Save](TRow& Row) {
        TRecord Record;
        Row.CopyTo(Record);
        Save(Record);
    };
}

struct TRowFile {
    const char* Name;
    QString Label; // for faults
    std::vector<TRowValue> Values;
    TRowTarget Store;
    std::function<bool(TRow&)> Rule = {}; // looks up and derives, writes nothing; false leaves the row out
    int MinEntries = 0, MaxEntries = INT_MAX;
};

struct TRowFault {
    int RowNo;
    QString Text;
    bool HasWrongLength = false; // too few entries, or too many
    bool IsUnusable = false;
};

struct TRowFaults {
    QString FileName;
    int Rows = 0; // that are good
    std::vector<TRowFault> List;

    bool IsEmpty() const { return List.empty(); }
    QString ToText() const; // the first ones, each with file and line
    void Refuse() const;    // raises that text, if there is any
};

using TRowProgress = std::function<void(qint64 Done, qint64 Total)>;

// Reads all and writes nothing. Run it over every file before the first row is written or deleted.
TRowFaults CheckRows(TRowReader& From, const TRowFile& File);

// Stores the good rows in the caller's unit of work and lists the others.
TRowFaults TakeRows(TRowReader& From, const TRowFile& File, const TRowProgress& Progress = {});
