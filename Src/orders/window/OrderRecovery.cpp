#include "Src/orders/window/OrderRecovery.h"

#include "Library/exchange/SizedPacking.h"
#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>

QString OrderRecoverFile()
{
    return QDir(AppOptions->BackupFolder()).filePath("DeliveryOrderAutoRecover.rci");
}

static void WriteArticle(TDVBinWriter& To, const TOrderLine& Line, bool WithStock)
{
    const TOrderedArticle& Article = Line.Article;
    To.WriteInteger(Line.StoredID);
    To.WriteInteger(Article.ID);
    for (const QString& Text : {Article.NZOKCode, Article.Name, Article.Group})
        To.WriteString(Text);
    if (WithStock) {
        To.WriteString(Article.Generica);
        To.WriteString(Article.Strength);
        for (const double Quantity :
             {Article.MinReserve.value_or(0), Article.MaxReserve.value_or(0), Article.Left, Article.Sold})
            To.WriteFloat(Quantity);
    }
    for (const int Number : {Line.Wanted(), Article.UnitsInPack, Article.MeasuresInPack})
        To.WriteInteger(Number);
    To.WriteString(Article.Measure);
    To.WriteCurrency(Article.BuyPrice);
    for (const QString& Text :
         {Article.Supplier, Article.Producer, QString(Article.Info.isEmpty() ? "F" : "T"), Article.Info})
        To.WriteString(Text);
}

// The order's text. Files of older versions have none.
static QString ReadInfo(TDVBinReader& From, QIODevice& File)
{
    const qint64 Start = File.pos();
    try {
        From.ReadString();
        return From.ReadString();
    } catch (const EError&) {
        File.seek(Start);
        return {};
    }
}

static TOrderLine ReadLine(TDVBinReader& From, QIODevice& File, bool WithStock)
{
    TOrderLine Line;
    TOrderedArticle& Article = Line.Article;
    Line.StoredID = From.ReadInteger();
    Article.ID = From.ReadInteger();
    for (QString* Text : {&Article.NZOKCode, &Article.Name, &Article.Group})
        *Text = From.ReadString();
    if (WithStock) {
        Article.Generica = From.ReadString();
        Article.Strength = From.ReadString();
        Article.MinReserve = From.ReadFloat();
        Article.MaxReserve = From.ReadFloat();
        Article.Left = From.ReadFloat();
        Article.Sold = From.ReadFloat();
    }
    Line.Ordered = From.ReadInteger();
    Article.UnitsInPack = qMax(1, From.ReadInteger());
    Article.MeasuresInPack = qMax(1, From.ReadInteger());
    Article.Measure = From.ReadString();
    Article.BuyPrice = From.ReadCurrency();
    Article.Supplier = From.ReadString();
    Article.Producer = From.ReadString();
    Article.Info = ReadInfo(From, File);
    return Line;
}

void WriteOrderTo(const QString& FileName, const TSupplierOrder& Order)
{
    QBuffer Plain;
    Plain.open(QIODevice::ReadWrite);
    TDVBinWriter To(&Plain);
    To.WriteInteger(Order.ID);
    To.WriteInteger(Order.Params.SupplierID);
    To.WriteInteger(Order.Params.Producers.value(0, -2));
    To.WriteInteger(StoreID(Order.Params.Store));
    To.WriteString(Order.ParamsText());
    To.WriteInteger(Order.Lines.Count());
    for (const TOrderLine& Line : Order.Lines)
        WriteArticle(To, Line, Order.Params.Demand != edRefusals);
    To.WriteInteger(Order.DocumentNo);
    for (const auto& [LineID, Ordered] : Order.Stored().asKeyValueRange()) {
        To.WriteInteger(LineID);
        To.WriteInteger(Ordered);
    }
    Plain.seek(0);
    QDir().mkpath(QFileInfo(FileName).path());
    WriteFile(FileName, [&](QIODevice& File) { CompressStreamSized(Plain, File); });
}

static void Unpack(const QString& FileName, QBuffer& Plain)
{
    QFile File(FileName);
    if (!File.open(QFile::ReadOnly))
        throw EError("Файлът " + FileName + " не може да бъде прочетен.");
    Plain.open(QIODevice::ReadWrite);
    DecompressStreamSized(File, Plain);
    Plain.seek(0);
}

static void ReadHeader(TDVBinReader& From, TSupplierOrder& Header)
{
    Header.ID = From.ReadInteger();
    From.ReadInteger();
    const int ProducerID = From.ReadInteger();
    Header.Params.Store = From.ReadInteger() == StoreID(dkNZOK) ? dkNZOK : dkFreeSale;
    Header.SetParamsText(From.ReadString());
    if (ProducerID > 0)
        Header.Params.Producers = {ProducerID};
}

bool IsKeptOrderStored(const QString& FileName)
{
    QBuffer Plain;
    Unpack(FileName, Plain);
    TDVBinReader From(&Plain);
    TSupplierOrder Kept;
    ReadHeader(From, Kept);
    return Kept.IsNew() && IsOrderStored(Kept.Signature);
}

void ReadOrderFrom(const QString& FileName, TSupplierOrder& Order)
{
    QBuffer Plain;
    Unpack(FileName, Plain);
    TDVBinReader From(&Plain);
    TSupplierOrder Header;
    ReadHeader(From, Header);
    std::vector<TOrderLine> Lines;
    for (int Left = From.ReadInteger(); Left > 0; --Left)
        Lines.push_back(ReadLine(From, Plain, Header.Params.Demand != edRefusals));
    if (!Plain.atEnd()) // files of older versions hold only new orders
        Header.DocumentNo = From.ReadInteger();
    TSupplierOrder::TStored Stored;
    while (!Plain.atEnd()) {
        const int LineID = From.ReadInteger();
        Stored.insert(LineID, From.ReadInteger());
    }
    Order.ID = Header.ID;
    Order.DocumentNo = Header.DocumentNo;
    Order.SetStored(Stored);
    Order.Params = Header.Params;
    Order.Signature = Header.Signature;
    QList<int> IDs;
    for (const TOrderLine& Line : Lines)
        IDs += Line.Article.ID;
    QHash<int, TOrderedArticle> Known; // prices, stock and sales may have changed since
    for (TOrderedArticle& Article : ReadArticles(Order.Params, IDs))
        Known.insert(Article.ID, std::move(Article));
    for (TOrderLine& Line : Lines) {
        const TOrderedArticle Now = Known.value(Line.Article.ID, Line.Article);
        Line.Ordered = Now.AsManyPacks(Line.Ordered, Line.Article);
        Line.Article = Now;
        Order.Lines.Add(std::make_unique<TOrderLine>(std::move(Line)));
    }
}
