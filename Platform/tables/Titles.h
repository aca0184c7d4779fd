#pragma once

#include <QStringList>

#include <vector>

// A cell of a title block. Titles such as "Цени|Продажна" and "Цени|Доставна" beside each other share a cell
// "Цени" above their own ones; a title of fewer levels reaches down to the rows.
struct TTitleCell {
    QString Text;
    int Level;
    int Levels; // down
    int First;  // column
    int Columns;

    bool IsOver(int Column) const { return Column >= First && Column < First + Columns; }
};

std::vector<TTitleCell> ArrangeTitles(const QStringList& Titles);
int TitleLevels(const std::vector<TTitleCell>& Cells);
