#pragma once

#include <QDate>

// Lists of goods that the counter should offer first. Each
// answers true and the article's ID when one was chosen.
bool SelectExpiringArticle(int& ID);                 // what is left, the nearest expiry date first
bool SelectTargetActionArticle(int& ID, QDate Date); // for which a producer pays the pharmacy on that day
bool SelectLoyaltyBonusArticle(int& ID);             // what customers get for their points
