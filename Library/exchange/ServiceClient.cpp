#include "Library/exchange/ServiceClient.h"

#include "Library/exchange/XMLText.h"

#include <QUrl>

TServiceClient::TServiceClient()
{
    MostBytes = 256 * 1024 * 1024;
    KeepCookies();
}

QByteArray TServiceClient::Get(const QStringList& Path) const
{
    THTTPClient Request = NewRequest();
    Request.AddHeader("Content-Type", "text/plain");
    return Request.Get(AddressOf(Path));
}

QByteArray TServiceClient::Post(const QStringList& Path, const QByteArray& Body,
                                const QByteArray& ContentType) const
{
    return NewRequest().Post(AddressOf(Path), Body, ContentType);
}

QByteArray TServiceClient::Put(const QStringList& Path, const QByteArray& Body,
                               const QByteArray& ContentType) const
{
    return NewRequest().Put(AddressOf(Path), Body, ContentType);
}

QByteArray TServiceClient::PostForm(const QStringList& Path,
                                    const QList<std::pair<QString, QString>>& Fields) const
{
    return NewRequest().PostForm(AddressOf(Path), Fields);
}

QByteArray TServiceClient::PostFile(const QStringList& Path, const QByteArray& Field, const QString& FileName,
                                    const QByteArray& PartType) const
{
    return NewRequest().PostFile(AddressOf(Path), Field, FileName, PartType);
}

void TServiceClient::PostToFile(const QStringList& Path, const QByteArray& Body,
                                const QString& FileName) const
{
    NewRequest().PostToFile(AddressOf(Path), Body, "application/xml", FileName);
}

QString TServiceClient::AddressOf(const QStringList& Path) const
{
    QString Address = Server.endsWith('/') ? Server.chopped(1) : Server;
    for (const QString& Segment : Path)
        Address += "/" + QUrl::toPercentEncoding(Segment);
    return Address;
}

THTTPClient TServiceClient::NewRequest() const
{
    THTTPClient Request = *this;
    if (Token)
        Token->AddTo(Request);
    if (OnWaiting)
        Request.OnProgress = [Waiting = OnWaiting](qint64, qint64) { Waiting(); };
    return Request;
}

bool CheckWSResponseText(const QString& Answer, QString& Message)
{
    const QString Code = GetXMLTagText(Answer, "error_code");
    Message = XMLUnescape(GetXMLTagText(Answer, "message"));
    if (Message.isEmpty())
        Message = Code;
    return Code.compare("OK", Qt::CaseInsensitive) == 0;
}

QString RefusalInWords(const QString& Reason)
{
    if (Reason.trimmed().isEmpty()) // perhaps a page of another server
        return "Услугата отговори неразбираемо. Опитайте отново по-късно.";
    const bool IsCode = !Reason.trimmed().contains(' ');
    return IsCode
               ? QString(
                     "Услугата отказва и посочва само код: %1. Ако се повтори, съобщете го на поддръжката.")
                     .arg(Reason.trimmed())
               : Reason;
}
