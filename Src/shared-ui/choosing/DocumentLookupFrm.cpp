#include "Src/shared-ui/choosing/DocumentLookupFrm.h"

#include "Platform/grid/GridFilter.h"

TDocumentLookupFrm::TDocumentLookupFrm(const TDocumentLookup& Lookup, QWidget* Owner)
    : TPickForm(Lookup.Caption, Lookup.Key, Lookup.Columns, Owner),
      FRecords(CreateQuery(Lookup.Sql, Lookup.Params))
{
    FNeedsChoice = Lookup.NeedsChoice;
    dgrRecords->OnCell = Lookup.OnCell;
    PickFrom(*FRecords);
    FRecords->KeyFields = Lookup.KeyField;
    FRecords->Open();
    if (!Lookup.Search.isEmpty()) {
        edSearch->setText(Lookup.Search);
        dgrRecords->Filter().Apply();
    }
    if (!QStringList{"", "0", "-1"}.contains(Lookup.Current.toString())) // what stands for no record
        FRecords->Locate(Lookup.KeyField, Lookup.Current);
}
