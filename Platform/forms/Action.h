#pragma once

#include <QAction>

#include <functional>

// What the user can do in a window: one caption, shortcut, hint and handler, shared by buttons, menus and
// toolbars. Whenever the program comes to rest, the actions of the visible windows are renewed: an action is
// enabled when setEnabled was last told so, by its OnUpdate or by whoever made it, and the user holds its
// Right. That is asked once more when it is to run. It doesn't run again while it runs, nor for a key that is
// held. Of two actions with one key, that of the window nearer to the focus gets it.
class TAction : public QAction {
    Q_OBJECT

public:
    TAction(const QString& Name, const QString& Caption, const QString& Shortcut,
            std::function<void()> Handler, QObject* Owner);

    std::function<void()> OnUpdate;
    void setEnabled(bool Is);
    int Right = 0; // 0: none is needed

    // An action whose feature isn't there stays disabled and says why in its hint.
    void SetMissing(const QString& Why);
    bool IsMissing() const { return FMissing; }

    // Switches the action off with the part of the window that its button stands in, whatever else allows it.
    void SetSuspended(bool Suspended);

    void Execute(); // renews the state first; a disabled action does nothing
    bool Renew(); // false while the action may not run; a hidden one may

    // Does the user hold this right? The program answers when somebody has logged in.
    static std::function<bool(int Right)> IsAllowed;

protected:
    bool event(QEvent* Event) override;

private:
    std::function<void()> FHandler;
    bool FIsWanted = true;
    bool FRunning = false;
    bool FMissing = false;
    bool FSuspended = false;
};

// Whoever closes a window from outside waits until no action runs: the window of a running one must live on.
bool IsAnyActionRunning();

// Renews the actions of all visible windows now; runs by itself when the program is idle.
void RenewActions();
