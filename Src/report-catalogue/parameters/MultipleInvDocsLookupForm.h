#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// The inventory protocols, of which the user marks some.
class TMultipleInvDocsLookupForm : public TTVNForm {
    Q_OBJECT
    TMemTable FData{{{"IS_MARKED", TFieldType::String, 1},
                     {"ID", TFieldType::Integer},
                     {"DOCUMENT_NO", TFieldType::Integer},
                     {"DOCUMENT_DATE", TFieldType::DateTime},
                     {"REMARK", TFieldType::String, 255}}};

    CONTROL(TGrid, dgrData,
            {
                {"ID", "Код", 8},
                {"IS_MARKED", "Маркирани прот.", 14, CheckBox()},
                {"DOCUMENT_NO", "Протокол №:", 12},
                {"DOCUMENT_DATE", "Дата на прот.", 18},
                {"REMARK", "Забележка", 40},
            });
    ACTION(acMarkSelected, "Маркирай селектираните", "");
    ACTION(acUnMarkSelected, "Размаркирай селектираните", "");
    ACTION(acMarkAll, "Маркирай всички", "");
    ACTION(acUnMarkAll, "Размаркирай всички", "");
    ACTION(acInfo, "Информация (F1)", "F1");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

public:
    TMultipleInvDocsLookupForm(const QList<int>& MarkedIDs, QWidget* Owner);
    ~TMultipleInvDocsLookupForm() override { dgrData->SetDataSet(nullptr); }

    QList<int> MarkedIDs() const;

private:
    bool KeyPreview(QKeyEvent& Key) override;

    void acMarkSelectedExecute() { MarkSelected(true); }
    void acUnMarkSelectedExecute() { MarkSelected(false); }
    void acMarkAllExecute() { MarkAll(true); }
    void acUnMarkAllExecute() { MarkAll(false); }
    void acInfoExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    void Mark(bool Is); // the current one
    void MarkAll(bool Is);
    void MarkSelected(bool Is);
    void ToggleCurrent();
};

// Opens with these marked, and changes them when the user confirms.
bool SelectMarkedInvDocs(QList<int>& IDs, QWidget* Owner);
