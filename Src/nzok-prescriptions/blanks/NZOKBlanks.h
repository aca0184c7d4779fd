#pragma once

#include <QList>
#include <QString>

// A way to print the fund's blank: the report that does it, the name by which the user chooses it, and how
// many sheets it has on a printer that takes one at a time.
struct TNZOKBlankItem {
    QString DisplayName = {};
    int SheetsCount = 1;
    QString ExecuteReportName = {};

    // Writes and reads a file (.anb) with the template and its report. Reading asks before it changes the
    // catalogue. A damaged file raises and changes nothing.
    void SaveToFile(const QString& FileName) const;
    void LoadFromFile(const QString& FileName);

    bool operator==(const TNZOKBlankItem&) const = default;
};

// The pharmacy's templates, in the order in which they are offered.
struct TNZOKBlanksList : QList<TNZOKBlankItem> {
    using QList<TNZOKBlankItem>::QList;

    void Load();
    void SaveAll(const TNZOKBlanksList& Loaded) const; // unless others have changed them
    static bool IsReportUsed(const QString& ReportName);
};
