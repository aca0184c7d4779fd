#pragma once

#include <functional>

class EError;

// Where work starts from a click, a key or a timer, its failures must not fly through the toolkit. Guarded
// runs the work and hands what it raises to the one handler of the program; an EAbort ends in silence.
// Returns false when something was raised; OnFailure runs before the user is told.
bool Guarded(const std::function<void()>& Work, const std::function<void()>& OnFailure = {});

// Shows a failure to the user. The program sets it at start; until then the text goes to the error output.
extern std::function<void(const EError& Error)> ShowFailure;
