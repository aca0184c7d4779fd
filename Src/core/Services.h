#pragma once

#include <QDateTime>
#include <QStringList>

#include <functional>

class QMenu;

// What the main window runs at its start, by its timers and on events of the database, and other subsystems
// bring. Each fills in its own when the program starts (ConnectVerification and its like); where one is
// empty, that step is left out.
struct TServices {
    // Fiscal devices
    std::function<void()> EnsureAuditorUser; // before everybody who logs in
    std::function<void(int UserID)> AuditLogin;

    // Reports: adds the catalogue of the user who has logged in
    std::function<void(QMenu& Reports)> FillReportMenu;

    // Verification of medicines
    std::function<void()> InitVerification;
    std::function<int()> CountDeferredVerifications;

    // Gateway to other programs on this computer: started, updated or restarted by events
    std::function<void(const QString& Event)> RunGateway;

    // Fund: notes from its spreadsheets, when its nomenclature has changed
    std::function<void()> UpdateFundNotes;
    std::function<void()> CheckFundUpdates; // and offer them; each time the window is shown
    std::function<void()> ChangeFundPacks;  // when a new day asks for it, also if the program runs overnight

    // Partners: the products of the makers' card programmes, once a day
    std::function<void()> UpdateCardProducts;

    // Back office
    std::function<void()> CheckPersonalData;
    std::function<void()> CheckForUpdates; // each time the window is shown
    std::function<void(std::function<void(int Count, bool Important, const QDateTime& Newest)> Found)>
        CheckNews;
};

inline TServices Services;

// Runs a step that may be missing.
template <typename... TArguments, typename... TValues>
void Run(const std::function<void(TArguments...)>& Step, TValues&&... Values)
{
    if (Step)
        Step(std::forward<TValues>(Values)...);
}
