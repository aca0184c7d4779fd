#pragma once

#include <QStringList>

#include <functional>

// Asks the distributor's server for delivery files while the user goes on. Finished always comes, with the
// names of the files or none.
void CheckDeliveriesInBackground(const QString& PharmacyCode,
                                 const std::function<void(const QStringList& Files)>& Finished);
