#include "Platform/grid/PrintGrid.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Platform/values/Errors.h"

#include <QPainter>
#include <QPrinter>
#include <QPrintPreviewDialog>

namespace {

const int Margin = 3;
const int Gap = 8;
const int Footer = -1; // among the rows

} // namespace

TPrintGrid::TPrintGrid(const TGrid& Grid, TGridTable::EPart Part)
    : FGrid(Grid), FTable(Grid, Part), FLefts{0}, FFont(Grid.font())
{
    for (const TGridTable::TColumn& Column : FTable.Columns())
        FLefts.push_back(FLefts.back() + Column.Width);
    FFont.setPixelSize(QFontInfo(Grid.font()).pixelSize()); // the same on every device
    FFont.setHintingPreference(QFont::PreferNoHinting);
    FLine = QFontMetrics(FFont).height() + 2 * Margin;
}

void TPrintGrid::Print(QPrinter& Printer)
{
    const QSizeF Paper = Printer.pageRect(QPrinter::DevicePixel).size();
    const qreal Natural = Printer.logicalDpiX() / static_cast<qreal>(FGrid.logicalDpiX());
    const qreal Scale = qMin(Natural, Paper.width() / qMax(FLefts.back() + 1, 1));
    FPage = (Paper / Scale).toSize();
    const int Pages = Paint(nullptr, {}, 0);
    QPainter Painter;
    const bool Began = Painter.begin(&Printer);
    if (Began) {
        Painter.scale(Scale, Scale);
        Paint(
            &Painter, [&] { Printer.newPage(); }, Pages);
    }
    if (!Began || !Painter.end() || Printer.printerState() == QPrinter::Error)
        throw EError("Печатът не успя. Проверете принтера и опитайте отново.");
}

void TPrintGrid::Preview(QWidget* Owner)
{
    QPrinter Printer(QPrinter::HighResolution);
    Printer.setPageSize(QPageSize(QPageSize::A4));
    const qreal Width = Printer.pageRect(QPrinter::Inch).width() * FGrid.logicalDpiX();
    Printer.setPageOrientation(FLefts.back() > Width * 1.2 ? QPageLayout::Landscape : QPageLayout::Portrait);
    QPrintPreviewDialog Dialog(&Printer, Owner);
    Dialog.setWindowTitle(Title.isEmpty() ? "Печат" : Title);
    QObject::connect(&Dialog, &QPrintPreviewDialog::paintRequested, &Dialog,
                     [this](QPrinter* Printer) { Guarded([&] { Print(*Printer); }); });
    Dialog.exec();
}

// Goes through all pages and answers how many there are; without a painter it only counts.
int TPrintGrid::Paint(QPainter* Painter, const std::function<void()>& NewPage, int Pages) const
{
    const int Head = Header.isEmpty() ? 0 : FLine + Gap;
    const int Titles = TitleTop(TitleLevels(FTable.Titles()));
    const int Bottom = FPage.height() - FLine - Gap;
    int Page = 0, Top = 0;
    const auto BeginPage = [&] {
        if (++Page > 1 && Painter)
            NewPage();
        Top = Head;
        QFont Large = FFont;
        Large.setPixelSize(FFont.pixelSize() * 3 / 2);
        const int Caption = Page == 1 && !Title.isEmpty() ? QFontMetrics(Large).height() + Gap : 0;
        if (Painter) {
            Painter->setFont(FFont);
            Painter->setPen(Qt::black);
            Painter->drawText(QRect(0, 0, FPage.width(), FLine), Qt::AlignRight | Qt::AlignVCenter, Header);
            Painter->drawText(QRect(0, FPage.height() - FLine, FPage.width(), FLine),
                              Qt::AlignRight | Qt::AlignVCenter,
                              QString("Стр. %1 от %2").arg(Page).arg(Pages));
            Painter->setFont(Large);
            if (Caption > 0)
                Painter->drawText(QRect(0, Top, FPage.width(), Caption - Gap), Qt::AlignHCenter, Title);
            PaintTitles(*Painter, Top + Caption);
        }
        Top += Caption + Titles;
    };
    BeginPage();
    for (int Row = 0; Row <= FTable.RowCount(); ++Row) {
        const int Shown = Row < FTable.RowCount() ? Row : Footer;
        if (Shown == Footer && !FTable.HasFooter())
            break;
        const int Height = RowHeight(Shown);
        if (Top + Height > Bottom && Row > 0)
            BeginPage();
        if (Painter)
            PaintRow(*Painter, Shown, Top, Height);
        Top += Height;
    }
    return Page;
}

QRect TPrintGrid::Place(int Column, int Columns, int Top, int Height) const
{
    return QRect(FLefts[Column], Top, FLefts[Column + Columns] - FLefts[Column], Height);
}

// Long texts wrap: nothing is cut on paper.
int TPrintGrid::TextHeight(const QString& Text, int Width) const
{
    QFont Bold = FFont;
    Bold.setBold(true);
    const QFontMetrics Metrics(Bold);
    if (Metrics.horizontalAdvance(Text) <= Width - 2 * Margin)
        return FLine;
    const QRect Room(0, 0, Width - 2 * Margin, FPage.height() / 2);
    return qMin(Metrics.boundingRect(Room, Qt::TextWordWrap, Text).height() + 2 * Margin, Room.height());
}

int TPrintGrid::RowHeight(int Row) const
{
    int Height = FLine;
    for (int Column = 0; Column < FTable.ColumnCount(); ++Column)
        Height = qMax(Height,
                      TextHeight(Row == Footer ? FTable.Columns()[Column].Footer : FTable.Text(Row, Column),
                                 Place(Column, 1, 0, 0).width()));
    return Height;
}

// Where a level of the titles begins; the last one is as high as its longest title asks for.
int TPrintGrid::TitleTop(int Level) const
{
    const auto Titles = FTable.Titles();
    if (Level < TitleLevels(Titles))
        return Level * FLine;
    int Height = Level * FLine;
    for (const TTitleCell& Title : Titles)
        Height = qMax(Height, Title.Level * FLine +
                                  TextHeight(Title.Text, Place(Title.First, Title.Columns, 0, 0).width()));
    return Height;
}

void TPrintGrid::PaintCell(QPainter& Painter, const QRect& Place, const TGridCell& Cell) const
{
    if (Cell.Background.isValid())
        Painter.fillRect(Place, Cell.Background);
    Painter.setPen(Qt::gray);
    Painter.drawRect(Place);
    QFont Font = FFont;
    Font.setBold(Cell.Font.bold());
    Font.setItalic(Cell.Font.italic());
    Painter.setFont(Font);
    Painter.setPen(Cell.Colour.isValid() ? Cell.Colour : Qt::black);
    if (!Cell.Picture.isNull())
        Cell.Picture.paint(&Painter, Place.adjusted(Margin, Margin, -Margin, -Margin));
    Painter.drawText(Place.adjusted(Margin, 0, -Margin, 0),
                     static_cast<int>(Cell.Alignment) | Qt::TextWordWrap, Cell.Text);
}

void TPrintGrid::PaintTitles(QPainter& Painter, int Top) const
{
    QFont Bold = FFont;
    Bold.setBold(true);
    for (const TTitleCell& Title : FTable.Titles()) {
        const int Above = TitleTop(Title.Level), Below = TitleTop(Title.Level + Title.Levels);
        const QRect Cell = Place(Title.First, Title.Columns, Top + Above, Below - Above);
        PaintCell(Painter, Cell,
                  {FGrid.Columns()[0],
                   nullptr,
                   -1,
                   Title.Text,
                   Bold,
                   {},
                   QColor(235, 235, 235),
                   {},
                   Qt::AlignCenter});
    }
}

void TPrintGrid::PaintRow(QPainter& Painter, int Row, int Top, int Height) const
{
    for (int Column = 0; Column < FTable.ColumnCount(); ++Column) {
        const int Index = FTable.Columns()[Column].Index;
        TGridCell Cell = Row == Footer ? FGrid.FooterCell(Index) : FGrid.Cell(FTable.GridRow(Row), Index);
        if (Row != Footer && Cell.Picture.isNull())
            Cell.Text = FTable.Text(Row, Column);
        PaintCell(Painter, Place(Column, 1, Top, Height), Cell);
    }
}
