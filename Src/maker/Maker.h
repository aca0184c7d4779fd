#pragma once

#include <QDateTime>

#include <functional>

// What comes from the program's maker: new versions, patches, news, help and remote support.

class QObject;

void ConnectMaker(); // once, when the program starts

// These ask the maker's server at the start, and offer what is new as long as the owner lives.
void CheckReleasedVersion(QObject* Owner);
void CheckForPatches(QObject* Owner); // only on the computer with the database

void CheckNewVersion(); // when the user asks for it

// Call it before anybody logs in. A patch that broke off is given up; where it was changing tables, the user
// may have the database back as it was before, and then the program isn't connected any more. Raises while
// nobody can work with the database, since it is half of a new version.
void SettleBrokenPatches();

void ShowUserManual();
void ShowWhatsNew();                    // on the web, or else from the file that came with the program
void ShowNews(const QDateTime& Newest); // once they are shown, all news up to that moment are old
void ShowHowTo();
void ShowOnlineSupportCenter();
void ShowSupportCenter();
bool RunRemoteSupportTool(); // false when there is none to run

// The notice of a new version comes at its first five starts, unless the user closes it.
bool ShouldShowWhatsNew();
void CloseWhatsNew();

// Puts a backup in the place of the whole database and begins the day anew. The user is told of a failure.
inline std::function<void(const QString& BackupFile)> ReturnToBackup;

// Closes the program without a question, since an installer is about to replace it.
inline std::function<void()> EndForUpdate;
