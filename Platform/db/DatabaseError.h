#pragma once

#include "Platform/values/Errors.h"

// What the database server refused. Message() says in Bulgarian what is wrong and what the user can do; below
// that stand the server's own words where they tell a technician more. The codes are for the program.
class EDatabaseError : public EError {
public:
    enum class EFile { Whole, Damaged, Missing }; // as far as the server tells

    EDatabaseError(const QString& Message, const QString& ServerText, int Code, int SqlCode, qint64 Rival = 0,
                   EFile File = EFile::Whole)
        : EError(Message), FServerText(ServerText), FCode(Code), FSqlCode(SqlCode), FRival(Rival), FFile(File)
    {}

    const QString& ServerText() const { return FServerText; }
    int Code() const { return FCode; }       // the server's own number
    int SqlCode() const { return FSqlCode; } // -913 deadlock, -803 double key, -530 foreign key ...

    // Another transaction changed the same rows, or holds them.
    bool IsConflict() const;
    qint64 RivalTransaction() const { return FRival; } // 0 where the server names none
    bool IsDoubleKey() const { return FSqlCode == -803; }
    bool IsConnectionLost() const;
    bool IsLoginRefused() const;

    // Nothing is lost when another database takes the place of a damaged or missing file. A server that can't
    // be reached, or that refuses somebody, tells of no damage.
    bool IsDamage() const { return FFile != EFile::Whole; }
    bool IsFileMissing() const { return FFile == EFile::Missing; }

private:
    QString FServerText;
    int FCode;
    int FSqlCode;
    qint64 FRival;
    EFile FFile;
};
