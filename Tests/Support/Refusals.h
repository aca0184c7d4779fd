#pragma once

#include "Platform/values/Errors.h"

#include <gmock/gmock-matchers.h>

// The statement is refused with a sentence that holds these words: the refusal that the test means, and no
// other.
#define EXPECT_REFUSAL(Statement, Words)                                                                     \
    EXPECT_THAT([&] { Statement; }, ::testing::ThrowsMessage<EError>(::testing::HasSubstr(Words)))
