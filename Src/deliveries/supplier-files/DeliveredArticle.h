#pragma once

#include "Src/nomenclatures/articles/Article.h"

// As much of an article as it takes to show, price and check a line of a supplier's file. One narrow query
// reads it, since whole records for hundreds of lines would take longer than storing the delivery. What the
// rules in prices/ need of an article must be read here.
struct TDeliveredArticle {
    std::shared_ptr<const TArticle> Article; // null when there is no such article; never to be saved
    QString GroupName;
    Currency LastFreeSalePrice;
};

TDeliveredArticle LoadDeliveredArticle(int ArticleID, int SupplierID);
