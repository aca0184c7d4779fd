#include "Src/report-catalogue/ledger/RowsByID.h"

#include "Platform/db/Statement.h"
#include "Platform/values/Errors.h"

constexpr int BlockBits = 8, BlockSize = 1 << BlockBits;

void TRowsByID::Read(const QString& Sql, const TParams& Params)
{
    TStatement Select(FTransaction, Sql);
    for (const auto& [Name, Value] : Params)
        Select.Bind(Name, Value);
    Select.Execute();
    if (FFields.empty()) {
        FRows.Reset(Select.Columns());
        for (const TColumn& Each : Select.Columns())
            FFields.push_back(Each.Field);
    }
    while (Select.Fetch()) {
        const int ID = Select.Value(0).toInt();
        std::vector<int>& Block = FRowOfID[ID >> BlockBits];
        Block.resize(BlockSize, -1);
        Block[ID & (BlockSize - 1)] = FRows.Count();
        FRows.Add(Select);
    }
}

int TRowsByID::Find(int ID) const
{
    const auto Block = FRowOfID.constFind(ID >> BlockBits);
    return Block == FRowOfID.cend() ? -1 : (*Block)[ID & (BlockSize - 1)];
}

int TRowsByID::Column(const QString& Name) const
{
    const auto Found = std::ranges::find(FFields, Name, &TFieldDef::Name);
    Check(Found != FFields.end(), "Field not found: " + Name);
    return static_cast<int>(Found - FFields.begin());
}
