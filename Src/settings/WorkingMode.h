#pragma once

#include "Platform/settings/Secret.h"
#include "Platform/values/Published.h"

// Does the pharmacy work on its own, or as a member of a chain whose central server keeps the master data?
// And how it reaches the chain.
class TGeneralOptionsPharmWorkingModeSettings : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(bool, UseVirelan)
    PUBLISHED(QString, WSServerAddress)
    PUBLISHED(QString, WSUserName)
    PUBLISHED(TSecret, WSPassword)

public:
    void Load();
    void Save();
};
