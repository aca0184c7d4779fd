#pragma once

#include "Src/orders/window/OrderColours.h"

// The colours of an order over the internet. Fund codes are compared as long as the user wants that. Lines
// whose stock has still to be asked for have a colour, too.
std::vector<TOrderColour> InternetColours(TDeliveryKind Store, const std::function<bool()>& ComparesFundCodes,
                                          bool KnowsStock, bool AsksStock);

void ShowLegend(const std::vector<TOrderColour>& Colours, QWidget* Owner);
