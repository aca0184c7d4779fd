#pragma once

#include "Platform/db/FirebirdApi.h"

#include <QVariant>

#include <vector>

class TTransaction;

// The values of a statement's parameters, laid out as the server wants them. Each value is described by its
// own type, so the server converts it as it would a literal.
class TParameters {
public:
    TParameters(TTransaction& Transaction, Fb::IMessageMetadata& Described,
                const std::vector<QVariant>& Values);

    Fb::IMessageMetadata* Metadata() const { return FMetadata.get(); }
    void* Data() const { return FData.get(); }

private:
    Fb::TRef<Fb::IMessageMetadata> FMetadata;
    std::unique_ptr<char[]> FData;
};
