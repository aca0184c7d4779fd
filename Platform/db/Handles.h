#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/db/PreparedStatements.h"
#include "Platform/db/ServerWatch.h"

// The library objects behind the classes of Database.h.

struct TDatabase::THandle {
    Fb::TRef<Fb::IAttachment> Attachment;
    std::shared_ptr<TPreparedStatements> Prepared; // of this attachment
    QHash<QString, QStringList> ProcedureInputs;
    TServerCalls Calls;
    std::unique_ptr<TServerWatch> Watch;
};

struct TTransaction::THandle {
    Fb::TRef<Fb::ITransaction> Transaction;
};
