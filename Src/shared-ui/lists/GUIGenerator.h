#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"

// A window that a routine makes while it runs: rows in memory, a grid over them and a button for each thing
// that can be done with them. It opens maximized and keeps its columns under its key.
//
//     TGUIGenerator Lots("Липсващи партидни номера", "LotDataCheck",
//                        {{"PARCEL_ID", TFieldType::Integer}, {"PARCEL_NO", TFieldType::String, 20}},
//                        {{"PARCEL_NO", "Партида|Номер", 15, Editable()}});
//     Lots.Rows.AppendRow({7, "A123"});
//     Lots.Rows.BeforePost = [&] { ... };
//     Lots.AddAction("acSale", "&Продажба", "F6", [&] { OpenSale(Lots.Rows["SALE_ID"].AsInteger()); });
//     Lots.ShowModal();
//
// Enter and a double click run the first of these actions. With OnRefresh, which fills the emptied Rows, the
// window has a button for that, too, and stays on its row.
class TGUIGenerator : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrRows);
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TGUIGenerator(const QString& Caption, const QString& Key, const TFieldDefs& Fields,
                  const TGridColumns& Columns, QWidget* Owner = nullptr);

    TMemTable Rows;
    std::function<void()> OnRefresh;

    TGrid& Grid() const { return *dgrRows; }
    TAction* AddAction(const QString& Name, const QString& Caption, const QString& Shortcut,
                       const std::function<void()>& Handler);
    void Refresh();

protected:
    void showEvent(QShowEvent* Event) override;
    void OpenRow() override;

private:
    void acRefreshExecute() { Refresh(); }
    void acCloseExecute() { CloseWith(mrCancel); }

    std::vector<TAction*> FActions;
};
