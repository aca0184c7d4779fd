#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/fiscal/documents/PaymentTypes.h"

#include "Tests/Src/report-catalogue/AskingReports.h"

#include <functional>

struct TDeliveryItem;

// A pharmacy to which things happen in this month. Only what customers get counts as demanded, not what is
// moved.
struct TEventfulPharmacy : TAskingReportsTest {
    TEventfulPharmacy();

    const QDate Last = N18Date(), First = QDate(Last.year(), Last.month(), 1);
    const QDate HalfMonth = Last.day() > 15 ? QDate(Last.year(), Last.month(), 16) : First; // of the fund
};

QString TextOf(const QString& Sql, const TParams& Params = {}); // a line for each row

// What happens to the goods of an open pharmacy: a call for each event, and no window.

struct TNewGoods {
    int UnitsInPack = 1;
    bool IsOfFund = false; // a medicine for 10.00, of which the fund pays 6.00
    bool IsControlled = false;
    QString AgencysCode = {};
};
int NewGoods(const TNewGoods& Goods = {});
int PackUnits(int ArticleID);
void ChangePacks(int ArticleID, int UnitsInPack);

struct TReceived {
    int Packs = 20;
    Currency BuyPrice = 5, SalePrice = Currency(7.5);
    TDeliveryKind Store = dkFreeSale;
    QString Batch = "ПП1";
};
int Receive(int ArticleID, const TReceived& Goods = {}); // answers the lot
int Stocked(const TNewGoods& Goods = {}, const TReceived& Received = {});

struct TCorrected {
    int Packs = 0;
    Currency Price = {};
};
void CorrectLot(int LotID, const TCorrected& By); // by a further invoice of the supplier
void EditLot(int LotID, const std::function<void(TDeliveryItem& Line)>& Edit); // in its goods receipt
int MoveLot(int LotID, int Packs, TDeliveryKind To, int ArticleID = -1);       // answers the new one

int NewPatron(const QString& EGN = {}); // an EGN makes him a patient

struct TBuyer {
    int CustomerID;
    TPaymentType PaymentType = ptCash;
    QDate PaysOn = {}; // else at once
    bool IsVeteran = false;
};
int Sell(int ArticleID, const QString& Quantity, const TBuyer& Buyer); // "3", or "1/5" for parts of a pack
int SellOnForm(int ArticleID, int Packs, int CustomerID);
int SellFromProtocol(int LotID, int Packs, int CustomerID); // which has put them aside
int Prescribe(int ArticleID, int Units, int PatientID);     // -1: it stays unconfirmed
void ConfirmPrescription(int SaleID, int PatientID);

constexpr int AllPacks = -1;
void TakeBack(int SaleID, int Packs = AllPacks); // some are of the first line
void VoidSale(int SaleID);
void InvoiceSale(int SaleID);
void Pay(int SaleID, Currency Amount); // later
