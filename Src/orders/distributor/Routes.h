#pragma once

#include "Src/orders/distributor/DistributorServer.h"

// On what terms and when the distributor delivers. His server is asked each time. When it can't be reached,
// the last answer holds, which is kept in "Routes.zip" beside the program.
TDistributorServer::TTerms ReadDistributorTerms();

// Until when a tour takes orders for the next days. That depends on the pharmacy's code.
struct TTourRules {
    QTime EveningLimit = QTime(23, 0); // for tours that leave early the next morning
    bool TakesEarlyToursAllNight = false;
};
TTourRules ReadTourRules();

// The tours of today and of the week after it, in the order
// of the routes. Each is named by its time of arrival.
std::vector<TTour> PlanTours(const QStringList& Routes, const TTourRules& Rules, QDate Today);
