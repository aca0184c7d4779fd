#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <cstdlib>
#include <fcntl.h>
#include <poll.h>
#include <stdexcept>
#include <termios.h>
#include <thread>
#include <unistd.h>

constexpr std::chrono::milliseconds BusySignal(50);

TPseudoTerminal::TPseudoTerminal()
{
    FMaster = posix_openpt(O_RDWR | O_NOCTTY | O_CLOEXEC);
    if (FMaster < 0 || grantpt(FMaster) != 0 || unlockpt(FMaster) != 0)
        throw std::runtime_error("no pseudo-terminal to be had");
    FPath = QString::fromLocal8Bit(ptsname(FMaster));
    FSlave = open(ptsname(FMaster), O_RDWR | O_NOCTTY | O_CLOEXEC);
    termios Settings{};
    cfmakeraw(&Settings);
    tcsetattr(FSlave, TCSANOW, &Settings);
}

TPseudoTerminal::~TPseudoTerminal()
{
    close(FSlave);
    close(FMaster);
}

void TPseudoTerminal::SpendOnWire(qint64 Bytes)
{
    if (BaudRate == 0)
        return;
    const std::chrono::nanoseconds Time(Bytes * 10 * 1'000'000'000 / BaudRate);
    FWireTime = FWireTime.load() + Time;
    const auto End = std::chrono::steady_clock::now() + Time;
    std::this_thread::sleep_until(End - std::chrono::microseconds(200));
    while (std::chrono::steady_clock::now() < End)
        std::this_thread::yield();
}

void TPseudoTerminal::Serve(TSimulatedDevice& Device)
{
    while (!FIsStopped) {
        pollfd Ready{FMaster, POLLIN, 0};
        char Bytes[1024];
        const ssize_t Count = poll(&Ready, 1, 50) > 0 ? read(FMaster, Bytes, sizeof Bytes) : 0;
        if (Count <= 0)
            continue;
        BeforeAnswer();
        SpendOnWire(Count);
        QByteArray Answer = Device.Receive(QByteArray(Bytes, Count));
        if (Spoil)
            Answer = Spoil(Answer);
        for (auto Left = PrintingTime; Left.count() > 0; Left -= BusySignal) {
            std::this_thread::sleep_for(BusySignal);
            if (write(FMaster, "\x16", 1) != 1)
                break;
        }
        SpendOnWire(Answer.size());
        for (qsizetype Sent = 0; Sent < Answer.size();) {
            const ssize_t Part =
                write(FMaster, Answer.data() + Sent, static_cast<size_t>(Answer.size() - Sent));
            if (Part <= 0)
                break;
            Sent += Part;
        }
    }
}
