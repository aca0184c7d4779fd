#include "Platform/grid/GridFooter.h"

#include "Platform/forms/Guard.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <QElapsedTimer>
#include <QHeaderView>
#include <QPainter>

using EKind = TColumnFooter::EKind;

namespace {

const int Margin = 4;

} // namespace

TGridFooter::TGridFooter(TGrid* Grid, TGridModel* Model) : QWidget(Grid), FGrid(Grid), FModel(Model)
{
    connect(Model, &TGridModel::RowsChanged, this, &TGridFooter::Renew);
}

bool TGridFooter::IsNeeded() const
{
    return std::any_of(FModel->Columns().begin(), FModel->Columns().end(),
                       [](const TGridColumn& Column) { return Column.Footer.Kind != EKind::None; });
}

bool TGridFooter::CountsRows() const
{
    return std::any_of(FModel->Columns().begin(), FModel->Columns().end(), [](const TGridColumn& Column) {
        return Column.Footer.Kind == EKind::Sum || Column.Footer.Kind == EKind::Count;
    });
}

void TGridFooter::Renew()
{
    FStale = true;
    update();
    if (isVisible() && FModel->IsFollowing() && FModel->DataSet()->HasMore() && CountsRows())
        FReading.start(0, this);
}

void TGridFooter::timerEvent(QTimerEvent*)
{
    FReading.stop(); // new rows start it again
    if (!FModel->IsFollowing() || FModel->DataSet()->IsFiltering())
        return;
    QElapsedTimer Time;
    Time.start();
    Guarded([&] {
        TDataSet& Rows = *FModel->DataSet();
        do
            Rows.Fetch(Rows.KnownRows() + 1000);
        while (Rows.HasMore() && Time.elapsed() < 10);
    });
}

QString TGridFooter::Text(int Column)
{
    if (std::exchange(FStale, false)) {
        FTexts.clear();
        for (int Each = 0; Each < FModel->columnCount(); ++Each)
            try {
                FTexts.push_back(Compute(Each));
            } catch (const EError& Failure) { // nothing may be raised, or asked, while a window is painted
                FTexts.push_back(Failure.Message().section('\n', 0, 0));
            }
    }
    return FTexts[Column];
}

QString TGridFooter::Compute(int Column) const
{
    const TGridColumn& Described = FModel->Column(Column);
    const TColumnFooter& Footer = Described.Footer;
    if (Footer.Kind == EKind::None || Footer.Kind == EKind::Text)
        return Footer.Text;
    if (Footer.Kind == EKind::Handler)
        return FormatValue(Footer.Text, Footer.Handler());
    if (!FModel->IsFollowing())
        return {};
    if (FModel->DataSet()->HasMore())
        return "…";
    if (const int Rows = FModel->rowCount(); Footer.Kind == EKind::Count)
        return Rows == 1 && Footer.Text.contains('|') ? Footer.Text.section('|', 1)
                                                      : FormatValue(Footer.Text.section('|', 0, 0), Rows);
    const TFieldType Type = FModel->FieldType(Column);
    const QString Mask = Footer.Text.isEmpty() ? Described.Mask : Footer.Text;
    TGridColumn Shown(Described.Field, {}, 0, Mask);
    return Shown.TextOf(FModel->SumOf(Column), Type);
}

QSize TGridFooter::sizeHint() const
{
    return QSize(0, fontMetrics().height() + 2 * Margin);
}

// The column's place, wider by as many empty neighbours as the text needs.
QRect TGridFooter::Room(int Column, int Width)
{
    const QHeaderView* Header = FGrid->horizontalHeader();
    QRect Result(Header->sectionViewportPosition(Column), 0, Header->sectionSize(Column), height());
    const int Before = FModel->Alignment(Column) & Qt::AlignRight ? -1 : 1;
    for (const int Step : {Before, -Before}) // on the other side, too: the first column has none before it
        for (int At = Header->visualIndex(Column) + Step; At >= 0 && At < Header->count(); At += Step) {
            const int Neighbour = Header->logicalIndex(At);
            if (Header->isSectionHidden(Neighbour))
                continue;
            if (Result.width() >= Width || !Text(Neighbour).isEmpty())
                break;
            Result |= QRect(Header->sectionViewportPosition(Neighbour), 0, Header->sectionSize(Neighbour),
                            height());
        }
    if (Result.right() + 1 == Header->length() - Header->offset()) // behind the last column is room, too
        Result.setWidth(qMax(Result.width(), qMin(Width, width() - Result.left())));
    return Result;
}

void TGridFooter::paintEvent(QPaintEvent*)
{
    QPainter Painter(this);
    const QHeaderView* Header = FGrid->horizontalHeader();
    Painter.fillRect(rect(), palette().color(QPalette::Window));
    Painter.setPen(palette().color(QPalette::Mid));
    Painter.drawLine(0, 0, width(), 0);
    QFont Bold = font();
    Bold.setBold(true);
    for (int Column = 0; Column < Header->count(); ++Column) {
        if (Header->isSectionHidden(Column) || Text(Column).isEmpty())
            continue;
        TGridCell Cell = FGrid->FooterCell(Column);
        const int Width = QFontMetrics(Bold).horizontalAdvance(Cell.Text) + 2 * Margin;
        const QRect Place = Room(Column, Width).adjusted(0, 1, 0, 0);
        if (Cell.Background.isValid())
            Painter.fillRect(Place, Cell.Background);
        Painter.setFont(Cell.Font);
        Painter.setPen(Cell.Colour.isValid() ? Cell.Colour : palette().color(QPalette::WindowText));
        Painter.drawText(Place.adjusted(Margin, 0, -Margin, 0), static_cast<int>(Cell.Alignment), Cell.Text);
    }
}
