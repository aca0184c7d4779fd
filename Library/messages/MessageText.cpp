#include "Library/messages/MessageText.h"

#include <QEvent>
#include <QRegularExpression>
#include <QScreen>
#include <QScrollBar>
#include <QStyle>

namespace {

// Texts come with the line ends of several systems.
QString Lines(QString Text)
{
    static const QRegularExpression LineEnd("\r\n|\n\r|\r");
    static const QRegularExpression LongWord("(\\S{40})(?=\\S)");
    return Text.replace(LineEnd, "\n").replace(LongWord, "\\1\u200B");
}

int HighestText(const QWidget& Text)
{
    return Text.screen()->availableSize().height() * 3 / 5;
}

// Half the screen. Lines that a text breaks itself aren't broken once more for a word or two.
int UsualWidth(const QLabel& Text)
{
    const int Screen = Text.screen()->availableSize().width();
    const int Longest = Text.fontMetrics().size(Qt::TextExpandTabs, Text.text()).width() + 2;
    const bool HasRoom = Text.text().contains('\n') && Longest <= Screen * 5 / 8;
    return HasRoom ? std::max(Longest, Screen / 2) : Screen / 2;
}

// A text that is shown whole needs no bar, which would take from its width and so push its end out.
void RenewBar(QScrollArea& Text)
{
    const bool IsWhole = Text.sizeHint().height() < HighestText(Text);
    Text.setVerticalScrollBarPolicy(IsWhole ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
}

} // namespace

TMessageText::TMessageText(const QString& Text) : FLabel(new QLabel)
{
    FLabel->setObjectName("Message");
    FLabel->setWordWrap(true);
    FLabel->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    FLabel->setTextInteractionFlags(
        Qt::TextInteractionFlags(style()->styleHint(QStyle::SH_MessageBox_TextInteractionFlags)));
    setWidget(FLabel);
    setWidgetResizable(true);
    setFrameShape(NoFrame);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    setFocusPolicy(Qt::NoFocus);
    viewport()->setAutoFillBackground(false);
    FLabel->setAutoFillBackground(false);
    SetText(Text);
}

void TMessageText::SetText(const QString& Text)
{
    FText = Text;
    FLabel->setText(Lines(Text));
    RenewBar(*this);
    updateGeometry();
}

void TMessageText::SetMaxWidth(int Width)
{
    FMaxWidth = Width;
    RenewBar(*this);
    updateGeometry();
}

void TMessageText::SetColor(const QColor& Color)
{
    QPalette Colors = FLabel->palette();
    Colors.setColor(QPalette::WindowText, Color);
    FLabel->setPalette(Colors);
}

QSize TMessageText::sizeHint() const
{
    const int Widest = FMaxWidth > 0 ? FMaxWidth : UsualWidth(*FLabel);
    const int Highest = HighestText(*this);
    const QSize Text = FLabel->fontMetrics()
                           .boundingRect(0, 0, Widest, QWIDGETSIZE_MAX, Qt::TextWordWrap | Qt::TextExpandTabs,
                                         FLabel->text())
                           .size();
    const int Width = std::min(Text.width() + 2, Widest); // letters may lean over their box
    if (Text.height() < Highest)
        return {Width, FLabel->heightForWidth(Width)};
    return {Width + verticalScrollBar()->sizeHint().width() * 3 / 2, Highest};
}

void TMessageText::changeEvent(QEvent* Event)
{
    QScrollArea::changeEvent(Event);
    if (Event->type() != QEvent::FontChange)
        return;
    RenewBar(*this);
    updateGeometry();
}

QLabel* MessageIcon(TMsgDlgType Type)
{
    constexpr QStyle::StandardPixmap Pictures[] = {
        QStyle::SP_MessageBoxWarning, QStyle::SP_MessageBoxCritical, QStyle::SP_MessageBoxInformation,
        QStyle::SP_MessageBoxQuestion};
    auto* Result = new QLabel;
    Result->setObjectName("Image");
    if (Type == mtCustom) {
        Result->hide(); // shown before it has a parent it would be a window, and take the keyboard
        return Result;
    }
    const QStyle* Style = Result->style();
    const int Size = Style->pixelMetric(QStyle::PM_MessageBoxIconSize);
    Result->setPixmap(
        Style->standardIcon(Pictures[Type]).pixmap(QSize(Size, Size), Result->devicePixelRatioF()));
    Result->setAlignment(Qt::AlignTop);
    return Result;
}
