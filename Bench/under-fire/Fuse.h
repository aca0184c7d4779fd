#pragma once

#include <QElapsedTimer>

#include <atomic>
#include <memory>
#include <vector>

// Kills this process at a random point of a piece of work. The stages of that work differ much in length, and
// the short ones are the dangerous ones. So the first round is only timed; in each later one a stage is
// drawn, and then a moment within the time that it took before.
class TFuse {
public:
    TFuse(int Stages, bool IsLive) : FLengths(size_t(Stages)), FIsLive(IsLive) {}

    void Enter(int Stage); // 0 begins a round
    void Leave();          // ends it; a process that has come so far lives on

private:
    std::vector<qint64> FLengths; // in microseconds
    const bool FIsLive;
    bool FIsTimed = false;
    int FStage = -1, FFatalStage = -1;
    QElapsedTimer FClock;
    std::shared_ptr<std::atomic<bool>> FIsBurning;
};
