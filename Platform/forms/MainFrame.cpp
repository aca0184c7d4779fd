#include "Platform/forms/MainFrame.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Errors.h"

#include <QApplication>
#include <QCloseEvent>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QShortcut>
#include <QStackedWidget>
#include <QTabBar>

namespace {

// What is around a child hides for a moment whenever another child comes forward. A widget that hides passes
// the focus on to the next one, so the user would come back to another field than he left.
class TChildWindow : public QMdiSubWindow {
    bool focusNextPrevChild(bool IsNext) override
    {
        return isVisible() && QMdiSubWindow::focusNextPrevChild(IsNext);
    }
};

} // namespace

TMainFrame::TMainFrame(const QString& Caption) : FPages(new QStackedWidget), FArea(new QMdiArea)
{
    setWindowTitle(Caption);
    FArea->setViewMode(QMdiArea::TabbedView);
    FArea->setTabsClosable(true);
    FArea->setTabsMovable(true);
    FArea->setDocumentMode(true);
    if (auto* Tabs = FArea->findChild<QTabBar*>()) {
        Tabs->setExpanding(false);
        // By itself the area's Ctrl+Tab only goes to and fro between the last two windows.
        for (const auto& [Keys, By] :
             {std::pair(Qt::CTRL | Qt::Key_Tab, 1), {Qt::CTRL | Qt::SHIFT | Qt::Key_Tab, -1}})
            connect(new QShortcut(Keys, this), &QShortcut::activated, Tabs, [Tabs, By] {
                if (const int Count = Tabs->count(); Count > 0)
                    Tabs->setCurrentIndex((Tabs->currentIndex() + By + Count) % Count);
            });
    }
    FPages->addWidget(FArea);
    setCentralWidget(FPages);
}

void TMainFrame::SetEmptyPage(QWidget* Page)
{
    FPages->addWidget(Page);
    ShowPage();
}

void TMainFrame::ShowPage()
{
    const bool IsEmpty = FArea->subWindowList().isEmpty();
    FPages->setCurrentIndex(IsEmpty ? FPages->count() - 1 : 0);
}

void TMainFrame::ShowChild(TForm* Form)
{
    QWidget* First = Form->focusWidget(); // before it is moved and hidden
    Form->setAttribute(Qt::WA_DeleteOnClose);
    auto* Window = new TChildWindow;
    Window->setWidget(Form);
    FArea->addSubWindow(Window);
    Window->setAttribute(Qt::WA_DeleteOnClose);
    connect(Window, &QObject::destroyed, this, &TMainFrame::ShowPage, Qt::QueuedConnection);
    Form->hide(); // or it is shown twice, since the window around it comes and goes as it is maximized
    ShowPage();
    Window->showMaximized();
    Form->show();
    if (!First)
        First = Form->focusWidget();
    (First ? First : Form)->setFocus();
}

QList<TForm*> TMainFrame::Children() const
{
    QList<TForm*> Forms;
    for (QMdiSubWindow* Window : FArea->subWindowList(QMdiArea::CreationOrder))
        if (auto* Form = qobject_cast<TForm*>(Window->widget()))
            Forms += Form;
    return Forms;
}

TForm* TMainFrame::FindChild(const QString& Name) const
{
    for (TForm* Form : Children())
        if (Form->objectName() == Name)
            return Form;
    return nullptr;
}

bool TMainFrame::BringForward(const QString& Name)
{
    TForm* Form = FindChild(Name);
    if (Form)
        FArea->setActiveSubWindow(static_cast<QMdiSubWindow*>(Form->parentWidget()));
    return Form;
}

void TMainFrame::CheckNothingInFront() const
{
    if (const QWidget* InFront = QApplication::activeModalWidget())
        throw EError(QString("Първо затворете прозореца \"%1\".").arg(InFront->windowTitle()));
}

bool TMainFrame::CloseChildren()
{
    CheckNothingInFront();
    for (QMdiSubWindow* Window : FArea->subWindowList(QMdiArea::CreationOrder))
        if (!Window->close())
            return false;
    return true;
}

void TMainFrame::CloseChild(TForm* Form)
{
    Form->parentWidget()->close();
}

void TMainFrame::closeEvent(QCloseEvent* Event)
{
    bool May = false;
    Guarded([&] { May = CloseQuery() && CloseChildren(); });
    Event->setAccepted(May);
}
