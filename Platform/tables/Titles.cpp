#include "Platform/tables/Titles.h"

std::vector<TTitleCell> ArrangeTitles(const QStringList& Titles)
{
    int Depth = 1;
    for (const QString& Title : Titles)
        Depth = qMax(Depth, static_cast<int>(Title.count('|')) + 1);
    std::vector<TTitleCell> Cells;
    for (int Level = 0; Level < Depth; ++Level) {
        QString Common;
        for (int Column = 0; Column < Titles.size(); ++Column) {
            const int Last = static_cast<int>(Titles[Column].count('|'));
            const QString Above = Level < Last ? Titles[Column].section('|', 0, Level) : QString();
            if (Level < Last && Above == Common && !Cells.empty())
                ++Cells.back().Columns;
            else if (Level <= Last)
                Cells.push_back({Titles[Column].section('|', Level, Level), Level,
                                 Level < Last ? 1 : Depth - Level, Column, 1});
            Common = Above;
        }
    }
    return Cells;
}

int TitleLevels(const std::vector<TTitleCell>& Cells)
{
    return Cells.empty() ? 0 : Cells.back().Level + Cells.back().Levels;
}
