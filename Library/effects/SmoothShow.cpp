#include "Library/effects/SmoothShow.h"

#include "Platform/values/Errors.h"

#include <QApplication>
#include <QEventLoop>
#include <QScopedValueRollback>
#include <QScreen>

namespace {

QRect ScreenRect(const QWidget& Control)
{
    return {Control.mapToGlobal(QPoint()), Control.size()};
}

// A window region that shows nothing; an empty one would show everything.
const QRegion Nothing(-1, -1, 1, 1);

} // namespace

TDVSmoothShow::TDVSmoothShow(QObject* Owner) : QObject(Owner), FControl(qobject_cast<QWidget*>(Owner))
{
    connect(&FTimer, &QTimer::timeout, this, &TDVSmoothShow::Step);
}

TDVSmoothShow::~TDVSmoothShow() = default;

void TDVSmoothShow::SetControl(QWidget* Control)
{
    if (!IsAnimating())
        FControl = Control;
}

QRect TDVSmoothShow::SmallRect() const
{
    const QRect Desktop = QApplication::primaryScreen()->virtualGeometry();
    switch (MinLocation) {
    case mlCenter:
        return {Desktop.center(), QSize()};
    case mlTopLeft:
        return {Desktop.topLeft(), QSize()};
    case mlTopRight:
        return {Desktop.topRight(), QSize()};
    case mlBottomLeft:
        return {Desktop.bottomLeft(), QSize()};
    case mlBottomRight:
        return {Desktop.bottomRight(), QSize()};
    case mlCustom:
        break;
    }
    return MinRect;
}

QRect TDVSmoothShow::LargeRect() const
{
    return MaxLocation == xlDefault ? ScreenRect(*FControl) : MaxRect;
}

void TDVSmoothShow::Execute()
{
    if (IsAnimating() || !FControl || !Enabled)
        return;
    FStart = Reverse ? LargeRect() : SmallRect();
    FEnd = Reverse ? SmallRect() : LargeRect();
    FFrame = std::make_unique<QWidget>(nullptr, Qt::ToolTip | Qt::FramelessWindowHint);
    FFrame->setAttribute(Qt::WA_ShowWithoutActivating);
    FFrame->setPalette(Color);
    FMask = FControl->mask();
    FControl->setMask(Nothing);
    FProgress = 0;
    FTimer.start(Delay);
    Step();
}

void TDVSmoothShow::Step()
{
    const auto Between = [this](int From, int To) { return From + (To - From) * FProgress / 100; };
    const QRect Now(Between(FStart.x(), FEnd.x()), Between(FStart.y(), FEnd.y()),
                    Between(FStart.width(), FEnd.width()), Between(FStart.height(), FEnd.height()));
    const QRect Inside = QRect(QPoint(), Now.size());
    FFrame->setGeometry(Now);
    FFrame->setMask(QRegion(Inside) -
                    QRegion(Inside.adjusted(BorderWidth, BorderWidth, -BorderWidth, -BorderWidth)));
    FFrame->show();
    FFrame->repaint();
    if (FProgress >= 100)
        return Finish();
    FProgress = std::min(FProgress * 5 / 4 + 2, 100);
}

void TDVSmoothShow::Finish()
{
    FTimer.stop();
    if (OnFinishing)
        OnFinishing();
    FFrame.reset();
    if (FControl && FMask.isEmpty())
        FControl->clearMask();
    else if (FControl)
        FControl->setMask(FMask);
    if (OnFinish)
        OnFinish();
}

void ZoomControlRect(const QWidget& Source, QWidget& Target)
{
    static bool Busy = false;
    if (Busy)
        throw EAbort();
    const QScopedValueRollback Flight(Busy, true);
    QWidget Start;
    Start.setGeometry(ScreenRect(Source));
    TDVSmoothShow Zoom(&Start);
    Zoom.Color = Source.palette().color(QPalette::Dark);
    Zoom.BorderWidth = 2;
    Zoom.Delay = 1;
    Zoom.Reverse = true;
    Zoom.MinLocation = TDVSmoothShow::mlCustom;
    Zoom.MinRect = ScreenRect(Target);
    Target.setFocus();
    QEventLoop Loop;
    Zoom.OnFinish = [&Loop] { Loop.quit(); };
    Zoom.Execute();
    Loop.exec();
}
