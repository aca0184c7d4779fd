#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Src/verification/codes/ProductInfo.h"
#include "Src/verification/commands/CommandType.h"

#include <QDateTime>
#include <QList>

// What the verification system says that a pack is. The
// numbers are stored, and are not those of TProductState.
enum TBgMVOPackState {
    ppsUnknown,
    ppsActive,
    ppsSupplied,
    ppsStolen,
    ppsDestroyed,
    ppsSample,
    ppsFreeSample,
    ppsLocked,
    ppsExported,
    ppsCheckedOut,
    ppsExpired,
    ppsRecalled,
    ppsWithdrawn
};
QString BgMVOPackStateName(TBgMVOPackState State);
QString BgMVOPackStateCaption(TBgMVOPackState State);
TProductState BgMVOPackStateToProductState(TBgMVOPackState State);

enum class TPackOutcome { Success, Warning, Failure };

struct TBgMVOOperationCodeInfo {
    int ResponseStatus = 0; // like HTTP's
    QString OperationCode;
    QString ReasonDisambiguator;
    QString Description;
    QString APIOperation = "COMMON";
    QString InfoType = "NO_INFORMATION_PROVIDED";
    TBgMVOPackState PackState = ppsUnknown;
    int ColorIndex = -1;

    bool operator==(const TBgMVOOperationCodeInfo&) const = default;
};

// The answer about one pack.
struct TBgMVOPackOperationInfo {
    TProductInfo Product;
    TBgMVOOperationCodeInfo OperationCodeInfo;
    QString AlertID; // the system has raised the alarm of a falsified medicine
    QString Eta;
    QString Expires;
    QString LocalizedDescription;
    QString Warning;

    bool IsAnswered() const { return OperationCodeInfo.ResponseStatus > 0; }
    TPackOutcome Classify(TCommandType Command) const;
    bool IsRefused() const; // the system has looked at the pack, and it must not be handed out

    bool operator==(const TBgMVOPackOperationInfo&) const = default;
};

// A reply of the verification system, about one pack or many, as the gateway passes it on and as it is kept.
struct TBgMVOServerResponseInfo {
    int StatusCode = 0;
    QString ResponseText;
    QString ResponseLocation; // where the results of a bulk request will be
    TBgMVOOperationCodeInfo GeneralOperationCodeInfo;
    QList<TBgMVOPackOperationInfo> Operations;
    QDateTime ResponseDate; // when a stored reply came

    void AddUnanswered(const TProductInfo& Product);
    QList<TProductInfo> Products() const;

    QString GetOperationMessage(int Index) const;
    int CountAlerts() const;
    bool HasProblemOperations(TCommandType Command) const;
    TBgMVOServerResponseInfo ExtractPackOperation(int Index) const; // as a reply of its own

    bool operator==(const TBgMVOServerResponseInfo&) const = default;
};

// Values that the document lacks stay empty.
TBgMVOServerResponseInfo ParseBgMVOServerResponse(const TXMLDocument& Reply);
TXMLDocument BgMVOServerResponseToXML(const TBgMVOServerResponseInfo& Response);
