#pragma once

#include "Src/deliveries/receipt/RecoverFile.h"
#include "Src/deliveries/receipt/Release.h"

class TDelivery;

// One goods receipt from start to end: an unfinished one is resumed, or a
// number is chosen; rights decide between editing, releasing and printing;
// header and lines are entered and saved; the finish dialog closes it.

// Repeats the editor and the finish dialog until the user no longer returns from that. Asks for the number
// when none is given.
void ReceiveGoods(TDeliveryKind Kind, int DocumentNo = -1, bool SkipHeaderDialog = false);

// For a delivery that has just been saved. Stores what the
// user changes in the dialog; he may also set ReturnToEditor.
void ExecuteFinishDialog(TDelivery& Delivery, const std::optional<TRelease>& Release = {});

QString DeliveryCaption(TDeliveryKind Kind);
QString DeliveryReportName(); // the layout in which this workstation prints goods receipts
