#pragma once

#include <QString>

// Choosing from what a supplier offers, and from the orders that he got.

struct TSupplierArticles {
    int SupplierID;
    bool IsChainList = false; // the chain's catalogue in place of the supplier's price list
    QString Name = {};        // only what is called alike
    bool IsForFund = false;   // only what the fund pays for
};
bool SelectSupplierArticle(QString& Code, const TSupplierArticles& Of);

bool SelectSupplierOrder(int SupplierID, int& OrderID);
