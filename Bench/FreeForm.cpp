// Opening a dialog with 60 controls that is generated from a description. It may take one and a half times as
// long as the same dialog written in C++.
#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/freeform/FreeFormDialog.h"

#include <benchmark/benchmark.h>

class TBenchSettings : public TFreeForm<TBenchSettings> {
    Q_OBJECT
    PUBLISHED(QString, Name, "Каса 1")
    PUBLISHED(int, Number, 7)
    PUBLISHED(bool, IsActive, true)

public:
    static constexpr int Repeated = 20;

    TDialogControls GetDialogControls() const override
    {
        TDialogControls Controls;
        for (int Time = 0; Time < Repeated; ++Time) {
            Controls.push_back({"Name", "Наименование:"});
            Controls.push_back({"Number", "Номер:"});
            Controls.push_back({"IsActive", "Активна"});
        }
        return Controls;
    }
};

class TBenchSettingsForm : public TForm {
    Q_OBJECT
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TBenchSettingsForm(TBenchSettings& Settings) : TForm("Настройки")
    {
        TLayoutRows Rows;
        for (int Time = 0; Time < TBenchSettings::Repeated; ++Time) {
            Rows.push_back({"Наименование:", TakeControl("edName", new TDVObjectEdit("Name"))});
            Rows.push_back({"Номер:", TakeControl("edNumber", new TDVObjectEdit("Number"))});
            Rows.push_back({TakeControl("cbIsActive", new TDVObjectCheckBox("Активна", "IsActive"))});
        }
        Rows.push_back({acConfirm, acCancel});
        BindControls(*this, &Settings);
        Lay(Rows);
    }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

namespace {

template <typename TDialog>
void OpenDialog(benchmark::State& State)
{
    TBenchSettings Settings;
    for (auto _ : State) {
        TDialog Dialog(Settings);
        Dialog.show();
        QCoreApplication::processEvents();
    }
}

void DialogByHand(benchmark::State& State)
{
    OpenDialog<TBenchSettingsForm>(State);
}
void DialogByDescription(benchmark::State& State)
{
    OpenDialog<TFreeFormDialog>(State);
}

BENCHMARK(DialogByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(DialogByDescription)->Unit(benchmark::kMillisecond);

} // namespace

#include "FreeForm.moc"
