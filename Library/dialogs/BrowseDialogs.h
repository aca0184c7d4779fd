#pragma once

#include <QString>

// Lets the user pick a folder; starts at Folder, where a confirmed choice stands afterwards.
class TDVBrowseFolderDialog {
public:
    QString Title;
    QString Folder;

    bool Execute();
};

// Asks for a computer of the local network by its name.
class TDVBrowseComputerDialog {
public:
    QString Caption;
    QString ComputerName;

    bool Execute();
};
