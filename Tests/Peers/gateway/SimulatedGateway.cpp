#include "Tests/Peers/gateway/SimulatedGateway.h"

#include "Tests/Peers/gateway/OtherServices.h"

TSimulatedGateway::TSimulatedGateway(int Port)
    : FServer([this](const THTTPRequest& Request, QTcpSocket& Socket) { Answer(Request, Socket); }, Port)
{
    Serve("/bgmvo", [this](const THTTPRequest& Request, TXMLNode& Reply) {
        Verification.Answer(*TXMLDocument::FromBytes(Request.Body).Root(), Reply);
    });
    Serve("/nhisServices", [this](const THTTPRequest& Request, TXMLNode& Reply) {
        Reply.AddChild("xml_data", Health.Answer(Request.Body));
    });
    Serve("/upldfl",
          [this](const THTTPRequest& Request, TXMLNode& Reply) { Fund.TakeCopy(Request.Body, Reply); });
    Serve("/nhifServices", [this](const THTTPRequest& Request, TXMLNode& Reply) {
        Reply.AddChild("xml_data", Fund.Answer(Request.Body));
    });
    for (const QByteArray& Path : TDrugAgency::Paths())
        Serve(Path, [this](const THTTPRequest& Request, TXMLNode& Reply) {
            Agency.Answer(Request.Path, Request.Body, Reply);
        });
    FBareServices = {{"/nhisCLData", [this](const QByteArray& Body) { return Health.Answer(Body).toUtf8(); }},
                     {"/ehubcmdV1", AnswerAsHub},
                     {"/nracheck", AnswerAsRevenueAgency}};
    Serve("/wscmdlist", [](const THTTPRequest&, TXMLNode& Reply) {
        Reply.AddChild("tvnc_version", "2.0.0.0");
        TXMLNode* Methods = Reply.AddChild("tvnc_service_methods");
        for (const char* Name : {"WSMethodsCheck", "NHIFServices"}) {
            TXMLNode* Method = Methods->AddChild("tvnc_service_method");
            Method->AddChild("name", Name);
            Method->AddChild("version", "1");
        }
    });
}

void TSimulatedGateway::Serve(const QByteArray& Path, const TService& Service)
{
    const QMutexLocker Locked(&FMutex);
    FServices.insert(Path, Service);
}

void TSimulatedGateway::Answer(const THTTPRequest& Request, QTcpSocket& Socket)
{
    // Lets people who try the program by hand choose a fault: GET /fault/silent
    if (const auto Asked = FaultNames.indexOf(Request.Path.mid(7));
        Request.Path.startsWith("/fault/") && Asked >= 0) {
        Fault = EFault(Asked);
        Socket.write(THTTPServer::Reply("OK\n"));
        return;
    }
    const EFault Met = Request.Body.contains(OnlyFor) ? Fault.load() : EFault::None;
    if (Met == EFault::Slow)
        QThread::msleep(1500);
    if (Met == EFault::Silent) {
        while (Fault == EFault::Silent && Socket.state() == QAbstractSocket::ConnectedState)
            Socket.waitForReadyRead(20);
        return;
    }
    if (Met == EFault::Dead)
        return;
    const QByteArray Whole = Reply(Request, Met);
    if (Fund.TakeLostAnswer() || Agency.TakeLostAnswer())
        return;
    Socket.write(Met == EFault::Cut ? Whole.left(Whole.size() * 3 / 4) : Whole);
}

QByteArray TSimulatedGateway::Reply(const THTTPRequest& Request, EFault Fault)
{
    const QMutexLocker Locked(&FMutex);
    if (Fault == EFault::NoXML)
        return THTTPServer::Reply("<html><body>It works!<br></body>");
    const bool IsBare = !FServices.contains(Request.Path) && FBareServices.contains(Request.Path);
    if ((!IsBare && !FServices.contains(Request.Path)) ||
        (Fault == EFault::TooOld && Request.Path == "/wscmdlist"))
        return THTTPServer::Reply({}, "404 Not Found");

    TXMLDocument Envelope("response");
    TXMLNode* Info = Envelope.Root()->AddChild("response_info");
    QString Refusal;
    try {
        if (Request.Path != "/upldfl" && !FGuard.Accepts(Request))
            Refusal = "401";
        else if (Fault == EFault::Refuses)
            Refusal = "Услугата не отговаря.";
        else if (Fault != EFault::Empty && IsBare)
            return THTTPServer::Reply(FBareServices[Request.Path](Request.Body));
        else if (Fault != EFault::Empty)
            FServices[Request.Path](Request, *Envelope.Root());
    } catch (const EError& Error) {
        Refusal = Error.Message();
    }
    Info->AddChild("error_code", Refusal.isEmpty() ? "OK" : "ERROR");
    Info->AddChild("message", Refusal);
    return THTTPServer::Reply(Envelope.ToBytes());
}
