#include "Tests/Peers/partners/RobotServer.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

TRobotServer::TRobotServer(int Port)
    : FServer(
          [this](const THTTPRequest& Request, QTcpSocket& Socket) {
              const QByteArray Answer = Serve(Request);
              if (!IsLosingAnswers)
                  Socket.write(THTTPServer::Reply(IsMumbling ? "<html></html>" : Answer));
          },
          Port)
{}

QList<TRobotServer::TOutput> TRobotServer::Outputs()
{
    const QMutexLocker Locked(&FMutex);
    return FOutputs;
}

QByteArray TRobotServer::Serve(const THTTPRequest& Request)
{
    const QByteArray Place = "/robot?bulk&outputDestination=";
    const QJsonArray List = QJsonDocument::fromJson(Request.Body).array();
    if (Request.Verb != "POST" || !Request.Path.startsWith(Place) || List.isEmpty() ||
        Request.Header("Content-Type") != "application/json")
        return "BAD REQUEST";
    if (IsEmpty)
        return "Няма такива опаковки.";
    const QMutexLocker Locked(&FMutex);
    for (const QJsonValue& Item : List) {
        FOutputs.append({Item["id"].toString().toUtf8(), Item["quantity"].toInt(),
                         Request.Path.mid(Place.size()).toInt()});
        if (OnOutput)
            OnOutput(FOutputs.last());
    }
    return "\"ok\"";
}
