#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/fiscal/documents/PaymentTypes.h"

#include "Tests/Src/report-catalogue/AskingReports.h"

#include <functional>

struct TDeliveryItem;

// A pharmacy in which things happen in this month. Only goods that customers get count as demand; goods that
// are moved don't.
struct TEventfulPharmacy : TAskingReportsTest {
    TEventfulPharmacy();

    const QDate Last = N18Date(), First = QDate(Last.year(), Last.month(), 1);
    const QDate HalfMonth = Last.day() > 15 ? QDate(Last.year(), Last.month(), 16) : First; // the fund's
};

QString TextOf(const QString& Sql, const TParams& Params = {}); // each row is a line

// Events for the goods of an open pharmacy. They open no windows.

struct TNewGoods {
    int UnitsInPack = 1;
    bool IsOfFund = false; // then it is a medicine for 10.00, of which the fund pays 6.00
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
int Receive(int ArticleID, const TReceived& Goods = {}); // answers the lot's ID
int Stocked(const TNewGoods& Goods = {}, const TReceived& Received = {});

struct TCorrected {
    int Packs = 0;
    Currency Price = {};
};
void CorrectLot(int LotID, const TCorrected& By); // by a further invoice of the supplier
void EditLot(int LotID, const std::function<void(TDeliveryItem& Line)>& Edit); // as in its delivery's window
int MoveLot(int LotID, int Packs, TDeliveryKind To, int ArticleID = -1);       // answers the new lot's ID

int NewPatron(const QString& EGN = {}); // with an EGN he is a patient

struct TBuyer {
    int CustomerID;
    TPaymentType PaymentType = ptCash;
    QDate PaysOn = {}; // null: pays at once
    bool IsVeteran = false;
};
int Sell(int ArticleID, const QString& Quantity, const TBuyer& Buyer); // "3", or "1/5" for parts of a pack
int SellOnForm(int ArticleID, int Packs, int CustomerID);
int SellFromProtocol(int LotID, int Packs, int CustomerID); // a protocol that becomes a sale
int Prescribe(int ArticleID, int Units, int PatientID);     // -1 as PatientID leaves it unconfirmed
void ConfirmPrescription(int SaleID, int PatientID);

constexpr int AllPacks = -1;
void TakeBack(int SaleID, int Packs = AllPacks); // only some: of the first line
void VoidSale(int SaleID);
void InvoiceSale(int SaleID);
void Pay(int SaleID, Currency Amount); // pays a part of a debt
