#include "Src/nomenclatures/lookups/SupplierData.h"

#include "Library/texts/Texts.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

bool IsSupplierTaxRegistered(int SupplierID)
{
    return IsTrue(GetQueryValue("SELECT IS_TAX_REGISTERED FROM SUPPLIER WHERE ID = :ID", {{"ID", SupplierID}})
                      .toString());
}

std::optional<TFoundSupplier> FindSupplierByNumberOrSticker(const QString& Text, bool OnlyWithSticker)
{
    auto Supplier = FindSupplierByText(Text);
    if (!Supplier && ContainsCyrillic(Text)) {
        const QString Latin =
            ReadTypedCode(Text, [](const QString& Code) { return bool(FindSupplierByText(Code)); });
        if (Latin.size() == Text.size()) // a shorter text would be somebody else's code
            Supplier = FindSupplierByText(Latin);
    }
    if (!Supplier || (OnlyWithSticker && Supplier->Sticker().isEmpty()))
        return {};
    return TFoundSupplier{Supplier->ID(), Supplier->Name(), Supplier->IsTaxRegistered()};
}

std::optional<TFoundSupplier> PickSupplier(int CurrentID, bool OnlyWithSticker)
{
    const TPickedRow Row = ExecuteDocumentLookup({
        .Caption = "Доставчици",
        .Key = "Supplier",
        .Sql = QString("SELECT STICKER, NAME, IS_TAX_REGISTERED, ID FROM SUPPLIER %1 ORDER BY NAME")
                   .arg(OnlyWithSticker ? "WHERE STICKER <> ''" : ""),
        .Columns = {{"STICKER", "Стикер", 8},
                    {"NAME", "Доставчик", 44},
                    {"IS_TAX_REGISTERED", "Рег. по ДДС", 12, CheckBox()}},
        .Current = CurrentID,
    });
    if (!Row)
        return {};
    return TFoundSupplier{Row["ID"].toInt(), Row["NAME"].toString(),
                          IsTrue(Row["IS_TAX_REGISTERED"].toString())};
}

std::optional<TFoundProducer> FindProducerByNumberOrName(const QString& Text)
{
    const QString Producers = "SELECT ID, NAME, IS_ACTIVE FROM PRODUCER WHERE ";
    QVariantList Row;
    if (const int Kind = ClassifyDigits(Text); Kind == 1)
        Row = GetQueryValue(Producers + "ID = :ID", {{"ID", Text.toInt()}}).toList();
    else if (Kind == 0 && Text.size() <= 100)
        for (const char* Name :
             {"UPPER(NAME) = UPPER(:PART)", "NAME CONTAINING :PART"}) // only when a single name has it
            if (const auto Found = OpenQuery(Producers + Name, {{"PART", Text}}); Found->RowCount() == 1)
                return TFoundProducer{Found->Field(0).AsInteger(), Found->Field(1).AsString(),
                                      IsTrue(Found->Field(2).AsString())};
    if (Row.isEmpty())
        return {};
    return TFoundProducer{Row[0].toInt(), Row[1].toString(), IsTrue(Row[2].toString())};
}
