#include "Library/messages/WaitForm.h"
#include "Platform/forms/Background.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Tests/Support/Pharmacy.h"

#include <QApplication>
#include <QTest>
#include <QTimer>

#include <atomic>

namespace {

using LongChanges = TPharmacyTest;

int Notes()
{
    return GetQueryValue("SELECT COUNT(*) FROM SALE_PRICE_COR").toInt();
}

void AddNote(int No)
{
    ExecSQL("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_NO) VALUES (:ID, :NO)",
            {{"ID", NextID("SALE_PRICE_COR_ID")}, {"NO", No}});
}

void GiveUpWaiting()
{
    auto* Wait = qobject_cast<TDVExecWaitForm*>(QApplication::activeModalWidget());
    ASSERT_TRUE(Wait);
    Wait->acCancel->Execute();
}

} // namespace

TEST_F(LongChanges, LeaveNothingWhenTheUserGivesUp)
{
    const int Before = Notes(), Next = NextNumber("SALE_PRICE_COR");
    EXPECT_THROW(ChangeDatabase("Дълга промяна", {lkPriceCorrections},
                                [&](const TProgress& Progress) {
                                    AddNote(Next);
                                    Progress(1, 3);
                                    GiveUpWaiting();
                                    Progress(2, 3);
                                    ADD_FAILURE() << "it went on";
                                }),
                 EAbort);
    EXPECT_EQ(Notes(), Before);
    ChangeDatabase("Дълга промяна", {lkPriceCorrections}, [&](const TProgress& Progress) {
        Progress(0, 1);
        AddNote(Next);
    });
    EXPECT_EQ(Notes(), Before + 1);
    EXPECT_EQ(NextNumber("SALE_PRICE_COR"), Next + 1);
}

TEST_F(LongChanges, HearNothingFromTheBackground)
{
    QObject Owner;
    QString Heard;
    const auto Wait = [&] { return QTest::qWaitFor([&] { return !Heard.isEmpty(); }, 3000); };
    const auto Ask = [&](const std::function<QString()>& Question) {
        InBackground(&Owner, Question, [&](auto Answer) {
            try {
                Heard = Answer.Take();
            } catch (const EError& Error) {
                Heard = "! " + Error.Message();
            }
        });
    };
    Ask([] { return QString("да"); });
    ChangeDatabase({}, [&] {
        QTest::qWait(200);
        EXPECT_EQ(Heard, "") << "an answer came inside a unit of work";
    });
    EXPECT_TRUE(Wait());
    EXPECT_EQ(Heard, "да");

    Heard.clear();
    Ask([]() -> QString { throw EError("няма връзка"); });
    EXPECT_TRUE(Wait());
    EXPECT_EQ(Heard, "! няма връзка");
}

TEST_F(LongChanges, TellNobodyWhoHasGone)
{
    bool Told = false;
    auto Owner = std::make_unique<QObject>();
    InBackground(
        Owner.get(), [] { return QTest::qSleep(100), 1; }, [&](auto) { Told = true; });
    Owner.reset();
    QTest::qWait(300);
    EXPECT_FALSE(Told);
}

// When the program's objects are destroyed, events are no
// longer delivered. Waiting for a server would then never end.
TEST_F(LongChanges, EndInTheBackgroundAsTheProgramQuits)
{
    std::atomic<bool> HasEnded = false;
    QObject Owner;
    InBackground(
        &Owner,
        [&]() -> int {
            const auto End = qScopeGuard([&] { HasEnded = true; });
            for (;;) {
                StopIfNobodyWaits();
                QTest::qSleep(5);
            }
        },
        [](auto) {});
    QTimer::singleShot(20, [] { QCoreApplication::exit(); });
    QCoreApplication::exec();
    EXPECT_TRUE(HasEnded);
}
