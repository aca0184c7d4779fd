#include "Src/fiscal/devices/DatecsFiscalPrinterUtils.h"
#include "Src/fiscal/wire/FiscalFrame.h"
#include "Tests/Peers/desk/Wire.h"

#include <gmock/gmock-matchers.h>

#include <random>

namespace {

constexpr char Syn = 0x16;

struct TFramedFamily {
    const char* Name;
    TFiscalDeviceType Type;
};

constexpr TFramedFamily Framed[] = {{"datecs", dtDatecs},
                                    {"datecs-keypad", dtDatecs},
                                    {"eltrade", dtEltrade},
                                    {"daisy", dtDaisy},
                                    {"datecs-x", dtDatecsX}};

} // namespace

TEST(Exchange, EndsInTimeWhateverAFramedDeviceDoes)
{
    using TSpoil = QByteArray (*)(TWire & Wire, const QByteArray& Reply, int Send);
    const struct {
        const char* Title;
        TSpoil Spoil;
        const char* ErrorText; // null: the command succeeds
        int Sends;
    } Cases[] = {
        {"silent", [](TWire&, const QByteArray&, int) { return QByteArray(); },
         "Грешка при получаването на данни от фиск. устройство!", 1},
        {"refuses the frame", [](TWire&, const QByteArray&, int) { return QByteArray("\x15"); },
         "Невалиден формат на командата към фиск. устройство! (NAK)", 1},
        {"busy, then done",
         [](TWire& Wire, const QByteArray& Reply, int) {
             for (int Pause = 0; Pause < 50; ++Pause)
                 Wire.Deliver(QByteArray(1, Syn), Pause * 60);
             Wire.Deliver(Reply, 3000);
             return QByteArray();
         },
         nullptr, 1},
        {"busy for ever",
         [](TWire& Wire, const QByteArray&, int) {
             for (int Pause = 0; Pause < 120; ++Pause)
                 Wire.Deliver(QByteArray(1, Syn), Pause * 60);
             return QByteArray();
         },
         "Твърде дълго време за обработка на данните от фиск. устройство! (SYN)", 6},
        {"stops in the middle", [](TWire&, const QByteArray& Reply, int) { return Reply.left(9); },
         "Невалиден формат на отговора от фиск. устройство! (0)", 11},
        {"one reply lost in noise",
         [](TWire&, const QByteArray& Reply, int Send) {
             return Send == 1 ? Reply.left(7) + '\x7F' + Reply.mid(8) : Reply;
         },
         nullptr, 2},
        {"strays before the reply", [](TWire&, const QByteArray& Reply, int) { return "\x15\x16" + Reply; },
         nullptr, 1},
        {"sends for ever", [](TWire&, const QByteArray&, int) { return QByteArray(100'000, 'x'); },
         "Невалиден формат на отговора от фиск. устройство! (0)", 11},
    };
    for (const TFramedFamily& Family : Framed) {
        for (const auto& Case : Cases) {
            SCOPED_TRACE(std::string(Family.Name) + ": " + Case.Title);
            TWire Wire(Family.Name, Family.Type);
            Wire.Device->Till.Open(TTill::Sale, {});
            Wire.Spoil = [&](const QByteArray& Reply) {
                return Case.Spoil(Wire, Reply, static_cast<int>(Wire.Sent.size()));
            };
            const TFiscalResult Result =
                Wire.Printer.RegisterSale({.Text1 = "Аспирин", .Price = Currency(2)});
            EXPECT_EQ(Result.Done, Case.ErrorText == nullptr) << Result.ErrorText.toStdString();
            EXPECT_EQ(Result.ErrorText, Case.ErrorText ? Case.ErrorText : "");
            EXPECT_EQ(Wire.Sent.size(), Case.Sends);
            EXPECT_EQ(Wire.Sent.count(Wire.Sent[0]), Case.Sends) << "sent again under another number";
            EXPECT_EQ(Wire.Device->Till.Items(), 1) << "executed twice";
            EXPECT_LT(Wire.Time, 120'000);
        }
    }
}

// Every run of the program begins with the same frame number, but the device must not take its first frame
// for a repeated one.
TEST(Exchange, IsNoRepetitionOfTheRunBefore)
{
    TWire Wire("datecs", dtDatecs);
    TServiceSums Sums;
    for (int Run = 0; Run < 2; ++Run)
        EXPECT_TRUE(TDatecsFiscalPrinter().ServiceCashInOut(Currency(10), Sums));
    EXPECT_EQ(Wire.Device->Till.Cash(), Currency(20));
}

TEST(Exchange, PassesOverLateRepliesAndThoseOfOtherCommands)
{
    for (const TFramedFamily& Family : Framed) {
        SCOPED_TRACE(Family.Name);
        TWire Wire(Family.Name, Family.Type);
        Wire.Device->Till.Open(TTill::Sale, {});
        const TFiscalSaleLine Line{.Text1 = "Аспирин", .Price = Currency(2)};
        QByteArray Late;
        Wire.Spoil = [&](const QByteArray& Reply) { return Late = Reply, QByteArray(); };
        EXPECT_FALSE(Wire.Printer.RegisterSale(Line));

        // The lost reply arrives late: first together with the next one, then instead of it.
        Wire.Spoil = [&](const QByteArray& Reply) { return Late + Reply; };
        EXPECT_TRUE(Wire.Printer.PrintFiscalText("Здраве"));
        Wire.Spoil = [&](const QByteArray&) { return Late; };
        EXPECT_FALSE(Wire.Printer.PrintFiscalText("Здраве"));

        // A device that takes a frame for the one before repeats its old reply. Then a query is sent anew.
        bool IsFirst = true;
        Wire.Spoil = [&](const QByteArray& Reply) {
            const bool IsX = Family.Type == dtDatecsX;
            const char Seq = Wire.Sent.last()[IsX ? 5 : 2];
            const QByteArray Old =
                MakeSimulatedDevice(Family.Name)->Receive(TFiscalFrame(IsX ? 4 : 1).Build(Seq, 62, {}));
            return std::exchange(IsFirst, false) ? Old : Reply;
        };
        const qsizetype Before = Wire.Sent.size();
        TDiagnosticInfo Info;
        EXPECT_TRUE(Wire.Printer.ReadDiagnosticInfo(false, Info));
        EXPECT_EQ(Info.SerialNumber, "DT000001");
        EXPECT_EQ(Wire.Sent.size() - Before, 2);
        IsFirst = true;
        EXPECT_FALSE(Wire.Printer.PrintFiscalText("Здраве"));
    }
}

TEST(Exchange, NeverTellsAClosedReceiptAsNotPrinted)
{
    for (const TFramedFamily& Family :
         {Framed[0], Framed[1], Framed[2], Framed[3], Framed[4], TFramedFamily{"tremol", dtTremol}}) {
        SCOPED_TRACE(Family.Name);
        TWire Wire(Family.Name, Family.Type);
        TTill& Till = Wire.Device->Till;
        TReceiptNumbers Numbers;
        const auto Prepare = [&] {
            Till.Open(TTill::Sale, {});
            Till.Sell("Аспирин", "Б", 2, 1);
            Till.Pay("P", {});
        };
        // The receipt must be taken for closed even when the device warns of something else, or when its
        // answer is lost. While it prints, it doesn't answer for some time.
        for (const bool Complains : {false, true}) {
            for (const int LostAnswers : {0, Family.Type == dtTremol ? 1 : 4}) {
                Prepare();
                Wire.Device->IsJournalEnding = Complains;
                int Lost = LostAnswers;
                Wire.Spoil = [&](const QByteArray& Reply) {
                    return Till.Mode() == TTill::Closed && Lost-- > 0 ? QByteArray() : Reply;
                };
                EXPECT_TRUE(Wire.Printer.CloseFiscalReceipt(Numbers)) << Complains << LostAnswers;
            }
        }
        EXPECT_EQ(Till.Receipts().size(), 4U);
        Wire.Spoil = {};
        Wire.Device->IsJournalEnding = false;

        // The device refuses, since the receipt is still open.
        Till.Open(TTill::Sale, {});
        const TFiscalResult Refused = Wire.Printer.CloseFiscalReceipt(Numbers);
        EXPECT_TRUE(!Refused && Refused.Answered);

        Wire.Spoil = [](const QByteArray&) { return QByteArray(); };
        const TFiscalResult Unknown = Wire.Printer.CloseFiscalReceipt(Numbers);
        EXPECT_FALSE(Unknown || Unknown.Answered);
        EXPECT_FALSE(Unknown.ErrorText.isEmpty());
    }
}

TEST(Exchange, SaysInWordsWhatADeviceOnlyHints)
{
    for (const TFramedFamily& Family : Framed) {
        TWire Wire(Family.Name, Family.Type);
        Wire.Device->IsMemoryFaulty = true;
        TDiagnosticInfo Info;
        const TFiscalResult Result = Wire.Printer.ReadDiagnosticInfo(false, Info);
        EXPECT_FALSE(Result);
        EXPECT_TRUE(Result.ErrorText.startsWith("Грешка във фискалната памет.")) << Family.Name;
    }
}

TEST(Exchange, EndsInTimeWhateverATremolDeviceDoes)
{
    TWire Wire("tremol", dtTremol);
    QByteArray Ready;
    QByteArray Reply;
    Wire.Spoil = [&](const QByteArray& Sound) {
        return Wire.Sent.last() == "\t" ? Ready : Reply.isNull() ? Sound : Reply;
    };
    const struct {
        QByteArray Ready;
        QByteArray Reply;
        QString ErrorText;
        qsizetype Sends;
        int Seconds;
    } Cases[] = {
        {"", {}, "Грешка при свързването с фиск. устройство!", 51, 6},
        {"A", {}, "ФУ е заето.", 51, 6},
        {"B", {}, "ФУ няма хартия.", 1501, 170},
        {"@", "", "Грешка при получаването на данни от фиск. устройство!", 2, 11},
        {"@", "\x15", "Невалиден формат на командата към фиск. устройство! (NAK)", 2, 1},
        {"@", "\x06 00", "Грешка при получаването на данни от фиск. устройство!", 2, 1},
        {"@", "\x06 ;02;\n", "24 часа без дневен отчет (блокировка) / ОК", 2, 1},
        {"@", "\x06 0030\n", "Грешка при получаването на данни от фиск. устройство!", 2, 1},
    };
    QString Shown;
    FiscalMessageHook() = [&](const QString& Message, const QString&) { Shown = Message; };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.ErrorText.toStdString());
        Wire.Sent.clear();
        Wire.Time = 0;
        Ready = Case.Ready;
        Reply = Case.Reply;
        const TFiscalResult Result = Wire.Printer.OpenDrawer();
        EXPECT_FALSE(Result);
        EXPECT_EQ(Result.ErrorText, Case.ErrorText);
        EXPECT_EQ(Wire.Sent.size(), Case.Sends);
        EXPECT_LE(Wire.Time, Case.Seconds * 1000);
        EXPECT_EQ(std::exchange(Shown, {}).isEmpty(), Case.Ready != "B");
    }
    FiscalMessageHook() = {};

    Reply = "@\x06 0020\n"; // the answer to an earlier question comes late
    EXPECT_TRUE(Wire.Printer.OpenDrawer());
}

// Half of the replies are damaged in all kinds of ways. Still, what the driver reports as done was done by
// the device exactly once.
TEST(Exchange, SurvivesTenThousandDamagedReplies)
{
    for (const TFramedFamily& Family :
         {Framed[0], Framed[2], Framed[3], Framed[4], TFramedFamily{"tremol", dtTremol}}) {
        SCOPED_TRACE(Family.Name);
        TWire Wire(Family.Name, Family.Type);
        std::mt19937 Random(1);
        const auto Below = [&](qsizetype Limit) {
            return static_cast<int>(Random() % static_cast<size_t>(Limit));
        };
        int Damaged = 0;
        Wire.Spoil = [&](QByteArray Reply) {
            if (Reply.isEmpty() || Below(2) == 0)
                return Reply;
            ++Damaged;
            const int At = Below(Reply.size());
            switch (Below(5)) {
            case 0:
                Reply[At] = static_cast<char>(Reply[At] ^ (1 + Below(255)));
                return Reply;
            case 1:
                return Reply.left(At);
            case 2:
                return Reply.remove(At, 1 + Below(3));
            case 3:
                return Reply.insert(At, static_cast<char>(Below(256)));
            default:
                for (char& Byte : Reply)
                    Byte = static_cast<char>(Below(256));
                return Reply;
            }
        };
        TTill& Till = Wire.Device->Till;
        while (Damaged < 10'000) {
            // In half of the cases no receipt is open, and the device must refuse the line.
            const bool IsOpen = Below(2) == 0;
            if (IsOpen != (Till.Mode() == TTill::Sale) &&
                !(IsOpen ? Till.Open(TTill::Sale, {}) : Till.Cancel()))
                FAIL();
            const int Before = IsOpen ? Till.Items() : 0;
            const double Start = Wire.Time;
            const TFiscalResult Result =
                Wire.Printer.RegisterSale({.Text1 = "Аспирин", .Price = Currency(2)});
            ASSERT_LT(Wire.Time - Start, 60'000);
            if (Result)
                ASSERT_TRUE(IsOpen && Till.Items() == Before + 1);
            else
                ASSERT_FALSE(Result.ErrorText.isEmpty());
        }
    }
}
