#pragma once

// How a pharmacy has set its program, and whom it lets do what, by its seed: every fourth leaves everything
// as it is delivered, the ones between change ever more. Each setting and right is drawn by its own name, so
// that a new one leaves the others as they were.
bool KeepsWhatIsDelivered(unsigned Seed);
void MixGeneralSettings(unsigned Seed);
void MixOwnSettings(unsigned Seed);
void MixRights(unsigned Seed);
