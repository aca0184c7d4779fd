#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/FirebirdApi.h"

// The library objects behind the classes of Database.h.

struct TDatabase::THandle {
    Fb::TRef<Fb::IAttachment> Attachment;
};

struct TTransaction::THandle {
    Fb::TRef<Fb::ITransaction> Transaction;
};
