#pragma once

#include <QElapsedTimer>
#include <QLineEdit>

#include <functional>
#include <optional>

// A scanner doesn't look at the screen. While one of these lives, what it sends to a message is kept for
// afterwards: the article isn't lost, and the Enter at the end of its code doesn't take the message away
// unread.
class TWaitingScans : public QObject {
    Q_OBJECT

public:
    // Made before the window shows. Take is called when codes wait and that window has nothing else to do.
    TWaitingScans(QWidget& Owner, const std::function<void()>& Take);
    explicit TWaitingScans(
        QWidget& Owner); // where nobody can say which field a code was meant for: tells of it

    std::optional<QString> TakeNext();

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    void LetScannerFinish();
    bool Catch(QKeyEvent& Key);

    std::optional<QLineEdit> FCode; // reads the keys as the article's field would; made for the first message
    QStringList FScans;
    QElapsedTimer FSinceKey;
    bool FMessageComes = false;
};
