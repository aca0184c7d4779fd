#pragma once

#include <QElapsedTimer>
#include <QKeyEvent>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <QWindow>

#include <deque>
#include <memory>

using TKeyPresses = std::deque<std::unique_ptr<QKeyEvent>>;

// Tells a scanner from a hand, by its speed, in a window that has no field for codes.
class TScanWatch {
public:
    TKeyPresses See(const QKeyEvent& Key); // all keys of a code when this is its Enter, else none

private:
    TKeyPresses FKeys;
    quint64 FLastKeyAt = 0;
};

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

constexpr int ScannerPauseMs = 60; // no scanner waits longer between two keys
constexpr int ShortestCode = 6;    // anything shorter was typed by hand
