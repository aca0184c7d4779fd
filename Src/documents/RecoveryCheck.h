#pragma once

#include <QString>

// Has somebody put an old copy in place of the database? Each workstation notes outside it how many documents
// it saw last, and compares at its start.

// After a document was saved. It counts at most once in the interval of the local settings, and in the
// background.
void SaveDocumentCountsSnapshot();

// False when the newest document of a kind is older than the noted one and too many are missing.
bool IsRecoveryCheckPassed();

// Has somebody restored or cleared it by the program since that note, and so knows what is missing?
bool WasReplacedOnPurpose();

// Under this name the database keeps the moment when that was done.
inline const QString DatabaseReplacedAt = "DatabaseReplacedAt";

QString DocumentCountsFile();
