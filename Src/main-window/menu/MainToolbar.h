#pragma once

#include <QToolBar>

class TMainActions;

// The large toolbar: what is used every day, and notices. Words stand below the pictures as long as there is
// room for them; the words of what is seldom used give way first, then the others one by one from the right.
class TMainToolbar : public QToolBar {
    Q_OBJECT

public:
    explicit TMainToolbar(const TMainActions& Actions);

protected:
    bool event(QEvent* Event) override;

private:
    void FitTexts();

    QList<QAction*> FGivingWay;        // the actions whose words give way, the first ones first
    std::pair<int, qsizetype> FFitted; // the width, and how many actions show, that the texts were fitted to
};
