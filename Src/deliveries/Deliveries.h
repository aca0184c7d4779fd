#pragma once

#include "Platform/values/Currency.h"

#include <QDate>

#include <optional>

class TForm;

// How the rest of the program has goods received.

// A new or a chosen goods receipt, from its number to the finish dialog.
void ReceiveFreeSaleGoods();
void ReceiveNZOKGoods();
void ReceiveConsignmentGoods();
void OpenGoodsReceipt(int StoreID, int DocumentNo); // opens a stored receipt

// What may follow a delivery.
void CorrectFreeSaleDelivery();
void CorrectNZOKDelivery();
void EnterSupplierCreditNote();
void EnterNZOKSupplierCreditNote();
void EnterProducerCompensation();
void PaySuppliers();
void PayConsignors();
TForm* NewChangeSalePricesForm();

// What suppliers send.
TForm* NewAutomaticDeliveryForm();
TForm* NewSupplierPriceListsForm();
void ShowDespatchAdvice(); // of a file that the user chooses

// Lets the user make a lot for a prescribed medicine that is not in stock. Answers nothing when he gave up.
struct TGeneratedLot {
    int ArticleID;
    int DeliveryItemID;
    Currency SalePrice;
    int Quantity; // atomic units
};
std::optional<TGeneratedLot> GeneratePseudoSaleLot(const QString& DiseaseCode, QDate PrescriptionDate);
