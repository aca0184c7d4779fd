#include "Src/WS/chain/availability/AvailabilityCheck.h"

#include "Platform/forms/Action.h"
#include "Platform/forms/Background.h"
#include "Src/core/users/UserRights.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QApplication>
#include <QPainter>
#include <QScopeGuard>
#include <QTimer>

namespace {

// Three pharmacies that hang together; yellow while they are asked.
QIcon ChainIcon(bool IsBusy)
{
    constexpr int Size = 64;
    QPixmap Picture(Size, Size);
    Picture.fill(Qt::transparent);
    QPainter Painter(&Picture);
    Painter.setRenderHint(QPainter::Antialiasing);
    const QColor Colour = IsBusy ? QColor(225, 160, 0) : QColor(0, 128, 255);
    const QPoint Places[] = {{32, 14}, {13, 49}, {51, 49}};
    Painter.setPen(QPen(Colour.darker(130), 5));
    Painter.drawPolygon(Places, 3);
    Painter.setPen(Qt::NoPen);
    Painter.setBrush(Colour);
    for (const QPoint& Place : Places)
        Painter.drawEllipse(Place, 12, 12);
    return Picture;
}

} // namespace

TAvailabilityCheck::TAvailabilityCheck(TAction& Action, std::function<TAskedArticle()> Article)
    : FAction(Action),
      FArticle(std::move(Article)),
      FHintEnd(Action.shortcut().isEmpty()
                   ? QString()
                   : " (" + Action.shortcut().toString(QKeySequence::NativeText).replace("+", " + ") + ")")
{
    ShowState();
}

TAvailabilityCheck::~TAvailabilityCheck()
{
    if (FIsGivenUp)
        *FIsGivenUp = true;
}

void TAvailabilityCheck::Toggle()
{
    if (IsRunning())
        return Stop();
    const TAskedArticle Article = FArticle();
    if (Article.ID < 0)
        return;
    const bool Online = QGuiApplication::queryKeyboardModifiers().testFlag(Qt::ControlModifier) ||
                        GeneralOptions->UseOvCentralWSAvailOnlineCheck();
    FIsGivenUp = std::make_shared<std::atomic<bool>>(false);
    TChainServer Server = GetChainServer();
    Server.OnWaiting = [IsGivenUp = FIsGivenUp] {
        if (*IsGivenUp)
            throw EAbort();
    };
    FAsking = std::make_unique<QObject>();
    ShowState();
    InBackground(
        FAsking.get(), [=] { return CheckCentralAvailability(Server, {Article.ID}, Online); },
        [=, this, IsGivenUp = FIsGivenUp,
         Window = QPointer(QApplication::activeWindow())](TOutcome<TCentralStock> Outcome) {
            if (*IsGivenUp) // then this object may be gone, or may ask anew
                return;
            auto Failed = qScopeGuard([this] { Stop(); });
            const TCentralStock Stock = Outcome.Take();
            Failed.dismiss();
            ShowOver(Window, Article.Name, Stock);
        });
}

// Shows the answer as soon as the window is in front again:
// in one that has come meanwhile somebody types or scans.
void TAvailabilityCheck::ShowOver(const QPointer<QWidget>& Window, const QString& ArticleName,
                                  const TCentralStock& Stock)
{
    constexpr int BetweenLooks = 300;                         // ms
    const QWidget* Modal = QApplication::activeModalWidget(); // a message has the keys only a moment later
    if (Window && (QApplication::activeWindow() != Window || (Modal && Modal != Window)))
        return QTimer::singleShot(BetweenLooks, FAsking.get(), [=, this, IsGivenUp = FIsGivenUp] {
            if (!*IsGivenUp)
                ShowOver(Window, ArticleName, Stock);
        });
    Stop();
    ShowCentralAvailability(ArticleName, Stock);
}

void TAvailabilityCheck::Stop()
{
    *FIsGivenUp = true;
    FAsking.release()->deleteLater(); // this may be called by it
    ShowState();
}

void TAvailabilityCheck::ShowState()
{
    const bool HasCaption = !FAction.text().isEmpty();
    FAction.setIcon(HasCaption && !IsRunning() ? QIcon() : ChainIcon(IsRunning()));
    FAction.setToolTip((IsRunning() ? "Откажи заявката" : "Проверка на наличност") + FHintEnd);
}

bool MayAskTheChain()
{
    return !GeneralOptions->WorkingMode.WSServerAddress().trimmed().isEmpty() && HasRight(raSeeChainStock);
}
