#pragma once

#include "Tests/Peers/desk/Wire.h"

// The fiscal device of a test's workstation: the local settings name it, and the sample pharmacy knows it and
// its operator. Waiting for it takes no time. A member of a fixture whose settings are open; link CashDesk.
//
//     TCashDesk Desk;
//     ... sell ...
//     EXPECT_EQ(Desk.Receipts().back().Total, Currency(16.2));
//     EXPECT_THAT(Desk.Paper, Contains(StartsWith("АСПИРИН")));
//     Desk.Device->IsPaperOut = true;
class TCashDesk : public TWire {
public:
    explicit TCashDesk(const QString& Family = "datecs"); // one of SimulatedFamilies()

    QStringList Paper;
    const std::vector<TTill::TReceipt>& Receipts() const { return Device->Till.Receipts(); }

    // Nothing reaches the device and nothing comes back: from now on, or from the first time that this holds
    // after a command, whose reply is then lost.
    void PullOut() { FIsPulledOut = true; }
    void PullOutWhen(std::function<bool(const TTill& Till)> Condition)
    {
        FPullOutWhen = std::move(Condition);
    }
    void PlugIn() { FIsPulledOut = false; }

private:
    bool FIsPulledOut = false;
    std::function<bool(const TTill& Till)> FPullOutWhen;
};
