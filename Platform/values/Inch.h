#pragma once

constexpr double MillimetresPerInch = 25.4;
