#pragma once

#include "Platform/db/Routines.h"
#include "Platform/grid/GridColumn.h"

class QWidget;
class TDataSet;
struct TGridCell;

// Choosing a record from a list. A lookup is its description:
//
//     bool SelectDoctor(int& ID, QString& Name)
//     {
//         const TPickedRow Doctor = ExecuteDocumentLookup({
//             .Caption = "Лекари / стоматолози...",
//             .Key = "DoctorSelect",
//             .Sql = "SELECT ID, EGN, NAME, PRACTICE_NO FROM DOCTOR ORDER BY NAME",
//             .Columns = {{"EGN", "ЕГН", 11}, {"NAME", "Име", 40}, {"PRACTICE_NO", "Практика", 12}},
//             .Current = ID,
//         });
//         if (!Doctor)
//             return false;
//         ID = Doctor["ID"].toInt();
//         Name = Doctor["NAME"].toString();
//         return true;
//     }
struct TDocumentLookup {
    QString Caption;
    QString Key; // under which the window keeps its place and columns
    QString Sql;
    TParams Params = {};
    TGridColumns Columns; // a column sorts by its field; where the SELECT doesn't know that, SortedBy("A.ID")
    QVariant Current = {};   // the KeyField of the record to open on
    QString KeyField = "ID"; // the grid need not show it
    QString Search = {};     // words to begin with
    // Answers without a window when there is no record or only one. A single one that was found by words is
    // shown all the same.
    bool Quiet = false;
    // Enter takes no row before the user has looked for one: that it is the first of the list means nothing.
    bool NeedsChoice = false;
    std::function<void(TGridCell& Cell)> OnCell = {};
};

enum class ELookupOutcome { NothingFound, Picked, Cancelled }; // the first one only when quiet

// The chosen record with all columns of the SELECT; false when there is none.
class TPickedRow {
public:
    TPickedRow(ELookupOutcome Outcome) : FOutcome(Outcome) {}
    explicit TPickedRow(TDataSet& Rows); // takes the current row

    ELookupOutcome Outcome() const { return FOutcome; }
    explicit operator bool() const { return FOutcome == ELookupOutcome::Picked; }
    QVariant operator[](const QString& Field) const;

private:
    ELookupOutcome FOutcome;
    QVariantHash FValues;
};

TPickedRow ExecuteDocumentLookup(const TDocumentLookup& Lookup, QWidget* Owner = nullptr);
