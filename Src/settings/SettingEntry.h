#pragma once

#include "Library/dialogs/DVParam.h"
#include "Src/core/workstation/Setting.h"

// The control for a setting, by its type and the words of its declaration. It is called like the setting.
TParamControl MakeEntry(const TSetting& Setting);

// Lists that only later subsystems know, by the names of their settings: the models of fiscal devices.
extern std::map<QString, std::function<TKeyItems()>> SettingChoices;
