#include "Tests/Peers/fiscal/DatecsXDevice.h"

namespace {

QString Answered(const QStringList& Fields)
{
    return "0\t" + Fields.join('\t') + (Fields.isEmpty() ? "" : "\t");
}

Currency SumOf(const QString& Text)
{
    return Currency::FromString(Text);
}

} // namespace

QString TDatecsXDevice::Execute(int Cmd, const QString& Text)
{
    static const QHash<int, QList<int>> FieldCounts = {
        {39, {0}}, {43, {11}}, {44, {1}}, {48, {4, 5}}, {49, {7}},  {53, {2}},
        {54, {1}}, {56, {0}},  {57, {8}}, {60, {0}},    {61, {1}},  {62, {0}},
        {69, {1}}, {70, {2}},  {76, {0}}, {90, {1}},    {106, {1}}, {109, {0}},
    };
    Require(FieldCounts.contains(Cmd), UnknownCommand);
    QStringList Fields = Text.split('\t');
    Require(Fields.takeLast().isEmpty() && FieldCounts[Cmd].contains(Fields.size()), BadSyntax);
    const QString Number = QString::number(Till.DocumentNo() + 1);
    switch (Cmd) {
    case 39:
        return Require(Till.Mode() == TTill::Service && Till.Close()), Answered({Number});
    case 43:
    case 48:
        return Open(Cmd == 43, Fields);
    case 49:
        Take("[1-8]", Fields[1]);
        Require(Till.Sell(Fields[0], Fields[1], SumOf(Fields[2]), Fields[3].toDouble()));
        return Answered({Number});
    case 53:
        Take("[0-5]", Fields[0]);
        Require(
            Till.Pay(Fields[0], SumOf(Fields[1]).IsZero() ? std::nullopt : std::optional(SumOf(Fields[1]))));
        return Till.Total() > Till.Paid() ? Answered({"D", Money(Till.Total() - Till.Paid())})
                                          : Answered({"R", Money(Till.Paid() - Till.Total())});
    case 54:
        return Require(Till.PrintText(Fields[0])), Answered({});
    case 56:
        return Require(Till.IsFiscal() && Till.Close()), Answered({Number});
    case 57:
        return Require(Till.PrintText(Fields.join(' '))), Answered({Number});
    case 60:
        return Require(Till.Cancel()), Answered({});
    case 61:
        Require(Till.SetClock(QDateTime::fromString(Fields[0].left(17), "dd-MM-yy hh:mm:ss").addYears(100)),
                BadSyntax);
        IsClockSet = true;
        return Answered({});
    case 62:
        return Answered(
            {Till.Clock().toString("dd-MM-yy hh:mm:ss") + (Till.Clock().isDaylightTime() ? " DST" : "")});
    case 69:
        return Require(Till.Report(Take("([XZ])", Fields[0])[1] == "Z")), Answered({"1"});
    case 70: {
        const Currency Amount = SumOf(Fields[1]);
        Require(Till.MoveCash(Take("([01])", Fields[0])[1] == "1" ? -Amount : Amount));
        return Answered({(Till.Cash() * 100).ToString(), "0", "0"});
    }
    case 76: {
        const int State = Till.IsFiscal() ? 1 : Till.Mode() == TTill::Service ? 5 : 0;
        return Answered({QString::number(State), QString::number(Till.DocumentNo() + (State > 0)),
                         QString::number(Till.Items()), Money(Till.Total()), Money(Till.Paid())});
    }
    case 90:
        return "SIM\t1.00\t" + SerialNumber + "\t02000001\t";
    case 109:
        return Require(Till.PrintDuplicate()), Answered({});
    default:
        return Answered({});
    }
}

QString TDatecsXDevice::Open(bool IsStorno, QStringList Fields)
{
    const QString UNP = IsStorno ? Fields[10] : Fields.size() == 5 ? Fields[2] : "";
    Take(R"(\d+)", Fields[0]);
    Require(!IsStorno || Fields[4].toInt() > 0, BadSyntax);
    Require(Admits(Fields[1]) && Till.Open(IsStorno ? TTill::Storno : TTill::Sale, UNP));
    return Answered({QString::number(Till.DocumentNo() + 1)});
}
