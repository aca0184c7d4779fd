#pragma once

#include "Src/nomenclatures/lookups/SupplierData.h"
#include "Src/shared-ui/choosing/LookupField.h"

// Lets the field name a supplier, by his number or his sticker.
inline void LookUpSuppliers(TLookupField& Field, bool OnlyWithSticker = false)
{
    static constexpr auto Named = [](const std::optional<TFoundSupplier>& Supplier) {
        return Supplier && Supplier->ID > 0 ? TLookupField::TFound({Supplier->ID, Supplier->Name})
                                            : std::nullopt;
    };
    Field.Find = [=](const QString& Typed) {
        return Named(FindSupplierByNumberOrSticker(Typed, OnlyWithSticker));
    };
    Field.Pick = [=](int Current) { return Named(PickSupplier(Current, OnlyWithSticker)); };
    Field.edCode->setToolTip("Код на доставчика");
}
