#include "Src/settings/AppOptions.h"
#include "Tests/Support/SettingsFolder.h"

#include <gtest/gtest.h>

TEST(AppOptions, Opens)
{
    TSettingsFolder Folder;
    const TAppOptionsOwner Options = OpenAppOptions();
    EXPECT_EQ(AppOptions->N18FDComPort(), 1);
}
