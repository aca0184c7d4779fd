#pragma once

#include <QVariant>

// Named settings as the database keeps them, the same on every workstation: "12.5", "T", "01.05.2010
// 14:30:00" (no time at midnight). No date at all is a null.
QVariant EnvVarToText(const QVariant& Value);
QVariant TextToEnvVar(const QString& Name, const QString& Text, QMetaType Type);
