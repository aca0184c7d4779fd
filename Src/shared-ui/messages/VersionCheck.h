#pragma once

// Is this another version than the one that the database belongs to? Builds of one version work together. The
// user is told when ShowMessage says so.
bool CheckExeVersion(bool ShowMessage);
bool IsOfAnotherVersion(class TTransaction& Reading); // the same for any database, without a message
