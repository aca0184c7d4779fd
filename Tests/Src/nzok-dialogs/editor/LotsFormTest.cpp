#include "Platform/grid/Grid.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Support/Keys.h"

#include <QTest>

namespace {

// Sixty units of a medicine are needed. A pack has thirty, and the two lots have 60 and 45 units.
class FundLots : public TOwnMedicinesTest {
protected:
    FundLots() { ConnectNZOKDialogs(); }

    bool Distribute(const std::vector<Qt::Key>& Keys, const std::function<void(TForm&)>& Finish)
    {
        Line.SetArticle(Medicine);
        Line.SetPrescribedQuantity(60);
        Answers.Do([&](TForm& Lots) {
            for (const Qt::Key Key : Keys)
                QTest::keyClick(Lots.focusWidget(), Key);
            Finish(Lots);
        });
        return Line.ExecuteQuantityDistribution();
    }
    static void Confirm(TForm& Lots) { Find<TAction>(Lots, "acOK")->Execute(); }

    const int Medicine = NewMedicine("10", "5", 30);
    const int First = NewLot(Medicine, {.Units = 60}),
              Second = NewLot(Medicine, {.Units = 45, .Sticker = "BB"});
    const std::unique_ptr<TPrescription> Prescription = NewPrescription();
    TPrescriptionItem& Line = Prescription->GetItem(0);
};

} // namespace

TEST_F(FundLots, KeysMovePacksAndUnitsAndNeverMoreThanWasAskedFor)
{
    using enum Qt::Key;
    const std::pair<std::vector<Qt::Key>, TTaken> Cases[] = {
        {{Key_Down, Key_Plus, Key_Insert}, {{First, 60}}},
        {{Key_Minus, Key_Down, Key_Equal}, {{First, 30}, {Second, 30}}},
        {{Key_Delete, Key_Delete, Key_Down, Key_Plus}, {{First, 58}, {Second, 2}}},
        {{Key_Down, Key_Return, Key_Up, Key_Plus}, {{First, 15}, {Second, 45}}},
    };
    for (const auto& [Keys, Taken] : Cases) {
        EXPECT_TRUE(Distribute(Keys, Confirm));
        EXPECT_EQ(TakenBy(Line), Taken);
    }

    SetFundData(Medicine, "IS_DIVISIBLE = 'F'");
    EXPECT_TRUE(Distribute({Key_Delete}, Confirm));
    EXPECT_EQ(TakenBy(Line), (TTaken{{First, 60}}));
}

TEST_F(FundLots, WhatIsLeftOverIsAskedAboutAndNothingIsRefused)
{
    EXPECT_TRUE(Distribute({Qt::Key_Down, Qt::Key_Return}, [&](TForm& Lots) {
        Answers.CloseWith(mrNo);
        Confirm(Lots);
    }));
    EXPECT_TRUE(Answers.Seen().last().contains("Има 0/15 неразпределена(и)"));
    EXPECT_EQ(Line.GivenQuantity(), 45);
    EXPECT_EQ(Line.PrescribedQuantity(), 60);

    EXPECT_FALSE(Distribute({Qt::Key_Minus, Qt::Key_Minus}, [&](TForm& Lots) {
        Answers.CloseWith(mrOk);
        Confirm(Lots);
        Lots.CloseWith(mrCancel);
    }));
    EXPECT_TRUE(Answers.Seen().last().contains("трябва да е по-голямо от 0"));
}

TEST_F(FundLots, AScanIsNeitherAQuantityNorASticker)
{
    AppOptions->SetAllowPrescStickerChange(true);
    for (const char* Column : {"GIVEN_QUANTITY", "STICKER"}) {
        EXPECT_TRUE(Distribute({Qt::Key_Delete}, [&](TForm& Lots) {
            Find<TGrid>(Lots, "dgrSticker")->SetCurrentField(Column);
            Answers.Click("OK");
            ScanAt(Lots, "010380000000002810LOT-7-B");
            EXPECT_TRUE(Answers.Seen().last().contains("10LOT-7-B\" не е въведен"));
            Answers.CloseWith(mrNo);
            Confirm(Lots);
        }));
        EXPECT_EQ(TakenBy(Line), (TTaken{{First, 59}})) << Column;
    }
    EXPECT_EQ(There(QString("SELECT STICKER FROM DELIVERY_ITEM WHERE ID = %1").arg(Second)), "BB");
}

TEST_F(FundLots, AChangedStickerIsStoredUnlessTheLotIsOldAndTheStickerIsNone)
{
    AppOptions->SetAllowPrescStickerChange(true);
    Change("UPDATE DELIVERY SET INVOICE_DATE = '2009-03-01' WHERE DEL_TYPE_ID = 2");
    EXPECT_TRUE(Distribute({}, [&](TForm& Lots) {
        TDataSet& Rows = *Find<TGrid>(Lots, "dgrSticker")->DataSet();
        Rows.Edit();
        Rows["STICKER"] = "00";
        EXPECT_REFUSAL(Rows.Post(), "Въведете валиден стикер на стоката");
        Rows["STICKER"] = "CC";
        Rows.Post();
        EXPECT_EQ(Find<TGrid>(Lots, "lvSold")->DataSet()->Field("STICKER").AsString(), "CC");
        Confirm(Lots);
    }));
    EXPECT_EQ(There(QString("SELECT STICKER FROM DELIVERY_ITEM WHERE ID = %1").arg(First)), "CC");
    EXPECT_EQ(TakenBy(Line), (TTaken{{First, 60}}));
}
