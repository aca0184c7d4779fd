#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"

#include <QElapsedTimer>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <QWindow>

// The cashier presses F5 and scans; he waits neither for the cash register nor for the window. While an
// object of this class lives, what he types before a sale's window is there, or while a device or a service
// is at work, is kept, and typed into the sale as soon as that has nothing else to do.
class TKeysAhead : public QObject {
public:
    explicit TKeysAhead(TKeyPresses Typed = {});
    ~TKeysAhead() override { Living.removeOne(this); }

    // Whether F5 was pressed or a code scanned while the last sale was being closed. Call it once that is
    // complete and its window gone: what was typed then goes to the next sale.
    bool CallForNextSale();
    bool HoldsScan() const;
    static QStringList TakeCodes(); // what was scanned for the open sale and hasn't reached it yet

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
    void KeepWholeCode();
    bool IsCollecting() const { return thread()->loopLevel() == FCollectingLoopLevel; }
    void Idle();
    void TypeIntoSale();

    static inline QList<TKeysAhead*> Living;

    TKeyPresses FKeys;
    QElapsedTimer FSinceKey;
    int FCollectingLoopLevel = -1; // a window that opens meanwhile has a deeper one, and takes its keys
    QPointer<QWidget> FSale, FBusy;
    // The event loop in which the sale waits; in a deeper one it is in the middle of something.
    int FSaleLoopLevel = 0;
    bool FAwaitsFocus = false;
    bool FIsComplete = false; // the sale whose window has gone is complete
    bool FWasF5 = false;      // F5 was pressed since the sale last stood still
    QWindow FHolder;          // holds the keyboard: keys for a window that a modal one blocks are thrown away
    QTimer FHoldLimit;
};
