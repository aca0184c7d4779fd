#pragma once

#include <QColor>

struct TGridCell;

// Makes the cell of an article's name bold and coloured when the name holds one of the pharmacy's signs.
void MarkArticleName(TGridCell& Cell);

// The colour of the form on which a controlled drug is sold; invalid for other goods.
QColor DrugFormColour(int DrugTypeID);
