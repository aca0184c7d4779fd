#include "Platform/reports/PageView.h"

#include "Platform/forms/Guard.h"
#include "Platform/reports/PagePainter.h"
#include "Platform/values/Inch.h"

#include <QElapsedTimer>
#include <QScrollBar>
#include <QWheelEvent>

namespace {

constexpr int Gap = 10; // pixels between pages

} // namespace

TPageView::TPageView(QWidget* Owner) : QAbstractScrollArea(Owner)
{
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setBackgroundRole(QPalette::Dark);
    viewport()->setAutoFillBackground(true);
    setMinimumSize(300, 300);
    FMaking.setInterval(0);
    connect(&FMaking, &QTimer::timeout, this, &TPageView::MakeMore);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, &TPageView::Changed);
}

void TPageView::Show(std::unique_ptr<TReportPages> Pages)
{
    FPages = std::move(Pages);
    FFound = {};
    FPages->Page(Page()); // makes the pages up to the place looked at
    FMaking.start();
    Renew();
}

// A few pages at a time, so that the window stays alive.
void TPageView::MakeMore()
{
    QElapsedTimer Clock;
    Clock.start();
    const bool Works = Guarded([&] {
        while (FPages->MakeNext() && Clock.elapsed() < 30)
            ;
    });
    if (!Works || FPages->IsComplete())
        FMaking.stop();
    Renew();
}

qreal TPageView::DotsPerMm() const
{
    return FZoom / 100 * logicalDpiX() / MillimetresPerInch;
}

void TPageView::SetZoom(EFit Fit, qreal Percent)
{
    FFit = Fit;
    FZoom = qBound(20.0, Percent, 500.0);
    Renew();
}

// Fits the pages into the window and the scroll bars to the pages.
void TPageView::Renew()
{
    if (!FPages)
        return;
    const int Seen = Page();
    const QSizeF Paper = FPages->PaperSize() * logicalDpiX() / MillimetresPerInch;
    const QSize Room = viewport()->size();
    if (FFit != Fixed) {
        FZoom = (Room.width() - 2 * Gap) / Paper.width() * 100;
        if (FFit == WholePage)
            FZoom = qMin(FZoom, (Room.height() - 2 * Gap) / Paper.height() * 100);
        FZoom = qBound(20.0, FZoom, FFit == Width ? 130.0 : 500.0);
    }
    const QSizeF Size = Paper * FZoom / 100;
    const int Height = qRound(FPages->Known() * (Size.height() + Gap)) + Gap;
    const bool IsMoved = verticalScrollBar()->pageStep() != Room.height() ||
                         verticalScrollBar()->singleStep() != qRound(Size.height() / 12);
    verticalScrollBar()->setRange(0, qMax(0, Height - Room.height()));
    verticalScrollBar()->setPageStep(Room.height());
    verticalScrollBar()->setSingleStep(qRound(Size.height() / 12));
    horizontalScrollBar()->setRange(0, qMax(0, qRound(Size.width()) + 2 * Gap - Room.width()));
    horizontalScrollBar()->setPageStep(Room.width());
    if (IsMoved)
        GoTo(Seen);
    viewport()->update();
    emit Changed();
}

QRectF TPageView::PlaceOf(int Page) const
{
    const QSizeF Size = FPages->PaperSize() * DotsPerMm();
    const qreal Left =
        qMax<qreal>(Gap, (viewport()->width() - Size.width()) / 2) - horizontalScrollBar()->value();
    return {{Left, Gap + Page * (Size.height() + Gap) - verticalScrollBar()->value()}, Size};
}

int TPageView::Page() const
{
    if (!FPages)
        return 0;
    const qreal Step = FPages->PaperSize().height() * DotsPerMm() + Gap;
    return qMax(0,
                static_cast<int>((verticalScrollBar()->value() + viewport()->height() / 3.0 - Gap) / Step));
}

void TPageView::GoTo(int Page)
{
    if (FPages)
        verticalScrollBar()->setValue(qRound(verticalScrollBar()->value() + PlaceOf(Page).top() - Gap));
}

void TPageView::paintEvent(QPaintEvent*)
{
    QPainter Painter(viewport());
    Painter.setRenderHint(QPainter::Antialiasing);
    for (int Page = 0; FPages && Page < FPages->Known(); ++Page) {
        const QRectF Place = PlaceOf(Page);
        if (Place.bottom() < 0 || Place.top() > viewport()->height())
            continue;
        Painter.fillRect(Place, Qt::white);
        Painter.save();
        Painter.setClipRect(Place);
        Painter.translate(Place.topLeft());
        if (FFound.Text >= 0 && FFound.Page == Page)
            Painter.fillRect(QRectF(FFound.Place.topLeft() * DotsPerMm(), FFound.Place.size() * DotsPerMm()),
                             QColor(255, 226, 110));
        TPagePainter(Painter, *FPages, DotsPerMm()).Paint(*FPages->Page(Page));
        Painter.restore();
    }
}

void TPageView::resizeEvent(QResizeEvent*)
{
    Renew();
}

void TPageView::wheelEvent(QWheelEvent* Event)
{
    if (Event->modifiers() & Qt::ControlModifier)
        SetZoom(Fixed, FZoom * (Event->angleDelta().y() > 0 ? 1.1 : 1 / 1.1));
    else
        QAbstractScrollArea::wheelEvent(Event);
}

void TPageView::keyPressEvent(QKeyEvent* Event)
{
    if (Event->key() == Qt::Key_Home)
        GoTo(0);
    else if (Event->key() == Qt::Key_End && FPages)
        GoTo(FPages->Known() - 1);
    else
        QAbstractScrollArea::keyPressEvent(Event);
}

bool TPageView::Find(const QString& Text)
{
    if (!FPages || Text.isEmpty())
        return false;
    if (Text != FSought)
        FFound = {};
    FSought = Text;
    for (int Page = FFound.Page; const TPrintedPage* Printed = FPages->Page(Page); ++Page) {
        int Index = -1;
        for (const auto& [At, Block] : Printed->Blocks)
            for (const TPageText& Each : Block->Texts) {
                const bool IsBehind = ++Index > FFound.Text || Page > FFound.Page;
                if (!IsBehind || !QString(Each.Text).replace('\n', ' ').contains(Text, Qt::CaseInsensitive))
                    continue;
                FFound = {Page, Index, Each.Place.translated(At)};
                Renew();
                const QRectF Place = PlaceOf(Page);
                const qreal Top = Place.top() + FFound.Place.top() * DotsPerMm();
                if (Top < 0 || Top > viewport()->height() - 40)
                    verticalScrollBar()->setValue(
                        qRound(verticalScrollBar()->value() + Top - viewport()->height() / 3.0));
                return true;
            }
    }
    FFound = {};
    viewport()->update();
    return false;
}
