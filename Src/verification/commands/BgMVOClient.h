#pragma once

#include "Platform/settings/Secret.h"
#include "Src/verification/commands/BgMVOResponse.h"
#include "Src/WS/gateway/GatewayCalls.h"

#include <optional>

// The verification system behind the gateway, as the settings name it at the moment. A client is made in the
// main thread; a copy may work in another. A command that gets no reply raises EGateway.
//
//     const auto Reply = TBgMVOClient().SendPack(ctSupply, Code.Product());
class TBgMVOClient {
public:
    TBgMVOClient();

    TServiceClient Gateway;
    bool ManualEntryMode = false; // the pack's values were typed, not scanned

    TBgMVOServerResponseInfo SendPack(TCommandType Command, const TProductInfo& Product) const;

    // After an answer was lost: whether the pack is by now what the command would have made of it. Such a
    // pack isn't sent again, which would raise an alarm: the result stands for the lost answer.
    std::optional<TBgMVOServerResponseInfo> FindDone(const TProductInfo& Product, TProductState Wanted) const;

    // Without a state the packs are only verified. The reply tells where the results will be.
    TBgMVOServerResponseInfo PostBulk(const QList<TProductInfo>& Products, TProductState State) const;
    TBgMVOServerResponseInfo GetBulkResults(const QString& Location) const;

    // Any request to the system, ctHttpGet or ctHttpPost, under the pharmacy's login there.
    TBgMVOServerResponseInfo HttpCall(TCommandType Command, const QString& Address, const QByteArray& Data,
                                      const QString& AcceptType, const QString& ContentType) const;

private:
    TXMLDocument NewCommand(TCommandType Command, const QString& Address = {}) const;
    TBgMVOServerResponseInfo Send(const TXMLDocument& Command) const;

    QString FAuthServerURL;
    QString FBaseURL;
    QString FClientID;
    TSecret FClientSecret;
};

// What a command does to its packs, for the user: "отпускане".
QString BgMVOCommandCaption(TCommandType Command);
