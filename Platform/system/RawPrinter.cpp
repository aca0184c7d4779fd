#include "Platform/system/RawPrinter.h"

#include "Platform/values/Errors.h"

#include <QPrinterInfo>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#include <winspool.h>
#ifdef _MSC_VER
#pragma comment(lib, "winspool")
#endif
#else
#include <QProcess>
#endif

namespace {

#ifdef Q_OS_WIN
bool Send(const QString& PrinterName, const QString& Title, const QByteArray& Bytes)
{
    std::wstring Printer = PrinterName.toStdWString(), Document = Title.toStdWString(), Kind = L"RAW";
    HANDLE Handle = nullptr;
    if (!OpenPrinterW(Printer.data(), &Handle, nullptr))
        return false;
    DOC_INFO_1W Info{Document.data(), nullptr, Kind.data()};
    DWORD Written = 0;
    const bool Sent =
        StartDocPrinterW(Handle, 1, reinterpret_cast<LPBYTE>(&Info)) != 0 &&
        WritePrinter(Handle, const_cast<char*>(Bytes.data()), static_cast<DWORD>(Bytes.size()), &Written) &&
        Written == static_cast<DWORD>(Bytes.size()) && EndDocPrinter(Handle);
    ClosePrinter(Handle);
    return Sent;
}
#else
bool Send(const QString& PrinterName, const QString& Title, const QByteArray& Bytes)
{
    QProcess Spooler;
    QStringList Words{"-o", "raw", "-t", Title};
    if (!PrinterName.isEmpty())
        Words += {"-d", PrinterName};
    Spooler.start("lp", Words);
    Spooler.write(Bytes);
    Spooler.closeWriteChannel();
    return Spooler.waitForFinished() && Spooler.exitStatus() == QProcess::NormalExit &&
           Spooler.exitCode() == 0;
}
#endif

} // namespace

void PrintRaw(const QString& PrinterName, const QString& Title, const QByteArray& Bytes)
{
    const QString Name = PrinterName.isEmpty() ? QPrinterInfo::defaultPrinterName() : PrinterName;
    if (!Send(Name, Title, Bytes))
        throw EError((Name.isEmpty() ? QString("Печатът не успя: няма избран принтер.")
                                     : "Печатът на „" + Name + "“ не успя.") +
                     " Проверете принтера и опитайте отново.");
}
