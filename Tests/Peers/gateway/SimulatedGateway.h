#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Tests/Peers/gateway/DrugAgency.h"
#include "Tests/Peers/gateway/FundSystem.h"
#include "Tests/Peers/gateway/HealthSystem.h"
#include "Tests/Peers/gateway/VerificationSystem.h"
#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>

// The gateway service, on HTTP. It lets in only callers with a fresh token of its user, passes each request
// on to the service behind it by its path, and wraps the answer in an envelope. It can be told to fail.
class TSimulatedGateway {
public:
    enum class EFault {
        None,
        Slow,    // answers after a second and a half
        Silent,  // takes the request and never answers
        Dead,    // hangs up before it has done anything
        Cut,     // does the work, and sends half of its answer
        NoXML,   // answers with a page of some other server
        Empty,   // answers with an empty envelope
        Refuses, // answers with an error in the envelope
        TooOld,  // an old gateway, which can't tell its methods
    };
    static inline const QStringList FaultNames{"none",  "slow",  "silent",  "dead", "cut",
                                               "noxml", "empty", "refuses", "old"};

    explicit TSimulatedGateway(int Port = 0); // 0: any free port
    ~TSimulatedGateway() { Fault = EFault::Dead; }

    int Port() const { return FServer.Port(); }

    std::atomic<EFault> Fault = EFault::None;
    QByteArray OnlyFor; // only requests that contain this fail; set it before the fault
    TVerificationSystem Verification;
    THealthSystem Health;
    TFundSystem Fund;
    TDrugAgency Agency;

    // Adds the answer to the root of the reply. Runs in the gateway's thread.
    using TService = std::function<void(const THTTPRequest& Request, TXMLNode& Reply)>;
    void Serve(const QByteArray& Path, const TService& Service);

private:
    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Reply(const THTTPRequest& Request, EFault Fault);

    TUserTokenGuard FGuard{"@qzApiLoginQa", "@kqLmGateKey9v3z40716253b"};
    QMutex FMutex;
    QMap<QByteArray, TService> FServices;
    QMap<QByteArray, std::function<QByteArray(const QByteArray& Body)>>
        FBareServices;   // these answer without an envelope
    THTTPServer FServer; // declared last, since its thread uses the others
};
