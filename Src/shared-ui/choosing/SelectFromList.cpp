#include "Src/shared-ui/choosing/SelectFromList.h"

#include "Platform/forms/Form.h"
#include "Src/shared-ui/messages/MessagePicture.h"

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

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

} // namespace

int SelectFromList(const QString& Caption, const QStringList& Items)
{
    TSelectFromListForm Form(Caption, Items);
    return Form.ShowModal() == mrOk ? Form.lstItems->currentRow() : -1;
}
