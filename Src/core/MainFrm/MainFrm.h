#pragma once

#include "Platform/forms/MainFrame.h"
#include "Src/core/DataModule.h"

// The program's window: menus that open every feature.
class TMainForm : public TMainFrame {
    Q_OBJECT

public:
    TMainForm();
};

int RunTavorin();
