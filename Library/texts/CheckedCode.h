#pragma once

#include <QString>

// The code on customer cards and article labels: 0, the
// number in six digits and a check digit, a valid EAN-8.
QString BuildCheckedCode(int Number);
