#pragma once

#include <QObject>

// Which protocol a printout is of.

struct TInvOldProtocolInfo : QObject {
    explicit TInvOldProtocolInfo(int ID, bool IsFull = false) : ID(ID), IsFull(IsFull) {}
    int ID;
    bool IsFull; // with what was found in order
};

struct TSalePriceProtocolInfo : QObject {
    explicit TSalePriceProtocolInfo(int ID) : ID(ID) {}
    int ID;
};
