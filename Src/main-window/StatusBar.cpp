#include "Src/main-window/StatusBar.h"

#include "Platform/system/LockKeys.h"
#include "Src/core/Inventorisation.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTimer>

TMainStatusBar::TMainStatusBar()
    : FGauge(*new QProgressBar),
      FInventory(AddPanel("panInventory", "Съществуват стоки в режим на инвентаризация")),
      FChainFeed(AddPanel("panChainFeed", "В момента се извършва актуализация на стоки КВАРНЕЛ")),
      FUser(AddPanel("panUser", "Потребител")),
      FLockKeys(AddPanel("panLockKeys"))
{
    setObjectName("stbMain");
    FGauge.setMaximumWidth(fontMetrics().averageCharWidth() * 30);
    insertPermanentWidget(0, &FGauge);
    FGauge.hide();
    qApp->installEventFilter(this);
    ShowLockKeys();
}

QLabel& TMainStatusBar::AddPanel(const char* Name, const QString& Hint)
{
    auto* Panel = new QLabel;
    Panel->setObjectName(Name);
    Panel->setToolTip(Hint);
    Panel->setMargin(2);
    addPermanentWidget(Panel);
    Panel->hide();
    return *Panel;
}

void TMainStatusBar::ShowPanel(QLabel& Panel, const QString& Text)
{
    Panel.setText(Text);
    Panel.setVisible(!Text.isEmpty());
}

void TMainStatusBar::BeginProgress(const QString& Text)
{
    QApplication::setOverrideCursor(Qt::WaitCursor);
    FFocus = QApplication::focusWidget();
    window()->setEnabled(false);
    FGauge.setValue(0);
    FGauge.show();
    showMessage(Text);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TMainStatusBar::SetProgress(int Percent)
{
    FGauge.setValue(Percent);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TMainStatusBar::EndProgress()
{
    clearMessage();
    FGauge.hide();
    window()->setEnabled(true);
    if (FFocus)
        FFocus->setFocus();
    QApplication::restoreOverrideCursor();
}

void TMainStatusBar::UpdateInventoryStatus()
{
    ShowPanel(FInventory, Inventorisation.IsImmediateActive() ? "Бърза инвентаризация"
                          : Inventorisation.IsActive()        ? "Инвентаризация"
                                                              : "");
}

void TMainStatusBar::UpdateChainFeedStatus(bool Running)
{
    ShowPanel(FChainFeed, Running ? "Актуализация стоки КВАРНЕЛ" : "");
}

bool TMainStatusBar::eventFilter(QObject* Target, QEvent* Event)
{
    constexpr int UntilSystemKnows = 50;
    const bool IsKey = Event->type() == QEvent::KeyRelease;
    const int Key = IsKey ? static_cast<QKeyEvent*>(Event)->key() : 0;
    if (Key == Qt::Key_CapsLock || Key == Qt::Key_NumLock || Event->type() == QEvent::ApplicationActivate)
        QTimer::singleShot(UntilSystemKnows, this, &TMainStatusBar::ShowLockKeys);
    return false;
}

void TMainStatusBar::ShowLockKeys()
{
    QStringList On;
    if (IsLockKeyOn(TLockKey::Caps))
        On += "CAPS";
    if (IsLockKeyOn(TLockKey::Num))
        On += "NUM";
    ShowPanel(FLockKeys, On.join("  "));
}
