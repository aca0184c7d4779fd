#pragma once

#include "Src/counter/closing/KeysAhead.h"

#include <QLineEdit>

#include <functional>
#include <optional>

// A scanner doesn't look at the screen. While one of these lives, what it sends to a message is kept for
// afterwards: the article isn't lost, and neither a letter nor the Enter of its code answers the message
// unread. Of several, the one made last does it.
class TWaitingScans : public QObject {
    Q_OBJECT

public:
    // Made before the window shows. Take is called when codes wait and that window has nothing else to do.
    TWaitingScans(QWidget& Owner, const std::function<void()>& Take);
    explicit TWaitingScans(
        QWidget& Owner); // where nobody can say which field a code was meant for: tells of it
    TWaitingScans();     // for all windows that have none of their own: tells of it
    ~TWaitingScans() override;

    std::optional<QString> TakeNext();
    static void Keep(const QString& Code); // that was scanned into a window without a place for it

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    TWaitingScans(const std::function<bool()>& IsItsTurn, const std::function<void()>& Take);

    void Tell();
    void LetScannerFinish();
    bool Catch(QKeyEvent& Key, QWidget& Control);
    void GiveBack();

    std::optional<QLineEdit> FCode; // reads the keys as the article's field would; made for the first message
    QStringList FScans;
    QElapsedTimer FSinceKey;
    quint64 FLastKeyAt = 0;
    bool FMessageComes = false;
    std::unique_ptr<QKeyEvent> FHeld; // the first key, until no scanner would go on
    QPointer<QWidget> FHeldFrom;
    QTimer FHolding;
};
