#pragma once

#include <QString>

#include <exception>

// The root of every failure that a user may see. The message is a Bulgarian
// sentence that says what he can do; the one handler of the program shows
// it. Library faults that only a programmer can cause carry an English text.
class EError : public std::exception {
public:
    explicit EError(QString Message) : FMessage(std::move(Message)), FUtf8(FMessage.toUtf8()) {}

    const QString& Message() const { return FMessage; }
    const char* what() const noexcept override { return FUtf8.constData(); }

    // Whoever was asked for something may have done it all the same: only his answer is missing. What must
    // happen once is then asked for, and not simply sent again (Src/core/AskOnce.h).
    virtual bool MayBeDone() const { return true; }

private:
    QString FMessage;
    QByteArray FUtf8;
};

// Surely nothing was done: the request was refused, or never arrived.
class ENotDone : public EError {
public:
    using EError::EError;
    bool MayBeDone() const override { return false; }
};

// Ends an operation without a word: the user changed his mind, or has been told already.
class EAbort : public EError {
public:
    EAbort() : EError("Operation aborted") {}
};

// A programmer's mistake: stops the operation where it is noticed, in every build.
class EAssertion : public EError {
public:
    using EError::EError;
};

// A value that cannot be read as what is asked for: a text that is no number, a date that no month has.
class EConvertError : public EError {
public:
    using EError::EError;
};

inline void Check(bool Condition, const QString& Message)
{
    if (!Condition)
        throw EAssertion(Message);
}
