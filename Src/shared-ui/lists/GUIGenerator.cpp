#include "Src/shared-ui/lists/GUIGenerator.h"

TGUIGenerator::TGUIGenerator(const QString& Caption, const QString& Key, const TFieldDefs& Fields,
                             const TGridColumns& Columns, QWidget* Owner)
    : TGridForm(Caption, Owner), Rows(Fields)
{
    FormStore.Key = "Software\\Dravik\\Tavorin\\" + Key;
    for (const TGridColumn& Column : Columns)
        dgrRows->AddColumn(Column);
    Rows.Open();
    dgrRows->SetDataSet(&Rows);
    ServeGrid(dgrRows);
    setWindowState(Qt::WindowMaximized);
}

TAction* TGUIGenerator::AddAction(const QString& Name, const QString& Caption, const QString& Shortcut,
                                  const std::function<void()>& Handler)
{
    TAction* Action = MakeAction(Name.toUtf8(), Caption.toUtf8(), Shortcut.toUtf8(), Handler);
    Action->OnUpdate = [this, Action] { Action->setEnabled(!Rows.IsEmpty()); };
    FActions.push_back(Action);
    return Action;
}

// What the window can do is known when it opens.
void TGUIGenerator::showEvent(QShowEvent* Event)
{
    if (!layout()) {
        std::vector<TAction*> Tools = FActions;
        if (!Tools.empty())
            Tools.push_back(nullptr);
        if (OnRefresh)
            Tools.push_back(acRefresh);
        else
            acRefresh->setVisible(false);
        Tools.insert(Tools.end(), {acFilter, acColumns, nullptr, acExport, acPrint});
        Lay({{Toolbar(Tools)}, {dgrRows}, {acClose}});
        dgrRows->setFocus();
    }
    TGridForm::showEvent(Event);
}

void TGUIGenerator::Refresh()
{
    if (OnRefresh)
        Rows.Refill(OnRefresh);
}

void TGUIGenerator::OpenRow()
{
    if (!FActions.empty())
        FActions.front()->Execute();
}
