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
    PUBLISHED(int, ITEM_TYPE) // for war invalids: 1 below 50 % of disability, 2 from there on
    PUBLISHED(int, PRESCRIPTIONS)

public:
    Currency InvoicedTotal; // the total of the line that this one corrects
};

// An invoice to the health fund for medicines of veterans, or a note that corrects one. Store it inside a
// unit of work.
class TAccDocument : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QDate, InvoiceDate)
    PUBLISHED(qint64, InvoiceNo) // 0 until the document has one
    PUBLISHED(int, DocType, -1)  // a value of EVeterans
    PUBLISHED(QString, Remark)
    PUBLISHED(QVariant, CorDocID) // the document that a note corrects; null for an invoice
    PUBLISHED(Currency, TotalPrice)
    PUBLISHED(Currency, TotalPriceNoVat)
    PUBLISHED(Currency, TotalVat)
    PUBLISHED(QString, ContractNo) // the contract with the fund at the time of the document
    PUBLISHED(QDate, ContractDate)

public:
    TObjectList<TAccDocumentItem> Items{{
        {"ITEM_NAME", "ITEM_NAME", 100},
        {"ITEM_TOTAL", [](const TAccDocumentItem& Item) { return Item.InvoicedTotal; }},
        {"ITEM_TOTAL_COR", "ITEM_TOTAL"},
    }};

    bool Load(int ID); // false when there is no such document
    void Save();       // also replaces the stored lines
    void Delete();

    TAccDocumentItem& AddItem(const QString& Name, Currency Total, Currency TotalNoVAT);
    const TAccDocumentItem* FindItemByName(const QString& Name) const; // ignores the letter case
    void CalcMasterTotals();

    // Fills a note with the lines of the document that it corrects, and asks the user for the amounts. False
    // when he gives up or corrects nothing.
    bool Correct(const TAccDocument& Invoice);
};
