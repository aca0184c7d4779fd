#pragma once

#include "Platform/db/DatabaseError.h"

// The connection broke in the middle of a unit of work, of which nothing is stored. The connection is back by
// now, so the work can be done once more. What was typed stays in its field, as after any lost connection.
class EBrokenOff : public EDatabaseError {
public:
    explicit EBrokenOff(const EDatabaseError& Lost)
        : EDatabaseError("Връзката беше прекъсната и нищо не е записано. Опитайте отново.", Lost.ServerText(),
                         Lost.Code(), Lost.SqlCode())
    {}
};
