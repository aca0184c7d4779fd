#pragma once

#include <initializer_list>

// Called on every way to a new sale: from the menu, quick access, the lists, a scan. Raises when the user at
// work lacks one of the rights; the auditor may sell nothing.
void CheckRightToSell(std::initializer_list<int> Rights);
