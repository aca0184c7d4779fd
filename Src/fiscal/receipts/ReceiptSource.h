#pragma once

#include "Src/documents/DiscountMethod.h"
#include "Src/fiscal/documents/MixedPayments.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

#include <optional>

// What a document tells of itself to get a receipt. It gives its amounts as it has them; capitals, tax
// groups, the spreading of the sale's discount, the last cent, lines by article group, the fund's bonus and
// the device's payment numbers are the receipt's business.

enum class EReceiptKind {
    Sale,         // every TSale; lines without a total are left out
    DrugSale,     // of controlled drugs
    Prescription, // with a deferred payment only the fund's share is registered
    Calculator,   // a calculation of both kinds of prescription
    Storno,       // a credit note, its amounts and quantities above 0; paid out in cash, shows no discounts
};

// A sale gives a line for each lot's part, or, with the setting UseGroupedBySaleItemTickets, for each of its
// own lines; the other documents give theirs as they are.
struct TReceiptLine {
    QString Name = {};
    QString Measure = {};      // short name of the smallest unit, or of the measure that QuantityText counts
    QString QuantityText = {}; // empty: the number Quantity
    int Quantity = 0;          // in the smallest unit
    int AtomicFactor = 1;      // smallest units in a pack
    int GroupID = 0;           // of the article
    Currency Gross = {};       // before any discount; of a prescription, the patient's part
    Currency Total = {};       // after the line's own discount, before the sale's
    Currency FundShare = {};
    double Discount = 0;    // the line's own, per cent
    double VAT = 0;         // per cent; chooses the device's tax group
    bool FullyPaid = false; // by the fund, which then pays its bonus
};

// Whom an invoice on the cash register is for.
struct TReceiptInvoice {
    qint64 InvoiceNo = 0;
    QString CompanyName = {};
    QString CompanyAddress = {};
    QString Bulstat = {};
    QString VatID = {};
    QString MOL = {};
    QString RecipientName = {};
};

// What a storno receipt refunds, and why.
struct TReceiptStorno {
    int SaleID = -1;
    TFDStornoType Type = stReturn;
    bool FreesPrescriptionNo = false; // the number of the fund's or the drug prescription becomes 0
};

struct TReceiptSource {
    EReceiptKind Kind = EReceiptKind::Sale;
    int DocumentID = -1; // the stored SALE, or SALE_COR; -1 for a calculation that is not stored
    int DocumentNo = 0;  // as the receipt shows it
    int UserID = -1;
    QDateTime Date = {};
    TPaymentType PaymentTypeID = ptCash;
    TSaleMixedPaymentsInfo MixedPayments = {}; // counts with ptMixed
    Currency Total = {};                       // to pay, after all discounts, without the fund's share
    double Discount = 0;                       // of the whole sale, per cent
    TDiscountMethod DiscountMethod = dmMathematical;
    bool IsTaxed = true;
    bool IsProtocol = false; // the fund's bonus is that for a protocol
    bool AsTexts = false;    // prints its texts in place of a fiscal receipt; only the older Eltrade heeds it
    std::optional<double> LoyaltyPoints = {};
    std::optional<TReceiptInvoice> Invoice = {}; // an invoice receipt is asked for
    TReceiptStorno Storno = {};
    QList<TReceiptLine> Lines = {};
};
