#pragma once

#include <QObject>

// These tell a printout its protocol.

struct TInvOldProtocolInfo : QObject {
    explicit TInvOldProtocolInfo(int ID, bool IsFull = false) : ID(ID), IsFull(IsFull) {}
    int ID;
    bool IsFull; // also lists articles without a difference
};

struct TSalePriceProtocolInfo : QObject {
    explicit TSalePriceProtocolInfo(int ID) : ID(ID) {}
    int ID;
};
