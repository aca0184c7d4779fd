#include "Src/deliveries/central-data/PackageRecords.h"

#include "Src/core/database/DatabaseRoutines.h"

#include <QHash>

namespace {

// Refuses a record without its key: other records couldn't refer to it.
std::function<bool(TRow&)> MustHave(const char* Key)
{
    return [Key](TRow& Row) {
        if (Row[Key].isNull())
            throw ERowFault("Липсва код на записа.");
        return true;
    };
}

// Finds the supplier with the same sticker here. False without one: codes of unknown suppliers mean nothing.
bool FindSupplier(TRow& Row, QHash<QString, QVariant>& Known)
{
    const QString Sticker = Row["STICKER"].toString();
    if (Sticker.isEmpty())
        return false;
    if (!Known.contains(Sticker))
        Known[Sticker] =
            GetQueryValue("SELECT FIRST 1 ID FROM SUPPLIER WHERE STICKER = :STICKER", {{"STICKER", Sticker}});
    Row["SUPPLIER_ID"] = Known[Sticker];
    return !Known[Sticker].isNull();
}

} // namespace

std::vector<TPackageRecords> PackageRecords(int ImportDataID)
{
    const TRowValue Import{"", "IMPORT_DATA_ID", vkInteger, 0, ImportDataID};
    const auto Suppliers = std::make_shared<QHash<QString, QVariant>>();
    return {
        {"article_group*.dscf",
         "Импортиране на данни за групи стоки %d - (%d от %d)...",
         {"article_group.dscf",
          "групи стоки",
          {Import,
           {"ID", "IMP_ARTICLE_GROUP_ID", vkInteger},
           {"NAME", "NAME", vkTrimmed, 200},
           {"MAX_OVERRATE", "MAX_OVERRATE", vkNumber},
           {"DEFAULT_DISCOUNT", "DEFAULT_DISCOUNT", vkNumber},
           {"TICKET_GROUP", "TICKET_GROUP", vkInteger},
           {"DEFAULT_NZOK_DISCOUNT", "DEFAULT_NZOK_DISCOUNT", vkNumber},
           {"CUSTOM_CARDS_DISCOUNT", "CUSTOM_CARDS_DISCOUNT", vkNumber}},
          IntoTable("IMPORT_ARTICLE_GROUP", TRowID::Next),
          MustHave("IMP_ARTICLE_GROUP_ID")}},
        {"shelf*.dscf",
         "Импортиране на данни за рафтове %d - (%d от %d)...",
         {"shelf.dscf",
          "рафтове",
          {Import,
           {"ID", "IMP_SHELF_ID", vkInteger},
           {"NAME", "NAME", vkTrimmed, 200},
           {"DESCRIPTION", "DESCRIPTION", vkTrimmed, 500}},
          IntoTable("IMPORT_SHELF", TRowID::Next),
          MustHave("IMP_SHELF_ID")}},
        {"supplier_code*.dscf",
         "Импортиране на данни за кодове на съотв. %d - (%d от %d)...",
         {"supplier_code.dscf",
          "кодове на съответствие",
          {Import,
           {"STICKER", "", vkTrimmed},
           {"", "SUPPLIER_ID"},
           {"ARTICLE_ID", "IMPORT_ARTICLE_ID", vkInteger},
           {"SUPPLIER_CODE", "SUPPLIER_CODE", vkTrimmed, 30}},
          IntoTable("IMPORT_SUPPLIER_CODE", TRowID::Next),
          [Suppliers](TRow& Row) {
              return FindSupplier(Row, *Suppliers) && MustHave("IMPORT_ARTICLE_ID")(Row);
          }}},
        {"producer*.dscf",
         "Импортиране на данни за производители %d - (%d от %d)...",
         {"producer.dscf",
          "производители",
          {Import,
           {"ID", "IMP_PRODUCER_ID", vkInteger},
           {"NAME", "NAME", vkTrimmed, 200},
           {"IS_ACTIVE", "IS_ACTIVE", vkTrimmed},
           {"ADDRESS", "ADDRESS", vkTrimmed, 255},
           {"TEL", "TEL", vkTrimmed, 100},
           {"EMAIL", "EMAIL", vkTrimmed, 100},
           {"TAX_NO", "TAX_NO", vkTrimmed, 30},
           {"BULSTAT", "BULSTAT", vkTrimmed, 30},
           {"BANK_NAME", "BANK_NAME", vkTrimmed, 100},
           {"BANK_ACCOUNT", "BANK_ACCOUNT", vkTrimmed, 50},
           {"BANK_CODE", "BANK_CODE", vkTrimmed, 30},
           {"IBAN_BANK_CODE", "IBAN_BANK_CODE", vkTrimmed, 30},
           {"IBAN_BANK_ACCOUNT", "IBAN_BANK_ACCOUNT", vkTrimmed, 50},
           {"IBAN_VAT_ACCOUNT", "IBAN_VAT_ACCOUNT", vkTrimmed, 50},
           {"VAT_ID", "VAT_ID", vkTrimmed, 30}},
          IntoTable("IMPORT_PRODUCER", TRowID::Next),
          [](TRow& Row) {
              Row["IS_ACTIVE"] = Row["IS_ACTIVE"] == "T" ? "T" : "F";
              return MustHave("IMP_PRODUCER_ID")(Row);
          }}},
    };
}
