#pragma once

#include "Platform/values/Currency.h"

#include <QDate>

#include <functional>
#include <optional>

// How the rest of the program has goods received.

// A new or a chosen goods receipt, from its number to the finish dialog.
void ReceiveFreeSaleGoods();
void ReceiveNZOKGoods();
void ReceiveConsignmentGoods();

// Lets the user make a lot for a prescribed medicine that is not in stock. Nothing when he gave up.
struct TGeneratedLot {
    int ArticleID;
    int DeliveryItemID;
    Currency SalePrice;
    int Quantity; // atomic units
};
std::optional<TGeneratedLot> GeneratePseudoSaleLot(const QString& DiseaseCode, QDate PrescriptionDate);

// What the editor of deliveries starts above itself.
struct TDeliveryHooks {
    std::function<void(int ArticleID, const QString& Name)> CheckAvailability; // in the chain
    std::function<void(int DeliveryID)> ChangeSalePrices;
    std::function<void(int ArticleID, int DeliveryID, Currency SalePrice, int DeliveryType)>
        ChangeArticleSalePrices;
};
inline TDeliveryHooks DeliveryHooks;
