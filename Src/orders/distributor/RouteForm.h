#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/shared-ui/forms/TVNForm.h"

// On which day and with which of the supplier's tours an order comes. What a supplier adds or words in his
// own way stands in the rules.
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
        QString WithoutTour = {}; // asked where the day has none; empty: that is as good
        int DaysAhead = 0;        // how far a delivery may lie; 0: any day
        QString TooFar = {};
        bool ShowsArrivalOnly = false;
        bool HidesClosed = false; // tours that take no more orders; else they stay in sight, grey
        QString TooEarly = "Избраните дата и час за доставка са вече отминали.";
        QString Missed = "Не е избран час на доставката!";
    };
    TRouteForm(const TRules& Rules, std::vector<TTour> Tours, QWidget* Owner = nullptr);

    QDate Day() const { return dtpDelDate->Value().date(); }
    std::optional<TTour> Chosen() const; // nothing: the day has none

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
