#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Asks on which day and with which of the supplier's tours an
// order shall come. The rules hold what differs between suppliers.
class TRouteForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpDelDate);
    CONTROL(TGrid, dgrRoutes,
            {
                {"IS_SELECTED", " ", 4},
                {"DEPARTURE_TIME", "Час на тръгване", 20, "hh:nn"},
                {"ARRIVAL_TIME", "Час на пристигане", 20},
            });
    ACTION(acSendOrder, "&Изпрати", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    struct TRules {
        QString Name, Caption;
        std::vector<std::pair<QString, QString>> Terms = {}; // shown above the day
        bool FindsDay = false;    // begins with the first day that has a tour to catch
        QString WithoutTour = {}; // the question when the day has no tour; empty when none is needed
        int DaysAhead = 0;        // how many days ahead a delivery may be; 0 for any number
        QString TooFar = {};
        bool ShowsArrivalOnly = false;
        bool HidesClosed = false; // hides tours that take no more orders; otherwise they are grey
        QString TooEarly = "Избраните дата и час за доставка са вече отминали.";
        QString Missed = "Не е избран час на доставката!";
    };
    TRouteForm(const TRules& Rules, std::vector<TTour> Tours, QWidget* Owner = nullptr);

    QDate Day() const { return dtpDelDate->Value().date(); }
    std::optional<TTour> Chosen() const; // nothing when the day has no tour

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void ShowDay();
    void MoveToFirstOpen();
    void acSendOrderExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const TRules FRules;
    const std::vector<TTour> FTours;
    TMemTable FRows; // the tours of the day
};

// Asks when the distributor shall deliver, and puts the answer into the order. False when the user gave up.
bool ChooseDistributorDelivery(TInternetOrder& Order);
