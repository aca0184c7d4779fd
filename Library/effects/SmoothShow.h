#pragma once

#include <QColor>
#include <QPointer>
#include <QRect>
#include <QRegion>
#include <QTimer>
#include <QWidget>

#include <functional>

// A hollow frame that grows from a small rectangle to a control, which appears when the frame has arrived; or
// the other way round.
class TDVSmoothShow : public QObject {
    Q_OBJECT

public:
    enum TMinLocation { mlCenter, mlTopLeft, mlTopRight, mlBottomLeft, mlBottomRight, mlCustom };
    enum TMaxLocation { xlDefault, xlCustom };

    explicit TDVSmoothShow(QObject* Owner = nullptr); // a control as owner is the one to show
    ~TDVSmoothShow() override;

    int Delay = 50; // milliseconds between two frames
    QColor Color = Qt::black;
    int BorderWidth = 1;
    bool Enabled = true;
    bool Reverse = false;
    TMinLocation MinLocation = mlCenter;  // of all screens together
    QRect MinRect{0, 0, 27, 27};          // for mlCustom
    TMaxLocation MaxLocation = xlDefault; // the control's own place
    QRect MaxRect{100, 100, 127, 127};    // for xlCustom
    std::function<void()> OnFinishing;    // called while the frame is still there
    std::function<void()> OnFinish;       // called when the control has appeared

    QWidget* Control() const { return FControl; }
    void SetControl(QWidget* Control);
    bool IsAnimating() const { return FTimer.isActive(); }

    void Execute(); // returns at once

private:
    QRect SmallRect() const;
    QRect LargeRect() const;
    void Step();
    void Finish();

    QPointer<QWidget> FControl;
    std::unique_ptr<QWidget> FFrame;
    QRegion FMask; // the control's own
    QRect FStart;
    QRect FEnd;
    int FProgress = 0;
    QTimer FTimer;
};

// Lets a frame fly from one control to another, which gets the focus; returns when it has arrived. A second
// flight meanwhile ends the operation that asked for it.
void ZoomControlRect(const QWidget& Source, QWidget& Target);
