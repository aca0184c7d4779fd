#pragma once

#include "Src/counter/closing/Placard.h"

#include <QLabel>
#include <QTimer>

// The number that a prescription has just got, to be copied onto its paper. It goes with any key, or by
// itself.
class TSaleNZOKNoForm : public TPlacardForm {
    Q_OBJECT
    CONTROL(QLabel, lblNumber);

public:
    explicit TSaleNZOKNoForm(QWidget* Owner = nullptr);

    void ShowNumber(int Number); // returns when it has gone

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    QTimer tmrAutoClose;
};
