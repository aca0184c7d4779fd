#pragma once

#include "Src/shared-ui/lists/GUIGenerator.h"

// Lots whose batch nobody has entered. Users who may change deliveries can fill it in at once. The report
// that finds the lots adds them to Rows, and may show further columns before the others.
class TMissingBatches : public TGUIGenerator {
public:
    TMissingBatches(const QString& Key, bool ReadOnly, TFieldDefs Fields = {}, TGridColumns Columns = {});

    void AddLot(int DeliveryItemID, const QVariantList& Before = {});
    void Execute();

private:
    void StoreBatch();

    const bool FReadOnly;
};
