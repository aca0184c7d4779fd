#pragma once

#include "Src/nzok-reporting/veterans/VeteransClaim.h"

struct TVeteranWorkbookOptions {
    bool AddsSumLines = false; // a line with the sum follows each prescription of a veteran
    // When false, the file is a bare sheet of texts, for programs that can read nothing else.
    bool IsFormatted = true;
};

// Writes the list of prescriptions that goes to the fund with the invoice. Answers the file's full name.
QString ExportVeteranReport(const QString& Folder, EVeterans Whose, QDate First, QDate Last,
                            const TVeteranWorkbookOptions& Options);
