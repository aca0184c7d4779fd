#pragma once

struct TGridCell;

// Makes the cell of an article's name bold and coloured when the name holds one of the pharmacy's signs.
void MarkArticleName(TGridCell& Cell);
