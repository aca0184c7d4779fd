#pragma once

class TForm;

// The code behind the stored reports. Each room has the reports of one
// subject, a file for each report or few that share their data, and one header
// with the function that registers them; ReportCatalogue.cpp calls those.
void RegisterReportCatalogue(); // before the first report runs; again does nothing

void ConnectReportCatalogue(); // once, when the program starts

TForm* NewReportEditForm(); // where the catalogue is kept
