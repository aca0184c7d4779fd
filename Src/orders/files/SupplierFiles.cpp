#include "Src/orders/files/SupplierFiles.h"

#include "Library/exchange/XMLText.h"
#include "Library/settings/DVIniFile.h"
#include "Library/system/FileVersion.h"
#include "Platform/files/Files.h"
#include "Platform/tables/TextTable.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QCoreApplication>
#include <QDir>

namespace {

QString Day(QDate Date)
{
    return Date.toString("yyyy-MM-dd");
}

// Reads and writes the supplier's file of numbers.
class TOrderNumbers {
public:
    TOrderNumbers(const TSupplierShare& Share, bool IsEDI)
        : FShare(Share),
          FIsEDI(IsEDI),
          FIni(FileName(Share, IsEDI)),
          Number(FIni.ReadInteger("Main", "NextNo", IsEDI ? 1 : 0))
    {}

    QString Text(const char* Name, const QString& Default) const
    {
        return FIni.ReadString("Main", Name, Default);
    }
    QString ILN() const { return Text("ILN", QString::number(FShare.SupplierID)); }
    QString Pharmacy() const { return Text("PharmacyName", GeneralOptions->PHARMACY_NAME()); }

    void Spend()
    {
        FIni.Together([&] {
            FIni.WriteInteger("Main", "NextNo", Number + 1);
            if (FIsEDI)
                FIni.WriteString("Main", "GLN", FShare.GLN);
            else
                FIni.WriteString("Main", "ILN", ILN());
            FIni.WriteString("Main", "PharmacyName", FIsEDI ? GeneralOptions->PHARMACY_NAME() : Pharmacy());
        });
    }

private:
    static QString FileName(const TSupplierShare& Share, bool IsEDI)
    {
        const QDir Folder(QDir(TAppOptions::ProgramFolder()).filePath("OrderConfig"));
        Folder.mkpath(".");
        return Folder.filePath(QString::number(Share.SupplierID) + (IsEDI ? "_EDI" : "") + "_settings.ini");
    }

    const TSupplierShare& FShare;
    const bool FIsEDI;
    TDVIniFile FIni;

public:
    const int Number;
};

QStringList ShortDocument(const TSupplierShare& Share, const TOrderNumbers& Numbers)
{
    const QString Today = Day(N18Date());
    QStringList Text{"<Document-Order>",
                     " <Order-Header>",
                     QString("  <OrderNumber>%1</OrderNumber>").arg(Numbers.Number),
                     "  <OrderDate>" + Today + "</OrderDate>",
                     "  <ExpectedDeliveryDate>" + Today + "</ExpectedDeliveryDate>",
                     "  <Remarks>" + Numbers.Pharmacy() + "</Remarks>",
                     QString("  <OrderNZOK>%1</OrderNZOK>").arg(Share.Store == dkNZOK),
                     "  </Order-Header>",
                     "      <Order-Parties>",
                     " <DeliveryPoint>",
                     "  <ILN>" + Numbers.ILN() + "</ILN>",
                     "  </DeliveryPoint>",
                     "  </Order-Parties>",
                     "      <Order-Lines>"};
    int Number = 0;
    for (const TOrderLine* Line : Share.Lines)
        Text += {"<Line>",
                 "<Line-Item>",
                 QString("<LineNumber>%1</LineNumber>").arg(++Number),
                 "<EAN>" + Line->Offer.Code + "</EAN>",
                 "<ItemDescription>" + Line->Offer.Name + "</ItemDescription>",
                 QString("<OrderedQuantity>%1.000</OrderedQuantity>").arg(Line->Ordered),
                 "</Line-Item>",
                 "</Line>"};
    return Text << "</Order-Lines>"
                << "</Document-Order>"
                << "";
}

QString ArticleEAN(int ArticleID)
{
    const QVariantList Barcodes =
        GetQueryValue("SELECT BARCODE1, BARCODE2 FROM ARTICLE WHERE ID = :ID", {{"ID", ArticleID}}).toList();
    const QString First = Barcodes.value(0).toString(),
                  EAN = First.isEmpty() ? Barcodes.value(1).toString() : First;
    return QList<qsizetype>{8, 12, 13, 14}.contains(EAN.size()) ? EAN : QString();
}

QStringList EDIDocument(const TSupplierShare& Share, const TOrderNumbers& Numbers)
{
    const QString Buyer = GeneralOptions->EDIBuyerGLN(), Place = GeneralOptions->EDIDeliveryPointGLN();
    QStringList Text{"<?xml version=\"1.0\" encoding=\"UTF-8\"?>",
                     "<Document-Order>",
                     "  <Order-Header>",
                     QString("    <OrderNumber>%1</OrderNumber>").arg(Numbers.Number),
                     "    <OrderDate>" + Day(N18Date()) + "</OrderDate>",
                     "    <ExpectedDeliveryDate>" + Day(N18Date().addDays(1)) + "</ExpectedDeliveryDate>",
                     "    <DocumentFunctionCode>O</DocumentFunctionCode>",
                     "  </Order-Header>",
                     "  <Order-Parties>",
                     "    <Buyer>",
                     "      <ILN>" + XMLEscape(Buyer) + "</ILN>",
                     "    </Buyer>",
                     "    <Seller>",
                     "      <ILN>" + XMLEscape(Share.GLN) + "</ILN>",
                     QString("      <CodeByBuyer>%1</CodeByBuyer>").arg(Share.SupplierID),
                     "    </Seller>"};
    for (const auto& [Party, GLN] :
         {std::pair("DeliveryPoint", Place), {"Invoicee", Buyer}, {"UltimateConsignee", Place}})
        Text += {QString("    <%1>").arg(Party), "       <ILN>" + XMLEscape(GLN) + "</ILN>",
                 QString("    </%1>").arg(Party)};
    Text += {"  </Order-Parties>", "  <Order-Lines>"};

    int Number = 0, Packs = 0;
    for (const TOrderLine* Line : Share.Lines) {
        const QString EAN = ArticleEAN(Line->Article.ID);
        Packs += Line->Ordered;
        Text += {"<Line>",
                 "  <Line-Item>",
                 QString("    <LineNumber>%1</LineNumber>").arg(++Number),
                 EAN.isEmpty() ? "      <EAN />" : "      <EAN>" + XMLEscape(EAN) + "</EAN>",
                 QString("      <BuyerItemCode>%1</BuyerItemCode>").arg(Line->Article.ID),
                 "      <SupplierItemCode>" + XMLEscape(Line->Offer.Code) + "</SupplierItemCode>",
                 "      <ItemDescription>" + XMLEscape(Line->Offer.Name) + "</ItemDescription>",
                 "      <ItemType>CU</ItemType>",
                 "      <PackageType>CU</PackageType>",
                 QString("      <OrderedQuantity>%1.00</OrderedQuantity>").arg(Line->Ordered),
                 "      <UnitOfMeasure>PCE</UnitOfMeasure>",
                 "    </Line-Item>",
                 "  </Line>"};
    }
    return Text << "  </Order-Lines>"
                << "  <Order-Summary>" << QString("    <TotalLines>%1</TotalLines>").arg(Number)
                << QString("    <TotalOrderedAmount>%1.00</TotalOrderedAmount>").arg(Packs)
                << "  </Order-Summary>"
                << "</Document-Order>"
                << "";
}

QByteArray OrderSheet(const TSupplierShare& Share, const TSheetHead& Head)
{
    const auto Moment = [](const QDateTime& Time) { return Time.toString("dd.MM.yyyy HH:mm:ss"); };
    const bool IsFund = Share.Store == dkNZOK;
    std::vector<QVariantList> Rows{
        {"версия на програмата", GetFileVersionText(QCoreApplication::applicationFilePath(), true)},
        {"дата на номенклатурата", Moment(Head.PriceList)},
        {"ПОРЪЧКА", Moment(N18Now())},
        {"доставчик", Share.SupplierName},
        {"аптека", Head.Site},
        {"артикули", QString::number(Share.Lines.size())},
        {"idx", "код", "наименование", "НЗОК", "код доставчик", "наименование доставчик", "цена",
         "количество"}};
    int Number = 0;
    for (const TOrderLine* Line : Share.Lines)
        Rows.push_back({++Number, Line->Article.NZOKCode, Line->Article.Name, IsFund ? "да" : "не",
                        IsFund && Line->Offer.SupplierID > 0 ? Line->Article.NZOKCode : Line->Offer.Code,
                        Line->Offer.Name, Line->Price().value_or(0).ToString(), Line->Ordered});
    TTextTable Sheet;
    Sheet.Widths = {60, 160, 280, 60, 100, 280, 70, 70};
    Sheet.RowCount = static_cast<int>(Rows.size());
    Sheet.Row = [&](int Row) {
        TTableRow Cells;
        for (const QVariant& Value : Rows[Row])
            Cells.push_back({.Column = static_cast<int>(Cells.size()),
                             .Text = Value.toString(),
                             .Value = Value.typeId() == QMetaType::Int ? Value : QVariant()});
        return Cells;
    };
    return ToXls(Sheet);
}

} // namespace

QString SupplierFileName(ESupplierFile Kind, const TSupplierShare& Share, const TSheetHead& Head)
{
    const QDateTime Now = N18Now();
    const QString Name =
        Kind == ESupplierFile::Document
            ? Now.toString("'ORDER_'yyyyMMddHHmm'_'") + Share.SupplierName + ".XML"
        : Kind == ESupplierFile::EDI
            ? "ORDER_" + GeneralOptions->PHARMACY_NAME() + Now.toString("'_'yyyy-MM-dd'_'HH'ч'mm'м_'") +
                  Share.SupplierName + ".XML"
            : Now.toString("'O_'yyyyMMddHHmm'_'") + Head.Site + '(' + Share.SupplierName + ").XLS";
    return SafeFileName(Name);
}

void WriteSupplierFile(ESupplierFile Kind, const TSupplierShare& Share, const QString& FileName,
                       const TSheetHead& Head)
{
    if (Kind == ESupplierFile::Sheet)
        return WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, OrderSheet(Share, Head)); });
    if (Share.Lines.empty())
        throw EError("НЯМА ИЗБРАНИ ПОЗИЦИИ КЪМ ДОСТАВЧИКА!");
    const bool IsEDI = Kind == ESupplierFile::EDI;
    TOrderNumbers Numbers(Share, IsEDI);
    const QStringList Text = IsEDI ? EDIDocument(Share, Numbers) : ShortDocument(Share, Numbers);
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Text.join("\r\n").toUtf8()); });
    try {
        Numbers.Spend();
    } catch (const EError&) { // without the new number the next file would have the same one
        QFile::remove(FileName);
        throw EError("Не са открити настройки за поръчка към доставчика.\r\n"
                     "Трябва да бъдат въведени в конфигурационния файл!");
    }
}
