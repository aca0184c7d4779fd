#pragma once

#include <QToolBar>

class TMainActions;

// The large toolbar: what is used every day, and notices. Words stand below the pictures as long as there is
// room for all of them.
class TMainToolbar : public QToolBar {
    Q_OBJECT

public:
    explicit TMainToolbar(const TMainActions& Actions);

protected:
    bool event(QEvent* Event) override;

private:
    void FitTexts();

    int FWidthWithTexts = 0;
};
