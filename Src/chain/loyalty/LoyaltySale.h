#pragma once

#include "Platform/xml/XMLDocument.h"

class TSale;

// A sale as the loyalty programme wants to know it. A preview books nothing. Lines whose article is in a
// promotion stay out unless the programme counts them as well; the totals are always those of the whole sale.
struct TLoyaltySaleTerms {
    bool IsPreview;
    bool WithPromotions;
};
TXMLDocument DescribeLoyaltySale(const TSale& Sale, const TLoyaltySaleTerms& Terms);
