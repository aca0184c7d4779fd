#pragma once

#include "Platform/settings/Secret.h"

#include <QThread>

// Does to the gateway's service what some workstation has asked for, if it is installed on this computer.
// Nobody waits for it: what goes wrong is written to the daily log.
class TTVNConnectServiceManager : public QThread {
    Q_OBJECT

public:
    enum EAction { Start, Update, Restart };

    explicit TTVNConnectServiceManager(EAction Action);

private:
    void run() override;
    void RunUpdate() const;
    QString UpdaterSettingsFile() const;

    const EAction FAction;
    const TSecret FArchivePassword;
    const QString FNoCacheSuffix;
};

// Does what the database's events TVNC_START, TNVC_UPDATE and TVNC_RESTART ask for. Returns at once.
void RunTVNConnectServiceEvent(const QString& Event);

void ConnectGateway(); // once, when the program starts
