#include "Library/settings/Placement.h"

#include <QApplication>
#include <QLayout>
#include <QMainWindow>
#include <QScreen>
#include <QStyle>

namespace {

enum TWindowState { wsNormal = 0, wsMinimized = 1, wsMaximized = 2 };

bool IsSizeable(const QWidget& Form)
{
    return Form.minimumSize() != Form.maximumSize() &&
           !(Form.layout() && Form.layout()->sizeConstraint() == QLayout::SetFixedSize);
}

// Room for the title that the system draws. Its true height is known only while the window is shown, so a
// place is kept and given back by the window's inside.
QMargins Frame(const QWidget& Form)
{
    return {0, Form.style()->pixelMetric(QStyle::PM_TitleBarHeight), 0, 0};
}

QRect MiddleOf(const QWidget& Form)
{
    for (const QWidget* Window : QApplication::topLevelWidgets())
        if (Window != &Form && Window->isVisible() && qobject_cast<const QMainWindow*>(Window))
            return Window->frameGeometry();
    return QGuiApplication::primaryScreen()->availableGeometry();
}

// The screen that shows most of the rectangle, or the main one.
QRect ScreenOf(const QRect& Place)
{
    QRect Best = QGuiApplication::primaryScreen()->availableGeometry();
    const auto Shown = [&](const QRect& Screen) {
        const QRect Part = Screen & Place;
        return qint64(Part.width()) * Part.height();
    };
    for (const QScreen* Screen : QGuiApplication::screens())
        if (Shown(Screen->availableGeometry()) > Shown(Best))
            Best = Screen->availableGeometry();
    return Best;
}

QRect HeldOn(const QRect& Screen, QRect Place)
{
    Place.moveBottom(qMin(Place.bottom(), Screen.bottom()));
    Place.moveRight(qMin(Place.right(), Screen.right()));
    Place.moveLeft(qMax(Place.left(), Screen.left()));
    Place.moveTop(qMax(Place.top(), Screen.top()));
    return Place;
}

} // namespace

void StorePlace(const QWidget& Form, TSettings& R, TStoredFormProps Props)
{
    const QMargins Around = Frame(Form);
    const bool IsNormal =
        !(Form.windowState() & (Qt::WindowMinimized | Qt::WindowMaximized | Qt::WindowFullScreen));
    const QRect Place = (IsNormal ? Form.geometry() : Form.normalGeometry()) + Around;
    if (Props & sfpLeft)
        R.Write("Left", Place.left());
    if (Props & sfpTop)
        R.Write("Top", Place.top());
    if (Props & sfpWidth && IsSizeable(Form))
        R.Write("Width", (Place - Around).width());
    if (Props & sfpHeight && IsSizeable(Form))
        R.Write("Height", (Place - Around).height());
    if (Props & sfpState)
        R.Write("State", Form.isMinimized() ? wsMinimized : Form.isMaximized() ? wsMaximized : wsNormal);
}

void RestorePlace(QWidget& Form, const TSettings& R, TStoredFormProps Props, QSize DefaultSize)
{
    constexpr int Border = 4;
    QSize Size = Form.size();
    if (!Form.testAttribute(Qt::WA_Resized))
        Size = Form.sizeHint();
    if (IsSizeable(Form)) {
        // Sized by its letters, a window may outgrow a small screen and take its buttons out of sight.
        const QRect Room = ScreenOf(MiddleOf(Form)).adjusted(Border, 0, -Border, -Border) - Frame(Form);
        if (Props & sfpWidth)
            Size.setWidth(R.Read("Width", DefaultSize.width() > 0 ? DefaultSize.width() : Size.width()));
        if (Props & sfpHeight)
            Size.setHeight(R.Read("Height", DefaultSize.height() > 0 ? DefaultSize.height() : Size.height()));
        Size = Size.boundedTo(Room.size())
                   .expandedTo(Form.minimumSizeHint())
                   .expandedTo(Form.minimumSize())
                   .boundedTo(Form.maximumSize());
    }
    QRect Place = QRect(QPoint(), Size) + Frame(Form);
    Place.moveCenter(MiddleOf(Form).center());
    if (Props & sfpLeft)
        Place.moveLeft(R.Read("Left", Place.left()));
    if (Props & sfpTop)
        Place.moveTop(R.Read("Top", Place.top()));
    Place = HeldOn(ScreenOf(Place).adjusted(Border, 0, -Border, -Border), Place);
    Form.setGeometry(Place - Frame(Form));

    if (const int State = Props & sfpState ? R.Read("State", wsNormal) : wsNormal; State != wsNormal)
        Form.setWindowState(State == wsMaximized ? Qt::WindowMaximized : Qt::WindowMinimized);
}
