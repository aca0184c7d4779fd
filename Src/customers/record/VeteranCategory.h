#pragma once

// Under which the fund knows the members of a group of veterans.
enum class TVeteranCategory { vcNone, vcVeteran, vcWarInvalid, vcWarVictim };
using enum TVeteranCategory;
