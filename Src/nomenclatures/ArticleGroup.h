#pragma once

#include "Platform/values/Currency.h"
#include "Src/nomenclatures/NomenklatureObject.h"

// The group an article belongs to, with what the articles of a group share: the largest overrate, discounts and the
// group on the fiscal receipt.
class TArticleGroup : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED_WITH_RULE(QString, NAME)
    PUBLISHED(Currency, MAX_OVERRATE)
    PUBLISHED(Currency, DEFAULT_DISCOUNT)
    PUBLISHED(int, TICKET_GROUP, 1)
    PUBLISHED(Currency, DEFAULT_NZOK_DISCOUNT)
    PUBLISHED(Currency, CUSTOM_CARDS_DISCOUNT)

public:
    void SetNAME(const QString& Value) { Publish(FNAME, Value.left(100)); }

    bool Load(int ID) override;
    void Save() override; // a new default discount goes to all articles of the group
    static void Delete(int ID);
    void WriteToStream(TDVWriter& Writer) const override;
    void ReadFromStream(TDVReader& Reader) override;
    bool NameExists() const override;

private:
    Currency FLoadedDiscount;
};
