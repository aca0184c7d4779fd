#pragma once

#include "Tests/Peers/desk/Wire.h"

// The fiscal device of a test's workstation. The local settings name it, and
// the sample pharmacy knows it and its operator. Waiting for it takes no
// time. It is a member of a fixture whose settings are open; link CashDesk.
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

    // Cuts the cable, at once or as soon as a condition holds
    // after a command. The reply to that command is lost.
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
