#pragma once

#include <QToolBar>

class TMainActions;

// The large toolbar: what is used every day, and notices. Words stand below the pictures as long as there is
// room for them; what is seldom used gives way first.
class TMainToolbar : public QToolBar {
    Q_OBJECT

public:
    explicit TMainToolbar(const TMainActions& Actions);

protected:
    bool event(QEvent* Event) override;

private:
    enum class ETexts { All, Daily, None };
    void ShowTexts(ETexts Texts);
    void FitTexts();

    QList<QAction*> FRare;
    std::pair<int, qsizetype> FFitted; // the width, and how many actions show, that the texts were fitted to
};
