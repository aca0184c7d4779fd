#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Tests/Peers/gateway/DrugAgency.h"
#include "Tests/Peers/gateway/FundSystem.h"
#include "Tests/Peers/gateway/HealthSystem.h"
#include "Tests/Peers/gateway/VerificationSystem.h"
#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>

// The gateway service, on HTTP. It lets in only who brings a fresh token of its user, passes each path on to
// the service behind it, and wraps the answer in its envelope. It can be told to fail.
class TSimulatedGateway {
public:
    enum class EFault {
        None,
        Slow,    // answers after a second and a half
        Silent,  // takes the request and never answers
        Dead,    // hangs up before it has done anything
        Cut,     // does the work, and sends half of its answer
        NoXML,   // a page of some other server
        Empty,   // an envelope with nothing in it
        Refuses, // an error in the envelope
        TooOld,  // doesn't know the list of its methods
    };
    static inline const QStringList FaultNames{"none",  "slow",  "silent",  "dead", "cut",
                                               "noxml", "empty", "refuses", "old"};

    explicit TSimulatedGateway(int Port = 0); // 0: any free one
    ~TSimulatedGateway() { Fault = EFault::Dead; }

    int Port() const { return FServer.Port(); }

    std::atomic<EFault> Fault = EFault::None;
    QByteArray OnlyFor; // the fault meets only requests that contain this; set it before the fault
    TVerificationSystem Verification;
    THealthSystem Health;
    TFundSystem Fund;
    TDrugAgency Agency;

    // A service adds its children to the root of the reply. It runs in the gateway's thread.
    using TService = std::function<void(const THTTPRequest& Request, TXMLNode& Reply)>;
    void Serve(const QByteArray& Path, const TService& Service);

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Reply(const THTTPRequest& Request, EFault Fault);

    TUserTokenGuard FGuard{"@qzApiLoginQa", "@kqLmGateKey9v3z40716253b"};
    QMutex FMutex;
    QMap<QByteArray, TService> FServices;
    QMap<QByteArray, std::function<QByteArray(const QByteArray& Body)>>
        FBareServices;   // answer without an envelope
    THTTPServer FServer; // the last to come and the first to go
};
