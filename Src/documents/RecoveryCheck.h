#pragma once

#include <QString>

// Finds out whether somebody has put an old copy in place of the database. Each workstation notes, outside
// the database, how many documents there were, and compares that when the program starts.

// Notes the counts; call it after a document was saved. It counts in the background, and at most once in the
// interval of the local settings.
void SaveDocumentCountsSnapshot();

// False when the newest document of a kind is older than the noted one and too many are missing.
bool IsRecoveryCheckPassed();

// Whether the database was restored or cleared with the program since the last note, so that somebody knows
// what is missing.
bool WasReplacedOnPurpose();

// The name under which the database keeps the moment of that.
inline const QString DatabaseReplacedAt = "DatabaseReplacedAt";

QString DocumentCountsFile();
