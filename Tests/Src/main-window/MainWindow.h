#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/WorkstationSettings.h"
#include "Src/main-window/MainFrm.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/Start.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/TestDatabase.h"

#include <QFileInfo>

#include <gtest/gtest.h>

// The whole program without its process. It starts as by its command line, on a copy of the sample pharmacy.
// Pharmacy.Transaction() is another workstation's.
class TMainWindowTest : public testing::Test {
protected:
    TMainWindowTest()
    {
        SplashPauseMs = 0;
        QApplication::setApplicationDisplayName("Таворин");
        InstallFailureHandler(false);
        ConnectSettings();
        InstallRights();
        InstallFiscalSettings();
        AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
        AppOptions->SetUseLocalIfServer(true);
        AppOptions->SetCashRegisterSN1("ED1");
        AppOptions->SetBackupDir(AppOptions->DatabaseFolder() + "/backup");
        AppOptions->SetLastAutoBackupDate(QDate::currentDate());
    }
    ~TMainWindowTest() override { SetCurrentUser(-1); }

    void StartAs(const QString& User, const QString& Password)
    {
        Main.emplace(QStringList{"Tavorin", "-user", User, "-password", Password});
        Module.emplace();
        ASSERT_TRUE(Main->Start());
    }

    QVariant There(const QString& Sql) { return FirstValue(Pharmacy.Transaction(), Sql); }
    void Post(const QString& Event)
    {
        CallProcedure(Pharmacy.Transaction(), "SP_NOTIFY_ALL_OF", {{"AEVENT_NAME", Event}});
        Pharmacy.Transaction().Commit();
    }
    QString Panel(const QString& Name) { return Find<QLabel>(*Main, Name)->text(); }

    TTestDatabase Pharmacy;
    const TAppOptionsOwner Options = OpenAppOptions(Pharmacy.Path() + ".ini");
    TAnswers Answers;
    std::optional<TMainForm> Main;
    std::optional<TDM> Module;
};
