#pragma once

#include "Src/counter/closing/Placard.h"

#include <QLabel>
#include <QTimer>

// What the pharmacist should know once a sale's window has gone: the number that a prescription has just got,
// to be copied onto its paper, or what an add-on has to tell. The window goes with any key, or by itself.
class TSaleNZOKNoForm : public TPlacardForm {
    Q_OBJECT
    CONTROL(QLabel, lblNumber);
    CONTROL(QLabel, lblTitle);
    CONTROL(QLabel, lblLines);

public:
    explicit TSaleNZOKNoForm(QWidget* Owner = nullptr);

    // Both return when the window has gone.
    void ShowNumber(int Number);
    void ShowLines(const QString& Title, const QStringList& Lines);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void ShowForAWhile(const QString& Title, const QString& Number, const QString& Lines);

    QTimer tmrAutoClose;
};
