#pragma once

#include <QList>
#include <QString>

#include <functional>

// Is stock being counted anywhere in the pharmacy? A full inventory takes articles out of the sale; a fast
// one has an open protocol. The answers are kept; they change with the events of the workstation that counts.
class TInventorisation {
public:
    // Refresh asks the database.
    bool IsActive(bool Refresh = false);
    bool IsImmediateActive(bool Refresh = false);

    void HandleDatabaseEvent(const QString& Name);

private:
    bool FActive = false;
    bool FImmediate = false;
};

extern TInventorisation Inventorisation;

// Runs the work, inside a unit of work. Correcting a batch or a supplier may lose what the running inventory
// has found of an article: then the user is told to count it anew.
void KeepCounted(const QList<int>& ArticleIDs, const std::function<void()>& Work);
