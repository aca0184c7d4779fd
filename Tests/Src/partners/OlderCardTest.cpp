#include "Platform/values/CodePages.h"
#include "Src/partners/older-card/OlderProducts.h"
#include "Src/partners/older-card/OlderServer.h"
#include "Src/WS/WSLib/SizedPacking.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QBuffer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QtEndian>
#include <QThread>

#include <gmock/gmock-matchers.h>

namespace {

// The programme's server: one command in each connection.
class TOlderServerPeer {
public:
    TOlderServerPeer()
        : FThread(QThread::create([this] {
              QTcpServer Server;
              Server.listen(QHostAddress::LocalHost);
              Port = Server.serverPort();
              while (!IsStopped)
                  if (Server.waitForNewConnection(20)) {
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
        const QDateTime Now = QDateTime::currentDateTime();
        const QMap<QString, QVariantHash> Answers{
            {"UpdateNomConfirm", {{"ConfirmAccepted", true}}},
            {"ReportPeriodCheck",
             {{"MustSendReport", true}, {"StartDate", Now.addDays(-30)}, {"EndDate", Now}}},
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
        TOlderProgrammeServer::Port = Server.Port;
        Change("DELETE FROM PFIZER_NOM");
    }

    TOlderServerPeer Server;
};

} // namespace

TEST_F(OlderCard, TheListsComeWholeAfterTheReport)
{
    UpdateOlderProducts();
    EXPECT_EQ(Server.Commands, (QStringList{"ServerLogin", "ReportPeriodCheck", "SendReport", "GetNomData",
                                            "GetBlockedData", "GetQuantityLimitsData", "UpdateNomConfirm"}));
    EXPECT_EQ(There("SELECT DISCOUNT FROM PFIZER_NOM WHERE PRODUCT_DESCRIPTION = 'Тервадол'"), 12.5);
    EXPECT_EQ(There("SELECT AARTICLE_ID FROM SP_VIEW_PFIZER_NOM WHERE PRODUCT_CODE = '3809990000017'"), 1);
    EXPECT_EQ(There("SELECT PACK_QUANTITY_LEFT FROM PFIZER_LIMIT"), 3);

    const auto ExpectRefused = [&](const char* Why) {
        try {
            UpdateOlderProducts();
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
    Server.KnowsPharmacy = false;
    ExpectRefused("Непозната аптека");
}

TEST_F(OlderCard, AProductsCodeMovesToTheArticleThatItIs)
{
    Change("INSERT INTO PFIZER_NOM (PRODUCT_CODE, PRODUCT_DESCRIPTION) VALUES ('3809990000017', 'Тервадол')");
    Answers.Click("No");
    Change("UPDATE ARTICLE SET BARCODE2 = '1' WHERE ID = 2");
    EXPECT_FALSE(LinkOlderProduct("3809990000017", 2));
    Answers.Click("Yes");
    EXPECT_TRUE(LinkOlderProduct("3809990000017", 2));
    EXPECT_EQ(There("SELECT AARTICLE_ID FROM SP_VIEW_PFIZER_NOM"), 2);
    EXPECT_EQ(There("SELECT COALESCE(BARCODE1, '') FROM ARTICLE WHERE ID = 1"), "");
}
