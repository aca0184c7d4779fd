#include "Src/settings/VATLevels.h"

static const TRecordTable Table{"VAT_LEVEL", {"ID", "DESCRIPTION=Description", "VAT", "FD_TAX_GROUP"}};

TVATLevels::TVATLevels()
    : TSettingList(Table,
                   {{"DESCRIPTION", "Description", 100}, {"VAT", "VAT"}, {"FD_TAX_GROUP", "FD_TAX_GROUP"}})
{}
