#pragma once

// Asks for a period, and shows which packs with a producer's
// bonus were sold in it, by whom, and what they earned.
void ExecuteProducerBonusReport();
