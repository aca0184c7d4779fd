#pragma once

#include <QPointer>
#include <QString>
#include <QWidget>

// Modal windows that have closed again; those above another one don't count for the window behind it.
struct TWindowsShown {
    int Messages = 0; // that told or asked something
    int Others = 0;
};
inline TWindowsShown WindowsShown;

// The field in which the user stands when he starts something. Whoever was told or asked something meanwhile
// begins it anew: what he types next takes the place of what is there, as on entering it. Behind a window
// that he has opened himself only a field does so in which he hadn't typed, or the next letter would wipe out
// half a remark.
class TFieldAtHand {
public:
    explicit TFieldAtHand(const QObject* Owner); // a part of its window
    void Return() const;                         // when all that was started has ended

private:
    QWidget* Now() const;

    QPointer<const QWidget> FPart;
    QPointer<QWidget> FField;
    QString FTyped; // empty: nothing
    TWindowsShown FShown = WindowsShown;
};
