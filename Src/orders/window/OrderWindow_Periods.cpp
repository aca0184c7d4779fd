// Up to three columns with the sales of periods that the user chooses.
#include "Src/orders/window/OrderWindow.h"

#include "Library/messages/WaitForm.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/orders/window/PeriodDialogForm.h"

static QString FieldOf(int Place)
{
    return QString("PERIOD%1_QUANTITY_SOLD").arg(Place + 1);
}

void TOrderWindow::acAddPeriodInfoColumnExecute()
{
    TOrderPeriod Period = Today();
    Period.To = QDateTime(Period.To.date(), QTime(23, 59));
    const int Number = static_cast<int>(FPeriods.size()) + 1;
    if (!ExecutePeriodDialog(QString("Период %1 от 3").arg(Number), Period, this))
        return;
    int Place = 0;
    while (std::ranges::any_of(FPeriods, [&](const TPeriodColumn& Shown) { return Shown.Place == Place; }))
        ++Place;
    FPeriods.push_back({Place, Period});
    dgrOrder->AddColumn(
        {FieldOf(Place),
         "Прод. кол.|" + Period.From.toString("dd.MM.yyyy") + " - " + Period.To.toString("dd.MM.yyyy"), 12,
         "0.##"});
    FillPeriods();
    LinesChanged();
}

void TOrderWindow::acRemovePeriodInfoColumnExecute()
{
    const QString Field = dgrOrder->CurrentField();
    std::erase_if(FPeriods, [&](const TPeriodColumn& Shown) { return FieldOf(Shown.Place) == Field; });
    dgrOrder->RemoveColumn(Field);
}

// Reads what was sold. A few articles are asked for one
// by one; for many, one pass over the period is quicker.
void TOrderWindow::FillPeriods()
{
    constexpr int Few = 20;
    for (auto& [Place, Period, Units] : FPeriods) {
        QList<int> Unknown;
        for (const TOrderLine& Line : Lines())
            if (Line.Article.ID > 0 && !Units.contains(Line.Article.ID))
                Unknown += Line.Article.ID;
        const auto Take = [&Units = Units](const TStatement& Row) {
            Units[Row.Value("ARTICLE_ID").toInt()] = Row.Value("UNITS").toDouble();
        };
        const TParams Params{
            {"STORE", StoreID(FParams.Store)}, {"FROM_TIME", Period.From}, {"TO_TIME", Period.To}};
        if (Unknown.size() > Few) {
            TDVExecWaitForm Wait("Зареждане на данни...");
            Wait.Show();
            ForEachRow(DM->MainTransaction, "SELECT * FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME)", Params,
                       Take);
        } else if (!Unknown.isEmpty()) {
            ForEachRow(DM->MainTransaction,
                       R"(SELECT D.*
                          FROM SP_LISTED(:ITEMS) I
                          LEFT JOIN SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME, CAST(I.ITEM AS INTEGER)) D ON 1 = 1)",
                       Params + TParams{{"ITEMS", ListItems(Unknown).first()}}, Take);
        }
        for (const int ID : Unknown)
            Units.insert(ID, Units.value(ID)); // articles without sales get 0
        for (TOrderLine& Line : Lines())
            if (Line.Article.ID > 0)
                Line.PeriodSold[Place] = Units.value(Line.Article.ID) / Line.Article.UnitsInPack;
    }
}
