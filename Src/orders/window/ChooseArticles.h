#pragma once

#include "Src/orders/lines/OrderParams.h"
#include "Src/orders/lines/Wanted.h"

class QWidget;

// Lets the user choose articles of ours for an order, one or several at once as the settings say.
std::vector<TWanted> ChooseArticles(const TOrderParams& Params, int CurrentID, QWidget* Owner);
