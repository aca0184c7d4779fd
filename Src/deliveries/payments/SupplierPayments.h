#pragma once

#include "Platform/db/Query.h"
#include "Src/deliveries/payments/DeliveryPaymentType.h"

// What the pharmacy pays its suppliers, document by document. What a supplier credits is below 0, and so is
// its payment.

enum TSupplierDocumentType { sdDelivery = 1, sdCorrection, sdCreditNote, sdCompensation };

// In place of a supplier: what the producers owe by their compensations, which no supplier is to be credited
// with.
inline constexpr int AllProducers = -1;

// With PAID and NOT_PAID; either those of goods on consignment, or all others.
std::unique_ptr<TQuery> OpenSupplierDocuments(int SupplierID, QDate From, QDate To, bool IsConsignment);

void AddPayment(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type, QDate Date, Currency Amount);
void DeletePayment(int ID);
void ChangePaymentType(int PaymentID, TDeliveryPaymentType Type);
void ChangeDocumentPaymentType(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type);

void CheckHasNoPayments(int DocumentID, TSupplierDocumentType Type); // before it is deleted

inline constexpr char SelectPaymentTypes[] = "SELECT ID, NAME FROM N_DEL_PAYMENT_TYPE ORDER BY ID";
