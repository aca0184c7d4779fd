#include "Src/nomenclatures/bonuses/BonusReport.h"

#include "Library/dialogs/DVDialog.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/grid/PrintGrid.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/shared-ui/lists/GridForm.h"

namespace {

constexpr int AllUsers = 0;

TKeyItems SellingUsers()
{
    TKeyItems Users{{"Всички", AllUsers}};
    for (const auto& User : FillKeyedListsFromQuery(
             "SELECT ID, NAME FROM APP_USER WHERE GROUP_ID IS NOT NULL ORDER BY ID", "ID", "NAME"))
        Users.push_back(User);
    return Users;
}

class TArticleProdPromoParamsForm : public TDVDialog {
public:
    PARAMETER(QDate, StartDate, "От дата:");
    PARAMETER(QDate, EndDate, "До дата:");
    PARAMETER(int, UserID, "Потребител:", GetCurrentUserID(), SellingUsers());
    PARAMETER(bool, IsShortReport, "Обобщена справка");

    TArticleProdPromoParamsForm() : TDVDialog("Параметри на справка за бонуси")
    {
        QDate First, Last;
        GetMonthToDatePeriod(First, Last);
        StartDate = First;
        EndDate = Last;
        EndDate.PeriodStart = &StartDate;
        StartDate.OnChanged = [this] {
            if (EndDate.Entered() < StartDate.Entered())
                EndDate.Show(StartDate.Entered());
        };
        EndDate.OnChanged = [this] {
            if (EndDate.Entered() < StartDate.Entered())
                StartDate.Show(EndDate.Entered());
        };
    }
};

const QString Detailed = R"(
    SELECT SALE_USER_NAME, PRODUCER_NAME, ARTICLE_ID, ARTICLE_NAME, GIVEN_PACK_QUANTITY, APP_AMOUNT,
           CAST(GIVEN_PACK_QUANTITY * APP_AMOUNT AS NUMERIC(18,4)) TOTAL_AMOUNT, TARGET_PACK_QUANTITY,
           IIF(TARGET_PACK_QUANTITY = 0, 100,
               CAST(GIVEN_PACK_QUANTITY AS DOUBLE PRECISION) / TARGET_PACK_QUANTITY * 100) TARGET_PERCENT,
           CAST(IIF(GIVEN_PACK_QUANTITY >= TARGET_PACK_QUANTITY, GIVEN_PACK_QUANTITY * APP_AMOUNT, 0)
                AS NUMERIC(18,4)) TARGET_TOTAL_AMOUNT,
           APP_START_DATE, APP_END_DATE
    FROM SP_SPR_ARTICLE_PRODUCER_PROMO(:SINCE, :UNTIL)
    WHERE :USER_ID IN (0, SALE_USER_ID))";
const QString Short = "SELECT SALE_USER_NAME, PRODUCER_NAME, SUM(GIVEN_PACK_QUANTITY) GIVEN_PACK_QUANTITY, "
                      "SUM(TOTAL_AMOUNT) TOTAL_AMOUNT FROM (" +
                      Detailed + ") GROUP BY SALE_USER_NAME, PRODUCER_NAME";

// The summary has only some of these columns.
const TGridColumns BonusColumns{
    {"SALE_USER_NAME", "Потребител", 17},
    {"PRODUCER_NAME", "Производител", 17},
    {"ARTICLE_ID", "Стока|Код", 6},
    {"ARTICLE_NAME", "Стока|Наименование", 38},
    {"GIVEN_PACK_QUANTITY", "Брой (опак.)", 12, "0.00", Sum("0.00 \"бр.\"")},
    {"APP_AMOUNT", "Бонус (лв./опак.)", 10, "0.00"},
    {"TOTAL_AMOUNT", "Сума (лв.)", 12, "0.00", Sum("0.00 \"лв.\"")},
    {"TARGET_PACK_QUANTITY", "Таргет (кол. опак.)", 10, "0.00"},
    {"TARGET_PERCENT", "Изп. таргет %", 9, "0.00"},
    {"TARGET_TOTAL_AMOUNT", "Изп. таргет сума (лв.)", 12, "0.00"},
    {"APP_START_DATE", "Период|От дата", 11, "dd.mm.yyyy"},
    {"APP_END_DATE", "Период|До дата", 11, "dd.mm.yyyy"},
};

class TArticleProdPromoForm : public TGridForm {
public:
    TArticleProdPromoForm(TQuery& Bonuses, bool IsShort)
        : TGridForm(QString("Справка за бонуси на стоки от производители") +
                    (IsShort ? " (обобщена)" : " (подробна)"))
    {
        setObjectName("ArticleProdPromoForm");
        FormStore.OnGetKey = [IsShort](QString& Key) { Key += IsShort ? "-Shr" : "-Cmp"; };
        for (const TGridColumn& Column : BonusColumns)
            if (Bonuses.FieldIndex(Column.Field) >= 0)
                dgrArtProdPromo->AddColumn(Column);
        dgrArtProdPromo->Change(IsShort ? "PRODUCER_NAME" : "ARTICLE_NAME", FooterText("Общо:"));
        dgrArtProdPromo->SetDataSet(&Bonuses);
        ServeGrid(dgrArtProdPromo);
        Lay({{dgrArtProdPromo}, {acPrint, acExport, acClose}});
        FitToColumns();
        FormStore.RestorePlacement();
    }

protected:
    void PrintRows() override
    {
        dgrArtProdPromo->Filter().Apply();
        TPrintGrid Print(*dgrArtProdPromo);
        Print.Title = "БОНУСИ ЗА СТОКИ ОТ ПРОИЗВОДИТЕЛИ";
        Print.Header = "Дата на разпечатване: " + N18Now().toString("dd.MM.yyyy HH:mm");
        Print.Preview(this);
    }

private:
    CONTROL(TGrid, dgrArtProdPromo);
    ACTION(acClose, "&Затвори", "Esc");
    void acCloseExecute() { CloseWith(mrCancel); }
};

} // namespace

void ExecuteProducerBonusReport()
{
    TArticleProdPromoParamsForm Params;
    if (!Params.Execute())
        return;
    const auto Bonuses = OpenQuery(Params.IsShortReport ? Short : Detailed,
                                   {{"SINCE", Params.StartDate().startOfDay()},
                                    {"UNTIL", Params.EndDate().addDays(1).startOfDay()},
                                    {"USER_ID", Params.UserID()}});
    if (Bonuses->IsEmpty())
        return void(ShowInfo("Няма данни за посочените параметри на справката."));
    TArticleProdPromoForm(*Bonuses, Params.IsShortReport).ShowModal();
}
