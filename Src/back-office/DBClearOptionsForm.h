#pragma once

#include "Src/shared-ui/choosing/CheckedListForm.h"

// What else a database that is handed on shall forget,
// after its documents. All that is ticked goes, or nothing.
class TDBClearOptionsForm : public TCheckedListForm {
    Q_OBJECT

public:
    TDBClearOptionsForm();

protected:
    bool CloseQuery(int& Result) override;
};
