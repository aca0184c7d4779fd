#pragma once

#include "Platform/grid/Grid.h"
#include "Tests/Support/Answers.h"

inline void RunAction(QWidget& Window, const char* Action)
{
    Find<TAction>(Window, Action)->Execute();
}

inline TDataSet& GridRows(QWidget& Window, const char* Grid)
{
    return *Find<TGrid>(Window, Grid)->DataSet();
}
