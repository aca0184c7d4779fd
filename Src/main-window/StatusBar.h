#pragma once

#include <QLabel>
#include <QPointer>
#include <QProgressBar>
#include <QStatusBar>

// The status bar of the main window: hints and the text of a long operation with its progress on the left;
// who works here, what goes on in the pharmacy and the lock keys on the right.
class TMainStatusBar : public QStatusBar {
    Q_OBJECT

public:
    TMainStatusBar();

    void BeginProgress(const QString& Text); // the user can't work until EndProgress
    void SetProgress(int Percent);
    void EndProgress();

    void ShowUser(const QString& Name) { ShowPanel(FUser, Name); }
    void UpdateInventoryStatus();
    void UpdateChainFeedStatus(bool Running);

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    QLabel& AddPanel(const char* Name, const QString& Hint = {});
    static void ShowPanel(QLabel& Panel, const QString& Text);
    void ShowLockKeys();

    QProgressBar& FGauge;
    QPointer<QWidget> FFocus; // which the window loses while the user can't work
    QLabel &FInventory, &FChainFeed, &FUser, &FLockKeys;
};
