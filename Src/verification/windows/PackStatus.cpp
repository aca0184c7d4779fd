#include "Src/verification/windows/PackStatus.h"

#include <QPainter>

namespace {

const QColor PassedGreen(0, 128, 0), FailedRed(215, 40, 40), WaitingGrey(130, 130, 130);

} // namespace

QIcon PackStatusIcon(TBarcodesStatus Status)
{
    QPixmap Picture(64, 64);
    Picture.fill(Qt::transparent);
    QPainter Painter(&Picture);
    Painter.setRenderHint(QPainter::Antialiasing);
    Painter.setPen(Qt::NoPen);
    const QRect Disc(2, 2, 60, 60);
    Painter.setBrush(Status == bsPassed ? PassedGreen : Status == bsWaiting ? WaitingGrey : FailedRed);
    Painter.drawEllipse(Disc);
    if (Status == bsFailedAndWaiting) {
        Painter.setBrush(WaitingGrey);
        Painter.drawPie(Disc, -90 * 16, 180 * 16);
    }
    Painter.setPen(QPen(Qt::white, 8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    if (Status == bsPassed) {
        Painter.drawPolyline(QPolygon({{17, 33}, {28, 44}, {47, 21}}));
    } else if (Status == bsWaiting) {
        Painter.drawPolyline(QPolygon({{32, 15}, {32, 33}, {44, 40}}));
    } else {
        Painter.drawLine(32, 15, 32, 34);
        Painter.drawPoint(32, 48);
    }
    return Picture;
}

TColumnWord PackStatusPictures()
{
    TPictures All;
    for (const TBarcodesStatus Status : {bsPassed, bsWaiting, bsFailed, bsFailedAndWaiting})
        All.emplace_back(int(Status), PackStatusIcon(Status));
    return Pictures(All);
}

TPackColours ColoursOfIndex(int ColorIndex)
{
    static const QList<TPackColours> Colours{{{0, 176, 80}, Qt::white},
                                             {{255, 255, 0}, Qt::black},
                                             {{255, 80, 80}, Qt::white},
                                             {{204, 153, 255}, Qt::black},
                                             {{191, 191, 191}, Qt::black}};
    return Colours.value(ColorIndex);
}

TPackMessage::TPackMessage()
{
    setWordWrap(true);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Minimum);
    setMargin(fontMetrics().height() / 2);
    QFont Large = font();
    Large.setBold(true);
    Large.setPointSizeF(Large.pointSizeF() * 1.2);
    setFont(Large);
    hide();
}

void TPackMessage::Show(const QString& Text, EKind Kind, int ColorIndex)
{
    static const TPackColours OfKind[] = {{PassedGreen, Qt::white},
                                          {{255, 70, 70}, Qt::white},
                                          {{166, 202, 240}, Qt::black},
                                          {{255, 255, 0}, Qt::black}};
    const TPackColours Given = ColoursOfIndex(ColorIndex);
    Paint(*this, Given.Background.isValid() ? Given : OfKind[Kind]);
    setText(Text);
    setVisible(!Text.isEmpty());
}

void Paint(QWidget& Widget, const TPackColours& Colours)
{
    QPalette Palette = Widget.palette();
    Palette.setColor(QPalette::Window, Colours.Background);
    Palette.setColor(QPalette::WindowText, Colours.Text);
    Widget.setPalette(Palette);
    Widget.setAutoFillBackground(true);
}
