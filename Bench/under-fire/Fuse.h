#pragma once

#include <QElapsedTimer>

#include <atomic>
#include <memory>
#include <vector>

// Kills this process at a random point of a piece of work. Short stages of the work are the dangerous ones,
// and a moment drawn from the whole time would seldom hit them. So the first round only measures the stages.
// Each later round draws a stage first, then a moment within it.
class TFuse {
public:
    TFuse(int Stages, bool IsLive) : FLengths(size_t(Stages)), FIsLive(IsLive) {}

    void Enter(int Stage); // stage 0 begins a round
    void Leave();          // ends the round; the process was not killed in it

private:
    std::vector<qint64> FLengths; // of the stages, in microseconds
    const bool FIsLive;
    bool FIsTimed = false;
    int FStage = -1, FFatalStage = -1;
    QElapsedTimer FClock;
    std::shared_ptr<std::atomic<bool>> FIsBurning;
};
