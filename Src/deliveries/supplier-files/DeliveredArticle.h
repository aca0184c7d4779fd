#pragma once

#include "Src/nomenclatures/articles/Article.h"

// As much of an article as it takes to show, price and check a line of a supplier's file. It is read by one
// narrow query, since whole records for hundreds of lines take longer than storing the delivery does.
// What the rules of prices/ ask of an article must be read here.
struct TDeliveredArticle {
    std::shared_ptr<const TArticle> Article; // null when there is none; never to be saved
    QString GroupName;
    Currency LastFreeSalePrice;
};

TDeliveredArticle LoadDeliveredArticle(int ArticleID, int SupplierID);
