#pragma once

#include "Platform/values/Published.h"

// An enumeration for the code that is a number for all who read and write it by name: controls, streams and
// record tables. The class writes out its setter.
//
//     PUBLISHED_KIND(TPaymentType, PaymentType, ptCash)
//     void SetPaymentType(TPaymentType Type) { Publish(FPaymentType, Type); }
#define PUBLISHED_KIND(Type, Name, ...)                                                                      \
private:                                                                                                     \
    Type F##Name{__VA_ARGS__};                                                                               \
                                                                                                             \
public:                                                                                                      \
    Q_PROPERTY(int Name READ Name##Number WRITE Set##Name##Number)                                           \
    Type Name() const                                                                                        \
    {                                                                                                        \
        return F##Name;                                                                                      \
    }                                                                                                        \
    int Name##Number() const                                                                                 \
    {                                                                                                        \
        return static_cast<int>(F##Name);                                                                    \
    }                                                                                                        \
    void Set##Name##Number(int Number)                                                                       \
    {                                                                                                        \
        Set##Name(static_cast<Type>(Number));                                                                \
    }
