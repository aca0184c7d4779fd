#pragma once

#include "Platform/forms/FormPart.h"
#include "Src/sale/entry/ResolveArticle.h"

class TSale;

// What a kind of sale asks of each line beside its quantity.
class TLineFields : public TFormPart {
public:
    virtual void Refresh() = 0;             // shows the working line
    virtual void Revert() = 0;              // gives up what is being typed
    virtual QWidget* EnterStop() const = 0; // the one that Enter leads through
};

// What sets the entry row of one kind of sale apart.
struct TEntryRules {
    std::function<TArticleRange(const TSale& Sale)> Range = [](const TSale&) { return TArticleRange(); };
    std::function<TLineFields*(TSaleItem& Line)> Fields = {};
    std::function<void(TSaleItem& Line)> Begun = [](TSaleItem&) {
    }; // has just got its article and first quantity
    std::function<void(TSaleItem& Line)> Joins = [](TSaleItem&) {
    };                                 // is about to become a new line of the sale
    bool RepeatsInSaleMeasure = false; // a further scan adds one of the article's own measure, not the line's
    bool HidesBlockedMeasures = true;
    bool TakesFromFundStore = true; // what free sale lacks, where the workstation is set so
};
