#include "Tests/Peers/orders/ComponentWire.h"

#include "Platform/values/CodePages.h"

#include <QtEndian>

#include <cmath>
#include <stdexcept>

namespace {

enum EKind { wkWhole, wkTruth, wkReal, wkText, wkLines, wkDeliveries, wkData };

struct TProperty {
    const char* Name;
    EKind Kind;
};
using TProperties = std::vector<TProperty>;

TProperties operator+(TProperties First, const TProperties& More)
{
    First.insert(First.end(), More.begin(), More.end());
    return First;
}

const TProperties& PropertiesOf(const QByteArray& Class)
{
    static const TProperties Login{
        {"Customer.CompanyName", wkText},       {"Customer.CompanyAddress", wkText},
        {"Customer.CompanyPhone", wkText},      {"Customer.CompanyMOL", wkText},
        {"Customer.CompanyManagerEGN", wkText}, {"Customer.PharmacyNo", wkText},
        {"Customer.CompanyLicence", wkText},    {"Customer.CompanyTaxNo", wkText},
        {"Customer.CompanyBulstat", wkText},    {"Customer.Password", wkText},
        {"Customer.CustomerCode", wkWhole}},
        Submit = Login + TProperties{{"AutoOrderFileName", wkText}, {"AutoOrderFile", wkLines}},
        Period = Login + TProperties{{"StartDate", wkReal}, {"EndDate", wkReal}}, Data{{"Data", wkData}},
        Known{{"CustomerAuthorized", wkTruth}},
        Submitted = Known + TProperties{{"isOrderAccepted", wkTruth}, {"RefuseFileName", wkText},
                                        {"RefuseFile", wkLines},      {"ContentType", wkText},
                                        {"ErrorCode", wkWhole},       {"ErrorMessage", wkText}},
        File = Known +
               TProperties{{"IsSuccessful", wkTruth},
                           {"ErrorMessage", wkText},
                           {"FileName", wkText},
                           {"FileSize", wkWhole}} +
               Data;
    static const QMap<QByteArray, TProperties> Classes{
        {"TLoginCommand", Login},
        {"TReDirectOrderSettingsCommand", Login + Data},
        {"TSubmitCommandEx", Submit},
        {"TSubmitProformaCommandEx", Submit},
        {"TGetDeliveriesCommand", Login},
        {"TGetRabatCommandEx", Period},
        {"TStatusCommand", Login + TProperties{{"OrderName", wkText}, {"ReturnRefusals", wkTruth}}},
        {"TRoutesCommand2", Login},
        {"TPriceListCommand", Login},
        {"TProducerListCommand", Login},
        {"TTargetActionListCommand", Login},
        {"TActionSaleListCommand", Login},
        {"TArticleTargetActionListCommand", Login},
        {"TAutoOrderReportCommand", Period},
        {"TAvailableCommand", Login + TProperties{{"Articles", wkText}}},
        {"TTodayDeliveryCommand", Login},
        {"TLoginResult", Known},
        {"TReDirectOrderSettingsResult", Known + Data},
        {"TSubmitResultEx", Submitted},
        {"TSubmitProformaResultEx", Submitted},
        {"TGetDeliveriesResult", Known + TProperties{{"Deliveries", wkDeliveries}}},
        {"TGetRabatResultEx", Known + TProperties{{"DueRabatValue", wkReal},
                                                  {"DueRabatValuePharmacyGroup", wkReal},
                                                  {"isAllowed", wkTruth}}},
        {"TStatusResult", Known + TProperties{{"StatusCode", wkWhole},
                                              {"StatusDescription", wkText},
                                              {"RefuseFileName", wkText},
                                              {"RefuseFile", wkLines}}},
        {"TRoutesResult2", Known + TProperties{{"Routes", wkLines},
                                               {"DaysOfPayment", wkWhole},
                                               {"DiscountMethod", wkWhole},
                                               {"NZOKDaysOfPayment", wkWhole},
                                               {"NZOKDiscountMethod", wkWhole}}},
        {"TPriceListResult", File},
        {"TProducerListResult", File},
        {"TActionSaleListResult", File},
        {"TTargetActionListResult", File},
        {"TArticleTargetActionListResult", Known + TProperties{{"ArticleList", wkLines}}},
        {"TAutoOrderReportResult",
         Known + TProperties{{"TotalTurnOver", wkReal}, {"ETotalTurnOver", wkReal}}},
        {"TAvailableResult", Known + TProperties{{"Articles", wkText}}},
        {"TTodayDeliveryResponse", Known + TProperties{{"ArticleIDs", wkText}, {"Reserved", wkText}}},
        {"TDeliveryCollectionItem", {{"AutoDeliveryFileName", wkText}, {"AutoDeliveryFile", wkLines}}},
    };
    const auto Found = Classes.find(Class);
    if (Found == Classes.end())
        throw std::runtime_error("no such class");
    return *Found;
}

template <typename T>
QByteArray Little(T Number)
{
    const T Bytes = qToLittleEndian(Number);
    return {reinterpret_cast<const char*>(&Bytes), sizeof Bytes};
}

QByteArray Name(const QByteArray& Text)
{
    return char(Text.size()) + Text;
}

QByteArray Whole(int Number)
{
    if (Number == qint8(Number))
        return '\2' + Little(qint8(Number));
    if (Number == qint16(Number))
        return '\3' + Little(qint16(Number));
    return '\4' + Little(qint32(Number));
}

// Writes 80 bits: the sign, 15 bits of exponent, and 64 of the fraction with its leading one.
QByteArray Real(double Number)
{
    int Exponent = 0;
    const double Fraction = std::frexp(std::abs(Number), &Exponent);
    const auto Mantissa = static_cast<quint64>(std::ldexp(Fraction, 53)) << 11;
    return '\5' + Little(Mantissa) + Little(quint16((Exponent + 16382) | (Number < 0 ? 0x8000 : 0)));
}

double ReadReal(const char* At)
{
    const auto Head = qFromLittleEndian<quint16>(At + 8);
    const double Size = std::ldexp(double(qFromLittleEndian<quint64>(At)), (Head & 0x7fff) - 16383 - 63);
    return Head & 0x8000 ? -Size : Size;
}

QByteArray Text(const QString& Value, bool IsLine)
{
    const QByteArray Narrow = Value.toUtf8();
    if (Narrow.size() == Value.size()) // the text has only ASCII letters
        return Narrow.size() < 256 ? '\6' + Name(Narrow) : '\14' + Little(qint32(Narrow.size())) + Narrow;
    if (IsLine || Narrow.size() < 2 * Value.size())
        return '\24' + Little(qint32(Narrow.size())) + Narrow;
    QByteArray Wide = '\22' + Little(qint32(Value.size()));
    for (const QChar Each : Value)
        Wide += Little(quint16(Each.unicode()));
    return Wide;
}

QByteArray Properties(const TProperties& Named, const QVariantMap& Values);

QByteArray Value(const TProperty& Property, const QVariant& Value)
{
    const QByteArray Here = Name(Property.Name);
    switch (Property.Kind) {
    case wkWhole:
        return Here + Whole(Value.toInt());
    case wkTruth:
        return Here + (Value.toBool() ? '\11' : '\10');
    case wkReal:
        return Value.toDouble() == 0 ? QByteArray() : Here + Real(Value.toDouble());
    case wkText:
        return Value.toString().isEmpty() ? QByteArray() : Here + Text(Value.toString(), false);
    case wkData:
        return Here + '\12' + Little(qint32(Value.toByteArray().size())) + Value.toByteArray();
    case wkLines: {
        if (Value.toStringList().isEmpty())
            return {};
        QByteArray Lines = Name(Property.Name + QByteArray(".Strings")) + '\1';
        for (const QString& Line : Value.toStringList())
            Lines += Text(Line, true);
        return Lines + '\0';
    }
    case wkDeliveries: {
        QByteArray Items = Here + '\16';
        for (const QVariant& Item : Value.toList())
            Items += '\1' + Properties(PropertiesOf("TDeliveryCollectionItem"), Item.toMap()) + '\0';
        return Items + '\0';
    }
    }
    return {};
}

QByteArray Properties(const TProperties& Named, const QVariantMap& Values)
{
    QByteArray Bytes;
    for (const TProperty& Property : Named)
        Bytes += Value(Property, Values.value(Property.Name));
    return Bytes;
}

// Reads values without judging how they were written. ReadMessage finds that out by writing them again.
class TReader {
public:
    explicit TReader(const QByteArray& Bytes) : FBytes(Bytes) {}

    QByteArray Take(qint64 Count)
    {
        if (Count < 0 || Count > FBytes.size() - FAt)
            throw std::runtime_error("the message ends too early");
        FAt += Count;
        return FBytes.mid(FAt - Count, Count);
    }

    template <typename T>
    T Number()
    {
        return qFromLittleEndian<T>(Take(sizeof(T)).constData());
    }

    QByteArray Name() { return Take(Number<quint8>()); }

    QVariant Value()
    {
        switch (Number<quint8>()) {
        case 1: {
            QStringList Lines;
            while (FAt < FBytes.size() && FBytes[FAt] != 0)
                Lines += Value().toString();
            Take(1);
            return Lines;
        }
        case 2:
            return Number<qint8>();
        case 3:
            return Number<qint16>();
        case 4:
            return Number<qint32>();
        case 5:
            return ReadReal(Take(10).constData());
        case 6:
            return FromWin1251(Name());
        case 8:
            return false;
        case 9:
            return true;
        case 10:
            return Take(Number<qint32>());
        case 12:
            return FromWin1251(Take(Number<qint32>()));
        case 18: {
            const QByteArray Units = Take(2ll * Number<qint32>());
            QString Text;
            for (qsizetype At = 0; At < Units.size(); At += 2)
                Text += QChar(qFromLittleEndian<quint16>(Units.constData() + At));
            return Text;
        }
        case 20:
            return QString::fromUtf8(Take(Number<qint32>()));
        default:
            throw std::runtime_error("no such kind of value");
        }
    }

private:
    const QByteArray FBytes;
    qint64 FAt = 0;
};

} // namespace

QByteArray WriteMessage(const TWireMessage& Message)
{
    return "TPF0" + Name(Message.Class) + '\0' + Properties(PropertiesOf(Message.Class), Message.Values) +
           QByteArray(2, '\0');
}

std::optional<TWireMessage> ReadMessage(const QByteArray& Bytes)
try {
    TReader Reader(Bytes);
    Reader.Take(4);
    TWireMessage Message{Reader.Name(), {}};
    Reader.Name();
    for (QByteArray Name = Reader.Name(); !Name.isEmpty(); Name = Reader.Name()) {
        if (Name.endsWith(".Strings"))
            Name.chop(8);
        Message.Values[Name] = Reader.Value();
    }
    if (WriteMessage(Message) != Bytes)
        return {};
    return Message;
} catch (const std::runtime_error&) {
    return {};
}
