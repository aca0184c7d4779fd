#pragma once

#include "Platform/db/Statement.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QMap>
#include <QString>

class TDelivery;

// What is sold under fire: a few articles, the same for all tills, in small lots that keep running out.
//
// Every customer has a number, and his basket follows from it. Its first line is as many tokens as that
// number says, at a stotinka each and alone in their tax group. So a stored sale and a receipt each tell
// whose they are, and nobody has to believe the till.

constexpr int Token = 0; // the first of the goods
constexpr int GoodsCount = 9;
constexpr int Verified = GoodsCount - 1; // nobody buys more than one pack of it, and that has a code
const Currency TokenPrice(0.01);
const QString GoodsPrefix = "ОБСТРЕЛ-"; // of their names

QString BarcodeOf(int Goods);
int ArticleOf(int Goods);
int UnitsInPack(int Goods);

using TBasket = QMap<int, int>; // packs, by goods
TBasket BasketOf(int Customer);
QString SerialOf(int Customer); // of his verified pack
QString PackCodeOf(int Customer);

// Where the receipt carries the sale's unique number, his receipt needs no tokens, and he may also come with
// a prescription of the fund, for a pack of the same medicine as all the others, or with the card of the
// till's regular customer, whose points he sometimes spends.
enum class EVisit { Plain, Prescription, Card, CardWithDiscount };
EVisit VisitOf(int Customer, bool HasUniqueNumber);
inline bool HasCard(EVisit Visit)
{
    return Visit == EVisit::Card || Visit == EVisit::CardWithDiscount;
}
QString NameOf(int Customer, EVisit Visit); // of one who is known afterwards; empty for the others

const QString MedicineCode = "CF101", MedicineMKB = "I10"; // of the fund
constexpr int MedicineUnits = 30;
constexpr int FirstSheetNo = 9'000'000; // of the doctor's sheet: the customer's number is added to it
void RegisterPatient(int Customer);     // before he comes
QString EGNOf(int Customer);

// A table of the sales that this customer has: none before the commit or when it was cancelled, else one.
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
TParams Identify(int Customer); // its parameters

// The fund's lists of medicines have numbers, too, and their days follow each other. Each changes the price.
const QDate DayBeforeLists(2000, 12, 31);
inline Currency PriceInList(int Number)
{
    return Number % 2 ? Currency(6.9) : Currency(7);
}

constexpr int OrdersSupplier = 4; // of the sample
const QString OrderedCode = "100001";

QString CardOf(int Till);
constexpr int PointsAtFirst = 100'000, PointsGiven = 10; // for each discount

// The articles, a first delivery, and a last resort that is never used up.
void StockUp();

// A small lot of everything but the tokens.
void FillDelivery(TDelivery& Delivery, int Number);
const QString InvoicePrefix = "FIRE-"; // before that number

int AtRandom(int Least, int Most);
