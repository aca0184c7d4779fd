#include "Platform/reports/ReportData.h"

#include "Platform/reports/PageBlock.h"

#include <algorithm>

TDataSet* TReportScope::Pipeline(const QString& Name) const
{
    for (auto At = FData.Pipelines.begin(); At != FData.Pipelines.end(); ++At)
        if (At.value() && At.key().compare(Name, Qt::CaseInsensitive) == 0)
            return At.value();
    return nullptr;
}

TDataSet* TReportScope::Open(const QString& Name)
{
    TDataSet* DataSet = Pipeline(Name);
    if (!DataSet)
        Missing += Name;
    else if (!DataSet->IsOpen())
        DataSet->Open();
    return DataSet;
}

const TFieldDef* TReportScope::Field(const QString& Name) const
{
    for (auto Loop = FLoops.rbegin(); Loop != FLoops.rend(); ++Loop)
        if (const int Index = (*Loop)->DataSet->FieldIndex(Name); Index >= 0)
            return &(*Loop)->DataSet->FieldDefs()[Index];
    return nullptr;
}

QVariant TReportScope::Value(const QString& Name)
{
    for (auto Loop = FLoops.rbegin(); Loop != FLoops.rend(); ++Loop)
        if (const int Index = (*Loop)->DataSet->FieldIndex(Name); Index >= 0)
            return (*Loop)->HasRow() ? (*Loop)->DataSet->Value((*Loop)->Row, Index) : QVariant();
    if (Name == "row" && !FLoops.empty())
        return FLoops.back()->Row + 1;
    if (Name == "page")
        return Page;
    if (Name == "pages")
        return QString(PageCountMark);
    if (Name == "now")
        return QDateTime::currentDateTime();
    QVariant Value;
    if (FData.OnVariable && FData.OnVariable(Name, Value))
        return Value;
    if (const qsizetype Dot = Name.indexOf('.'); Dot > 0) {
        const QString Field = Name.mid(Dot + 1), Rows = Name.left(Dot);
        const auto Loop = std::find_if(FLoops.rbegin(), FLoops.rend(), [&](const TRows* Each) {
            return Each->Name.compare(Rows, Qt::CaseInsensitive) == 0;
        });
        TDataSet* DataSet = Loop != FLoops.rend() ? (*Loop)->DataSet : Open(Rows);
        const int Row = Loop != FLoops.rend() ? (*Loop)->Row : 0;
        if (DataSet && DataSet->FieldIndex(Field) >= 0) {
            DataSet->Fetch(Row + 1);
            return Row < DataSet->KnownRows() ? DataSet->Value(Row, Field) : QVariant();
        }
    }
    Missing += Name;
    return {};
}
