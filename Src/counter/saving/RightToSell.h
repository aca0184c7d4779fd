#pragma once

#include <initializer_list>

// Every road to a new sale leads through this: the menu, quick access, the lists, a scan. Raises where the
// user at work lacks one of the rights; the auditor sells nothing.
void CheckRightToSell(std::initializer_list<int> Rights);
