#pragma once

#include <QtGlobal>

#include <functional>

class EError;

// From now on whatever no code catches is told to the user. With another version than the database's, errors
// of the database say that this may be why. After a lost connection the windows stay as they are, and the
// user tries again until the server is back, or ends the program. What was not committed by then is not
// saved, and nobody was told that it was.
void InstallFailureHandler(bool VersionsDiffer);

// Open work that exists only in this program: it goes to a file as soon as the connection is lost.
class TKeptOpenWork {
public:
    explicit TKeptOpenWork(std::function<void()> Save);
    ~TKeptOpenWork();
    Q_DISABLE_COPY_MOVE(TKeptOpenWork)

private:
    const std::function<void()> FSave;
    friend void KeepOpenWork();
};
void KeepOpenWork(); // saves all such work now

// Tells the user that the connection is lost, until he has it back or ends the program.
void AwaitConnection();

// Whoever tells failures himself lets a lost connection travel on to the failure handler.
bool IsLostConnection(const EError& Error);

// Runs the work as Guarded does, and once more when the connection broke meanwhile and is back: nobody looks
// whether a scan has come through. So the work must leave no half of itself behind when it fails.
void Insist(const std::function<void()>& Work);

// Ends the program at once after another program has called it, where the local settings say so.
void ExitAfterExternalCall(int ExitCode);

// Ends the process without a further word; tests put something else in its place.
extern std::function<void(int ExitCode)> EndProcess;
