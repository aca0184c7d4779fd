#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <QWindow>

// The cashier presses F5 and scans; he waits neither for the cash register nor for the window. While one of
// these lives, what is typed before a sale's window is there, or while a device or a service is waited for,
// is kept, and typed into the sale as soon as that has nothing else to do.
class TKeysAhead : public QObject {
public:
    explicit TKeysAhead(TKeyPresses Typed = {});

    // A sale is complete and its window gone. Was F5 pressed or a code scanned while it was being closed?
    // What was typed then goes to the next one.
    bool CallForNextSale();
    bool HoldsScan() const;

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    bool IsTooEarly() const;
    void Keep(const QKeyEvent& Key);
    void WindowComes(QWidget& Window);
    void SaleGoes();
    void KeepWaitingScans();
    void HoldKeyboard();
    void LetScannerFinish();
    void Idle();
    void TypeIntoSale();

    TKeyPresses FKeys;
    QElapsedTimer FSinceKey;
    bool FIsCollecting = false;
    QPointer<QWidget> FSale, FBusy;
    int FSaleLoopLevel = 0; // at a deeper one it is in the middle of something
    bool FAwaitsFocus = false;
    bool FIsComplete = false; // the sale whose window has gone
    bool FWasF5 = false;      // since the sale last stood still
    QWindow FHolder;          // of the keyboard: keys for a window that a modal one blocks are thrown away
    QTimer FHoldLimit;
};
