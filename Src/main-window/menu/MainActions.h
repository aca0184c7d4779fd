#pragma once

#include <QObject>
#include <QPointer>

class QMenu;
class TAction;
class TMainForm;
struct TMainItem;

// Makes the actions and menus of the main window from the table of MainMenu.h. An action is a child of the
// window by its name; toolbar, quick access and menus share it.
class TMainActions : public QObject {
    Q_OBJECT

public:
    explicit TMainActions(TMainForm& Main);

    TAction* Find(const QString& Name) const; // a name that isn't there is an error
    QMenu* FindMenu(const QString& Caption) const;

    // The windows that the user could open when this was asked last, and can't any more. Windows that he
    // never had a menu line for were opened in other ways, and stay.
    QStringList TakeLostWindows();

    // Puts in, takes out and renames the lines that depend on settings and programmes.
    void RefreshShown();

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    void AddItems(QMenu& Menu, const std::vector<TMainItem>& Items);
    TAction* MakeAction(const TMainItem& Item);

    TMainForm& FMain;
    std::vector<std::pair<TAction*, const TMainItem*>> FActions;
    QStringList FAllowed; // names of the windows
};
