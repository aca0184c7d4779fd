#pragma once

#include "Src/verification/PackScanning.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>

#include <QLabel>
#include <QTest>

// A pharmacy with a gateway, and a stored sale. The packs belong to its first line.
class TPacksTest : public TOpenPharmacyTest {
protected:
    static QString MessageOf(TForm& Form) { return Find<QLabel>(Form, "lblMessage")->text(); }

    // Waits until the work of a bulk window has ended.
    static void AwaitEnd(TForm& Form)
    {
        TAction* Close = Find<TAction>(Form, "acClose");
        ASSERT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
    }

    // Expects this text in the next window when its work has ended, and closes it.
    void ExpectMessage(const QString& Part)
    {
        Answers.Do([Part](TForm& Form) {
            AwaitEnd(Form);
            EXPECT_THAT(MessageOf(Form).toStdString(), testing::HasSubstr(Part.toStdString()));
            RunAction(Form, "acClose");
        });
    }

    void SaveOfflineScans(const QStringList& Serials)
    {
        for (const QString& Serial : Serials)
            ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode(Serial), false));
        ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
    }

    QList<int> StoredStates()
    {
        Line.LoadFromDB(LineID);
        QList<int> States;
        for (const TEMVSPackInfo& Pack : Line.Packs())
            States << Pack.CheckedState;
        return States;
    }

    TTestGateway Gateway;
    TEMVSSaleItemInfo Line;
    const int LineID = GetMaxValue("ID", "SALE_ITEM");
    const int SaleID =
        GetQueryValue("SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID", {{"ID", LineID}}).toInt();
};
