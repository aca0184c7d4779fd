#include "Tests/Peers/gateway/ToolServer.h"

#include "Platform/values/CodePages.h"

#include <QDataStream>
#include <QTcpSocket>

TSimulatedToolServer::TSimulatedToolServer(quint16 Port)
{
    FServer.listen(QHostAddress::LocalHost, Port);
    QObject::connect(&FServer, &QTcpServer::newConnection, [this] {
        QTcpSocket* Socket = FServer.nextPendingConnection();
        QObject::connect(Socket, &QTcpSocket::readyRead, [this, Socket] { Serve(*Socket); });
        QObject::connect(Socket, &QTcpSocket::disconnected, Socket, &QObject::deleteLater);
    });
}

// Writes answers as the server does: first their length with the highest byte in front, then the bytes.
void TSimulatedToolServer::Serve(QTcpSocket& Socket)
{
    QDataStream Stream(&Socket);
    QByteArray Command;
    Stream.startTransaction();
    Stream >> Command;
    if (Command.contains("<action>uploadFile<"))
        Stream >> LastPayload;
    if (!Stream.commitTransaction())
        return;
    LastCommand = FromWin1251(Command);
    if (Raw)
        Socket.write(*Raw);
    else
        Stream << ToWin1251(Reply());
    if (HangsUp)
        Socket.disconnectFromHost();
}

QString TSimulatedToolServer::Reply() const
{
    if (LastCommand.contains(" isDoctorValid "))
        return LastCommand.contains(" isDoctorValid \"01000100") ? "<message>Валидна комбинация</message>"
                                                                 : "<message>Невалидна комбинация</message>";
    if (LastCommand.contains(" getDiagnoses "))
        return "<diagnoses><diagnosis><mkb>I10</mkb><from>2019-04-22</from><to/><serialno>0001025</serialno></diagnosis>"
               "<diagnosis><mkb>E78.0</mkb><from>2020-01-15</from><to>2023-01-15</to><serialno>0001025</serialno>"
               "</diagnosis></diagnoses>";
    if (LastCommand.contains(" uploadFile "))
        return "<documentno>7001</documentno>";
    if (LastCommand.contains(" viewFileFullStatus "))
        return "<status>Обработен</status>";
    return "<error>Unknown action</error>";
}
