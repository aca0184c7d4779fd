#pragma once

#include <QFileDevice>
#include <QString>

#include <optional>

// Who may read and change a file. What holds passwords or patients is written with one.
class TFileAccess {
public:
    TFileAccess();                                  // the owner, and the computer's administrators
    static TFileAccess Of(const QString& FileName); // that of the file; as above while there is none

    // The owner and those whom he has named, but not everybody on this computer.
    TFileAccess WithoutStrangers() const;

    // The same for a new file, if it will stay on this computer. A disk without Home may be taken to another
    // one; Windows' rights would name nobody there, so nothing is said of the file, and its folder decides.
    std::optional<TFileAccess> ForFile(const QString& FileName, const QString& Home) const;

    void Give(QFileDevice& File) const; // some disks know no owners: there everybody reads everything

private:
#ifdef Q_OS_WIN
    using TRules = QString; // as the system writes them
#else
    using TRules = QFileDevice::Permissions;
#endif
    explicit TFileAccess(const TRules& Rules) : FRules(Rules) {}

    TRules FRules;
};
