#include "Src/shared-ui/messages/CustomMessages.h"

#include "Library/messages/MessageForm.h"
#include "Src/shared-ui/messages/MessagePicture.h"

#include <QApplication>

namespace {

const TMessageColors Red{"#b00000", "#ffe4e4"};
const TMessageColors Green{"#006400", "#e2f7e2"};
const TMessageColors Grey{"#202020", "#e6e6e6"};

class TCustomMessageForm : public TOrvelMessageForm {
public:
    TCustomMessageForm(const QString& Text, const TMessageColors& Colors, int Picture)
        : TOrvelMessageForm(QApplication::applicationDisplayName(), Text, mtCustom),
          FColors(Colors),
          FPicture(Picture)
    {
        setWindowFlag(Qt::WindowStaysOnTopHint);
        setFont(LargeFont(*this));
        Message->SetColor(Colors.Text);
        const int Margin = fontMetrics().height();
        layout()->setContentsMargins(Margin, Margin, Margin, Margin);
    }

    bool Ask(const QString& Yes, const QString& No = {})
    {
        ColorButton(*AddButton("OK", Yes, mrOk), FColors);
        if (!No.isEmpty())
            ColorButton(*AddButton("Cancel", No, mrCancel), FColors);
        return ShowModal() == mrOk;
    }

protected:
    void paintEvent(QPaintEvent*) override { PaintMessagePicture(*this, FPicture); }

private:
    TMessageColors FColors;
    int FPicture;
};

} // namespace

int ShowCustomMessage(const QString& Message, int Picture)
{
    return TCustomMessageForm(Message, Red, Picture).Ask("OK") ? mrOk : mrCancel;
}

bool ShowCustomMessageOK(const QString& Message, int Picture)
{
    return TCustomMessageForm(Message, Grey, Picture).Ask("ОК");
}

void ShowCustomSuccess(const QString& Message, int Picture)
{
    TCustomMessageForm(Message, Green, Picture).Ask("OK");
}

bool CustomConfirm(const QString& Message, int Picture)
{
    return TCustomMessageForm(Message, Grey, Picture).Ask("Да", "Не");
}

bool CustomWarningConfirm(const QString& Message, int Picture)
{
    TCustomMessageForm Question(Message, Red, Picture);
    Question.FirstFocus = "Cancel";
    return Question.Ask("Да", "Не");
}
