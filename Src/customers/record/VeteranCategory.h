#pragma once

// Under which the fund knows the members of a group of veterans.
enum TVeteranCategory { vcVeteran = 1, vcWarInvalid = 2, vcWarVictim = 3 };
