#pragma once

class TGrid;
class TGridModel;

// Where several rows are selected, they stay so when the data set is read anew, by its KeyFields: others add
// and delete rows while the user selects his.
void KeepSelection(TGrid& Grid, TGridModel& Model);

// It is one that was kept so behind an action, for the next step with the same rows. Who exports means rows
// only when he has selected them himself since. What others change doesn't make it old.
bool IsSelectionOld(const TGrid& Grid);
