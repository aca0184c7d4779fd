#pragma once

// The settings of this workstation that reports follow.
struct TReportSettings {
    bool PrintToMatrixPrinter = false;
    bool AutoShowReportParamDialog = false; // the dialog comes again when the preview closes
    bool UseCustomZoomLevelOnNzokStatusReportPreview = false;
    int ZoomLevelOnNzokStatusReportPreview = 100;
    double FormScallingFactor = 1; // for the external report program
    double GridFontSize = 0;
    bool SecondPassLogin = false;
};

extern TReportSettings ReportSettings;
