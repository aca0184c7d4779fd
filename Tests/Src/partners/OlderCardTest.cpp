#include "Library/exchange/SizedPacking.h"
#include "Platform/values/CodePages.h"
#include "Src/partners/older-card/OlderProducts.h"
#include "Src/partners/older-card/OlderServer.h"
#include "Src/partners/Partners.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QBuffer>
#include <QDateTimeEdit>
#include <QTcpServer>
#include <QTcpSocket>
#include <QtEndian>
#include <QThread>

#include <gmock/gmock-matchers.h>

namespace {

// A simulated server of the programme. It takes one command in each connection.
class TOlderServerPeer {
public:
    TOlderServerPeer()
        : FThread(QThread::create([this] {
              QTcpServer Server;
              Server.listen(QHostAddress::LocalHost);
              Port = Server.serverPort();
              while (!IsStopped)
                  if (Server.hasPendingConnections() || Server.waitForNewConnection(20)) {
                      const std::unique_ptr<QTcpSocket> Socket(Server.nextPendingConnection());
                      Serve(*Socket);
                  }
          }))
    {
        FThread->start();
        while (Port == 0)
            QThread::msleep(1);
    }
    ~TOlderServerPeer()
    {
        IsStopped = true;
        FThread->wait();
    }

    std::atomic<int> Port = 0;
    bool KnowsPharmacy = true, AcceptsReports = true;
    QStringList Commands;
    QString Trouble;     // the answer to a question about reports
    QVariantHash Report; // the last report
    QMap<QString, QString> Lists{
        {"Nom",
         "<ROW> <ProductCode>3809990000017</ProductCode> <ProductDescription>Тервадол</ProductDescription> "
         "<Discount>12.5</Discount> <StartDate>01.02.2026</StartDate></ROW>\r\n<ROW> <ProductCode>P-2</ProductCode></ROW>"},
        {"Blocked", ""},
        {"QuantityLimits", "<ROW> <ProductCode>P-2</ProductCode> <PackQuantity>3</PackQuantity></ROW>"}};

private:
    void Serve(QTcpSocket& Socket)
    {
        const auto Read = [&](qint64 Size) {
            while (Socket.bytesAvailable() < Size && Socket.waitForReadyRead(1000)) {
            }
            return Socket.read(Size);
        };
        const TComponent Command =
            OlderProgrammeProtocol().Read(Read(qFromBigEndian<quint32>(Read(4).constData())));
        const QString Operation = Command.Class.mid(7).chopped(7);
        Commands += Operation;
        if (Operation == "SendReport")
            Report = Command.Values;
        const QDateTime Now = QDateTime::currentDateTime();
        const QMap<QString, QVariantHash> Answers{
            {"UpdateNomConfirm", {{"ConfirmAccepted", true}}},
            {"ReportPeriodCheck",
             {{"MustSendReport", Trouble.isEmpty()},
              {"StartDate", Now.addDays(-30)},
              {"EndDate", Now},
              {"ErrorMessage", Trouble}}},
            {"SendReport", {{"ReportAccepted", AcceptsReports}, {"ReportServerDate", Now}}}};
        TComponent Reply{"TPfizer" + Operation + "Result", Answers[Operation]};
        QBuffer Block;
        Block.open(QIODevice::ReadWrite);
        StringsToCompressedStream(Block, {QString("CustomerAuthorized=%1").arg(KnowsPharmacy)});
        Reply.Values["CustomerInfo"] = Block.data();
        Reply.Values["PrivateProperties"] = Block.data().size();
        if (Operation.startsWith("Get")) {
            QByteArray Text = ToWin1251(Lists[Operation.mid(3).chopped(4)]);
            QBuffer Source(&Text), Packed;
            Source.open(QIODevice::ReadOnly);
            Packed.open(QIODevice::WriteOnly);
            CompressStreamSized(Source, Packed);
            Reply.Values["Data"] = Packed.data();
        }
        const QByteArray Bytes = OlderProgrammeProtocol().Write(Reply);
        QByteArray Head(4, '\0');
        qToBigEndian(quint32(Bytes.size()), Head.data());
        Socket.write(Head + Bytes);
        while (Socket.bytesToWrite() > 0 && Socket.waitForBytesWritten(1000)) {
        }
        Socket.waitForDisconnected(1000);
    }

    std::atomic<bool> IsStopped = false;
    const std::unique_ptr<QThread> FThread;
};

class OlderCard : public TOpenPharmacyTest {
protected:
    OlderCard()
    {
        General.SetPfizerServerAddress("127.0.0.1");
        General.SetPfizerPharmacyCode("17");
        TOlderProgrammeServer::Port = Server.Port;
        Change("DELETE FROM PFIZER_NOM");
    }

    TOlderServerPeer Server;
};

} // namespace

TEST_F(OlderCard, TheListsComeWholeAfterTheReport)
{
    Answers.CloseWith(mrOk);
    Answers.CloseWith(mrOk);
    UpdateOlderProducts(false);
    EXPECT_THAT(Answers.Last(), testing::AllOf(testing::HasSubstr("Съществува 1 стока"),
                                               testing::HasSubstr("връзката от меню Настройки")));
    EXPECT_EQ(Server.Commands, (QStringList{"ServerLogin", "ReportPeriodCheck", "SendReport", "GetNomData",
                                            "GetBlockedData", "GetQuantityLimitsData", "UpdateNomConfirm"}));
    EXPECT_EQ(There("SELECT DISCOUNT FROM PFIZER_NOM WHERE PRODUCT_DESCRIPTION = 'Тервадол'"), 12.5);
    EXPECT_EQ(There("SELECT AARTICLE_ID FROM SP_VIEW_PFIZER_NOM WHERE PRODUCT_CODE = '3809990000017'"), 1);
    EXPECT_EQ(There("SELECT PACK_QUANTITY_LEFT FROM PFIZER_LIMIT"), 3);

    const auto ExpectRefused = [&](const char* Why) {
        Answers.CloseWith(mrOk);
        try {
            UpdateOlderProducts(true);
            ADD_FAILURE() << Why;
        } catch (const EError& Error) {
            EXPECT_THAT(Error.Message().toStdString(), testing::HasSubstr(Why));
        }
        EXPECT_EQ(RowsOf("PFIZER_NOM"), 2);
    };
    Server.Lists["Nom"].clear();
    ExpectRefused("не върна стоки");
    Server.AcceptsReports = false;
    ExpectRefused("Грешка при приемане на репорта!");
    Server.Trouble = "Базата е заета";
    ExpectRefused("Базата е заета");
    Server.KnowsPharmacy = false;
    ExpectRefused("Непозната аптека");
}

// The expected bytes are written out here, since the simulated server above would follow any order of ours.
TEST_F(OlderCard, ACommandGoesOutInTheServersOrder)
{
    const QDateTime Day(QDate(1900, 1, 1), QTime(0, 0)); // day 2 of the server's calendar
    const QByteArray Two = QByteArray::fromHex("0500000000000000800040");
    const auto Named = [](const QByteArray& Name) { return char(Name.size()) + Name; };
    const auto Block = [](char Byte) { return QByteArray::fromHex("0a01000000") + Byte; };
    EXPECT_EQ(OlderProgrammeProtocol().Write({"TPfizerSendReportCommand",
                                              {{"StartDate", Day},
                                               {"EndDate", Day},
                                               {"CustomerInfo", QByteArray("c")},
                                               {"PrivateProperties", 1},
                                               {"Data", QByteArray("d")}}}),
              "TPF0" + Named("TPfizerSendReportCommand") + '\0' + Named("PacketSize") +
                  QByteArray::fromHex("0200") + Named("StartDate") + Two + Named("EndDate") + Two +
                  Named("CustomerInfo") + Block('c') + Named("PrivateProperties") +
                  QByteArray::fromHex("0201") + Named("Data") + Block('d') + QByteArray(2, '\0'));
}

TEST_F(OlderCard, TheReportTellsWhatWasSoldWithTheCardInWholeDays)
{
    const QString Item = There(R"(SELECT MAX(I.ID)
                                  FROM SALE_ITEM I
                                  INNER JOIN SALE S ON S.ID = I.SALE_ID
                                  INNER JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                                  WHERE I.GIVEN_QUANTITY = M.FACTOR)")
                             .toString();
    const QString Sale = There("SELECT SALE_ID FROM SALE_ITEM WHERE ID = " + Item).toString();
    const TParams Row{{"SALE", Sale}, {"ITEM", Item}};
    Change("UPDATE SALE_ITEM SET UNIT_SALE_PRICE = 12.5 WHERE ID = :ITEM", {{"ITEM", Item}});
    Change("UPDATE SALE SET SALE_DATE = '2026-11-30 23:40' WHERE ID = :SALE", {{"SALE", Sale}});
    Change("INSERT INTO PFIZER_SALE (ID, CARD_NUMBER) VALUES (:SALE, '555')", {{"SALE", Sale}});
    Change(R"(INSERT INTO PFIZER_SALE_ITEM (ID, SALE_ID, PRODUCT_CODE, DISCOUNT, DISCOUNT_SUM)
              VALUES (:ITEM, :SALE, 'P-1', 10, 1.25))",
           Row);
    const QDate First(2026, 11, 1), Last(2026, 11, 30);
    EXPECT_EQ(OlderDiscounts(First, Last), Currency(1.25));

    const std::unique_ptr<TForm> Products(NewOlderPfizerProductsForm());
    Answers.Do([&](TForm& Period) {
        Find<QDateTimeEdit>(Period, "dtpStartDate")->setDate(First);
        Find<QDateTimeEdit>(Period, "dtpEndDate")->setDate(Last);
        Period.CloseWith(mrOk);
    });
    Answers.CloseWith(mrOk);
    RunAction(*Products, "acSendReport");
    EXPECT_EQ(Server.Report["StartDate"].toDateTime(), First.startOfDay());
    EXPECT_EQ(Server.Report["EndDate"].toDateTime().date(), Last);
    QByteArray Packed = Server.Report["Data"].toByteArray();
    QBuffer Source(&Packed), Text;
    Source.open(QIODevice::ReadOnly);
    Text.open(QIODevice::WriteOnly);
    DecompressStreamSized(Source, Text);
    EXPECT_THAT(FromWin1251(Text.data()).toStdString(),
                testing::StartsWith(("<?xml version=1.0 encoding=win1251>\r\n<Document>\r\n<ROW> <SALEID>" +
                                     Sale + "</SALEID> <SALEITEMID>" + Item + "</SALEITEMID> <DOCUMENTNO>")
                                        .toStdString()));
    EXPECT_THAT(
        FromWin1251(Text.data()).toStdString(),
        testing::HasSubstr("<CARDNUMBER>555</CARDNUMBER> <SHIFTNUMBER>1</SHIFTNUMBER> "
                           "<PRODUCTCODE>P-1</PRODUCTCODE> <QUANTITY>1</QUANTITY> <AMOUNT>11.25</AMOUNT> "
                           "<DISCOUNTPERCENT>10</DISCOUNTPERCENT> <DISCOUNT>1.25</DISCOUNT> "
                           "<SKUPRICE>12.5</SKUPRICE>"));
}

TEST_F(OlderCard, AProductsCodeMovesToTheArticleThatItIs)
{
    Change("INSERT INTO PFIZER_NOM (PRODUCT_CODE, PRODUCT_DESCRIPTION) VALUES ('3809990000017', 'Тервадол')");
    Answers.Click("No", "баркод2 да бъде заместен");
    Change("UPDATE ARTICLE SET BARCODE2 = '1' WHERE ID = 2");
    EXPECT_FALSE(LinkOlderProduct("3809990000017", 2));
    Answers.Click("Yes");
    EXPECT_TRUE(LinkOlderProduct("3809990000017", 2));
    EXPECT_EQ(There("SELECT AARTICLE_ID FROM SP_VIEW_PFIZER_NOM"), 2);
    EXPECT_EQ(There("SELECT COALESCE(BARCODE1, '') FROM ARTICLE WHERE ID = 1"), "");

    // A barcode stored with a blank is sent as another code. The second barcode isn't sent instead.
    Change("UPDATE ARTICLE SET BARCODE1 = ' 17', BARCODE2 = '777' WHERE ID = 1");
    Change("UPDATE ARTICLE SET BARCODE1 = '2', BARCODE2 = '' WHERE ID = 2");
    General.WorkingMode.SetUseVirelan(true);
    EXPECT_REFUSAL(LinkOlderProduct(" 17", 2), "Съществува друга позиция с продуктовия");
    General.WorkingMode.SetUseVirelan(false);
    EXPECT_EQ(There("SELECT BARCODE2 FROM ARTICLE WHERE ID = 2"), "");
    EXPECT_TRUE(LinkOlderProduct(" 17", 2));
    EXPECT_EQ(There("SELECT BARCODE2 FROM ARTICLE WHERE ID = 1"), "777");
    EXPECT_EQ(There("SELECT BARCODE2 FROM ARTICLE WHERE ID = 2"), "17");
}
