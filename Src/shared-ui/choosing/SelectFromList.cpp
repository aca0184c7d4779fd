#include "Src/shared-ui/choosing/SelectFromList.h"

#include "Platform/forms/Form.h"
#include "Src/shared-ui/forms/ScanWatch.h"
#include "Src/shared-ui/messages/MessagePicture.h"

#include <QApplication>
#include <QListWidget>

namespace {

class TSelectFromListForm : public TForm {
public:
    CONTROL(QListWidget, lstItems);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    TSelectFromListForm(const QString& Caption, const QStringList& Items) : TForm(Caption)
    {
        QPalette Palette = palette();
        Palette.setColor(QPalette::Window, QColor(19, 132, 164));
        setPalette(Palette);
        lstItems->setFont(LargeFont(*this));
        lstItems->addItems(Items);
        lstItems->setCurrentRow(0);
        connect(lstItems, &QListWidget::itemActivated, acConfirm, &TAction::Execute);
        Lay({{lstItems}, {acConfirm, acCancel}});
        resize(fontMetrics().height() * QSize(26, 30));
    }

protected:
    bool KeyPreview(QKeyEvent& Key) override
    {
        const bool IsScan = !FScanner.See(Key).empty(); // the pack is for the next window
        if (IsScan)
            QApplication::beep();
        return IsScan;
    }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TScanWatch FScanner;
};

} // namespace

int SelectFromList(const QString& Caption, const QStringList& Items)
{
    TSelectFromListForm Form(Caption, Items);
    return Form.ShowModal() == mrOk ? Form.lstItems->currentRow() : -1;
}
