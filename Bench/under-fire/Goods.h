#pragma once

#include "Platform/db/Statement.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QMap>
#include <QString>

class TDelivery;

// The goods that are sold under fire: a few articles, the
// same for all tills, in small lots that often run out.
//
// Every customer has a number, from which his basket follows. Its first line is as many tokens as that
// number, at 0.01 each and alone in their tax group. So each stored sale and each receipt tells its customer,
// and the audit needn't believe the till.

constexpr int Token = 0; // the first article
constexpr int GoodsCount = 9;
constexpr int Verified = GoodsCount - 1; // a customer buys one pack of it at most, and that has a code
const Currency TokenPrice(0.01);
const QString GoodsPrefix = "ОБСТРЕЛ-"; // the articles' names begin with it

QString BarcodeOf(int Goods);
int ArticleOf(int Goods);
int UnitsInPack(int Goods);

using TBasket = QMap<int, int>; // packs by article
TBasket BasketOf(int Customer);
QString SerialOf(int Customer); // the serial number of his verified pack
QString PackCodeOf(int Customer);

// How a customer comes. Where the receipt has the sale's unique number, he needs no tokens. Then he may also
// bring a prescription of the fund, for the same medicine as all others, or be the till's regular customer
// with his card, who sometimes spends points.
enum class EVisit { Plain, Prescription, Card, CardWithDiscount };
EVisit VisitOf(int Customer, bool HasUniqueNumber);
inline bool HasCard(EVisit Visit)
{
    return Visit == EVisit::Card || Visit == EVisit::CardWithDiscount;
}
QString NameOf(int Customer, EVisit Visit); // the name under which he is stored; empty for a plain visit

const QString MedicineCode = "CF101", MedicineMKB = "I10"; // for the fund's prescriptions
constexpr int MedicineUnits = 30;
constexpr int FirstSheetNo = 9'000'000; // the doctor's sheet has this number plus the customer's
void RegisterPatient(int Customer);     // before he comes
QString EGNOf(int Customer);

// A table with the customer's sale. It is empty before the commit, and when the sale was cancelled.
const QString SalesOfCustomer = R"(
    (SELECT I.SALE_ID ID
     FROM ARTICLE A
     JOIN SALE_ITEM I ON I.ARTICLE_ID = A.ID
     WHERE A.BARCODE1 = :TOKEN AND I.GIVEN_QUANTITY = :CUSTOMER
     UNION
     SELECT I.SALE_ID
     FROM PRESCRIPTION P
     JOIN SALE_ITEM I ON I.SALE_ID = P.ID
     WHERE P.AMB_SHEET_NO = :SHEET_NO))";
TParams Identify(int Customer); // the parameters of SalesOfCustomer

// The fund's lists of medicines are numbered, too. Each is for the next day and changes the price.
const QDate DayBeforeLists(2000, 12, 31);
inline Currency PriceInList(int Number)
{
    return Number % 2 ? Currency(6.9) : Currency(7);
}

constexpr int OrdersSupplier = 4; // a supplier of the sample
const QString OrderedCode = "100001";

QString CardOf(int Till);
constexpr int PointsAtFirst = 100'000, PointsGiven = 10; // PointsGiven is for each discount

// Adds the articles, their first lots, and a reserve that is never used up.
void StockUp();

// Fills a delivery with small lots of everything except for tokens.
void FillDelivery(TDelivery& Delivery, int Number);
const QString InvoicePrefix = "FIRE-"; // precedes the delivery's number

int AtRandom(int Least, int Most);
