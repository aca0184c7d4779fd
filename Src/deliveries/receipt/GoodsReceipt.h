#pragma once

#include "Src/deliveries/receipt/RecoverFile.h"
#include "Src/deliveries/receipt/Release.h"

class TDelivery;

// One goods receipt from start to end: an unfinished one is resumed, or a number is chosen; rights decide
// between editing, releasing and printing; header and lines are entered and saved; the finish dialog closes
// it.

// Until the user no longer returns from the finish dialog. Without a number he is asked for one.
void ReceiveGoods(TDeliveryKind Kind, int DocumentNo = -1, bool SkipHeaderDialog = false);

// For a delivery that has just been saved; stores what the user changes there. He may set its ReturnToEditor.
void ExecuteFinishDialog(TDelivery& Delivery, const std::optional<TRelease>& Release = {});

QString DeliveryCaption(TDeliveryKind Kind);
QString DeliveryReportName(); // as the workstation wants goods receipts printed
