#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"

#include <QDate>

class TAccDocumentItem : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, ACC_DOCUMENT_ID, -1)
    PUBLISHED(int, ITEM_QUANTITY)
    PUBLISHED(QString, ITEM_NAME)
    PUBLISHED(Currency, ITEM_PRICE)
    PUBLISHED(Currency, ITEM_TOTAL_NO_VAT)
    PUBLISHED(Currency, ITEM_PRICE_NO_VAT)
    PUBLISHED(Currency, ITEM_TOTAL)
    PUBLISHED(Currency, ITEM_BUY_PRICE)
    PUBLISHED(Currency, ITEM_PRICE_NO_DISCOUNT)
    PUBLISHED(double, ITEM_DISCOUNT_PERCENT)
    PUBLISHED(int, ITEM_TYPE) // of war invalids: 1 below, 2 from 50 % of disability
    PUBLISHED(int, PRESCRIPTIONS)

public:
    Currency InvoicedTotal; // of the line that this one corrects
};

// An invoice to the health fund for what veterans got, or a note that corrects one. Whoever stores it does so
// in a unit of work.
class TAccDocument : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QDate, InvoiceDate)
    PUBLISHED(qint64, InvoiceNo) // 0 until it has one
    PUBLISHED(int, DocType, -1)  // an EVeterans
    PUBLISHED(QString, Remark)
    PUBLISHED(QVariant, CorDocID) // what a note corrects; null for an invoice
    PUBLISHED(Currency, TotalPrice)
    PUBLISHED(Currency, TotalPriceNoVat)
    PUBLISHED(Currency, TotalVat)
    PUBLISHED(QString, ContractNo) // with the fund, when it was issued
    PUBLISHED(QDate, ContractDate)

public:
    TObjectList<TAccDocumentItem> Items{{
        {"ITEM_NAME", "ITEM_NAME", 100},
        {"ITEM_TOTAL", [](const TAccDocumentItem& Item) { return Item.InvoicedTotal; }},
        {"ITEM_TOTAL_COR", "ITEM_TOTAL"},
    }};

    bool Load(int ID); // false when there is none
    void Save();       // with its lines, in place of those that are stored
    void Delete();

    TAccDocumentItem& AddItem(const QString& Name, Currency Total, Currency TotalNoVAT);
    const TAccDocumentItem* FindItemByName(const QString& Name) const; // letter case doesn't matter
    void CalcMasterTotals();

    // Fills a note with the lines of the document that it corrects, and asks the user how much of each. False
    // when he gives up, or corrects nothing.
    bool Correct(const TAccDocument& Invoice);
};
