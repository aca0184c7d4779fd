#include "Bench/under-fire/Fuse.h"

#include "Bench/under-fire/Goods.h"

#include <csignal>
#include <thread>
#include <unistd.h>

void TFuse::Enter(int Stage)
{
    if (Stage == 0)
        FFatalStage = FIsLive && FIsTimed ? AtRandom(0, int(FLengths.size()) - 1) : -1;
    else if (FStage < 0)
        return; // an earlier process had begun this round
    else
        FLengths[size_t(FStage)] = FClock.nsecsElapsed() / 1000;
    FStage = Stage;
    FClock.start();
    if (Stage != FFatalStage || FIsBurning)
        return;
    FIsBurning = std::make_shared<std::atomic<bool>>(true);
    std::thread([IsBurning = FIsBurning, Delay = AtRandom(0, int(FLengths[size_t(Stage)]))] {
        std::this_thread::sleep_for(std::chrono::microseconds(Delay));
        if (*IsBurning)
            kill(getpid(), SIGKILL);
    }).detach();
}

void TFuse::Leave()
{
    if (const auto IsBurning = std::exchange(FIsBurning, {}))
        *IsBurning = false;
    if (FStage < 0)
        return;
    FLengths[size_t(std::exchange(FStage, -1))] = FClock.nsecsElapsed() / 1000;
    FIsTimed = true;
}
