#include "Src/nomenclatures/lookups/SupplierData.h"

#include "Library/texts/Texts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/DocumentLookup.h"

namespace {

bool SupplierHas(int ID, const QString& Column, const QString& Value)
{
    return GetQueryValue("SELECT " + Column + " FROM SUPPLIER WHERE ID = :ID", {{"ID", ID}}).toString() == Value;
}

bool IsLettersUpTo(int Length, const QString& Text)
{
    return !Text.isEmpty() && Text.size() <= Length && std::ranges::none_of(Text, [](QChar Each) { return Each.isDigit(); });
}

// A query of ID, name and a flag.
template <typename TFound>
std::optional<TFound> FirstFound(const QString& Sql, const QVariant& Key)
{
    const QVariantList Row = GetQueryValue(Sql, {{"WANTED", Key}}).toList();
    if (Row.isEmpty())
        return {};
    return TFound{Row[0].toInt(), Row[1].toString(), IsTrue(Row[2].toString())};
}

std::optional<int> TypedNumber(const QString& Text)
{
    bool Fits = false;
    const int Number = Text.toInt(&Fits);
    return Fits && IsDigitsOnly(Text) ? std::optional(Number) : std::nullopt;
}

} // namespace

bool IsSupplierTaxRegistered(int SupplierID)
{
    return SupplierHas(SupplierID, "IS_TAX_REGISTERED", "T");
}

bool IsSupplierStickerLA(int SupplierID)
{
    return SupplierHas(SupplierID, "STICKER", "LA");
}

bool IsSupplierStickerSA(int SupplierID)
{
    return SupplierHas(SupplierID, "STICKER", "SA");
}

std::optional<TFoundSupplier> FindSupplierByNumberOrSticker(const QString& Text, bool OnlyWithSticker)
{
    const QString Suppliers = "SELECT ID, NAME, IS_TAX_REGISTERED FROM SUPPLIER WHERE ";
    if (const auto ID = TypedNumber(Text))
        return FirstFound<TFoundSupplier>(Suppliers + "ID = :WANTED" + (OnlyWithSticker ? " AND STICKER <> ''" : ""), *ID);
    return IsLettersUpTo(2, Text) ? FirstFound<TFoundSupplier>(Suppliers + "STICKER = :WANTED", Text) : std::nullopt;
}

std::optional<TFoundSupplier> PickSupplier(int CurrentID, bool OnlyWithSticker)
{
    const TPickedRow Row = ExecuteDocumentLookup({
        .Caption = "Доставчици",
        .Key = "Supplier",
        .Sql = QString("SELECT STICKER, NAME, IS_TAX_REGISTERED, ID FROM SUPPLIER %1 ORDER BY NAME").arg(OnlyWithSticker ? "WHERE STICKER <> ''" : ""),
        .Columns = {{"STICKER", "Стикер", 8}, {"NAME", "Доставчик", 44}, {"IS_TAX_REGISTERED", "Рег. по ДДС", 12, CheckBox()}},
        .Current = CurrentID,
    });
    if (!Row)
        return {};
    return TFoundSupplier{Row["ID"].toInt(), Row["NAME"].toString(), IsTrue(Row["IS_TAX_REGISTERED"].toString())};
}

std::optional<TFoundProducer> FindProducerByNumberOrName(const QString& Text)
{
    const QString Producers = "SELECT ID, NAME, IS_ACTIVE FROM PRODUCER WHERE ";
    if (const auto ID = TypedNumber(Text))
        return FirstFound<TFoundProducer>(Producers + "ID = :WANTED", *ID);
    return IsLettersUpTo(100, Text) ? FirstFound<TFoundProducer>(Producers + "UPPER(NAME) CONTAINING :WANTED", Text.toUpper()) : std::nullopt;
}
