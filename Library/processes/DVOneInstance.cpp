#include "Library/processes/DVOneInstance.h"

#include "Platform/forms/Guard.h"
#include "Platform/system/SystemInfo.h"

#include <QApplication>
#include <QFileInfo>
#include <QLocalServer>
#include <QMessageBox>

namespace {

QString ProgramFile()
{
    return QFileInfo(QCoreApplication::applicationFilePath()).fileName();
}

constexpr int Patience = 1000; // ms

// Where the first copy hears from later ones of the same user.
QString Address()
{
    return ProgramFile() + "-" + SystemUserName();
}

void BringToFront(QWidget* Window)
{
    Window->setWindowState(Window->windowState() & ~Qt::WindowMinimized);
    Window->show();
    Window->raise();
    Window->activateWindow();
}

} // namespace

TDVOneInstance::TDVOneInstance(QObject* Owner)
{
    if (Owner && Owner->findChild<TDVOneInstance*>(QString(), Qt::FindDirectChildrenOnly))
        throw EDVOneInstance("OneInstance component duplicated in " + Owner->objectName());
    setParent(Owner);
}

TDVOneInstance::~TDVOneInstance()
{
    if (!RaisePriorInstance || FCall.state() != QLocalSocket::ConnectedState)
        return;
    AllowOthersToFront();
    FCall.write("\n"); // whatever it hears, it comes to the front
    FCall.waitForBytesWritten(Patience);
}

void TDVOneInstance::Loaded()
{
    if (!AnotherRuns())
        return ListenForOthers();
    FCall.connectToServer(Address());
    FIsOfAnotherUser =
        !FCall.waitForConnected(Patience) && FCall.error() == QLocalSocket::ServerNotFoundError;
    if (OnApplicationExists)
        OnApplicationExists(*this);
    if (Terminate) {
        if (InformUser)
            ShowFailure(EDVOneInstance("Програмата вече е стартирана. Преди да продължите\r\n"
                                       "трябва да затворите другите инстанции на тази програма."));
        QMetaObject::invokeMethod(qApp, &QCoreApplication::quit, Qt::QueuedConnection);
    } else if (InformUser) {
        QMessageBox::warning(qobject_cast<QWidget*>(parent()), QApplication::applicationDisplayName(),
                             "Another instance of this application appears to be running!");
    }
}

bool TDVOneInstance::AnotherRuns()
{
    try {
        FLock = std::make_unique<TInstanceLock>(ProgramFile());
        return !FLock->IsHeld();
    } catch (const EError& Error) {
        ShowFailure(EDVOneInstance(
            "Unable to verify that Mutex already exists! An Exception was raised with message: " +
            Error.Message()));
        return true;
    }
}

void TDVOneInstance::ListenForOthers()
{
    FServer = new QLocalServer(this);
    FServer->setSocketOptions(QLocalServer::UserAccessOption);
    QLocalServer::removeServer(Address()); // a copy that crashed leaves its socket
    FServer->listen(Address());
    connect(FServer, &QLocalServer::newConnection, this, [this] {
        QLocalSocket* Call = FServer->nextPendingConnection();
        connect(Call, &QLocalSocket::disconnected, Call, &QObject::deleteLater);
        connect(Call, &QLocalSocket::readyRead, this, [this] {
            if (auto* Window = qobject_cast<QWidget*>(parent()))
                BringToFront(Window->window());
            if (QWidget* Dialog = QApplication::activeModalWidget())
                BringToFront(Dialog);
        });
    });
}
