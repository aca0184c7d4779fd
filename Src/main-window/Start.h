#pragma once

// The whole program, from its command line to its end.
int RunTavorin();

// How long the splash stays at each of its two stops.
extern int SplashPauseMs;
