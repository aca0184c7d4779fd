#pragma once

#include "Platform/values/Published.h"
#include "Src/settings/SettingList.h"

// A rate of value added tax, and the group under which fiscal devices know it: 0 for А, 1 for Б and so on.
class TVATLevel : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QString, Description)
    PUBLISHED(double, VAT)
    PUBLISHED(int, FD_TAX_GROUP)
};

class TVATLevels : public TSettingList<TVATLevel> {
public:
    TVATLevels();
};
