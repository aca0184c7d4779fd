#include "Src/nomenclatures/labels/BarcodePrinter.h"

#include "Library/messages/WaitForm.h"
#include "Platform/data/DataSet.h"
#include "Platform/serial/SerialPort.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/labels/LabelTool.h"

#include <QPainter>
#include <QPrinter>
#include <QPrinterInfo>

static const QString BarcodeTool = "BarcodeLabels";

void TBarcodePrinter::LoadFromDataSet(TDataSet& Rows)
{
    THeldStill Still(Rows);
    const auto Current = Rows.Bookmark();
    const auto Value = [&](const QString& Field) {
        return Rows.FieldIndex(Field) < 0 ? QVariant() : Rows[Field].Value();
    };
    const auto Text = [&](const QString& Field) { return Value(Field).toString().trimmed(); };
    const auto Money = [&](const QString& Field) { return Value(Field).value<Currency>(); };
    for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
        const QString Barcode = Text("BARCODE1").isEmpty() ? Text("BARCODE2") : Text("BARCODE1");
        if (!Barcode.isEmpty())
            FLabels.append(
                {.Name = Text("NAME"),
                 .Barcode = Barcode,
                 .Price = Money("PRICE"),
                 .PromotionPrice = Money("PROMOTION_PRICE"),
                 .Reimbursement = Money("REINBURSEMENT"),
                 .NZOKCode = Text("NZOK_CODE"),
                 .ArticleNo = Text("ARTICLE_NO").toInt(),
                 .ParcelNo = Text("PARCEL_NO"),
                 .ExpiryDate = Value("EXPIRY_DATE").toDate(),
                 .Shelf = Text("SHELF"),
                 .Count = std::max(1, qRound(Value("CNT").toDouble()))}); // a broken pack gets a label, too
    }
    Rows.GoTo(Current);
}

void TBarcodePrinter::Print() const
{
    if (AppOptions->LabelPrinterComPort() > 0)
        PrintByPort();
    else if (!AppOptions->LabelPrinterName().isEmpty())
        PrintPages();
    else if (HasLabelTool(BarcodeTool))
        PrintByTool();
    else
        throw EError("Няма с какво да се отпечатат етикетите. Изберете принтера за етикети в локалните "
                     "настройки.");
}

void TBarcodePrinter::PrintByTool() const
{
    QList<QStringList> Lines;
    for (const TBarcodeLabel& Label : FLabels)
        Lines += {Label.Barcode,
                  Label.Name,
                  FormatFloat("0.00", Label.Price),
                  FormatFloat("0.00", Label.PromotionPrice),
                  QString::number(Label.Count),
                  Label.NZOKCode,
                  FormatFloat("0.00", Label.Reimbursement),
                  QString::number(Label.ArticleNo),
                  Label.ParcelNo,
                  Label.ExpiryDate.toString("dd.MM.yyyy"),
                  Label.Shelf};
    ::PrintByTool(BarcodeTool, "bp.dat", Lines);
}

void TBarcodePrinter::PrintByPort() const
{
    TSerialPort Port("COM" + QString::number(AppOptions->LabelPrinterComPort()),
                     AppOptions->LabelPrinterBaudRate());
    Port.Open();
    TDVExecWaitForm Wait("Отпечатване на етикети...");
    Wait.acCancel->setText("&Прекъсни");
    if (FLabels.size() > 4) { // so many labels keep the port busy for more than a second
        Wait.SetAllowCancel(true);
        Wait.Show();
    }
    for (int At = 0; At < FLabels.size() && !Wait.Cancelled(); ++At) {
        Port.Write(LabelCommands(FLabels[At]));
        Wait.SetProgress(At + 1, FLabels.size());
    }
    Port.Close();
}

void TBarcodePrinter::PrintPages() const
{
    const QPrinterInfo Info = QPrinterInfo::printerInfo(AppOptions->LabelPrinterName());
    if (Info.isNull())
        throw EError(QString("Няма принтер „%1“. Изберете принтера за етикети в локалните настройки.")
                         .arg(AppOptions->LabelPrinterName()));
    QPrinter Printer(Info, QPrinter::HighResolution);
    Printer.setFullPage(true);
    Printer.setPageMargins({}); // on Windows even a full page begins at the margins
    QPainter Painter;
    if (!Painter.begin(&Printer))
        throw EError("Принтерът за етикети не започна да печата. Проверете дали е включен.");
    bool IsFirst = true;
    for (const TBarcodeLabel& Label : FLabels)
        for (int Copy = 0; Copy < Label.Count; ++Copy) {
            if (!std::exchange(IsFirst, false))
                Printer.newPage();
            PaintLabel(Painter, Painter.viewport(), Label);
        }
}
