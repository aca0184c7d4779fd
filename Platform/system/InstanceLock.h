#pragma once

#include <QString>

// A name that one process on the machine can hold, whoever its user is. The system frees it when the process
// ends, however it ends.
class TInstanceLock {
public:
    explicit TInstanceLock(const QString& Name); // raises when the system cannot tell
    ~TInstanceLock();
    Q_DISABLE_COPY(TInstanceLock)

    bool IsHeld() const { return FHandle != 0; } // by this object

private:
    qintptr FHandle = 0;
};
