#pragma once

class TGrid;
class TGridModel;

// Where several rows are selected, they stay so when the data set is read anew, by its KeyFields: others add
// and delete rows while the user selects his.
void KeepSelection(TGrid& Grid, TGridModel& Model);

// Whether the selection was kept after an action, for the next step with the same rows. Who exports means the
// selected rows only when he has selected them himself since then. Changes by others make no selection old.
bool IsSelectionOld(const TGrid& Grid);
