#include "Platform/grid/Grid.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Support/Keys.h"

#include <QScopedValueRollback>
#include <QTest>

// The medicine has five units in a pack.
class FundDistribution : public TOwnMedicinesTest {
protected:
    FundDistribution()
    {
        Line.SetArticle(Medicine);
        Line.SetPrescribedQuantity(100);
    }

    TTaken Distributed(int Quantity, bool Transfer = false)
    {
        TNZOKDistribution Distribution(Line, Quantity);
        Distribution.Distribute();
        EXPECT_TRUE(Distribution.IsComplete());
        EXPECT_EQ(Distribution.ApplyToLine(Transfer), Distribution.Quantity);
        EXPECT_EQ(Line.GivenQuantity(), Distribution.Quantity);
        return TakenBy(Line);
    }
    TTaken Automatically(int Quantity, bool GeneralStore = false, bool Transfer = false)
    {
        Line.SetGivenQuantity(Quantity);
        Line.AutoDistributeQuantity(GeneralStore, Transfer);
        return TakenBy(Line);
    }

    const int Medicine = NewMedicine("10", "4", 5);
    const std::unique_ptr<TPrescription> Rp = NewPrescription();
    TPrescriptionItem& Line = Rp->GetItem(0);
};

TEST_F(FundDistribution, FillsTheFirstLotsAndGivesBackWholePacksUnlessThereAreStickers)
{
    EXPECT_FALSE(TNZOKDistribution(Line, 7).Distribute());
    const int A = NewLot(Medicine, {.Units = 3}), B = NewLot(Medicine, {.Units = 10});
    EXPECT_EQ(Distributed(7), (TTaken{{A, 3}, {B, 4}}));
    EXPECT_EQ(Distributed(7), (TTaken{{A, 3}, {B, 4}})) << "lots of one sticker each keep their own";
    EXPECT_EQ(Distributed(50), (TTaken{{A, 3}, {B, 10}}));
    EXPECT_EQ(Distributed(12), (TTaken{{B, 5}}));
    Line.Article.SetHAS_STICKER(true);
    EXPECT_EQ(Distributed(2), (TTaken{{B, 2}}));
    EXPECT_EQ(Line.PrescribedQuantity(), 100);
}

TEST_F(FundDistribution, GivesBackFirstWhatHasExpired)
{
    const int Good = NewLot(Medicine, {.Units = 10}), Expired = NewLot(Medicine, {.Units = 8});
    Change(
        "UPDATE PARCEL SET EXPIRY_DATE = CURRENT_DATE - 1 WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
        {{"ID", Expired}});
    for (const bool HasStickers : {false, true}) {
        Line.Article.SetHAS_STICKER(HasStickers);
        EXPECT_EQ(Distributed(18), (TTaken{{Good, 10}, {Expired, 8}}));
        EXPECT_EQ(Distributed(10), (TTaken{{Good, 10}}));
        EXPECT_EQ(Distributed(5), (TTaken{{Good, 5}}));
    }

    LeaveInLots(0, "ID = :ID", {{"ID", Good}});
    EXPECT_EQ(Distributed(8), (TTaken{{Expired, 8}}));
    LeaveInLots(10, "ID = :ID", {{"ID", Good}});
    Rp->SetSaleDate(Rp->SaleDate().addDays(-1));
    EXPECT_EQ(Distributed(3), (TTaken{{Expired, 3}})) << "it was good on the day of the sale";
}

TEST_F(FundDistribution, TakesOnlyWhatMayBeSoldInThePharmacysOrder)
{
    const int Consigned = NewLot(Medicine, {.Units = 5, .DeliveryType = 3});
    const int Free = NewLot(Medicine, {.Units = 5, .DeliveryType = 1});
    const int Older = NewLot(Medicine, {.Units = 5}), Expiring = NewLot(Medicine, {.Units = 5});
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID",
           {{"ID", NewLot(Medicine, {.Units = 5})}});
    EXPECT_EQ(Line.FreeStoreNote(), "В склад \"Своб. продажба\" има 2 оп.");
    EXPECT_EQ(HeldBackNote(Medicine, dkNZOK), "В доставка, която още не е разрешена за продажба, има 1 оп.");
    EXPECT_EQ(HeldBackNote(Medicine, dkFreeSale), "");
    Change(
        "UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
        {{"ID", NewLot(Medicine, {.Units = 10, .DeliveryType = 1})}});
    EXPECT_EQ(HeldBackNote(Medicine, dkFreeSale), "В блокирани партиди има 2 оп.");
    const auto Order = [this] {
        TNZOKDistribution Distribution(Line, 0);
        Distribution.Distribute();
        QList<int> IDs;
        for (const TLot& Lot : Distribution.Lots)
            IDs += Lot.ID;
        return IDs;
    };
    General.SetDistributeNZOKQntFromParcelsWhichExpirationDateIsEarliest(true);
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(0);
    EXPECT_EQ(Order(), (QList{Older, Expiring}));
    EXPECT_EQ(Automatically(7), (TTaken{{Expiring, 5}, {Older, 2}}));
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    General.SetUseGeneralStoreForNZOK(true);
    EXPECT_EQ(Order(), (QList{Expiring, Older, Free, Consigned}));
    EXPECT_EQ(Automatically(99, true), (TTaken{{Expiring, 5}, {Older, 5}, {Free, 5}}));
    EXPECT_EQ(Line.GivenQuantity(), 15);
    Line.AutoDistributeQuantityFromLot(false, false, Older);
    EXPECT_EQ(TakenBy(Line), (TTaken{{Older, 5}}));

    General.SetUseSpecialSupplierForNZOKPrescr(true);
    Change("UPDATE SUPPLIER SET IS_SPECIAL = 'T'");
    EXPECT_TRUE(Order().isEmpty());
    Rp->SetIsSpecialPrescription(true);
    EXPECT_EQ(Order().size(), 4);
}

TEST_F(FundDistribution, WhatWasSoldMeanwhileComesFromTheSameStickerOrIsMissing)
{
    const int Own = NewLot(Medicine, {.Units = 5});
    NewLot(Medicine, {.Units = 5, .Sticker = "BB"});
    const int Alike = NewLot(Medicine, {.Units = 2});
    TNZOKDistribution Distribution(Line, 5);
    Distribution.Distribute();
    LeaveInLots(2, "ID = :ID", {{"ID", Own}});
    EXPECT_EQ(Distribution.ApplyToLine(false), 4);
    EXPECT_EQ(TakenBy(Line), (TTaken{{Own, 2}, {Alike, 2}}));
}

TEST_F(FundDistribution, ChangedStickersGoToTheirLotsWhereThatIsAllowed)
{
    Line.Article.SetHAS_STICKER(true);
    const int First = NewLot(Medicine, {.Units = 5});
    NewLot(Medicine, {.Units = 5});
    NewLot(Medicine, {.Units = 5, .Sticker = "aa"});
    TNZOKDistribution Distribution(Line, 15);
    Distribution.Distribute();
    Distribution.Lots[0].Sticker = "K 7";
    AppOptions->SetAllowPrescStickerChange(false);
    Distribution.SaveChangedStickers();
    EXPECT_EQ(LoadLot(First).Sticker, "AA");
    AppOptions->SetAllowPrescStickerChange(true);
    Distribution.SaveChangedStickers();
    Distribution.ApplyToLine(false);
    EXPECT_EQ(Line.StickersStr(), "\"K 7\",AA");
}

TEST_F(FundDistribution, GoodsOfOtherStoresMoveIntoTheFundsOnlyWhenAsked)
{
    General.SetUseGeneralStoreForNZOK(true);
    General.SetUseLastNZOKDelPriceForStoreTransfer(true);
    const int Fund = NewLot(Medicine, {.Units = 5, .SalePrice = 7});
    const int Free = NewLot(Medicine, {.Units = 10, .DeliveryType = 1});
    const int Consigned = NewLot(Medicine, {.Units = 10, .DeliveryType = 3});

    EXPECT_EQ(Distributed(10), (TTaken{{Fund, 5}, {Free, 5}}));
    EXPECT_EQ(Line.Deliveries()[1]->SalePrice, 7);
    EXPECT_EQ(Automatically(10, true, true), (TTaken{{Fund, 5}, {Free, 5}})) << "it holds that lot already";
    EXPECT_EQ(std::pair(Left(Free), Rp->GetNonNZOKDeliveryItemsList().size()), std::pair(10, qsizetype(1)));
    Line.ConvertGeneralStoreDeliveries();
    EXPECT_EQ(std::pair(Left(Free), Line.HasNonNZOKDeliveries()), std::pair(5, false));

    Automatically(12, true, true);
    EXPECT_EQ(std::tuple(Left(Free), Line.GivenQuantity(), Line.HasNonNZOKDeliveries()),
              std::tuple(3, 12, false));
    Distributed(20, true);
    EXPECT_EQ(std::tuple(Left(Free), Left(Consigned), Line.GivenQuantity(), Line.HasNonNZOKDeliveries()),
              std::tuple(0, 5, 20, false));
    Line.SetDefaultUnitSalePrice();
    Rp->Recalculate();
    Rp->Save();
    EXPECT_EQ(GetArticleQuantityLeft(Line.Article.ID(), dkNZOK), 0);
}

TEST_F(FundDistribution, TheDialogIsOfferedWholePacksOfWhatCannotBeDivided)
{
    int Offered = 0;
    const QScopedValueRollback Dialog(ExecuteDistributionDialog,
                                      {[&](TPrescriptionItem&, int Quantity) { return Offered = Quantity; }});
    Line.SetPrescribedQuantity(13);
    for (const auto& [Divisible, Stickers, ByStickers, Quantity] : {std::tuple{true, false, true, 13},
                                                                    {true, true, false, 13},
                                                                    {true, true, true, 10},
                                                                    {false, false, false, 10}}) {
        Line.Article.SetIS_DIVISIBLE(Divisible);
        Line.Article.SetHAS_STICKER(Stickers);
        General.SetPRESCR_QNT_DISTRIBUTE_TYPE(ByStickers ? 0 : 1);
        Line.ExecuteQuantityDistribution();
        EXPECT_EQ(Offered, Quantity);
    }
}

TEST_F(FundDistribution, TheLineOfAnArticleThatIsBeingCountedStays)
{
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Medicine}});
    Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = '2'");
    Answers.Click("OK");
    EXPECT_FALSE(Rp->DeleteItem(0));
    EXPECT_TRUE(Line.HasArticle());
}

using FundLists = TOwnMedicinesTest;

TEST_F(FundLists, AnswerForDiseasesAndFixes)
{
    Change("INSERT INTO DISEASE (ID, MKB, NAME, IS_ACTIVE) VALUES (90001, 'Q90.1', 'Първа', 'T')");
    Change("INSERT INTO DISEASE (ID, MKB, NAME, IS_ACTIVE) VALUES (90002, 'Q90.2', 'Втора', 'F')");
    EXPECT_EQ(GetDiseaseNameByMKB(" q90.1 ", N18Date()), "Първа");
    EXPECT_EQ(GetDiseaseNameByMKB("Q90.2", N18Date()) + GetDiseaseNameByMKB("' OR '1' = '1", N18Date()), "");

    Change("INSERT INTO NZOK_INACTIVE_DRUG_DISEASE (NZOK_CODE, MKB) VALUES ('ZB', 'I10')");
    EXPECT_TRUE(IsInactiveDrugDisease("ZB", "I10"));
    EXPECT_FALSE(IsInactiveDrugDisease("ZB", "I11"));

    const QDate Day(2020, 1, 16);
    for (const int Index : {0, 3})
        Change(
            "INSERT INTO NZOK_UPDATE_FIX (ID, UPDATE_DATE, FIX_INDEX, FILE_NAME) VALUES (:N + 9000, :D, :N, 'a.xml')",
            {{"N", Index}, {"D", Day}});
    EXPECT_TRUE(IsNZOKUpdateFixApplied("b.xml", 3, Day) && IsNZOKUpdateFixApplied("A.xml", 0, Day));
    EXPECT_FALSE(IsNZOKUpdateFixApplied("b.xml", 0, Day) ||
                 IsNZOKUpdateFixApplied("a.xml", 3, Day.addDays(1)));
}
