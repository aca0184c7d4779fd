#pragma once

#include "Platform/values/Errors.h"

// What the database server refused. Message() says in Bulgarian what the user can do where the cause is one
// that he can mend, and always carries the server's own words; the codes are for the program.
class EDatabaseError : public EError {
public:
    EDatabaseError(const QString& Message, const QString& ServerText, int Code, int SqlCode)
        : EError(Message), FServerText(ServerText), FCode(Code), FSqlCode(SqlCode)
    {}

    const QString& ServerText() const { return FServerText; }
    int Code() const { return FCode; }       // the server's own number
    int SqlCode() const { return FSqlCode; } // -913 deadlock, -803 double key, -530 foreign key ...

    // Another transaction changed the same rows, or holds them.
    bool IsConflict() const;
    bool IsForeignKey() const { return FSqlCode == -530; }
    bool IsDoubleKey() const { return FSqlCode == -803; }
    bool IsConnectionLost() const;

private:
    QString FServerText;
    int FCode;
    int FSqlCode;
};
