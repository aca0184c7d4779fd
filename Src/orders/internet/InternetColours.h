#pragma once

#include "Src/orders/window/OrderColours.h"

// What colours tell in an order over the internet. The fund's codes are compared as long as the user wants
// it; stock that wasn't asked for yet has a colour where it is going to be known.
std::vector<TOrderColour> InternetColours(TDeliveryKind Store, const std::function<bool()>& ComparesFundCodes,
                                          bool KnowsStock, bool AsksStock);

void ShowLegend(const std::vector<TOrderColour>& Colours, QWidget* Owner);
