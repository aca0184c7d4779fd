#include "Library/dialogs/MemoDialog.h"

#include "Platform/forms/Form.h"

#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QScreen>
#include <QStyle>

namespace {

class TMemoDialogFrm : public TForm {
public:
    CONTROL(QPlainTextEdit, memEdit);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    explicit TMemoDialogFrm(const QString& Caption) : TForm(Caption)
    {
        setObjectName("MemoDialogFrm");
        memEdit->setTabChangesFocus(true);
        Lay({{memEdit}, {acConfirm, acCancel}});
    }

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};

} // namespace

void TDVMemoDialog::FillScreen(double Share)
{
    const QSize Room = QGuiApplication::primaryScreen()->availableSize() * Share;
    DlgWidth = Room.width();
    DlgHeight = Room.height();
}

bool TDVMemoDialog::Execute()
{
    TMemoDialogFrm Form(Caption);
    const int Title = Form.style()->pixelMetric(QStyle::PM_TitleBarHeight), Border = 4;
    const QSize Room = Form.screen()->availableSize() - QSize(2 * Border, Title + 2 * Border);
    Form.resize(QSize(DlgWidth, DlgHeight).boundedTo(Room));
    Form.memEdit->setPlainText(Text);
    Form.memEdit->setReadOnly(ReadOnly);
    Form.memEdit->setLineWrapMode(WordWrap ? QPlainTextEdit::WidgetWidth : QPlainTextEdit::NoWrap);
    if (Form.ShowModal() != mrOk)
        return false;
    if (!ReadOnly)
        Text = Form.memEdit->toPlainText();
    return true;
}

void ShowLines(const QString& Caption, const QStringList& Lines, double ShareOfScreen)
{
    if (Lines.isEmpty())
        return;
    TDVMemoDialog Memo{.Caption = Caption, .Text = Lines.join("\r\n"), .ReadOnly = true};
    Memo.FillScreen(ShareOfScreen);
    Memo.Execute();
}
