#pragma once

struct TGridCell;

// For the cell of an article's name: bold and coloured where the name holds one of the pharmacy's signs.
void MarkArticleName(TGridCell& Cell);
