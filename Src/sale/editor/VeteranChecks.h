#pragma once

#include <QString>

#include <functional>

class TArticle;
class TDeliverySale;
class TSale;

// Tells the user, one after the other, of all for which the fund might refuse a veteran's prescription. False
// as soon as he wants to stay and put something right. Always true for other sales.
bool CheckVeteranSale(const TSale& Sale);

// The same checks one by one, for the veterans' own window,
// which knows more. Each answers true when the user stays.
bool StaysBecause(const QString& Doubt);
bool DoubtsBooklet(const TSale& Sale);
bool DoubtsValidity(const TSale& Sale);
bool DoubtsGenerics(const TSale& Sale);
bool DoubtsCountOfMonth(const TSale& Sale);
bool DoubtsArticles(const TSale& Sale, const QString& MeantFor,
                    const std::function<bool(const TArticle&)>& IsListed);

bool IsAboveFundsMaximum(const TDeliverySale& Part, const TArticle& Listed);
