#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/choosing/PickForm.h"

// The window behind ExecuteDocumentLookup.
class TDocumentLookupFrm : public TPickForm {
    Q_OBJECT

public:
    explicit TDocumentLookupFrm(const TDocumentLookup& Lookup, QWidget* Owner = nullptr);

    TDataSet& Records() const { return *FRecords; }

private:
    std::unique_ptr<TQuery> FRecords;
};
