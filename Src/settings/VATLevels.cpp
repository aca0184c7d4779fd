#include "Src/settings/VATLevels.h"

static const TRecordTable VATLevelTable{"VAT_LEVEL",
                                        {"ID", "DESCRIPTION=Description", "VAT", "FD_TAX_GROUP"}};

TVATLevels::TVATLevels()
    : TSettingList(VATLevelTable,
                   {{"DESCRIPTION", "Description", 100}, {"VAT", "VAT"}, {"FD_TAX_GROUP", "FD_TAX_GROUP"}})
{}
