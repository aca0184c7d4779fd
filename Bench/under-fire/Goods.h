#pragma once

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
const Currency TokenPrice(0.01);
const QString GoodsPrefix = "ОБСТРЕЛ-"; // of their names

QString BarcodeOf(int Goods);
int ArticleOf(int Goods);
int UnitsInPack(int Goods);

using TBasket = QMap<int, int>; // packs, by goods
TBasket BasketOf(int Customer);
QString NameOf(int Customer); // of one who is new and wants to be known; empty for the others

// The articles, a first delivery, and a last resort that is never used up.
void StockUp();

// A small lot of everything but the tokens.
void FillDelivery(TDelivery& Delivery, int Number);
const QString InvoicePrefix = "FIRE-"; // before that number

int AtRandom(int Least, int Most);
