#pragma once

#include <QString>

// Choosing among the goods that a supplier offers, and among orders that he got.

struct TSupplierArticles {
    int SupplierID;
    bool IsChainList = false; // shows the chain's catalogue in place of the supplier's price list
    QString Name = {};        // only shows goods with similar names
    bool IsForFund = false;   // only shows goods that the fund pays for
};
bool SelectSupplierArticle(QString& Code, const TSupplierArticles& Of);

bool SelectSupplierOrder(int SupplierID, int& OrderID);
