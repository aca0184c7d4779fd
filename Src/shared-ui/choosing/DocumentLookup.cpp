#include "Src/shared-ui/choosing/DocumentLookup.h"

#include "Platform/values/Errors.h"
#include "Src/shared-ui/choosing/DocumentLookupFrm.h"

TPickedRow::TPickedRow(TDataSet& Rows) : FOutcome(ELookupOutcome::Picked)
{
    for (const TFieldDef& Field : Rows.FieldDefs())
        FValues.insert(Field.Name, Rows[Field.Name].Value());
}

QVariant TPickedRow::operator[](const QString& Field) const
{
    const auto Found = FValues.constFind(Field);
    Check(Found != FValues.cend(), "The lookup has no column " + Field);
    return *Found;
}

TPickedRow ExecuteDocumentLookup(const TDocumentLookup& Lookup, QWidget* Owner)
{
    TDocumentLookupFrm Form(Lookup, Owner);
    if (Lookup.Quiet) {
        TDataSet& Rows = Form.Records();
        Rows.Fetch(2);
        if (Rows.IsEmpty())
            return ELookupOutcome::NothingFound;
        if (Rows.KnownRows() == 1 && Lookup.Search.isEmpty())
            return TPickedRow(Rows);
    }
    return Form.ShowModal() == mrOk ? TPickedRow(Form.Records()) : ELookupOutcome::Cancelled;
}
