#pragma once

#include <QString>

// The form on which a customer consents to the keeping of his data: a document beside the program, which the
// pharmacy may adapt.

void ShowGDPRAgreement(); // offers to fetch the form when it is missing

// Fetches the chain's current form. The old one stays beside
// it under a number. Raises Failure when there is none.
void DownloadGDPRAgreement(const QString& Failure);
