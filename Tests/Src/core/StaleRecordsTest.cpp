#include "Platform/values/Published.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/database/SeenRows.h"
#include "Tests/Support/Pharmacy.h"

namespace {

class TStoredGroup : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID)
    PUBLISHED(QString, NAME)
    PUBLISHED(Currency, MAX_OVERRATE)

public:
    explicit TStoredGroup(int ID) { Table.Load(*this, ID); }
    void Save()
    {
        ChangeDatabase({}, [this] { Table.Store(*this); });
    }

    const TRecordTable Table{"ARTICLE_GROUP", {"ID", "NAME", "MAX_OVERRATE"}};
};

class StaleRecords : public TPharmacyTest {
protected:
    void ThereChange(const QString& Sql)
    {
        Execute(Pharmacy.Transaction(), Sql);
        Pharmacy.Transaction().Commit();
    }
    int GroupID = There("SELECT FIRST 1 ID FROM ARTICLE_GROUP ORDER BY ID DESC").toInt();
    const QString OfGroup = QString(" WHERE ID = %1").arg(GroupID);
};

TEST_F(StaleRecords, WhatOnlyOneOfTwoHasChangedIsKept)
{
    TStoredGroup Group(GroupID);
    ThereChange("UPDATE ARTICLE_GROUP SET MAX_OVERRATE = 33" + OfGroup);
    Group.SetNAME("Нова");
    Group.Save();
    Group.SetNAME("По-нова"); // changed again in the same window
    Group.Save();
    EXPECT_EQ(There("SELECT NAME || MAX_OVERRATE FROM ARTICLE_GROUP" + OfGroup).toString().left(9),
              "По-нова33");
}

TEST_F(StaleRecords, WhatBothHaveChangedIsRefusedOnceAndNamed)
{
    TStoredGroup Group(GroupID);
    ThereChange("UPDATE ARTICLE_GROUP SET NAME = 'Тяхна'" + OfGroup);
    Group.SetNAME("Наша");
    try {
        Group.Save();
        ADD_FAILURE() << "their name was overwritten in silence";
    } catch (const EError& Error) {
        EXPECT_TRUE(Error.Message().contains("Тяхна")) << Error.Message().toStdString();
    }
    EXPECT_EQ(There("SELECT NAME FROM ARTICLE_GROUP" + OfGroup), "Тяхна");
    Group.Save();
    EXPECT_EQ(There("SELECT NAME FROM ARTICLE_GROUP" + OfGroup), "Наша");
}

TEST_F(StaleRecords, ADocumentLearnsWhatHasChangedUnderIt)
{
    const int LotID = There("SELECT FIRST 1 ID FROM DELIVERY_ITEM WHERE QUANTITY_LEFT > 1").toInt();
    const QVariant Delivery =
        There(QString("SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = %1").arg(LotID));
    const QString OfLot = QString(" WHERE ID = %1").arg(LotID);
    TSeenRows Seen;
    Seen.See({"DELIVERY_ITEM", "DELIVERY_ID", {"SALE_PRICE"}}, Delivery);
    Seen.See({"ARTICLE_GROUP"}, GroupID);

    ThereChange("UPDATE DELIVERY_ITEM SET REBATE = 1" + OfLot); // changes the row, but nothing that matters
    EXPECT_TRUE(Seen.Changes().isEmpty());

    ThereChange("UPDATE DELIVERY_ITEM SET SALE_PRICE = 77" + OfLot);
    ThereChange("UPDATE ARTICLE_GROUP SET NAME = NAME" + OfGroup);
    const QList<TRowChange> Changes = Seen.Changes();
    ASSERT_EQ(Changes.size(), 2);
    EXPECT_EQ(Changes[0].ID, LotID);
    EXPECT_EQ(Changes[0].Is["SALE_PRICE"].value<Currency>(), 77);
    EXPECT_EQ(Changes[1].ID, GroupID);

    EXPECT_THROW(ChangeDatabase({},
                                [&] {
                                    Seen.SeeAgain();
                                    EXPECT_TRUE(Seen.Changes().isEmpty());
                                    throw EError("the unit fails");
                                }),
                 EError);
    EXPECT_EQ(Seen.Changes().size(), 2);
    ChangeDatabase({}, [&] { Seen.SeeAgain(); });
    EXPECT_TRUE(Seen.Changes().isEmpty());

    ThereChange(QString("DELETE FROM DELIVERY_ITEM_CHECK") + OfLot);
    EXPECT_NO_THROW(Seen.RefuseChanges("Променено е"));
    ThereChange("UPDATE ARTICLE_GROUP SET NAME = 'Друга'" + OfGroup);
    EXPECT_THROW(Seen.RefuseChanges("Променено е"), EError);
}

} // namespace

#include "StaleRecordsTest.moc"
