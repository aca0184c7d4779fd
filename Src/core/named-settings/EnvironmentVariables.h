#pragma once

#include "Platform/values/Errors.h"

#include <QVariant>

// Settings of the whole pharmacy, kept in the database by their names. Each is declared once, with its type
// and its default, and read by calling it:
//
//     inline const TEnvVar<int> LongestAbsence{"LongestAbsenceInMinutes", 30};
//
//     if (Minutes > LongestAbsence()) ...
//     LongestAbsence.Write(60);
//
// The type is QString, int, double, Currency, bool, QDate, QDateTime, QTime or TSecret. A setting that the
// database lacks is stored with its default, so the table lists all that the program has ever asked for. A
// text that the type can't hold raises EConvertError.
template <typename T>
class TEnvVar;

// These serve names that are made while the program runs. The value has the type of the default, which is
// stored where there is none, unless it is another setting's and shall follow that.
QVariant ReadEnvVar(const QString& Name, const QVariant& Default, bool StoresDefault = true);
void WriteEnvVar(const QString& Name, const QVariant& Value);

template <typename T>
class TEnvVar {
public:
    explicit TEnvVar(const char* Name, const T& Default = {}) : FName(Name), FDefault(Default) {}

    T operator()() const { return (*this)(FDefault); }
    T operator()(const T& Default) const // for a default that only the caller knows
    {
        return ReadEnvVar(FName, QVariant::fromValue(Default)).template value<T>();
    }
    T OrDefault() const // also where the database can't be asked
    {
        try {
            return (*this)();
        } catch (const EError&) {
            return FDefault;
        }
    }
    void Write(const T& Value) const { WriteEnvVar(FName, QVariant::fromValue(Value)); }
    const char* Name() const { return FName; }

private:
    const char* FName;
    T FDefault;
};

// Helps whoever needs many settings at once: all are read with one query, and as long as this lives, reading
// one asks the database nothing.
//
//     const TTVN2EnvironmentVariables All;
//     FChecksPeriod = GetNZOKChecksPeriod();
class TTVN2EnvironmentVariables {
public:
    TTVN2EnvironmentVariables();
    ~TTVN2EnvironmentVariables();
    TTVN2EnvironmentVariables(const TTVN2EnvironmentVariables&) = delete;
};
