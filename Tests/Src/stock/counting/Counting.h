#pragma once

#include "Src/core/database/StockLedger.h"
#include "Src/core/Inventorisation.h"
#include "Src/stock/counting/ArticleCount.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/stock/Shelves.h"
#include "Tests/Support/Windows.h"

// Two articles of the sample have no stock, so that tests count only what they have delivered.
class TCountingTest : public TShelvesTest {
protected:
    TCountingTest()
    {
        EmptyShelf(Tablets);
        EmptyShelf(Syrup);
    }
    ~TCountingTest() override { Inventorisation = {}; }

    static TCountedLots& Parcel(TArticleCount& Count, const QString& ParcelNo)
    {
        for (TCountedLots& Row : Count.Lots)
            if (Row.ParcelNo == ParcelNo)
                return Row;
        throw EError("No parcel " + ParcelNo);
    }

    // Makes a credit note for the lot's last sale.
    static void TakeBack(int LotID, int Quantity)
    {
        ChangeDatabase({lkStock}, [&] {
            const TParams Note{{"ID", NextID("SALE_COR_ID")}, {"LOT", LotID}};
            ExecSQL(R"(INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_DATE)
                       SELECT :ID, MAX(SALE_ID), :AT_TIME FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT)",
                    Note + TParams{{"AT_TIME", N18Now()}});
            ExecSQL(R"(INSERT INTO SALE_COR_ITEM (ID, SALE_COR_ID, SALE_ITEM_ID, DELTA_QUANTITY)
                       SELECT NEXT VALUE FOR SALE_COR_ITEM_ID, :ID, MAX(ID), :N
                       FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT)",
                    Note + TParams{{"N", -Quantity}});
            EXPECT_TRUE(TakeQuantity(LotID, -Quantity));
        });
    }

    static void TypeFound(QWidget& Editor, const QString& ParcelNo, const QString& Found)
    {
        TDataSet& Lots = GridRows(Editor, "dgrLots");
        ASSERT_TRUE(Lots.Locate("PARCEL_NO", ParcelNo));
        Lots.Edit();
        Lots["QUANTITY_FOUND_VIS"] = Found;
    }

    static void Scan(QWidget& Window, const QString& Field, const QString& Text)
    {
        auto* Edit = Find<QLineEdit>(Window, Field);
        Edit->setText(Text);
        QTest::keyClick(Edit, Qt::Key_Return);
    }

    static std::string Joined(const QString& Sql)
    {
        return FillStringsFromQuery(Sql, "TEXT").join(' ').toStdString();
    }

    static int LastProtocol()
    {
        return GetQueryValue("SELECT MAX(ID) FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2").toInt();
    }
    static std::string Differences()
    {
        return Joined(
            QString("SELECT QUANTITY TEXT FROM INV_COR_ITEM WHERE INV_COR_ID = %1 ORDER BY DELIVERY_ITEM_ID")
                .arg(LastProtocol()));
    }

    bool Told(const QString& Words) const { return Answers.Seen().join('\n').contains(Words); }
};
