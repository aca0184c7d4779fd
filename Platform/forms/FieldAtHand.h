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

// The field in which the user stands when he starts something. When a message has
// come meanwhile, he begins the field anew: what he types next replaces its text, as
// on entering it. After a window that he has opened himself this holds only for a
// field in which he hadn't typed, or the next letter would wipe out half a remark.
class TFieldAtHand {
public:
    explicit TFieldAtHand(const QObject* Owner); // of the window that the owner belongs to
    void Return() const;                         // once all that was started has ended

private:
    QWidget* Now() const;

    QPointer<const QWidget> FPart;
    QPointer<QWidget> FField;
    QString FTyped; // empty when he hasn't typed there
    TWindowsShown FShown = WindowsShown;
};
