#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Src/verification/packs/SalePackList.h"
#include "Tests/Src/verification/Packs.h"

using LinePacks = TPacksTest;

TEST_F(LinePacks, StatusFollowsTheWorstPack)
{
    const std::pair<QList<TCheckedState>, TBarcodesStatus> Cases[] = {
        {{}, bsWaiting},
        {{csPassed, csPassed}, bsPassed},
        {{csPassed, csNoResult}, bsWaiting},
        {{csPassed, csFailed}, bsFailed},
        {{csNoResult, csFailed}, bsFailedAndWaiting}};
    for (const auto& [States, Status] : Cases) {
        Line.Clear();
        for (const TCheckedState State : States)
            Line.AddPack({.CheckedState = State, .PackID = Line.ItemsCount()});
        EXPECT_EQ(Line.GetBarcodesStatus(), Status);
    }
}

TEST_F(LinePacks, ThoseOfADeliveryTravelThroughRollbackStreamSaveAndReload)
{
    const int Lot = GetMaxValue("ID", "DELIVERY_ITEM");
    TEMVSDeliveryItemInfo Packs, Recovered, Loaded;
    for (const char* Serial : {"A", "B", "A"})
        ScanEMVSPack(Packs, SamplePackCode(Serial), false);
    EXPECT_THROW(ChangeDatabase({}, [&] { Packs.SaveToDB(Lot), throw EAbort(); }), EAbort);

    QBuffer Stream;
    Stream.open(QIODevice::ReadWrite);
    {
        TDVBinWriter Writer(&Stream);
        Packs.WriteToStream(Writer);
    }
    Stream.seek(0);
    TDVBinReader Reader(&Stream);
    Recovered.ReadFromStream(Reader);
    ChangeDatabase({}, [&] { Recovered.SaveToDB(Lot), Recovered.SaveToDB(Lot); });
    Loaded.LoadFromDB(Lot);
    EXPECT_EQ(Loaded.ItemsCount(), 2);
    EXPECT_TRUE(Loaded == Recovered);
    EXPECT_EQ(RowsOf("EMVS_PACK_OPERATION WHERE EMVS_COMMAND_TYPE_ID = 1"), 2);

    Loaded.Clear();
    ChangeDatabase({}, [&] { Loaded.SaveToDB(Lot); });
    EXPECT_EQ(RowsOf("EMVS_DELIVERY_ITEM_INFO"), 0);
}

TEST_F(LinePacks, OneThatWaitedAndWasThenSuppliedIsNotSentAgain)
{
    SaveOfflineScans({"A"});
    ExpectMessage("отпусната");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
    SendEMVSPendingPacks(pdSale, SaleID);
    EXPECT_EQ(StoredStates(), QList<int>{csPassed});
}

TEST_F(LinePacks, TheFundsListDividesASaleAmongPacksAndLots)
{
    // The sale has 10 tablets of one lot and 20 of another. A pack has ten.
    Change("UPDATE SALE SET SALE_TYPE_ID = 2, SALE_DATE = '2020-03-01 12:00' WHERE ID = :ID",
           {{"ID", SaleID}});
    const int Article =
        GetQueryValue("SELECT ARTICLE_ID FROM SALE_ITEM WHERE ID = :ID", {{"ID", LineID}}).toInt();
    const QList<TSoldPack> Lots{{-1, {}, {}, "OTHER", {}, {}, 20}, {-1, {}, {}, "l7A-1", {}, {}, 10}};
    const auto List = [&] {
        ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
        const TScannedPacks Packs(DM->MainTransaction, {2020, 3, 1}, {2020, 3, 1});
        QStringList Rows;
        for (const TSoldPack& Row : Packs.Divide(SaleID, Article, 10, Lots))
            Rows << QString("%1 %2 %3").arg(Row.SerialNumber, Row.BatchID).arg(Row.GivenQuantity);
        return Rows.join(", ").toStdString();
    };
    ScanEMVSPack(Line, "01" + SampleProductCode + "1729123110STRANGE·21First", false);
    ScanEMVSPack(Line, SamplePackCode("Second"), false);
    General.SetNHIF2019XMLExportEMVSData(true);
    EXPECT_EQ(List(), "First STRANGE 10, Second L7a-1 10,  OTHER 10");

    ScanEMVSPack(Line, SamplePackCode("Third"), false);
    ScanEMVSPack(Line, SamplePackCode("TooMany"), false);
    General.SetNHIF2019XMLExportEMVSData(false);
    EXPECT_EQ(List(), " STRANGE 10,  L7a-1 20");
}
