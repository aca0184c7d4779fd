#pragma once

#include "Platform/forms/Form.h"

#include <QMainWindow>

class QMdiArea;
class QMdiSubWindow;
class QStackedWidget;

// The program's main window: menus, toolbars and status bar around child windows. A child is found by its
// object name, so that opening a list twice brings the first one forward.
class TMainFrame : public QMainWindow {
    Q_OBJECT

public:
    explicit TMainFrame(const QString& Caption);

    // Shows the form as a child; it is freed when it closes.
    void ShowChild(TForm* Form);
    TForm* FindChild(const QString& Name) const;
    bool BringForward(const QString& Name); // false when it isn't open
    QList<TForm*> Children() const;         // in the order of their opening

    // Asks the children one after the other to close; stops at the first that
    // refuses. Raises while a modal window stands in front, since the work that
    // has opened it goes on behind it; CheckNothingInFront does only that.
    bool CloseChildren();
    void CloseChild(TForm* Form); // asks the form first
    void CheckNothingInFront() const;

    // What shows while no child is open.
    void SetEmptyPage(QWidget* Page);

protected:
    virtual bool CloseQuery() { return true; }
    void closeEvent(QCloseEvent* Event) override;

private:
    void ShowPage();

    QStackedWidget* FPages;
    QMdiArea* FArea;
};
