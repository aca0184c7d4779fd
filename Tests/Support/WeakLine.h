#pragma once

#include "Platform/db/Routines.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Failures.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/TestServer.h"

#include <QTcpServer>
#include <QTcpSocket>
#include <QThread>

#include <gtest/gtest.h>

#include <atomic>

// A connection between the program and its server that
// breaks when it is told to. A new connection works again.
class TWeakLine : public QThread {
public:
    explicit TWeakLine(quint16 ServerPort) : FServerPort(ServerPort)
    {
        start();
        FPort.wait(0);
    }
    ~TWeakLine() override
    {
        quit();
        wait();
    }

    quint16 Port() const { return FPort; }
    bool HasBroken() const { return FHasBroken; }
    void BreakAfter(int Requests)
    {
        FHasBroken = false;
        FRequestsLeft = Requests;
    }

private:
    void run() override
    {
        QTcpServer Door;
        connect(&Door, &QTcpServer::newConnection, [&] {
            QTcpSocket* Client = Door.nextPendingConnection();
            auto* Server = new QTcpSocket(Client);
            Server->connectToHost(QHostAddress::LocalHost, FServerPort);
            Server->waitForConnected();
            for (QTcpSocket* Each : {Client, Server})
                Each->setSocketOption(QAbstractSocket::LowDelayOption, 1);
            connect(Client, &QTcpSocket::readyRead, [=, this] {
                if (FRequestsLeft-- != 0)
                    Server->write(Client->readAll());
                else if ((FHasBroken = true))
                    Client->abort();
            });
            connect(Server, &QTcpSocket::readyRead, [=] { Client->write(Server->readAll()); });
            connect(Client, &QTcpSocket::disconnected, Client, &QObject::deleteLater);
        });
        Door.listen(QHostAddress::LocalHost);
        FPort = Door.serverPort();
        FPort.notify_one();
        exec();
    }

    const quint16 FServerPort;
    std::atomic<quint16> FPort = 0;
    std::atomic<int> FRequestsLeft = -1;
    std::atomic<bool> FHasBroken = false;
};

// Moves the pharmacy of the data module to a server, behind a line that can break.
class TBehindAWeakLine {
public:
    TBehindAWeakLine(const QString& Pharmacy, TAnswers& Answers) : FAnswers(Answers), FServer(Pharmacy)
    {
        InstallFailureHandler(false);
        DM->MainDatabase.Disconnect();
        DM->MainDatabase.PatienceSeconds = 15;
        DM->Connect(FServer.PathThrough(FLine.Port()), "SYSDBA", TTestServer::Password);
    }
    ~TBehindAWeakLine() { DM->MainDatabase.Disconnect(); }

    // Changes data over a separate connection.
    void ChangeElsewhere(const QString& Sql)
    {
        TDatabase Other;
        Other.Connect(FServer.Path(), "SYSDBA", TTestServer::Password);
        TTransaction Transaction(Other);
        Execute(Transaction, Sql);
        Transaction.Commit();
    }

    // Runs Work and breaks the line after so many requests. False when Work needs no more than these.
    bool BreakAfter(int Requests, const std::function<void()>& Work)
    {
        FLine.BreakAfter(Requests);
        Work();
        const bool HasBroken = FLine.HasBroken();
        FLine.BreakAfter(-1);
        return HasBroken;
    }

    // Repeats Work, each time breaking the line one request later, until it gets through without a break.
    // After each break the user tries again, and Expect checks the result.
    void BreakAtEachStepOf(const std::function<void()>& Work, const std::function<void()>& Expect)
    {
        for (int Step = 0;; ++Step) {
            SCOPED_TRACE(Step);
            QWidget* const Window = QApplication::activeWindow();
            FAnswers.Click("Retry");
            FLine.BreakAfter(Step);
            Work();
            const bool IsDone = !FLine.HasBroken();
            if (IsDone) {
                FLine.BreakAfter(0);
                Guarded([] { GetServerTime(); });
            }
            if (Window) {
                Window->activateWindow();
                ASSERT_TRUE(QTest::qWaitForWindowActive(Window));
            }
            Expect();
            if (IsDone || testing::Test::HasFailure())
                return;
        }
    }

private:
    TAnswers& FAnswers;
    TTestServer FServer;
    TWeakLine FLine{FServer.Port()};
};
