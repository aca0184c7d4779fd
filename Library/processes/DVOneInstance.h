#pragma once

#include "Platform/system/InstanceLock.h"
#include "Platform/values/Errors.h"

#include <QLocalSocket>
#include <QObject>

#include <functional>
#include <memory>

class QLocalServer;

class EDVOneInstance : public EError {
public:
    using EError::EError;
};

// Lets a program notice that another copy of it runs on this computer, whoever started that one. The main
// window owns one, sets its properties and calls Loaded.
class TDVOneInstance : public QObject {
    Q_OBJECT

public:
    explicit TDVOneInstance(QObject* Owner);
    ~TDVOneInstance() override;

    bool Terminate = true;           // end this copy when there is another
    bool InformUser = false;         // tell the user
    bool RaisePriorInstance = false; // bring the other copy's window to the front when this one goes

    // Whether another user of this computer has started the other copy, in a session of his own.
    bool IsOfAnotherUser() const { return FIsOfAnotherUser; }

    // Called when another copy runs; it may still change the first three.
    std::function<void(TDVOneInstance& Sender)> OnApplicationExists;

    void Loaded();

private:
    bool AnotherRuns();
    void ListenForOthers();

    std::unique_ptr<TInstanceLock> FLock;
    QLocalServer* FServer = nullptr;
    QLocalSocket FCall; // to the other copy
    bool FIsOfAnotherUser = false;
};
