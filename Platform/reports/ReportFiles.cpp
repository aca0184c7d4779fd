#include "Platform/reports/ReportFiles.h"

#include "Platform/files/Files.h"
#include "Platform/reports/PagePainter.h"
#include "Platform/reports/PagesTable.h"
#include "Platform/values/Inch.h"

#include <QApplication>
#include <QPdfWriter>
#include <QPrinter>
#include <QProgressDialog>

namespace {

// Thousands of pages take a while. The user sees how far the work is, and may give it up.
class TPageProgress {
public:
    explicit TPageProgress(int Pages = 0)
        : FDialog("Обработване на страниците...", "&Откажи", 0, Pages, QApplication::activeWindow())
    {
        FDialog.setWindowTitle("Моля, изчакайте");
        FDialog.setWindowModality(Qt::ApplicationModal);
        FDialog.setMinimumDuration(1000);
        FDialog.setMinimumWidth(320);
        FDialog.setValue(0);
    }

    void Tell(int Done)
    {
        FDialog.setValue(Done);
        if (FDialog.wasCanceled())
            throw EAbort();
    }

private:
    QProgressDialog FDialog;
};

// The pages one after the other; Next begins a new sheet.
void PaintPages(TReportPages& Pages, QPagedPaintDevice& Device, int Resolution, int From, int To,
                const std::function<bool()>& Next)
{
    QPainter Painter;
    bool Works = Painter.begin(&Device);
    TPagePainter Page(Painter, Pages, Resolution / MillimetresPerInch);
    TPageProgress Progress(To - From + 1);
    for (int At = From; Works && At <= To; ++At) {
        try {
            Progress.Tell(At - From);
        } catch (const EAbort&) {
            if (auto* Printer = dynamic_cast<QPrinter*>(&Device))
                Printer->abort(); // before the painter ends, which would print the pages so far
            throw;
        }
        Works = At == From || Next();
        if (Works)
            Page.Paint(*Pages.Page(At - 1));
    }
    if (!Works || !Painter.end())
        throw EError("Печатът не успя. Проверете принтера и опитайте отново.");
}

QPageLayout WholeSheet(const TReportPages& Pages)
{
    QPageLayout Paper = Pages.Layout().Paper;
    Paper.setMode(QPageLayout::FullPageMode);
    return Paper;
}

void UseTray(QPrinter& Printer, const QString& Name)
{
    static const QMap<QString, QPrinter::PaperSource> Trays{
        {"Upper", QPrinter::Upper},    {"Lower", QPrinter::Lower},       {"Middle", QPrinter::Middle},
        {"Manual", QPrinter::Manual},  {"Envelope", QPrinter::Envelope}, {"Cassette", QPrinter::Cassette},
        {"Tractor", QPrinter::Tractor}};
    if (const auto Tray = Trays.find(Name); Tray != Trays.end())
        Printer.setPaperSource(*Tray);
}

} // namespace

int MakeAllPages(TReportPages& Pages)
{
    TPageProgress Progress;
    while (Pages.MakeNext())
        Progress.Tell(Pages.Known());
    return Pages.Known();
}

void PrintPages(TReportPages& Pages, QPrinter& Printer, int From, int To)
{
    const int Last = MakeAllPages(Pages);
    const int End = To < 1 ? Last : qMin(To, Last);
    // Step by step: a layout whose margins are smaller than
    // the printer's is refused as a whole, without a word.
    Printer.setPageSize(Pages.Layout().Paper.pageSize());
    Printer.setPageOrientation(Pages.Layout().Paper.orientation());
    Printer.setFullPage(true);
    Printer.setPageMargins({}); // on Windows a full page, too, begins at the margins
    Printer.setDocName(Pages.Title);
    const QPrinter::PaperSource Usual = Printer.paperSource();
    if (From == 1)
        UseTray(Printer, Pages.Layout().Tray);
    PaintPages(Pages, Printer, Printer.resolution(), From, End, [&] {
        Printer.setPaperSource(Usual);
        return Printer.newPage();
    });
    if (Printer.printerState() == QPrinter::Error)
        throw EError("Принтерът съобщи за грешка. Проверете го и опитайте отново.");
}

void SavePdf(TReportPages& Pages, const QString& Path)
{
    const int Last = MakeAllPages(Pages);
    WriteFile(Path, [&](QIODevice& File) {
        QPdfWriter Writer(&File);
        Writer.setTitle(Pages.Title);
        Writer.setCreator("Таворин");
        Writer.setResolution(600);
        Writer.setPageLayout(WholeSheet(Pages));
        PaintPages(Pages, Writer, Writer.resolution(), 1, Last, [&] { return Writer.newPage(); });
    });
}

void SaveTable(TReportPages& Pages, const QString& Path, QByteArray (*Format)(const TTextTable& Table))
{
    MakeAllPages(Pages);
    const QByteArray Content = Format(TPagesTable(Pages).ToTextTable());
    WriteFile(Path, [&](QIODevice& File) { WriteAll(File, Content); });
}
