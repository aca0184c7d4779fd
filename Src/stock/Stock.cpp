#include "Src/stock/Stock.h"

#include "Src/nomenclatures/Nomenclatures.h"

void ConnectStock()
{
    OpenInactiveArticles = ShowInactiveArticles;
}
