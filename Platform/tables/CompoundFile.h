#pragma once

#include <QByteArray>
#include <QString>

// One stream in a compound file, the envelope in which workbooks of the old format travel.
QByteArray CompoundFile(const QString& StreamName, QByteArray Stream);
