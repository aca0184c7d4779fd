#pragma once

#include <QString>

// Is this another version than the one that the database belongs to? Builds of one version work together. The
// user is told when ShowMessage says so.
bool CheckExeVersion(bool ShowMessage);

// These ask any database, and show no message.
bool IsOfAnotherVersion(class TTransaction& Reading);
QString VersionOfDatabase(TTransaction& Reading); // "1.4.0"
