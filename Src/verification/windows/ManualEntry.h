#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Src/verification/codes/ProductInfo.h"

// The values of a pack whose code can't be read, typed from its box. Batch and expiry may stay unknown.
class TBgMVOManualEntryData : public TFreeForm<TBgMVOManualEntryData> {
    Q_OBJECT
    PUBLISHED(QString, ProductCode)
    PUBLISHED(QString, SerialNumber)
    PUBLISHED(QString, Batch, "**********")
    PUBLISHED(QString, ExpiryDate, "******")

public:
    TBgMVOManualEntryData() { SetDialogFormCaption("Ръчно въвеждане"); }

    TDialogControls GetDialogControls() const override
    {
        return {
            {"ProductCode", "Код на продукта (PC)", MaxLength(14)},
            {"SerialNumber", "Сериен номер (SN)", MaxLength(20)},
            {"Batch", "Партида", MaxLength(50)},
            {"ExpiryDate", "Срок на годност", MaxLength(20)},
        };
    }

    void Validate() override
    {
        if (FProductCode.trimmed().isEmpty())
            throw EInvalidProperty("ProductCode", "Не е въведен код на продукта!");
        if (FSerialNumber.trimmed().isEmpty())
            throw EInvalidProperty("SerialNumber", "Не е въведен сериен номер на продукта!");
        // A Cyrillic letter that looks like the one on the box is another one to the verification system.
        for (const char* Name : {"SerialNumber", "Batch"})
            if (!IsLatin(property(Name).toString()))
                throw EInvalidProperty(Name,
                                       "Сменете езика на клавиатурата и въведете номера с латински букви.");
        if (const QString Expiry = Known(FExpiryDate); !Expiry.isEmpty() && !DecodeGS1Date(Expiry).isValid())
            throw EInvalidProperty("ExpiryDate", "Въведете срока на годност като ГГММДД, например 281231.");
    }

    TProductInfo Product() const
    {
        return {FProductCode.trimmed().rightJustified(14, '0'), FSerialNumber.trimmed(), Known(FBatch),
                Known(FExpiryDate), pcsGS1};
    }

private:
    static bool IsLatin(const QString& Text)
    {
        return std::ranges::all_of(Text, [](QChar C) { return C < u'\x7f'; });
    }
    static QString Known(const QString& Text) { return Text.count('*') == Text.size() ? "" : Text.trimmed(); }
};
