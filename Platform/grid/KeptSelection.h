#pragma once

class TGrid;
class TGridModel;

// Where several rows are selected, they stay so when the data set is read anew, by its KeyFields: others add
// and delete rows while the user selects his.
void KeepSelection(TGrid& Grid, TGridModel& Model);
