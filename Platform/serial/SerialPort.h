#pragma once

#include <QByteArray>
#include <QElapsedTimer>
#include <QString>

#include <memory>

class TSerialDevice;

// A serial port: 8 data bits, no parity, one stop bit, no flow control, any speed. Every call ends within a
// known time; what fails raises EError. While a call waits, the program's windows are repainted, but keys and
// clicks stay in their queue, so that nothing can start a second exchange on the port.
//
// The name is that of the operating system. Where ports are files, "COM3" works as well: it is the file named
// by the environment variable COM3, without one the third serial port of the machine.
class TSerialPort {
public:
    TSerialPort(QString Name, int BaudRate);
    virtual ~TSerialPort();

    virtual void Open();
    virtual void Close();
    virtual bool IsOpen() const;

    // Drops what has arrived unread and what was not sent yet.
    virtual void Purge();
    virtual void Write(const QByteArray& Bytes);

    // What has arrived. With nothing there it waits so many milliseconds for a first byte.
    virtual QByteArray Read(qint64 Wait = 0);

    // The clock by which the port waits, in milliseconds, and a pause on that clock.
    virtual qint64 Now() const;
    virtual void Pause(int Milliseconds);

    // How many milliseconds so many bytes spend on the wire.
    int WireTime(qint64 Bytes) const;

private:
    TSerialDevice& Device();

    const QString FName;
    const int FBaudRate;
    std::unique_ptr<TSerialDevice> FDevice;
    QElapsedTimer FClock;
    QElapsedTimer FRepainted;
    void KeepWindowsAlive();
};
