#include "Src/core/DeliveryFiles.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

using DeliveryFiles = TPharmacyTest;

TEST_F(DeliveryFiles, AreAwaitedForOneDay)
{
    TDeliveryFilesWatch Watch;
    Watch.TimerAutoDeliveryFilesChecker.setInterval(1);
    int Checks = 0;
    QStringList Found, Received;
    CheckDeliveryFiles = [&](const QString&, const std::function<void(const QStringList&)>& Finished) {
        EXPECT_TRUE(IsDeliveryCheckRunning());
        ++Checks;
        Finished(Found);
    };
    QObject::connect(&Watch, &TDeliveryFilesWatch::Received,
                     [&](const QStringList& Files) { Received += Files; });
    const auto WaitForEnd = [&] {
        return QTest::qWaitFor([&] { return !Watch.TimerAutoDeliveryFilesChecker.isActive(); });
    };

    AppOptions->SetAutoOrderFilesCheckNo(94);
    Watch.StartAutoDeliveryFilesChecker();
    EXPECT_TRUE(WaitForEnd());
    EXPECT_EQ(Checks, 2) << "the next one after a check that found nothing, and no more than 96";
    EXPECT_EQ(AppOptions->AutoOrderFilesCheckNo(), 0);

    Found = {"D:\\Avd\\1.avd"};
    AppOptions->SetAutoOrderFilesCheckNo(1);
    Watch.StartAutoDeliveryFilesChecker();
    EXPECT_TRUE(WaitForEnd());
    EXPECT_EQ(Received, Found);
    EXPECT_FALSE(IsDeliveryCheckRunning());
    CheckDeliveryFiles = {};
}
