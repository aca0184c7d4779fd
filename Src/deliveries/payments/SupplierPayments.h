#pragma once

#include "Platform/db/Query.h"
#include "Src/deliveries/payments/DeliveryPaymentType.h"

// What the pharmacy pays its suppliers, document by document. Amounts that a supplier credits are below 0,
// and so are their payments.

enum TSupplierDocumentType { sdDelivery = 1, sdCorrection, sdCreditNote, sdCompensation };

// Stands for a supplier where producers owe money by their compensations, which no supplier gets credited.
inline constexpr int AllProducers = -1;

// The rows have PAID and NOT_PAID. They are either documents of goods on consignment, or all others.
std::unique_ptr<TQuery> OpenSupplierDocuments(int SupplierID, QDate From, QDate To, bool IsConsignment);

void AddPayment(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type, QDate Date, Currency Amount);
void DeletePayment(int ID);
void ChangePaymentType(int PaymentID, TDeliveryPaymentType Type);
void ChangeDocumentPaymentType(int DocumentID, int DocumentTypeID, TDeliveryPaymentType Type);

void CheckHasNoPayments(int DocumentID, TSupplierDocumentType Type); // call it before a document is deleted

inline constexpr char SelectPaymentTypes[] = "SELECT ID, NAME FROM N_DEL_PAYMENT_TYPE ORDER BY ID";
