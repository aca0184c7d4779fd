#include "Src/shared-ui/forms/ToolIcons.h"

#include "Platform/values/Errors.h"

#include <QGuiApplication>
#include <QHash>
#include <QIconEngine>
#include <QPainter>
#include <QPainterPath>
#include <QPalette>

namespace {

const QColor Green(0, 164, 138);

// On a field of 24 by 24. M x y goes there, L x y draws a line to it, H x and V y one along an axis, Q x y x
// y a curve by its bend, Z back to the beginning; O x y r is a circle.
struct TDrawing {
    const char* Lines;
    const char* Accent; // in green
};

const QHash<QString, TDrawing> Drawings = {
    {"Box", {"M 3 8 L 12 3.5 L 21 8 V 17 L 12 21.5 L 3 17 Z M 3 8 L 12 12.5 L 21 8", "M 12 12.5 V 21.5"}},
    {"BoxWithCross",
     {"M 14 4.5 L 12 3.5 L 3 8 V 17 L 12 21.5 L 21 17 V 11 M 3 8 L 12 12.5 L 15 11 M 12 12.5 V 21.5",
      "M 19 2 V 9 M 15.5 5.5 H 22.5"}},
    {"BoxWithArrow",
     {"M 3 12 V 21 H 21 V 12 M 3 16 H 8 L 9.5 18 H 14.5 L 16 16 H 21",
      "M 12 2.5 V 12 M 8 8.5 L 12 12.5 L 16 8.5"}},
    {"Truck",
     {"M 4.5 17 H 2 V 5.5 H 14 V 17 H 9.5 M 14 9.5 H 18.5 L 22 13 V 17 H 20 M 14 17 H 15 O 7 17.5 2.4 O 17.5 "
      "17.5 2.4",
      "M 5 10.5 L 7.3 12.8 L 11 8.5"}},
    {"Cart",
     {"M 2 4 H 5 L 7.5 15.5 H 18.5 L 21 7.5 H 17 M 9 7.5 H 5.8 O 9 19.5 1.5 O 17 19.5 1.5",
      "M 13 12 V 2.5 M 10 5.5 L 13 2.5 L 16 5.5"}},
    {"Receipt",
     {"M 5 2.5 H 19 V 21.5 L 16.5 19.7 L 14.2 21.5 L 12 19.7 L 9.8 21.5 L 7.5 19.7 L 5 21.5 Z",
      "M 8.5 7.5 H 15.5 M 8.5 11.5 H 15.5 M 8.5 15.5 H 12.5"}},
    {"Prescription",
     {"M 15 2.5 H 5 V 21.5 H 19 V 6.5 L 15 2.5 V 6.5 H 19", "M 12 10 V 17.5 M 8.2 13.7 H 15.8"}},
    {"Tablet", {"M 5 2.5 H 19 V 21.5 H 5 Z M 10.5 18.8 H 13.5", "M 12 6 V 13 M 8.5 9.5 H 15.5"}},
    {"Sliders",
     {"M 3 6 H 6 M 10 6 H 21 M 3 12 H 14 M 18 12 H 21 M 3 18 H 8 M 12 18 H 21",
      "O 8 6 2 O 16 12 2 O 10 18 2"}},
    {"Shelves",
     {"M 3 2.5 V 21.5 M 21 2.5 V 21.5 M 3 10 H 21 M 3 18.5 H 21",
      "M 6 5.5 H 10 V 10 H 6 Z M 13 13.5 H 18 V 18.5 H 13 Z M 6 14.5 H 10 V 18.5 H 6 Z"}},
    {"Book",
     {"M 12 5.5 Q 8 3 3 4 V 19 Q 8 18 12 20.5 Q 16 18 21 19 V 4 Q 16 3 12 5.5 V 20.5",
      "M 6 8 H 9 M 6 11.5 H 9 M 15 8 H 18 M 15 11.5 H 18"}},
    {"Buoy",
     {"O 12 12 9.5 O 12 12 4",
      "M 5.3 5.3 L 9.2 9.2 M 18.7 5.3 L 14.8 9.2 M 5.3 18.7 L 9.2 14.8 M 18.7 18.7 L 14.8 14.8"}},
    {"Letter", {"O 12 12 9.5", "M 12 11 V 17 M 12 7.3 V 7.6"}},
    {"Shield", {"M 12 2.5 L 20 5.5 V 12 Q 20 18 12 21.5 Q 4 18 4 12 V 5.5 Z", "M 8 12 L 11 15 L 16.2 9"}},
    {"Clock", {"O 12 12 9.5", "M 12 6.5 V 12 L 16 14.5"}},
    {"Transfer", {"M 3 8 H 19 M 15 4 L 19 8 L 15 12", "M 21 16 H 5 M 9 12 L 5 16 L 9 20"}},
    {"Shop", {"M 4 10.5 V 20.5 H 20 V 10.5 M 4.5 4 H 19.5 L 22 10 H 2 Z", "M 9.5 20.5 V 14 H 14.5 V 20.5"}},
    {"Store", {"M 2.5 9 L 12 3 L 21.5 9 V 21 H 2.5 Z", "M 7 21 V 13 H 17 V 21 M 7 17 H 17"}},
    {"Pharmacy",
     {"M 4 10.5 V 20.5 H 20 V 10.5 M 4.5 4 H 19.5 L 22 10 H 2 Z", "M 12 12 V 18.5 M 8.7 15.2 H 15.3"}},
    {"Bell", {"M 6 17 V 11 Q 6 5 12 5 Q 18 5 18 11 V 17 M 4 17 H 20", "M 10 20.5 H 14 M 12 5 V 2.5"}},
    {"RingingBell",
     {"M 6 17 V 11 Q 6 5 12 5 Q 18 5 18 11 V 17 M 4 17 H 20",
      "M 10 20.5 H 14 M 12 5 V 2.5 M 1.5 11 Q 1.5 5.5 5 2 M 22.5 11 Q 22.5 5.5 19 2"}},
    {"Add", {"O 12 12 9.5", "M 12 7 V 17 M 7 12 H 17"}},
    {"Bin",
     {"M 4 7 H 20 M 6.5 7 L 7.5 21 H 16.5 L 17.5 7 M 9.5 7 V 3.5 H 14.5 V 7",
      "M 10.5 11 V 17 M 13.5 11 V 17"}},
    {"Pair", {"M 3 4 H 10 V 10 H 3 Z M 14 14 H 21 V 20 H 14 Z", "M 13 7 H 17.5 V 11 M 6.5 13 V 17 H 11"}},
    {"Printer", {"M 6 9 V 3 H 18 V 9 M 6 17 H 3 V 9 H 21 V 17 H 18", "M 6 13.5 H 18 V 21 H 6 Z"}},
    {"Funnel", {"M 3 4 H 21 L 14 12.5 V 20.5 L 10 18 V 12.5 Z", "M 7.5 8 H 16.5"}},
    {"Columns", {"M 3 4 H 21 V 20 H 3 Z M 9 4 V 20 M 15 4 V 20", "M 3 8.5 H 21"}},
    {"Calendar", {"M 3 5.5 H 21 V 21 H 3 Z M 3 10 H 21", "M 7.5 3 V 7.5 M 16.5 3 V 7.5 M 8 15.5 H 16"}},
    {"Disk", {"M 3 3 H 17 L 21 7 V 21 H 3 Z M 7 3 V 8.5 H 15 V 3", "M 7 21 V 13.5 H 17 V 21"}},
    {"Legend", {"M 3 3.5 H 9 V 9.5 H 3 Z M 3 14.5 H 9 V 20.5 H 3 Z", "M 12.5 6.5 H 21 M 12.5 17.5 H 21"}},
    {"ToList", {"M 11 5 H 21 M 11 12 H 21 M 11 19 H 21", "M 2 12 H 7.5 M 4.5 9 L 7.5 12 L 4.5 15"}},
    {"FromList", {"M 3 5 H 13 M 3 12 H 13 M 3 19 H 13", "M 16 12 H 21.5 M 18.5 9 L 21.5 12 L 18.5 15"}},
    {"Denied", {"O 12 12 9.5", "M 5.5 5.5 L 18.5 18.5"}},
    {"Fork", {"M 12 21 V 13 L 5 7 M 12 13 L 19 7", "M 4.5 11 V 6.5 H 9 M 19.5 11 V 6.5 H 15"}},
    {"Percent", {"O 7 7 3 O 17 17 3", "M 19 5 L 5 19"}},
    {"Target", {"O 12 12 9.5 O 12 12 5.5", "O 12 12 1.5"}},
    {"Bulb",
     {"M 9 17 Q 9 14.5 7 12.5 Q 5.5 10.5 5.5 8.5 Q 5.5 2.5 12 2.5 Q 18.5 2.5 18.5 8.5 Q 18.5 10.5 17 12.5 Q "
      "15 14.5 15 17 Z",
      "M 9.5 20 H 14.5 M 11 22.3 H 13"}},
};

QPainterPath ToPath(const char* Text)
{
    QPainterPath Path;
    const QStringList Words = QString(Text).split(' ');
    int At = 0;
    const auto Next = [&] { return Words.at(At++).toDouble(); };
    while (At < Words.size()) {
        const QString& Letter = Words[At++];
        const QPointF Here = Path.currentPosition();
        const auto Point = [&] {
            const double X = Next();
            return QPointF(X, Next());
        };
        switch (Letter[0].unicode()) {
        case 'M':
            Path.moveTo(Point());
            break;
        case 'L':
            Path.lineTo(Point());
            break;
        case 'H':
            Path.lineTo(Next(), Here.y());
            break;
        case 'V':
            Path.lineTo(Here.x(), Next());
            break;
        case 'Q': {
            const QPointF Bend = Point();
            Path.quadTo(Bend, Point());
            break;
        }
        case 'O': {
            const QPointF Middle = Point();
            const double Radius = Next();
            Path.addEllipse(Middle, Radius, Radius);
            break;
        }
        default:
            Path.closeSubpath();
        }
    }
    return Path;
}

class TDrawingEngine : public QIconEngine {
public:
    explicit TDrawingEngine(const TDrawing& Drawing)
        : FLines(ToPath(Drawing.Lines)), FAccent(ToPath(Drawing.Accent))
    {}

    void paint(QPainter* Painter, const QRect& Place, QIcon::Mode Mode, QIcon::State) override
    {
        constexpr double Field = 24;
        Painter->save();
        Painter->setRenderHint(QPainter::Antialiasing);
        if (Mode == QIcon::Disabled)
            Painter->setOpacity(0.35);
        Painter->translate(Place.topLeft());
        Painter->scale(Place.width() / Field, Place.height() / Field);
        const auto Draw = [&](const QPainterPath& Path, const QColor& Color) {
            Painter->setPen(QPen(Color, 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            Painter->drawPath(Path);
        };
        Draw(FLines, QGuiApplication::palette().color(QPalette::ButtonText));
        Draw(FAccent, Green);
        Painter->restore();
    }

    QPixmap pixmap(const QSize& Size, QIcon::Mode Mode, QIcon::State State) override
    {
        QPixmap Result(Size);
        Result.fill(Qt::transparent);
        QPainter Painter(&Result);
        paint(&Painter, Result.rect(), Mode, State);
        return Result;
    }

    QIconEngine* clone() const override { return new TDrawingEngine(*this); }

private:
    QPainterPath FLines, FAccent;
};

} // namespace

QIcon ToolIcon(const QString& Name)
{
    const auto Drawing = Drawings.find(Name);
    Check(Drawing != Drawings.end(), "No picture " + Name);
    return QIcon(new TDrawingEngine(*Drawing));
}

QIcon ProgramIcon()
{
    QIcon Icon;
    for (const int Side : {16, 24, 32, 48, 128}) {
        QPixmap Picture(Side, Side);
        Picture.fill(Qt::transparent);
        QPainter Painter(&Picture);
        Painter.setRenderHint(QPainter::Antialiasing);
        Painter.scale(Side / 16.0, Side / 16.0);
        Painter.setPen(Qt::NoPen);
        Painter.setBrush(Green);
        Painter.drawRoundedRect(0, 0, 16, 16, 3, 3);
        Painter.fillRect(6, 3, 4, 10, Qt::white);
        Painter.fillRect(3, 6, 10, 4, Qt::white);
        Painter.end();
        Icon.addPixmap(Picture);
    }
    return Icon;
}
