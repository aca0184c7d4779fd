#pragma once

#include "Src/nzok-reporting/veterans/VeteransClaim.h"

struct TVeteranWorkbookOptions {
    bool AddsSumLines = false; // behind each prescription of a veteran
    // Without it the file is a bare sheet of texts, for programs that read nothing else.
    bool IsFormatted = true;
};

// Writes the list of prescriptions that goes to the fund with the invoice, and answers the file's full name.
QString ExportVeteranReport(const QString& Folder, EVeterans Whose, QDate First, QDate Last,
                            const TVeteranWorkbookOptions& Options);
