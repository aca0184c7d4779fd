#include "Tests/Peers/fiscal/DatecsFamilyDevice.h"

#include <QRegularExpression>

#define UNP_PATTERN "[A-Z]{2}\\d{6}-\\d{4}-\\d{7}"

const TDialect TDatecsFamilyDevice::Printer = {
    46,
    60,
    R"(\d+,[^,]*,\d+,(I,)?()" UNP_PATTERN ")?",
    nullptr,
    R"(\d+,[^,]*,\d+(,I[^,]*)?,)" UNP_PATTERN R"(,[ERT]\d+,)" UNP_PATTERN R"(,\d{12},\d{8}(#.{1,30})?)",
    "PNCDIJKLijklmnopqrs",
    R"(#?[^\t]{1,14}(\t[^\t\n]{1,28}){0,5}(\n.{1,34})?)",
    100,
};

const TDialect TDatecsFamilyDevice::KeyPad = {
    46,
    60,
    R"(\d+,[^,]*(,)" UNP_PATTERN R"()?,\d+(,I)?)",
    nullptr,
    R"(\d+,[^,]*,)" UNP_PATTERN R"(,\d+,[012],\d+,\d{12},\d{8}(,I,[^,]*,.+)?)",
    "PNCDIJ",
    R"([^\t]{1,14}\t[01](\t[^\t\n]{1,28}){0,5}(\n.{1,34})?)",
    100,
};

const TDialect TDatecsFamilyDevice::Eltrade = {
    144,
    60,
    R"(\d+,[^,]*,\d+)",
    "[^,]+," UNP_PATTERN,
    "[^,]+," UNP_PATTERN R"(,S,\d{8},[ORT],\d+,\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(,[^,]+)?)",
    "PNCDIJKLMQR",
    R"(#?[^\t]{1,14}(\t[^\t\n]{1,28}){0,5}(\n.{1,34})?)",
    1,
};

const TDialect TDatecsFamilyDevice::Daisy = {
    48,
    130,
    R"(\d+,[^,]*,()" UNP_PATTERN R"()?(\tI)?)",
    nullptr,
    R"(\d+,[^,]*,)" UNP_PATTERN R"(\tI?R[012],\d+,\d\d-\d\d-\d\d \d\d:\d\d:\d\d\t\d{8})",
    "PNCDBUE",
    R"([^\t]{1,14}(\t[^\t]{1,34}){0,6})",
    1,
};

QString TDatecsFamilyDevice::Counters() const
{
    return QString("%1,%1").arg(Till.DocumentNo());
}

QString TDatecsFamilyDevice::Execute(int Cmd, const QString& Text)
{
    if (Cmd == 48 || Cmd == 144 || Cmd == FDialect.StornoCommand)
        return Open(Cmd, Text);
    if (Cmd == FDialect.CancelCommand)
        return Require(Text.isEmpty(), BadSyntax), Require(Till.Cancel()), "";
    switch (Cmd) {
    case 39:
        Require(Till.Mode() == TTill::Service && Till.Close());
        return QString::number(Till.DocumentNo());
    case 44:
        return Take(R"(\d+)", Text), "";
    case 49:
        return Sell(Text);
    case 53:
        return Pay(Text);
    case 54:
        return Require(Till.PrintText(Text)), "";
    case 56:
        return Require(Till.IsFiscal() && Till.Close()), Counters();
    case 57:
        return Take(FDialect.ClientData, Text), Require(Till.PrintText(Text)), "";
    case 61:
        Take(R"(\d\d-\d\d-\d\d \d\d:\d\d:\d\d)", Text);
        Require(Till.SetClock(QDateTime::fromString(Text, "dd-MM-yy hh:mm:ss").addYears(100)));
        IsClockSet = true;
        return {};
    case 62:
        return Till.Clock().toString("dd-MM-yy hh:mm:ss");
    case 69:
        return Require(Till.Report(Take("([02])N?", Text)[1] == "0")), "0001,0.00";
    case 70:
        return MoveCash(Text);
    case 76:
        Take("T?", Text);
        return QString("%1,%2,%3,%4")
            .arg(Till.Mode() != TTill::Closed)
            .arg(Till.Items(), 4, 10, QChar('0'))
            .arg(Till.Total().ToDouble(), 0, 'f', 2)
            .arg(Till.Paid().ToDouble(), 0, 'f', 2);
    case 90:
        return Take("1?", Text), "SIM 1.00,0000," + SerialNumber + ",02000001";
    case 106:
        return Require(Text.isEmpty(), BadSyntax), "";
    case 109:
        return Take("1", Text), Require(Till.PrintDuplicate()), "";
    case 113:
        return QString::number(Till.DocumentNo());
    default:
        throw UnknownCommand;
    }
}

QString TDatecsFamilyDevice::Open(int Cmd, const QString& Text)
{
    static const QRegularExpression Number(UNP_PATTERN);
    const auto Matches = [&](const char* Pattern) {
        return Pattern &&
               QRegularExpression(QRegularExpression::anchoredPattern(Pattern)).match(Text).hasMatch();
    };
    const bool IsStorno = Cmd == FDialect.StornoCommand && Matches(FDialect.StornoOpening);
    Require(IsStorno || Matches(Cmd == 144  ? FDialect.NamedOpening
                                : Cmd == 48 ? FDialect.Opening
                                            : nullptr),
            BadSyntax);
    if (Cmd != 144 && !Admits(Text.section(',', 1, 1))) {
        Require(&FDialect == &KeyPad, &FDialect == &Daisy ? WrongPassword : WrongMode);
        return "F";
    }
    Require(Till.Open(IsStorno ? TTill::Storno : TTill::Sale, Number.match(Text).captured()));
    return Counters();
}

QString TDatecsFamilyDevice::Sell(const QString& Text)
{
    const QStringList Parts = Take(R"((.*)\t([АБВГДЕЖЗA-H])(-?\d+\.\d\d)(?:\*(\d+\.\d{3});)?)", Text);
    const double Quantity = Parts.size() > 4 ? Parts[4].toDouble() : 1;
    Require(Till.Sell(Parts[1], Parts[2], Currency::FromString(Parts[3]), Quantity));
    return {};
}

QString TDatecsFamilyDevice::Pay(const QString& Text)
{
    const QStringList Parts = Take(R"([^\t]*\t(?:([A-Za-z])(\d+\.\d\d))?)", Text);
    const QString Code = Parts.size() > 1 ? Parts[1] : "P";
    Require(QString(FDialect.PaymentCodes).contains(Code), BadSyntax);
    const Currency Amount = Parts.size() > 1 ? Currency::FromString(Parts[2]) : Currency();
    Require(Till.IsFiscal());
    if (!Till.Pay(Code, Amount.IsZero() ? std::nullopt : std::optional(Amount)))
        return "F0.00";
    const Currency Left = Till.Total() - Till.Paid();
    return QString(Left > 0 ? "D%1" : "R%1").arg(qAbs(Left.ToDouble()), 0, 'f', 2);
}

QString TDatecsFamilyDevice::MoveCash(const QString& Text)
{
    Take(R"(-?\d+\.\d\d)", Text);
    const Currency Amount = Currency::FromString(Text);
    const QString Code = Till.MoveCash(Amount) ? "P," : "F,";
    const auto Sum = [&](Currency Value) { return (Value * FDialect.SumsFactor).ToString(); };
    return Code + Sum(Till.Cash()) + "," + Sum(Amount > 0 ? Amount : 0) + "," + Sum(Amount < 0 ? -Amount : 0);
}
