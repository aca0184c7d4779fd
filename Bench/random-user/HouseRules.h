#pragma once

// Chooses the settings and rights of a pharmacy by its seed. Every fourth pharmacy keeps everything as it is
// delivered, and the others change more and more. Each setting and right is chosen by its own name, so that a
// new one doesn't change the others.
bool KeepsWhatIsDelivered(unsigned Seed);
void MixGeneralSettings(unsigned Seed);
void MixOwnSettings(unsigned Seed);
void MixRights(unsigned Seed);
