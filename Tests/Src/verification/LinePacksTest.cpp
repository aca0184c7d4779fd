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
    const auto List = [&](int Article) {
        Line.SaveToDB(LineID);
        QStringList Rows;
        for (const TSoldPack& Row : BuildSaleEMVSPackList(SaleID, Article))
            Rows << QString("%1 %2 %3").arg(Row.SerialNumber, Row.BatchID).arg(Row.GivenQuantity);
        return Rows.join(", ").toStdString();
    };
    // For a moment the sale is 10 tablets of one lot and 20 of another, ten to the pack.
    const auto Try = [&] {
        const QVariantList Lots =
            GetQueryValue(R"(SELECT FIRST 1 A.ARTICLEID, A.ID, B.ID, A.PARCEL_ID, B.PARCEL_ID
                                                   FROM DELIVERY_ITEM A
                                                   JOIN DELIVERY_ITEM B ON B.ARTICLEID = A.ARTICLEID
                                                   WHERE B.PARCEL_ID <> A.PARCEL_ID)")
                .toList();
        const int Article = Lots[0].toInt();
        ExecSQL("UPDATE MEASURE SET FACTOR = 10 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                {{"ID", Article}});
        for (const int At : {0, 1}) {
            ExecSQL(R"(UPDATE SALE_ITEM
                       SET SALE_ID = :SALE, ARTICLE_ID = :ARTICLE, DELIVERY_ITEM_ID = :LOT, GIVEN_QUANTITY = :GIVEN
                       WHERE ID = :ID)",
                    {{"SALE", SaleID},
                     {"ARTICLE", Article},
                     {"LOT", Lots[1 + At]},
                     {"GIVEN", 10 + 10 * At},
                     {"ID", LineID - At}});
            ExecSQL("UPDATE PARCEL SET PARCEL_NO = :NO WHERE ID = :ID",
                    {{"NO", At ? "OTHER" : "l7A-1"}, {"ID", Lots[3 + At]}});
        }
        ScanEMVSPack(Line, "01" + SampleProductCode + "1729123110STRANGE·21First", false);
        ScanEMVSPack(Line, SamplePackCode("Second"), false);
        General.SetNHIF2019XMLExportEMVSData(true);
        EXPECT_EQ(List(Article), "First STRANGE 10, Second L7a-1 10,  OTHER 10");

        ScanEMVSPack(Line, SamplePackCode("Third"), false);
        ScanEMVSPack(Line, SamplePackCode("TooMany"), false);
        General.SetNHIF2019XMLExportEMVSData(false);
        EXPECT_EQ(List(Article), " STRANGE 10,  L7a-1 20");
        throw EAbort();
    };
    EXPECT_THROW(ChangeDatabase({}, Try), EAbort);
}
