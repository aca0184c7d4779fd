#include "Src/orders/distributor/RouteForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/orders/distributor/Routes.h"

#include <QLabel>

#include <algorithm>

TRouteForm::TRouteForm(const TRules& Rules, std::vector<TTour> Tours, QWidget* Owner)
    : TTVNForm(Rules.Caption, Owner),
      FRules(Rules),
      FTours(std::move(Tours)),
      FRows({{"IS_SELECTED", TFieldType::String, 1},
             {"DEPARTURE_TIME", TFieldType::Time},
             {"ARRIVAL_TIME", TFieldType::String, 10},
             {"IS_OPEN", TFieldType::Boolean},
             {"TOUR", TFieldType::Integer}})
{
    setObjectName(Rules.Name);
    TLayoutRows Rows;
    for (const auto& [Label, Value] : Rules.Terms)
        Rows.push_back({Label, new QLabel(Value)});
    Rows.push_back({"Дата на доставка:", dtpDelDate});
    Rows.push_back({"Маршрути:", dgrRoutes});
    Rows.push_back({acSendOrder, acCancel});
    Lay(Rows);
    resize(700, 400);

    if (Rules.ShowsArrivalOnly) {
        dgrRoutes->Change("DEPARTURE_TIME", Titled("Час на доставката"));
        dgrRoutes->Change("ARRIVAL_TIME", Hidden());
    }
    FRows.Open();
    dgrRoutes->SetDataSet(&FRows);
    dgrRoutes->OnCell = [this](TGridCell& Cell) {
        if (!Cell["IS_OPEN"].toBool())
            Cell.Background = palette().color(QPalette::Button);
        else if (Cell.Is("IS_SELECTED") && Cell["TOUR"] == FRows.Current()["TOUR"])
            Cell.Text = "✓";
    };
    connect(&FRows, &TDataSet::Scrolled, dgrRoutes->viewport(), qOverload<>(&QWidget::update));
    FormStore.RestorePlacement();

    dtpDelDate->LooksAhead = true;
    dtpDelDate->SetValue(LocalDateTime(N18Date()));
    if (Rules.FindsDay)
        MoveToFirstOpen();
    ShowDay();
    connect(dtpDelDate, &QDateTimeEdit::dateChanged, this, &TRouteForm::ShowDay);
    dtpDelDate->setFocus();
}

void TRouteForm::MoveToFirstOpen()
{
    const QDateTime Now = N18Now();
    const auto First =
        std::ranges::find_if(FTours, [&](const TTour& Tour) { return Tour.OrderUntil >= Now; });
    if (First == FTours.end() || First->Delivery.date() == Day())
        return;
    dtpDelDate->SetValue(LocalDateTime(First->Delivery.date()));
    ShowWarning(QString("ВНИМАНИЕ! Датата на доставка е променена на %1.").arg(Day().toString("dd.MM.yyyy")));
}

void TRouteForm::ShowDay()
{
    const QDateTime Now = N18Now();
    FRows.Clear();
    for (size_t At = 0; At < FTours.size(); ++At) {
        const TTour& Tour = FTours[At];
        const bool IsOpen = Tour.OrderUntil >= Now;
        if (Tour.Delivery.date() != Day() || (FRules.HidesClosed && !IsOpen))
            continue;
        FRows.AppendRow({"", Tour.Delivery.time(), Tour.Name, IsOpen, int(At)});
    }
    if (!FRows.Locate("IS_OPEN", true))
        FRows.First();
}

bool TRouteForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !dgrRoutes->hasFocus())
        return TTVNForm::KeyPreview(Key);
    ButtonOf(*acSendOrder)->setFocus();
    return true;
}

std::optional<TTour> TRouteForm::Chosen() const
{
    return FRows.IsEmpty() ? std::nullopt : std::optional(FTours[FRows.Current()["TOUR"].toInt()]);
}

void TRouteForm::acSendOrderExecute()
{
    const QDateTime Now = N18Now();
    const auto Refuse = [this](const QString& Why) {
        dtpDelDate->setFocus();
        ShowError(Why);
    };
    if (Day() < Now.date())
        return Refuse(FRules.TooEarly);
    if (FRules.DaysAhead > 0 && Day() > Now.date().addDays(FRules.DaysAhead))
        return Refuse(FRules.TooFar);
    const auto Tour = Chosen();
    if (!Tour && !FRules.WithoutTour.isEmpty() && !Confirm(FRules.WithoutTour))
        return;
    if (Tour && Tour->OrderUntil < Now) {
        ShowError(FRules.HidesClosed ? FRules.Missed + Tour->OrderUntil.toString("dd.MM.yyyy HH:mm")
                                     : FRules.Missed);
        return;
    }
    CloseWith(mrOk);
}

bool ChooseDistributorDelivery(TInternetOrder& Order)
{
    const TDistributorServer::TTerms Terms = ReadDistributorTerms();
    const auto& [Days, Discount] = Order.Params.Store == dkNZOK ? Terms.Fund : Terms.FreeSale;
    TRouteForm Form(
        {.Name = "OrderAutomaticDateTimeParamDialog",
         .Caption = "Данни за заявка",
         .Terms = {{"Плащане:", Days == 0 ? "ВЕДНАГА" : QString("ОТЛОЖЕНО след: %1 дни").arg(Days)},
                   {"Отстъпка:",
                    Discount == TDistributorServer::EDiscount::Money ? "ФИНАНСОВА" : "НАТУРАЛЕН РАБАТ"}},
         .FindsDay = true,
         .WithoutTour =
             "Няма данни за възможните маршрути.\r\n"
             "КВАРНЕЛ Фарма ЕООД ще достави стоката с първия възможен курс след\r\nполучаването на "
             "заявката.\r\nЖелаете ли да изпратите заявката?",
         .DaysAhead = 7,
         .TooFar = "Избраните дата и час за доставка са твърде далечни във времето.\r\n"
                   "КВАРНЕЛ Фарма ЕООД приема заявки за доставки в рамките на близките 7 дни."},
        PlanTours(Terms.Routes, ReadTourRules(), N18Date()));
    if (Form.ShowModal() != mrOk)
        return false;
    const auto Tour = Form.Chosen();
    Order.Delivery = Tour ? std::optional(Tour->Delivery) : std::nullopt;
    return true;
}
