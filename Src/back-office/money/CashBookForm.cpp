#include "Src/back-office/money/CashBookForm.h"

#include "Library/messages/WaitForm.h"
#include "Platform/grid/Export.h"
#include "Platform/grid/PrintGrid.h"
#include "Src/back-office/BackOffice.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/ProgramFiles.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"

#include <QShortcut>

TCashBookForm::TCashBookForm()
    : TTVNForm("Касова книга"),
      mtbPrihodRazhod({{"DATE", TFieldType::Date},
                       {"PKO_CODE", TFieldType::String},
                       {"INCOME_TOTAL", TFieldType::Currency},
                       {"NAME", TFieldType::String},
                       {"INCOME_TYPE", TFieldType::String},
                       {"RKO_CODE", TFieldType::String},
                       {"AMOUNT_PAID", TFieldType::Currency},
                       {"EXPENSE_NAME", TFieldType::String},
                       {"USER_NAME", TFieldType::String}})
{
    const auto Total = [](auto Amount) { return FooterBy(Amount, "0.00 лв."); };
    dbgPrihodRazhod->Change("INCOME_TOTAL", Total([this] { return SaldoInit + TotalIncome; }));
    dbgPrihodRazhod->Change("AMOUNT_PAID", Total([this] { return TotalExpense; }));
    dbgPrihodRazhod->Change("USER_NAME", Total([this] { return SaldoFinal(); }));
    dbgPrihodRazhod->OnFooterCell = [](TGridCell& Cell) {
        if (Cell.Column.Footer.Kind == TColumnFooter::EKind::Handler)
            Cell.Background = Qt::yellow;
    };
    dbgPrihodRazhod->OnCell = [](TGridCell& Cell) {
        if (Cell["DATE"].isNull())
            return;
        Cell.Font.setBold(true);
        if (Cell.Is("PKO_CODE") || Cell.Is("INCOME_TOTAL")) {
            Cell.Colour = Qt::black;
            Cell.Background = Qt::yellow;
        }
    };
    mtbPrihodRazhod.Open();
    dbgPrihodRazhod->SetDataSet(&mtbPrihodRazhod);
    FormStore.Keep({dbgPrihodRazhod});
    dtpStartDate->setDate(N18Date());
    auto* Enter = new QShortcut(dtpStartDate);
    Enter->setKeys({Qt::Key_Return, Qt::Key_Enter});
    Enter->setContext(Qt::WidgetShortcut);
    Enter->setAutoRepeat(false);
    connect(Enter, &QShortcut::activated, acRefresh, &TAction::Execute);
    Lay({{"За дата :", dtpStartDate, acRefresh}, {dbgPrihodRazhod}, {acPrint, acExport, acClose}});
}

void TCashBookForm::DoAfterShow()
{
    if (!StartDate.isValid())
        acRefresh->Execute();
}

bool TCashBookForm::ReadDay()
{
    TDVExecWaitForm Wait("Генериране на справка! Моля, изчакайте...");
    Wait.Show();
    const TParams Day{{"START_DATE", dtpStartDate->date()}};
    const auto Opening = OpenQuery("SELECT SALDO FROM SP_CASH_BOOK_OPENING(:START_DATE)", Day);
    const auto In = OpenQuery("SELECT * FROM SP_SPR_CASH_BOOK_INCOMES(:START_DATE)", Day);
    const auto Out = OpenQuery("SELECT * FROM SP_SPR_CASH_BOOK_EXPENSES(:START_DATE)", Day);
    const int Rows = std::max(In->RowCount(), Out->RowCount());

    StartDate = dtpStartDate->date();
    SaldoInit = Opening->Field("SALDO").AsCurrency();
    TotalIncome = TotalExpense = 0;
    mtbPrihodRazhod.Clear();
    mtbPrihodRazhod.AppendRow({StartDate, "НАЧАЛНО САЛДО:", SaldoInit, {}, {}, {}, {}, {}, {}});
    for (int Row = 0; Row < Rows; ++Row) {
        const auto Of = [Row](TQuery& Side, const char* Field) {
            return Row < Side.RowCount() ? Side.Value(Row, Field) : QVariant();
        };
        mtbPrihodRazhod.AppendRow({{},
                                   Of(*In, "PKO_CODE"),
                                   Of(*In, "TOTAL"),
                                   Of(*In, "NAME"),
                                   Of(*In, "INCOME_TYPE"),
                                   Of(*Out, "RKO_CODE"),
                                   Of(*Out, "AMOUNT_PAID"),
                                   Of(*Out, "EXPENSE_NAME"),
                                   Of(*Out, "USER_NAME")});
        TotalIncome += Of(*In, "TOTAL").value<Currency>();
        TotalExpense += Of(*Out, "AMOUNT_PAID").value<Currency>();
    }
    mtbPrihodRazhod.First();
    dbgPrihodRazhod->RenewFooter();
    return Rows > 0;
}

void TCashBookForm::acRefreshExecute()
{
    const bool HasMoves = ReadDay();
    dtpStartDate->setFocus(Qt::TabFocusReason); // the next day can be typed at once
    if (!HasMoves) {
        ShowInfo("Няма данни за дата: " + StartDate.toString("dd.MM.yyyy") + " !");
        return;
    }
    const QDate FirstPage = GetQueryValue("SELECT MIN(SALDO_DATE) FROM CASH_BOOK").toDate();
    if (FirstPage.isValid() && StartDate < FirstPage &&
        !ConfirmWithCare(Format("Касовата книга започва на %s.\r\n"
                                "Да започне ли от %s? Началните салда на следващите дни ще се променят.",
                                {FirstPage.toString("dd.MM.yyyy"), StartDate.toString("dd.MM.yyyy")})))
        return;
    ChangeDatabase({}, [this] {
        ExecStoredProc("SP_CALC_CASH_BOOK_SALDO", {{"START_DATE", StartDate}, {"NACHALNO_SALDO", SaldoInit}});
    });
}

void TCashBookForm::acPrintExecute()
{
    TPrintGrid Print(*dbgPrihodRazhod);
    Print.Title = "КАСОВА КНИГА";
    Print.Header = "Дата на разпечатване: " + N18Now().toString("dd.MM.yyyy HH:mm:ss");
    Print.Preview(this);
}

void TCashBookForm::acExportExecute()
{
    if (QString FileName; SelectSaveFileName(FileName, ".xls", "Excel Files (*.xls)",
                                             StartDate.toString("'CashBook_'dd.MM.yyyy'.xls'")))
        ExportGrid(*dbgPrihodRazhod, FileName, EExport::Xls);
}

TForm* NewCashBookForm()
{
    return new TCashBookForm;
}
