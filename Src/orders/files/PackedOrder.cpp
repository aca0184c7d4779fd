#include "Src/orders/files/OrderFile.h"

#include "Library/exchange/SizedPacking.h"
#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"

#include <QFile>
#include <QFileInfo>

// The list of articles that programs of other pharmacies put into a statement, so it ends without a comma.
// Our reader ignores it.
static QString ListOfArticles(const std::vector<TWanted>& Lines)
{
    constexpr size_t Most = 1000, InRow = 10;
    if (Lines.size() > Most)
        return {};
    QString List;
    for (size_t At = 0; At < Lines.size(); ++At)
        List += (At == 0 ? "" : At % InRow == 0 ? ",\r\n" : ",") + QString::number(Lines[At].ArticleID);
    return List;
}

void WritePackedOrder(const QString& FileName, const TOrderFile& Order)
{
    QBuffer Plain;
    Plain.open(QIODevice::ReadWrite);
    TDVBinWriter To(&Plain);
    To.WriteInteger(static_cast<int>(Order.Lines.size()));
    To.WriteString(ListOfArticles(Order.Lines));
    for (const TWanted& Line : Order.Lines) {
        To.WriteInteger(Line.ArticleID);
        To.WriteInteger(Line.Quantity);
    }
    Plain.seek(0);
    WriteFile(FileName, [&](QIODevice& File) { CompressStreamSized(Plain, File); });
}

TOrderFile ReadPackedOrder(const QString& FileName)
{
    TOrderFile Order;
    Order.Store = QFileInfo(FileName).suffix().toLower() == "ndo" ? dkNZOK : dkFreeSale;
    QFile File(FileName);
    OpenForReading(File);
    try {
        QBuffer Plain;
        Plain.open(QIODevice::ReadWrite);
        DecompressStreamSized(File, Plain);
        Plain.seek(0);
        TDVBinReader From(&Plain);
        int Left = From.ReadInteger();
        From.ReadString();
        // Older programs count lines without an article and don't write them.
        for (; Left > 0 && !Plain.atEnd(); --Left) {
            const int ArticleID = From.ReadInteger();
            const int Quantity = From.ReadInteger();
            if (Quantity < 0)
                throw EConvertError("");
            Order.Lines.push_back({.ArticleID = ArticleID, .Quantity = Quantity});
        }
    } catch (const EError&) {
        throw EError("Невалиден файл за трансфер на данни от заявка за доставка!");
    }
    return Order;
}
