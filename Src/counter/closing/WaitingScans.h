#pragma once

#include "Src/counter/closing/KeysAhead.h"

#include <QLineEdit>

#include <functional>
#include <optional>

// Keeps what is scanned while a message stands on the screen or a drop-down list or a menu is open, for
// afterwards: a scanner doesn't look there. The article isn't lost, and neither a letter nor the Enter of its
// code answers the message unread or chooses a line. Of several such objects, the one made last does the
// work.
class TWaitingScans : public QObject {
    Q_OBJECT

public:
    // For a window, before it shows. Take is called when codes wait and the window has nothing else to do.
    TWaitingScans(QWidget& Owner, const std::function<void()>& Take);
    explicit TWaitingScans(
        QWidget& Owner); // where nobody can say for which field a code was meant: tells of it
    TWaitingScans();     // for all windows that have none of their own: tells of lost codes
    ~TWaitingScans() override;

    std::optional<QString> TakeNext();
    static void Keep(const QString& Code); // scanned into a window without a place for it
    // Where the sale that F3 was to complete stays open. It takes only its own.
    static void TellScansSinceF3(const std::function<bool(const QString& Code)>& IsForNext =
                                     [](const QString&) { return true; });

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    TWaitingScans(const std::function<bool()>& IsItsTurn, const std::function<void()>& Take);

    void Tell();
    void Prepare();
    bool TakeOverChoice(QKeyEvent& Key);
    bool IsMessageComing() const;
    void LetScannerFinish();
    bool Catch(QKeyEvent& Key, QWidget& Control);
    void GiveBack();

    std::optional<QLineEdit> FCode; // reads the keys as the article's field would; made for the first message
    QStringList FScans;
    QElapsedTimer FSinceKey;
    quint64 FLastKeyAt = 0;
    int FComingLoopLevel = -1;        // the event loop in which a message is about to show
    std::unique_ptr<QKeyEvent> FHeld; // the first key, held until it is certain that no scanner goes on
    QPointer<QWidget> FHeldFrom;
    QTimer FHolding;
};
