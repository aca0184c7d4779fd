#pragma once

#include <utility>

// An event or an action that is being worked at. While it waits in a loop of its own, for a device, a server
// or a menu, others come in between, and must not close the window that it works in.
class TWork {
public:
    TWork() { ++Begun; }
    ~TWork() { --Begun; }
    TWork(const TWork&) = delete;

    // Whether there is such work, apart from the event that asks. What has opened a modal window only waits
    // for its user, and doesn't count.
    static bool IsAnyWaiting() { return Begun - 1 > Resting; }

    class TBehindWindow {
    public:
        TBehindWindow() : FBefore(std::exchange(Resting, Begun)) {}
        ~TBehindWindow() { Resting = FBefore; }
        TBehindWindow(const TBehindWindow&) = delete;

    private:
        const int FBefore;
    };

private:
    static inline int Begun = 0, Resting = 0;
};
