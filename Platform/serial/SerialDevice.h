#pragma once

#include <QString>

// An open serial port as the operating system knows it; one source file for each system. A failure of the
// port raises EError.
class TSerialDevice {
public:
    TSerialDevice(const QString& Name, int BaudRate);
    ~TSerialDevice();
    Q_DISABLE_COPY_MOVE(TSerialDevice)

    void Purge();

    // How many bytes went through; 0 when none could within so many milliseconds.
    int Read(char* Bytes, int Size, int Wait);
    int Write(const char* Bytes, int Size, int Wait);

private:
    qintptr FHandle;
};
