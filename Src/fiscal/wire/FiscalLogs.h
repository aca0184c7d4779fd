#pragma once

#include "Src/fiscal/devices/FiscalStatus.h"

// Two logs of the traffic with the fiscal device, in the folder FPLog beside the program: the script and
// the commands of each receipt, and every frame, hour by hour. Options switch them on. A log that can't be
// written is nobody's failure.

// One command of a receipt with its outcome.
void LogCommandResult(const QString& Command, bool Done, const QString& ErrorText, QStringList& Log);
void SaveCommandLog(const QString& UNP, const QStringList& Log);
void SaveScriptLog(const QString& Name, const QStringList& Script);

// One frame sent, and what came back. Texts and bytes hold no password.
struct TFrameExchange {
    QByteArray SentRaw;
    int SentCommand = 0;
    QString SentText;
    QByteArray ReceivedRaw;
    int ReceivedCommand = 0;
    QString ReceivedText;
    TFiscalStatus Status{};
};

void LogFrameExchange(const TFrameExchange& Exchange);
void WriteFPCLogLine(const QString& Text);

bool AppendToTextFile(const QString& FileName, const QString& Text, bool IsUtf8);

// "01 24 FF"
QString HexDump(const QByteArray& Bytes);
