#pragma once

#include "Platform/forms/FormPart.h"
#include "Src/sale/entry/ResolveArticle.h"

class TSale;

// The fields of a line that one kind of sale has beside the quantity.
class TLineFields : public TFormPart {
public:
    virtual void Refresh() = 0;             // shows the working line
    virtual void Revert() = 0;              // gives up what is being typed
    virtual QWidget* EnterStop() const = 0; // the field that Enter leads through
};

// What sets the entry row of one kind of sale apart.
struct TEntryRules {
    std::function<TArticleRange(const TSale& Sale)> Range = [](const TSale&) { return TArticleRange(); };
    std::function<TLineFields*(TSaleItem& Line)> Fields = {};
    std::function<void(TSaleItem& Line)> Begun = [](TSaleItem&) {
    }; // the line has just got its article and first quantity
    std::function<void(TSaleItem& Line)> Joins = [](TSaleItem&) {}; // the line is about to join the sale
    // A further scan adds one of the article's own measure, not of the line's.
    bool RepeatsInSaleMeasure = false;
    bool HidesBlockedMeasures = true;
    bool TakesFromFundStore = true; // takes there what free sale lacks, where the workstation is set so
};
