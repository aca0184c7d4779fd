#include "Src/shared-ui/messages/PopupMessage.h"

#include "Library/effects/SmoothShow.h"
#include "Platform/forms/Form.h"
#include "Platform/forms/Guard.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QMouseEvent>
#include <QPropertyAnimation>
#include <QScreen>
#include <QStyle>
#include <QToolButton>
#include <QToolTip>

QColor PopupColor;

TPopupFrm::TPopupFrm(const QString& Text, TMsgDlgType Icon, const QRect& Place, QWidget* Control)
    : FMessage(new TMessageText(Text)), FControl(Control)
{
    setObjectName("PopupFrm");
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAttribute(Qt::WA_DeleteOnClose);
    setFrameStyle(QFrame::Box | QFrame::Plain);
    QPalette Colors = QToolTip::palette();
    Colors.setColor(QPalette::Window,
                    PopupColor.isValid() ? PopupColor : Colors.color(QPalette::ToolTipBase));
    setPalette(Colors);

    auto* Close = new QToolButton;
    Close->setObjectName("btnClose");
    Close->setIcon(style()->standardIcon(QStyle::SP_TitleBarCloseButton));
    Close->setToolTip("Затвори");
    Close->setAutoRaise(true);
    Close->setFixedSize(fontMetrics().height(), fontMetrics().height());
    Close->setFocusPolicy(Qt::NoFocus);
    connect(Close, &QToolButton::clicked, this, &TPopupFrm::CloseSelf);
    auto* Line = new QHBoxLayout(this);
    Line->addWidget(MessageIcon(Icon), 0, Qt::AlignTop);
    Line->addWidget(FMessage, 1, Qt::AlignTop);
    Line->addWidget(Close, 0, Qt::AlignTop);
    if (Control) {
        connect(Control, &QObject::destroyed, this, &QWidget::close);
        Control->window()->installEventFilter(this);
    }
    SetAlphaBlendValue(HalfOpaque);
    StayInFront(*this, Control);
    SlideIn(Place);
}

// A note covers no other: it comes to stand on top of those that are there.
void TPopupFrm::StackUp(QRect& Place) const
{
    constexpr int Gap = 4;
    const QWidgetList Windows = QApplication::topLevelWidgets();
    const auto IsCovered = [&](const QWidget* Window) {
        const auto* Note = qobject_cast<const TPopupFrm*>(Window);
        return Note && Note != this && Note->isVisible() && Note->FPlace.intersects(Place);
    };
    for (auto Note = Windows.begin(); (Note = std::ranges::find_if(Windows, IsCovered)) != Windows.end();)
        Place.moveBottom(static_cast<const TPopupFrm*>(*Note)->FPlace.top() - Gap);
}

void TPopupFrm::SlideIn(const QRect& Place)
{
    constexpr int Margin = 8;
    constexpr int Milliseconds = 250;
    const QScreen* Screen = QApplication::screenAt(Place.topLeft());
    const QRect Inside = (Screen ? Screen : QApplication::primaryScreen())
                             ->availableGeometry()
                             .adjusted(Margin, Margin, -Margin, -Margin);
    const int Width = std::min(Place.width(), Inside.width());
    FMessage->SetMaxWidth(Width - (sizeHint().width() - FMessage->sizeHint().width()));
    const int Height = Place.height() > 0 ? Place.height() : sizeHint().height();
    QRect End(Place.topLeft(), QSize(Width, std::min(Height, Inside.height())));
    End.moveLeft(std::clamp(End.left(), Inside.left(), Inside.right() - End.width() + 1));
    End.moveTop(std::clamp(End.top(), Inside.top(), Inside.bottom() - End.height() + 1));

    StackUp(End);
    End.moveTop(std::max(End.top(), Inside.top()));
    FPlace = End;

    const bool FromRight = End.center().x() > Inside.center().x();
    auto* Slide = new QPropertyAnimation(this, "geometry", this);
    Slide->setDuration(Milliseconds);
    Slide->setEasingCurve(QEasingCurve::OutCubic);
    Slide->setStartValue(End.translated((FromRight ? End.width() : -End.width()) / 2, 0));
    Slide->setEndValue(End);
    setGeometry(Slide->startValue().toRect());
    show();
    Slide->start(QAbstractAnimation::DeleteWhenStopped);
}

void TPopupFrm::SetAlphaBlendValue(int Value)
{
    setWindowOpacity(std::clamp(Value, 0, 255) / 255.0);
}

// A window that has just been opened comes to the front when it gets the keys, and would cover its notes.
bool TPopupFrm::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() == QEvent::WindowActivate && isVisible())
        raise();
    return QFrame::eventFilter(Target, Event);
}

void TPopupFrm::mousePressEvent(QMouseEvent* Event)
{
    if (FControl && FControl->isVisible() && FControl->isEnabled())
        Guarded([this] { ZoomControlRect(*this, *FControl); });
}

void TPopupFrm::CloseSelf()
{
    const auto Told = std::exchange(OnClose, {});
    close();
    if (Told)
        Guarded(Told);
}

QPointer<TPopupFrm> ShowPopupMessage(const QString& Text, TMsgDlgType Icon, const QRect& Place,
                                     QWidget* Control, const std::function<void()>& OnClose)
{
    auto* Note = new TPopupFrm(Text, Icon, Place, Control);
    Note->OnClose = OnClose;
    return Note;
}
