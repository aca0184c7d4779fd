#pragma once

#include "Src/orders/distributor/DistributorServer.h"

// On what terms and when the distributor delivers. His server says it each time; where it can't be reached,
// the answer of the last time holds, which lies in "Routes.zip" beside the program.
TDistributorServer::TTerms ReadDistributorTerms();

// Until when a tour of the next day or days takes orders depends on the pharmacy's code.
struct TTourRules {
    QTime EveningLimit = QTime(23, 0); // for tours that leave early the next morning
    bool TakesEarlyToursAllNight = false;
};
TTourRules ReadTourRules();

// The tours of today and of the week after it, in the order of the routes. Their name is the time of arrival.
std::vector<TTour> PlanTours(const QStringList& Routes, const TTourRules& Rules, QDate Today);
