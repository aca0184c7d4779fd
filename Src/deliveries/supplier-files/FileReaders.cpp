#include "Src/deliveries/supplier-files/FileReaders.h"

#include "Library/texts/Texts.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Utf8.h"
#include "Src/core/TextRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QStringDecoder>

namespace {

[[noreturn]] void RefuseFile(const QString& Reason)
{
    throw EError(InvalidDeliveryFile + ("\r\n" + Reason));
}

// Decodes Windows-1251, or MIK, which old programs write. Most letters of MIK lie below those of
// Windows-1251, in the place of signs and of other alphabets' letters. Signs, such as № or ®, stand alone and
// tell nothing. Neither does the measure, the fourth field: it is written in MIK beside names in
// Windows-1251, too.
QString DecodeText(QByteArrayView Bytes)
{
    static const QRegularExpression Measure("(?:^|\\n)(?:[^\\t\\n]*\\t){3}\\K[^\\t\\n]*"),
        InMik("[\\x{80}-\\x{BF}]{2,}|[" + QString::fromLatin1(ToWin1251(u"ЂЃѓЉЊЌЋЏђљњќћџЎўЈҐЁЄЇІіґёєјЅѕї")) +
              ']'),
        InWin1251("[\\x{C0}-\\x{FF}]{2,}");
    const QString Telling = QString::fromLatin1(Bytes).remove(Measure);
    const auto Without = [&](const QRegularExpression& Words) {
        return QString(Telling).remove(Words).size();
    };
    return Without(InMik) < Without(InWin1251) ? FromMik(Bytes) : FromWin1251(Bytes);
}

// A spreadsheet also saves UTF-8 and UTF-16: on a Windows of another language only these keep Cyrillic names.
QString ReadText(const QString& Path, QString (*FromEightBits)(QByteArrayView))
{
    const QByteArray Bytes = ReadFile(Path);
    if (Bytes.startsWith("\xFF\xFE"))
        return QStringDecoder(QStringDecoder::Utf16LE)(Bytes);
    if (Bytes.contains('\0'))
        RefuseFile("Ред 1: файлът не е текст.");
    QString Text = FromUtf8(Bytes).value_or(QString());
    return Text.isEmpty() ? FromEightBits(Bytes) : Text.remove(QChar::ByteOrderMark);
}

// Reads YYYYMMDD, YYYYDDMM when it can be nothing else, or YYYYMM.
QDate CompactDate(const QString& Text)
{
    if (!IsDigitsOnly(Text))
        return {};
    const int Year = Text.left(4).toInt(), Month = Text.mid(4, 2).toInt();
    const int Day = Text.size() < 8 ? 1 : Text.mid(6, 2).toInt();
    return Text.size() >= 8 && Month > 12 ? QDate(Year, Day, Month) : QDate(Year, Month, Day);
}

QDate DottedDate(const QString& Text)
{
    return QDate(Text.mid(6, 4).toInt(), Text.mid(3, 2).toInt(), Text.left(2).toInt());
}

// Reads values, and notes what is wrong with them.
struct TFileValues {
    QStringList Faults;
    bool HasBadBuyPrice = false;
    bool HasBadSalePrice = false;

    void Fault(const QString& What, const QString& Text, const char* Expected)
    {
        Faults +=
            Text.isEmpty() ? "липсва " + What : QString("%1 „%2“ не е %3").arg(What, Text.left(30), Expected);
    }

    Currency Number(const QString& What, const QString& Text)
    {
        bool IsNumber = false;
        const Currency Value = Currency::FromString(Text, &IsNumber);
        if (IsNumber && qAbs(Value) < 1'000'000)
            return Value;
        Fault(What, Text.trimmed(), "допустимо число");
        (What == "продажна цена" ? HasBadSalePrice : HasBadBuyPrice) |= What.contains("цена");
        return 0;
    }

    QDate Date(const QString& What, const QString& Text, QDate (*Read)(const QString&))
    {
        const QDate Day = Read(Text.trimmed());
        if (Day == QDate(1899, 12, 30)) // writers put this day for none
            return {};
        if (Day.year() >= 1900)
            return Day;
        Fault(What, Text.trimmed(), "дата");
        return {};
    }

    QString Reason(int LineNo) const { return QString("Ред %1: ").arg(LineNo) + Faults.join("; "); }
};

// Takes off the quotes that a spreadsheet puts around a
// cell with a comma or a quote. Quotes inside are doubled.
QString WithoutCellQuotes(const QString& Field)
{
    if (Field.size() < 2 || !Field.startsWith('"') || !Field.endsWith('"'))
        return Field;
    QString Inside = Field.sliced(1, Field.size() - 2);
    return QString(Inside).remove("\"\"").contains('"') ? Field : Inside.replace("\"\"", "\"").trimmed();
}

void ReadTextLine(TADelivery& Delivery, const QString& Text, int LineNo)
{
    enum {
        Code,
        Name,
        Quantity,
        Measure,
        Price,
        BuyPrice,
        Expiry,
        Parcel,
        Certificate,
        SalePrice,
        FieldCount
    };
    QStringList Fields;
    for (const QString& Field : Text.split('\t').mid(0, FieldCount))
        Fields += WithoutCellQuotes(Field.trimmed());
    if (Fields.join(QString()).isEmpty() || (Fields.size() == 1 && Fields[0].toUpper() == "ANSI"))
        return;

    TFileValues Values;
    if (Fields.size() <= Parcel)
        Values.Faults += QString("редът е непълен, полетата му са %1 вместо поне 8, разделени с табулация").arg(Fields.size());
    Fields.resize(FieldCount);
    Fields[Name] = Fields[Name].left(64).trimmed().replace(u'№', 'N');
    for (QString& Field : Fields)
        if (Field.size() > 64)
            Field.clear();
    if (Fields[Code].size() > 16)
        Values.Faults += "кодът е по-дълъг от 16 знака";
    const std::pair<int, const char*> Required[] = {{Code, "код"},
                                                    {Name, "наименование"},
                                                    {Quantity, "количество"},
                                                    {Price, "цена"},
                                                    {BuyPrice, "цена с отстъпка"}};
    for (const auto& [Field, What] : Required)
        if (Fields[Field].isEmpty() && Values.Faults.isEmpty())
            Values.Fault(What, {}, "");
    if (!Values.Faults.isEmpty())
        return Delivery.AddRejected(Fields[Name], Values.Reason(LineNo));

    TADeliveryItem& Line = Delivery.Lines.Add();
    Line.SupplierCode = Fields[Code].chopped(1); // the last letter is S or K, as in the file's ending
    Line.FileArticleName = Fields[Name];
    Line.FileQuantity = Values.Number("количество", Fields[Quantity]).ToDouble();
    Line.SUPPLIER_UNIT_PRICE = Values.Number("цена", Fields[Price]);
    Line.BUY_PRICE = Values.Number("цена с отстъпка", Fields[BuyPrice]);
    Line.EXPIRY_DATE =
        Fields[Expiry].isEmpty() ? QDate() : Values.Date("срок на годност", Fields[Expiry], CompactDate);
    while (Fields[Parcel].startsWith('@'))
        Fields[Parcel].remove(0, 1);
    Line.PARCEL_NO = Fields[Parcel].left(20);
    if (!Fields[SalePrice].isEmpty())
        Line.SALE_PRICE = Values.Number("продажна цена", Fields[SalePrice]);
    Line.HasBadBuyPrice = Values.HasBadBuyPrice;
    Line.HasBadSalePrice = Values.HasBadSalePrice;
    if (!Values.Faults.isEmpty())
        Delivery.AddFaulty(Line, Values.Reason(LineNo));
}

void ReadXmlHeader(TADelivery& Delivery, const QString& Text)
{
    const auto Element = [&](const char* Name) { return ExtractXMLTagText(Text, Name).trimmed(); };
    TFileValues Values;
    const auto Date = [&](const char* Name) { return Values.Date(Name, Element(Name), DottedDate); };
    Delivery.SetPAYMENT_DATE(Date("payment_date"));
    Delivery.SetINVOICE_DATE(Date("invoice_date"));
    if (const QString FormNo = Element("special_form_no"); !FormNo.isEmpty()) {
        Delivery.SetSPECIAL_FORM_NO(FormNo.right(10));
        Delivery.SetSPECIAL_FORM_DATE(Date("special_form_date"));
    }
    if (Element("rebate") != "T" && !Element("rebate_amount").isEmpty()) {
        Delivery.SetREBATE_AMOUNT(Values.Number("rebate_amount", Element("rebate_amount")));
        Delivery.SetIS_REBATE(Delivery.REBATE_AMOUNT() > 0);
    }
    if (!Values.Faults.isEmpty())
        RefuseFile("Данни за фактурата: " + Values.Faults.join("; "));
    const QDate Received = Delivery.DEL_DATE().date(); // a debt that is due on this day would count as paid
    if (Delivery.PAYMENT_DATE() <= Delivery.INVOICE_DATE()) // the invoice was paid in cash
        Delivery.SetPAYMENT_DATE(Received);
    else if (Delivery.PAYMENT_DATE() == Received)
        Delivery.SetPAYMENT_DATE(Received.addDays(1));
    if (Delivery.PAYMENT_DATE() > Received && AppOptions->DeliveryPaymentTypeMustBeBankWhenDelayed())
        Delivery.SetPAYMENT_TYPE_ID(dpBank);
}

TFileValues ReadXmlArticle(TADeliveryItem& Line, QStringView Text)
{
    const auto Element = [&](const char* Name) { return ExtractXMLTagText(Text, Name).trimmed(); };
    TFileValues Values;
    Line.SupplierCode = Element("supplier_code").left(50);
    Line.FileArticleName = Element("cyr_name").left(100);
    Line.Barcode1 = Element("barcode1");
    Line.Barcode2 = Element("barcode2");
    Line.FileNZOKCode = Element("nzok_code");
    Line.Description = Element("description").left(2000);
    Line.PARCEL_NO = Element("parcel_no").left(20);
    Line.FileQuantity = Values.Number("количество", Element("quantity")).ToDouble();
    Line.SUPPLIER_UNIT_PRICE = Values.Number("цена", Element("price"));
    Line.BUY_PRICE = Values.Number("цена с отстъпка", Element("price_with_discount"));
    Line.SALE_PRICE = Values.Number("продажна цена", Element("sale_price"));
    Line.EXPIRY_DATE = Values.Date("срок на годност", Element("expiry_date"), DottedDate);
    Line.SUPPLIER_DISCOUNT = Values.Number("отстъпка", Element("discount")).ToDouble();
    Line.HasBadBuyPrice = Values.HasBadBuyPrice;
    Line.HasBadSalePrice = Values.HasBadSalePrice;
    return Values;
}

} // namespace

void ReadTextFile(TADelivery& Delivery)
{
    QString Text = ReadText(Delivery.File.Path, DecodeText);
    if (Text.endsWith('\x1A')) // old files end with the sign for their end
        Text.chop(1);
    const QDate Told = Delivery.File.InvoiceDate;
    Delivery.SetINVOICE_DATE(Told.isValid() ? Told : QFileInfo(Delivery.File.Path).lastModified().date());
    for (int LineNo = 0; const QString& Line : Text.split('\n'))
        ReadTextLine(Delivery, Line, ++LineNo);
}

void ReadXmlFile(TADelivery& Delivery)
{
    const QString Text = ReadText(Delivery.File.Path, FromWin1251);
    ReadXmlHeader(Delivery, Text);
    const bool IsFree = ExtractXMLTagText(Text, "rebate") == "T";
    const bool HasRebates =
        ExtractXMLTagText(Text, "rebate_discount").trimmed() == "T" && Delivery.IS_REBATE();

    const QString Closing = "</article>";
    const QStringList Pieces = Text.split("<article>");
    int NextLineNo = 1 + int(Pieces[0].count('\n'));
    for (const QString& Piece : Pieces.mid(1)) {
        const int LineNo = std::exchange(NextLineNo, NextLineNo + int(Piece.count('\n')));
        const QStringView Content = QStringView(Piece).left(Piece.indexOf(Closing));
        if (!Piece.contains(Closing)) {
            Delivery.AddRejected(ExtractXMLTagText(Piece, "cyr_name"),
                                 TFileValues{{"позицията е прекъсната, файлът е непълен"}}.Reason(LineNo));
            continue;
        }
        if (Content.trimmed().isEmpty())
            continue;
        TADeliveryItem& Line = Delivery.Lines.Add();
        const TFileValues Values = ReadXmlArticle(Line, Content);
        if (HasRebates) {
            Line.REBATE = Line.SUPPLIER_DISCOUNT;
            Line.SUPPLIER_DISCOUNT = GeneralOptions->UseRabatPercentForDelItemDiscount() ? Line.REBATE : 0;
        }
        if (IsFree) {
            Line.BUY_PRICE = 0;
            Line.SUPPLIER_DISCOUNT = 100;
        }
        if (!Values.Faults.isEmpty())
            Delivery.AddFaulty(Line, Values.Reason(LineNo));
    }
}
