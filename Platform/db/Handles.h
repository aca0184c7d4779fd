#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/db/PreparedStatements.h"
#include "Platform/db/ServerWatch.h"

// The library objects behind the classes of Database.h.

// A call that waits for the server of a connection, or a run of them. The first call after a server's death
// may repeat its last refusal, so no refusal is believed before the connection has answered once more.
class TServerCall : public Fb::TStatus {
public:
    TServerCall(Fb::IAttachment& Connection, TServerCalls& Calls) : FConnection(Connection), FWaiting(Calls)
    {}

    static void checkException(TServerCall* Call);

private:
    Fb::IAttachment& FConnection;
    const TServerCalls::TCall FWaiting;
};

struct TDatabase::THandle {
    TServerCall Call() { return {*Attachment, Calls}; }

    Fb::TRef<Fb::IAttachment> Attachment;
    std::shared_ptr<TPreparedStatements> Prepared; // of this attachment
    QHash<QString, QStringList> ProcedureInputs;
    TServerCalls Calls;
    std::unique_ptr<TServerWatch> Watch;
};

struct TTransaction::THandle {
    Fb::TRef<Fb::ITransaction> Transaction;
};
