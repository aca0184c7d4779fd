#pragma once

// The reports of GR_REPORT are shown and kept by a program of their own, which lies beside this one. Both
// wait for its end.
void RunGridReport(int ID);
void EditGridReports();
