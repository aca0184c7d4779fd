#pragma once

#include "Platform/values/Errors.h"

#include <QByteArray>

#include <array>

class EVersionInfoError : public EError {
public:
    using EError::EError;
};

// Major, minor, release and build number.
using TVersionNumbers = std::array<quint16, 4>;

// The version resource of a program or library file, whole as it stands there.
class TVersionInfo {
public:
    void LoadFromFile(const QString& FileName); // left empty when it raises EVersionInfoError
    TVersionNumbers GetFixedVersion() const;
    QString VersionText2() const;
    QString VersionText4() const;
    const QByteArray& Data() const { return FData; }

private:
    QByteArray FData;
};

const TVersionInfo& VersionInfo(); // of the running program

// Just the numbers, for files that may have none.
struct TDVFileVersion {
    QString Text; // without the build number
    quint16 Major = 0, Minor = 0, Release = 0, Build = 0;

    bool LoadFromFile(const QString& FileName);
};

QString GetFileVersionText(const QString& FileName,
                           bool WithBuild); // "0.0.0" or "0.0.0.0" for a file without one

// The major number and as many of the others as Parts says.
QString FormatVersionNumbers(const TVersionNumbers& Version, int Parts);
