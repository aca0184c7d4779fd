#include "Src/core/files/RowFile.h"

#include "Platform/db/Statement.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Format.h"
#include "Platform/values/TypedText.h"
#include "Src/core/DailyLog.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/files/RowReaders.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFileInfo>

namespace {

[[noreturn]] void RaiseUnreadable(const QString& Text, const TRowValue& Value, const QString& Expected)
{
    throw EConvertError(
        Format("Стойността \"%s\" в поле %s не е %s.", {Text.left(40), QString(Value.From), Expected}));
}

bool ReadFlag(const QString& Text, const TRowValue& Value, const TValueStyle& Style)
{
    if (!Style.HasWordFlags)
        return Text == "1";
    for (const bool Flag : {true, false})
        if (QString(Flag ? "true" : "false").startsWith(Text, Qt::CaseInsensitive))
            return Flag;
    RaiseUnreadable(Text, Value, "True или False");
}

QDate ReadDate(const QString& Text, const TRowValue& Value, const TValueStyle& Style)
{
    const QDate Date = QDate::fromString(Text, Style.Date);
    if (!Date.isValid() && !Style.WrongDateIsNone)
        RaiseUnreadable(Text, Value, "дата");
    return Date;
}

QVariant ReadFilled(const QString& Text, const TRowValue& Value, const TValueStyle& Style)
{
    bool Ok = true;
    const auto Read = [&](const QVariant& Result, const char* Expected) {
        if (!Ok)
            RaiseUnreadable(Text, Value, Expected);
        return Result;
    };
    switch (Value.Kind) {
    case vkInteger:
        return Read(Text.toInt(&Ok), "цяло число");
    case vkNumber:
        return Read(TextToFloat(Text, &Ok), "число");
    case vkMoney:
        return Read(Currency::FromString(Text, &Ok), "сума");
    case vkDate:
        return ReadDate(Text, Value, Style);
    case vkTime:
        return QTime::fromString(Text.left(5), "hh:mm");
    case vkFlag:
        return ReadFlag(Text, Value, Style);
    default:
        return Text;
    }
}

QVariant ReadValue(const QString& Text, const TRowValue& Value, const TValueStyle& Style)
{
    const bool IsText = Value.Kind == vkText || Value.Kind == vkTrimmed;
    const QString Whole = Value.Kind == vkText ? Text : Text.trimmed();
    if (!Whole.isEmpty())
        return ReadFilled(IsText && Value.Length ? Whole.left(Value.Length) : Whole, Value, Style);
    if (Value.IfEmpty.isValid() || Style.EmptyIsNull)
        return Value.IfEmpty;
    if (IsText)
        return QString("");
    if (Value.Kind == vkFlag)
        return false;
    if (Style.WrongDateIsNone && Value.Kind == vkDate)
        return {};
    throw EConvertError(Format("Липсва стойност в поле %s.", {QString(Value.From)}));
}

size_t PlaceIn(const std::vector<TRowValue>& Layout, const char* Name)
{
    for (size_t At = 0; At < Layout.size(); ++At)
        if (const char* To = Layout[At].To; !qstricmp(*To ? To : Layout[At].From, Name))
            return At;
    throw EAssertion(QString("The rows have no ") + Name);
}

// Goes through a file, calls Keep with its good rows and lists the others.
class TRowPass {
public:
    TRowPass(TRowReader& From, const TRowFile& File)
        : FReader(From), FFile(File), FValues(File.Values.size()), FRow(File.Values, FValues)
    {
        FFaults.FileName = QFileInfo(From.FileName()).fileName();
    }

    TRowFaults Run(const TRowTarget::TKeep& Keep, const TRowProgress& Progress)
    {
        FReader.Restart();
        constexpr int Pause = 100; // ms: showing it takes longer than most rows
        QElapsedTimer Shown;
        while (TakeNext(Keep))
            if (Progress && (!Shown.isValid() || Shown.hasExpired(Pause))) {
                Progress(FReader.Done(), FReader.Total());
                Shown.start();
            }
        return FFaults;
    }

private:
    bool TakeNext(const TRowTarget::TKeep& Keep)
    try {
        if (!FReader.Next())
            return false;
        ++FNumber;
        if (!HasRightLength())
            return true;
        Read();
        if (FFile.Rule && !FFile.Rule(FRow))
            return true;
        Keep(FRow);
        ++FFaults.Rows;
        return true;
    } catch (const EConvertError& Error) {
        FFaults.List.push_back({FReader.No(), Error.Message()});
        return true;
    } catch (const ERowFault& Error) {
        const bool IsUnusable = dynamic_cast<const ERowUnusable*>(&Error);
        FFaults.List.push_back({FReader.No(), Error.Message(), false, IsUnusable});
        return true;
    }

    bool HasRightLength()
    {
        const int Entries = FReader.Entries();
        if (Entries >= FFile.MinEntries && Entries <= FFile.MaxEntries)
            return true;
        FFaults.List.push_back({FReader.No(), Format("Броят на стойностите е %d.", {Entries}), true});
        return false;
    }

    void Read()
    {
        for (size_t At = 0; At < FValues.size(); ++At) {
            const TRowValue& Value = FFile.Values[At];
            if (!*Value.From)
                FValues[At] = Value.IfEmpty;
            else if (!strcmp(Value.From, RowNumber))
                FValues[At] = FNumber;
            else
                FValues[At] = ReadValue(FReader.Text(Value.From), Value, FReader.Style);
        }
    }

    TRowReader& FReader;
    const TRowFile& FFile;
    std::vector<QVariant> FValues;
    TRow FRow;
    TRowFaults FFaults;
    int FNumber = 0;
};

// A prepared statement with the values of a row that its parameters name.
class TBoundStatement {
public:
    TBoundStatement(const QString& Sql, const std::vector<TRowValue>& Layout)
        : FStatement(DM->MainTransaction, Sql)
    {
        for (const QString& Name : FStatement.ParameterNames())
            FPlaces.push_back(PlaceIn(Layout, Name.toLatin1()));
    }

    void Execute(const TRow& Row)
    {
        for (size_t At = 0; At < FPlaces.size(); ++At)
            FStatement.Bind(static_cast<int>(At), Row.Values()[FPlaces[At]]);
        FStatement.Execute();
    }

private:
    TStatement FStatement;
    std::vector<size_t> FPlaces;
};

} // namespace

size_t TRow::Place(const char* Name) const
{
    return PlaceIn(FLayout, Name);
}

void TRow::CopyTo(QObject& Record) const
{
    for (size_t At = 0; At < FLayout.size(); ++At)
        if (const char* To = FLayout[At].To; *To)
            Check(Record.setProperty(To, FValues[At]), QString("The record can't hold ") + To);
}

TRowTarget ByStatements(const QStringList& Statements)
{
    return TRowTarget([Statements](const TRowFile& File) {
        std::vector<std::shared_ptr<TBoundStatement>> Bound;
        for (const QString& Sql : Statements)
            Bound.push_back(std::make_shared<TBoundStatement>(Sql, File.Values));
        return [Bound](const TRow& Row) {
            for (const auto& Statement : Bound)
                Statement->Execute(Row);
        };
    });
}

TRowTarget IntoTable(const QString& Table, TRowID ID)
{
    return TRowTarget([=](const TRowFile& File) {
        QStringList Columns, Values;
        if (ID == TRowID::Next) {
            Columns += "ID";
            Values += "NEXT VALUE FOR " + Table + "_ID";
        }
        for (const TRowValue& Value : File.Values)
            if (*Value.To) {
                Columns += Value.To;
                Values += QString(":") + Value.To;
            }
        return ByStatements({QString("INSERT INTO %1 (%2) VALUES (%3)")
                                 .arg(Table, Columns.join(", "), Values.join(", "))})
            .Begin(File);
    });
}

QString TRowFaults::ToText() const
{
    constexpr qsizetype Most = 10;
    QStringList Lines;
    for (const TRowFault& Fault : List)
        Lines += Format("Грешка на ред %d във файл \"%s\":\r\n%s", {Fault.RowNo, FileName, Fault.Text});
    if (Lines.size() <= Most)
        return Lines.join("\r\n");
    WriteDailyLog(Lines.join("\r\n"));
    return Lines.mid(0, Most).join("\r\n") +
           QString("\r\n... и още %1 грешки. Всички са записани във файла %2.")
               .arg(Lines.size() - Most)
               .arg(QDir::toNativeSeparators(GetDailyLogFileName()));
}

void TRowFaults::Refuse() const
{
    if (!IsEmpty())
        throw EError(ToText());
}

TRowFaults CheckRows(TRowReader& From, const TRowFile& File)
{
    return TRowPass(From, File).Run([](TRow&) {}, {});
}

TRowFaults TakeRows(TRowReader& From, const TRowFile& File, const TRowProgress& Progress)
{
    return TRowPass(From, File).Run(File.Store.Begin(File), Progress);
}
