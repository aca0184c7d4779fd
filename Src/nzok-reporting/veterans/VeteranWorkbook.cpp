#include "Src/nzok-reporting/veterans/VeteranWorkbook.h"

#include "Platform/data/DataSet.h"
#include "Platform/files/Files.h"
#include "Platform/tables/XlsWriter.h"
#include "Platform/values/Format.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/files/ExcelExport.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QBuffer>
#include <QDir>
#include <QRegularExpression>

namespace {

constexpr QRgb HeaderColour = qRgb(215, 228, 188), SumColour = qRgb(220, 220, 220);

// Writes a workbook, or a bare sheet, which only has texts.
class TVeteranSheet {
public:
    explicit TVeteranSheet(bool IsFormatted) : FIsFormatted(IsFormatted)
    {
        Book.AddSheet("Sheet1");
        FBare.open(QIODevice::WriteOnly);
        WriteXLSBegin(FBare, 0);
    }

    bool IsFormatted() const { return FIsFormatted; }

    void Write(int Row, int Column, const QVariant& Value, const TXlsWriter::TStyle& Style = {})
    {
        if (FIsFormatted)
            Book.Write(Row, Column, Value, Style);
        else if (const QString Text = TextOf(Value, Style.Mask); !Text.isEmpty())
            WriteXLSText(FBare, static_cast<quint16>(Column), static_cast<quint16>(Row), Text);
    }

    QByteArray Finish()
    {
        if (FIsFormatted)
            return Book.Finish();
        WriteXLSEnd(FBare);
        return FBare.data();
    }

    TXlsWriter Book; // for all that the bare sheet can't hold

private:
    static QString TextOf(const QVariant& Value, const QString& Mask)
    {
        if (Value.typeId() == QMetaType::QDate)
            return Value.toDate().toString("dd.MM.yyyy");
        const bool IsMoney = Value.typeId() == qMetaTypeId<Currency>();
        if (!IsMoney && Value.typeId() != QMetaType::Double)
            return Value.toString();
        const double Number = IsMoney ? Value.value<Currency>().ToDouble() : Value.toDouble();
        const qsizetype Point = Mask.indexOf('.');
        return Point < 0 ? QString::number(Number)
                         : QString::number(Number, 'f', int(Mask.size() - Point - 1));
    }

    const bool FIsFormatted;
    QBuffer FBare;
};

struct TWorkbookColumn {
    QString Title; // neighbours with the same text before the "|" share that part
    std::function<QVariant(TDataSet& Row)> Value;
    QString Mask = {};
    Qt::Alignment Side = Qt::AlignHCenter;
};
using TWorkbookColumns = std::vector<TWorkbookColumn>;

std::function<QVariant(TDataSet&)> Field(const char* Name)
{
    return [Name](TDataSet& Row) { return Row[Name].Value(); };
}

std::function<QVariant(TDataSet&)> Always(const QVariant& Value)
{
    return [Value](TDataSet&) { return Value; };
}

QVariant SheetDay(const QVariant& Day)
{
    return GeneralOptions->UseSpecDateFormattingInVetXLS() ? QVariant(Day.toDate().toString("dd.MM.yyyy"))
                                                           : Day;
}

std::function<QVariant(TDataSet&)> DayOf(const char* Name)
{
    return [Name](TDataSet& Row) { return SheetDay(Row[Name].Value()); };
}

// The first twelve columns, which both present forms share.
TWorkbookColumns PrescriptionColumns(QString ContractNo, QDate ContractDate, const QString& Units)
{
    const QString PharmacyNo = GeneralOptions->PHARMACY_NO();
    return {
        {"РЗОК", Always(PharmacyNo.left(2))},
        {"НЗОК код на аптека", Always(PharmacyNo)},
        {"Номер на договор", Always(ContractNo.remove(QRegularExpression("[-./\\\\_ ]")))},
        {"Дата на договор", Always(ContractDate.isValid() ? SheetDay(ContractDate) : QVariant())},
        {"Рецепта № (от аптеката)", Field("PRESCRIPTION_NO")},
        {"МКБ код на заболяване", Field("MKB")},
        {"НЗОК код  на лекарствен продукт", Field("NZOK_CODE")},
        {"Брой ед. форми в опак.", Field("MEASURE_FACTOR")},
        {"Предписано количество " + Units, Field("PRESCRIBED_QUANTITY")},
        {"Отпуснато количество " + Units, Field("GIVEN_QUANTITY")},
        {"Стойност|Стойност за ед. форма (кол.12/ кол.8)", Field("FACTOR_PRICE"), "0.00000"},
        {"Стойност|Стойност на опаковка (по цени на аптека)", Field("UNIT_PRICE"), "0.00"},
    };
}

const TWorkbookColumns PatientColumns{
    {"ЕГН", Field("EGN"), {}, Qt::AlignLeft},
    {"Име", Field("CUSTOMER_FIRST_NAME"), {}, Qt::AlignLeft},
    {"Презиме", Field("CUSTOMER_SUR_NAME"), {}, Qt::AlignLeft},
    {"Фамилия", Field("CUSTOMER_FAMILY_NAME"), {}, Qt::AlignLeft},
};

const QString DispensingTitle =
    "Тип отпускане N - лекарството е отпуснато по представена рецепта S - лекарството е отпуснато без представена "
    "рецепта (само с рецептурна книжка)";

TWorkbookColumns operator+(TWorkbookColumns Columns, const TWorkbookColumns& More)
{
    Columns.insert(Columns.end(), More.begin(), More.end());
    return Columns;
}

TWorkbookColumns ColumnsForVeterans()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    return PrescriptionColumns(G.RZOKVeteranContractNo(), G.RZOKVeteranContractDate(), "/в брой ед. форми/") +
           TWorkbookColumns{{"Стойност|Сума за изплащане от държавния бюджет с ДДС (кол.11*кол.10)",
                             Field("REIMBURSEMENT_TOTAL"), "0.00"},
                            {"УИН на лекаря, издал рецептата", Field("DOCTOR_UIN")}} +
           PatientColumns +
           TWorkbookColumns{{"Номер удостоверителен документ", Field("CERTIFICATE_NO")},
                            {"Дата удостоверителен документ", DayOf("CERTIFICATE_DATE")},
                            {"Дата на издаване  на рецептата", DayOf("PRESCR_DATE")},
                            {"Дата на изпълнение на рецептата", DayOf("SALE_DATE")},
                            {DispensingTitle, Field("DISPENSING_TYPE")}};
}

TWorkbookColumns ColumnsForInvalids()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    return PrescriptionColumns(G.RZOKWarSufferedContractNo(), G.RZOKWarSufferedContractDate(),
                               "(в брой ед. форми)") +
           TWorkbookColumns{
               {"Стойност|Обща стойност на отпуснатите лекарства (по цени на аптека) (кол.11*кол.10)",
                Field("SALE_TOTAL_PRICE_WO_DISC"), "0.00"},
               {"Стойност|Сума за изплащане от държавния бюджет (кол.13*кол.27)",
                Field("REIMBURSEMENT_TOTAL"), "0.00"},
               {"Рег. № на лечебното заведение, издало рецептата", Field("DOCTOR_PRACTICE_NO")},
               {"УИН на лекаря, издал рецептата", Field("DOCTOR_UIN")}} +
           PatientColumns +
           TWorkbookColumns{
               {"Категория лице - 2 - военноинвалид, 3 - военнопострадал", Field("NHIF_CATEGORY")},
               {"Номер удостоверителен документ", Field("CERTIFICATE_NO")},
               {"Дата, до която е валиден удостоверителния документ", DayOf("CERTIFICATE_DATE")},
               {"Номер на решение на ТЕЛК", Field("TELK_RESOLUTION_NO")},
               {"Дата на решение на ТЕЛК", DayOf("TELK_RESOLUTION_DATE")},
               {"Процент намалена работоспособност", Field("DISAB_PERCENT")},
               {"Процент на реимбурсация (50; 75)", Field("VETERAN_DISCOUNT")},
               {"Дата на издаване на рецептата", DayOf("PRESCR_DATE")},
               {"Дата на изпълнение на рецептата", DayOf("SALE_DATE")},
               {DispensingTitle, Field("DISPENSING_TYPE")}};
}

TWorkbookColumns ColumnsBefore2013()
{
    const auto Text = [](const char* Name) {
        return [Name](TDataSet& Row) { return QVariant(Row[Name].AsString()); };
    };
    const auto DayText = [](const char* Name) {
        return [Name](TDataSet& Row) { return QVariant(Row[Name].AsDate().toString("dd.MM.yyyy")); };
    };
    return {
        {"Година на изпълнение на рецептата", Text("SALE_YEAR")},
        {"Месец на изпълнение на рецептата", Text("SALE_MONTH")},
        {"Година на издаване на рецептата", Text("PRESCR_YEAR")},
        {"Месец на издаване на рецептата", Text("PRESCR_MONTH")},
        {"Период", Text("NHIF_PERIOD")},
        {"Тип  (ЕГН-0, ЛНЧ-1, ССН-2)", Text("EGN_TYPE")},
        {"ЕГН/ЛНЧ/ССН", Field("EGN")},
        {"Име", Field("CUSTOMER_FIRST_NAME")},
        {"Презиме", Field("CUSTOMER_SUR_NAME")},
        {"Фамилия", Field("CUSTOMER_FAMILY_NAME")},
        {"Категория лице (2 - военноинвалид, 3 - военнопострадал)", Text("NHIF_CATEGORY")},
        {"Номер на удостоверителен документ", Field("CERTIFICATE_NO")},
        {"Дата на удостоверителен документ", DayText("CERTIFICATE_DATE")},
        {"Номер на решение на ТЕЛК", Field("TELK_RESOLUTION_NO")},
        {"Дата на решение на ТЕЛК", DayText("TELK_RESOLUTION_DATE")},
        {"Процент намалена работоспособност", Field("DISAB_PERCENT")},
        {"Процент на реимбурсация (1 - 50%, 2 - 75%)",
         [](TDataSet& Row) { return QVariant(Row["VETERAN_DISCOUNT"].AsFloat() < 50.01 ? 1 : 2); }},
        {"Брой рецепти за отчетния период", Text("PRESCRIPTION_COUNT")},
        {"Брой лекарства за отчетния период", Text("MEDICINES_COUNT")},
        {"Обща ст-ст на отпуснатите лекарства (по цени на аптеката)", Field("SALES_TOTAL"), "0.00"},
        {"Средства от общата стойност на лекарствата (кол. 20), които са за сметка на държавния бюджет",
         Field("REIMBURSEMENT_TOTAL"), "0.00"},
    };
}

QString TitleBefore2013(QDate First, QDate Last)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const auto Day = [](QDate Date) { return Date.toString("dd.MM.yyyy"); };
    return QStringList{
        "Спецификация към фактура No: ............... от дата: ............... ",
        "за отпуснатите лекарствени продукти на военноинвалиди и военнопострадали по чл. 4, т.1 и т.4 от "
        "ЗВВ",
        "отчетен период от " + Day(First) + " до " + Day(Last),
        " на аптека: " + G.PHARMACY_NAME() + ", с рег.No:" + G.PHARMACY_NO() + ", ",
        "работеща по договор No: " + G.RZOKWarSufferedContractNo() + " / от дата " +
            Day(G.RZOKWarSufferedContractDate()) + " с РЗОК: " + G.PHARMACY_NO().left(2)}
        .join('\n');
}

// Answers the row below the head.
int WriteHead(TVeteranSheet& Sheet, const QString& Title, const TWorkbookColumns& Columns, double TitleHeight)
{
    const int Count = static_cast<int>(Columns.size());
    Sheet.Write(0, 0, Title, {.Bold = true, .Alignment = Qt::AlignHCenter, .IsWrapped = true});
    if (!Sheet.IsFormatted()) {
        for (int Column = 0; Column < Count; ++Column)
            Sheet.Write(1, Column, Columns[Column].Title.section('|', -1));
        return 2;
    }

    TXlsWriter& Book = Sheet.Book;
    Book.Merge(0, 0, 1, Count);
    Book.SetHeight(0, TitleHeight);
    Book.SetHeight(2, 78.75);
    const TXlsWriter::TStyle Head{
        .Bold = true, .Alignment = Qt::AlignHCenter, .IsTitle = true, .Fill = HeaderColour};
    for (int Column = 0, Shared = -1; Column < Count; ++Column) {
        const QString& Text = Columns[Column].Title;
        const bool IsShared = Text.contains('|');
        Sheet.Write(1, Column, IsShared ? (Shared < 0 ? Text.section('|', 0, 0) : QString()) : Text, Head);
        Sheet.Write(2, Column, IsShared ? Text.section('|', 1) : QString(), Head);
        Sheet.Write(3, Column, Column + 1, Head);
        Book.SetWidth(Column, 12);
        if (!IsShared)
            Book.Merge(1, Column, 2, 1);
        if (IsShared && Shared < 0)
            Shared = Column;
        if (Shared >= 0 && (Column + 1 == Count || !Columns[Column + 1].Title.contains('|'))) {
            Book.Merge(1, Shared, 1, Column - Shared + 1);
            Shared = -1;
        }
    }
    return 4;
}

void WriteRow(TVeteranSheet& Sheet, int Row, const TWorkbookColumns& Columns, TDataSet& Rows)
{
    for (size_t Column = 0; Column < Columns.size(); ++Column)
        Sheet.Write(Row, static_cast<int>(Column), Columns[Column].Value(Rows),
                    {.Mask = Columns[Column].Mask, .Alignment = Columns[Column].Side});
}

void WriteSumLine(TVeteranSheet& Sheet, int Row, int LastColumn, const QVariant& Sum)
{
    Sheet.Write(Row, 0, "Обща сума за изплащане от държавния бюджет с ДДС:",
                {.Alignment = Qt::AlignRight, .Fill = SumColour});
    Sheet.Write(Row, LastColumn, Sum,
                {.Mask = "0.00", .Bold = true, .Alignment = Qt::AlignLeft, .Fill = SumColour});
    if (Sheet.IsFormatted())
        Sheet.Book.Merge(Row, 0, 1, LastColumn);
}

// Writes each sum below its column.
void WriteTotals(TVeteranSheet& Sheet, int Row, int SumColumn, int PatientsColumn,
                 const TVeteransClaim::TSum& Sum)
{
    const auto Write = [&](int Column, const QString& Label, const QVariant& Value,
                           const QString& Mask = {}) {
        Sheet.Write(Row, Column - 1, Label, {.Alignment = Qt::AlignRight});
        Sheet.Write(Row, Column, Value, {.Mask = Mask, .Bold = true, .Alignment = Qt::AlignLeft});
    };
    Write(4, "Брой рецепти:", Sum.Prescriptions);
    Write(SumColumn, "Средства за сметка на държавния бюджет:", Sum.State, "0.00");
    Write(PatientsColumn, "Брой лица:", Sum.Patients);
}

void WritePrescriptions(TVeteranSheet& Sheet, const TVeteransClaim& Claim, bool IsForVeterans,
                        bool AddsSumLines)
{
    const TWorkbookColumns Columns = IsForVeterans ? ColumnsForVeterans() : ColumnsForInvalids();
    int Row = WriteHead(
        Sheet,
        IsForVeterans ? "Отчет за изпълнените рецепти на ветерани от войните  за период от  "
                        ".....................  до ....................."
                      : "Отчет за изпълнените рецепти на военноинвалиди и военнопострадали за период от "
                        " .............  до .............",
        Columns, 28.5);
    const auto Rows = Claim.Rows();
    for (; !Rows->IsEof(); Rows->Next())
        if ((*Rows)["IS_DETAIL"].AsInteger() == 1)
            WriteRow(Sheet, Row++, Columns, *Rows);
        else if (AddsSumLines)
            WriteSumLine(Sheet, Row++, static_cast<int>(Columns.size()) - 1,
                         (*Rows)["REIMBURSEMENT_TOTAL"].Value());
    WriteTotals(Sheet, Row + Sheet.IsFormatted(), IsForVeterans ? 12 : 13, IsForVeterans ? 14 : 16,
                Claim.Sum());
    if (!IsForVeterans)
        Sheet.Book.Freeze(4, 1);
}

void WritePatients(TVeteranSheet& Sheet, const TVeteransClaim& Claim, QDate First, QDate Last)
{
    const TWorkbookColumns Columns = ColumnsBefore2013();
    int Row = WriteHead(Sheet, TitleBefore2013(First, Last), Columns, 84);
    Currency Total, State;
    const auto Rows = Claim.RowsByPatients();
    for (; !Rows->IsEof(); Rows->Next()) {
        WriteRow(Sheet, Row++, Columns, *Rows);
        Total += (*Rows)["SALES_TOTAL"].AsCurrency();
        State += (*Rows)["REIMBURSEMENT_TOTAL"].AsCurrency();
    }
    const TXlsWriter::TStyle Sum{.Mask = "0.00", .Bold = true, .Alignment = Qt::AlignHCenter};
    Sheet.Write(Row, 18, "Общо:", Sum);
    Sheet.Write(Row, 19, Total, Sum);
    Sheet.Write(Row, 20, State, Sum);
}

} // namespace

QString ExportVeteranReport(const QString& Folder, EVeterans Whose, QDate First, QDate Last,
                            const TVeteranWorkbookOptions& Options)
{
    const TVeteransClaim Claim(DM->MainTransaction, Whose, First, Last);
    TVeteranSheet Sheet(Options.IsFormatted);
    if (Whose == vtVeterans || First >= CutoverDate20130401)
        WritePrescriptions(Sheet, Claim, Whose == vtVeterans, Options.AddsSumLines && Whose == vtVeterans);
    else
        WritePatients(Sheet, Claim, First, Last);
    const QString FileName =
        QDir(Folder).filePath(QString("%1_%2_%3.xls")
                                  .arg(Whose == vtVeterans ? "VET" : "VIP", GeneralOptions->PHARMACY_NO(),
                                       N18Date().toString("yyyyMMdd")));
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Sheet.Finish()); });
    return QDir::toNativeSeparators(FileName);
}
