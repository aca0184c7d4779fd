#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/lists/GridScan.h"

#include <optional>

// The base of windows that stand around one grid. The user narrows the grid by its filter row, chooses its
// columns, exports and prints it, and finds it the next time as he left it. A window names its grid and puts
// the actions where it wants them:
//
//     ServeGrid(dgrLots);
//     Lay({{Toolbar({acFilter, acColumns, acExport, acPrint})}, {dgrLots}, {acClose}});
class TGridForm : public TTVNForm {
    Q_OBJECT

public:
    ACTION(acFilter, "&Филтър", "Ctrl+F");
    ACTION(acColumns, "Ко&лони", "");
    ACTION(acExport, "Е&кспорт", "Ctrl+E");
    ACTION(acPrint, "&Печат", "Ctrl+P");

    explicit TGridForm(const QString& Caption, QWidget* Owner = nullptr);

    // Takes a code that a scanner typed where no text belongs, such as in the grid or on a button, or that of
    // goods in a field. False where the code means nothing.
    virtual bool OpenScanned(const QString& Code);

protected:
    void ServeGrid(TGrid* Grid);
    TGrid& ServedGrid() const { return *FGrid; }
    void FitToColumns(); // makes room for all columns and tools, as far as the screen allows

    virtual void OpenRow() {} // what Enter and a double click do with the current row
    bool KeyPreview(QKeyEvent& Key) override;

    // Prints the grid as it is seen; a list with a report of its own prints that.
    virtual void PrintRows();

private:
    void acFilterExecute();
    void acColumnsExecute();
    void acExportExecute();
    void acPrintExecute() { PrintRows(); }

    TGrid* FGrid = nullptr;
    std::optional<TGridScan> FScan;
};
