#include "Src/fiscal/wire/FiscalLogs.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"

#include <QDir>
#include <QLocale>
#include <QSaveFile>

namespace {

QString LogFolder()
{
    return FDProgramFolder() + "/FPLog/";
}

void SaveLog(const QString& Name, const QString& Extension, const QStringList& Lines)
{
    if (Name.isEmpty() || !QDir().mkpath(LogFolder()))
        return;
    QSaveFile File(LogFolder() + SafeFileName(Name) + Extension);
    if (!File.open(QIODevice::WriteOnly))
        return;
    for (const QString& Line : Lines)
        File.write(ToWin1251(Line) + "\r\n");
    File.commit();
}

QString Described(int Command, const QString& Text)
{
    return QString("%1 (%2) -> %3").arg(QString::number(Command, 16).toUpper()).arg(Command).arg(Text);
}

} // namespace

void LogCommandResult(const QString& Command, bool Done, const QString& ErrorText, QStringList& Log)
{
    if (FDOptions().N18LogFPCommands)
        Log += Command + " -> " + (Done ? "ok" : "error: " + ErrorText);
}

void SaveCommandLog(const QString& UNP, const QStringList& Log)
{
    SaveLog(UNP, ".err.log", Log);
}

void SaveScriptLog(const QString& Name, const QStringList& Script)
{
    SaveLog(Name, ".log", Script);
}

void LogFrameExchange(const TFrameExchange& Exchange)
{
    if (!FDOptions().N18LogFPCommandsExt)
        return;
    const QString Border(52, '=');
    for (const QString& Line : {
             Border,
             "Sent Raw       : " + HexDump(Exchange.SentRaw),
             "Sent Type/Data : " + Described(Exchange.SentCommand, Exchange.SentText),
             "Received Raw   : " + HexDump(Exchange.ReceivedRaw),
             "Recv Type/Data : " + Described(Exchange.ReceivedCommand, Exchange.ReceivedText),
             "Received SBA   : " + FormatStatusBits(Exchange.Status),
             Border,
             QString(),
         })
        WriteFPCLogLine(Line);
}

void WriteFPCLogLine(const QString& Text)
{
    const QDateTime Now = QDateTime::currentDateTime();
    AppendToTextFile(LogFolder() + "FPCLog_" + Now.toString("yyMMddHH") + ".log",
                     QLocale().toString(Now.date(), QLocale::ShortFormat) + Now.toString(" hh:mm:ss ") +
                         Text + "\r\n",
                     true);
}

bool AppendToTextFile(const QString& FileName, const QString& Text, bool IsUtf8)
{
    QFile File(FileName);
    if (!File.open(QIODevice::Append))
        return false;
    const QByteArray Bytes = IsUtf8 ? Text.toUtf8() : ToWin1251(Text);
    return File.write(Bytes) == Bytes.size() && File.flush();
}

QString HexDump(const QByteArray& Bytes)
{
    return QString::fromLatin1(Bytes.toHex(' ').toUpper());
}
