#pragma once

// The fund's categories for groups of veterans.
enum class TVeteranCategory { vcNone, vcVeteran, vcWarInvalid, vcWarVictim };
using enum TVeteranCategory;
