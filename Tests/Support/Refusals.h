#pragma once

#include "Platform/values/Errors.h"

#include <gmock/gmock-matchers.h>

// Expects that the statement raises an error whose text contains these words.
#define EXPECT_REFUSAL(Statement, Words)                                                                     \
    EXPECT_THAT([&] { Statement; }, ::testing::ThrowsMessage<EError>(::testing::HasSubstr(Words)))
