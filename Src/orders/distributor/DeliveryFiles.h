#pragma once

#include <QStringList>

#include <functional>

// Asks the distributor's server for delivery files while the user goes on. Finished is always called, with
// the names of the files or with none.
void CheckDeliveriesInBackground(const QString& PharmacyCode,
                                 const std::function<void(const QStringList& Files)>& Finished);
