#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>

// Counts the calls of a connection that wait for its server:
//
//     const TServerCalls::TCall Waiting(Calls);
struct TServerCalls {
    struct TCall {
        explicit TCall(TServerCalls& Calls) : Of(Calls) { ++Of.Begun; }
        ~TCall() { ++Of.Ended; }
        TServerCalls& Of;
    };

    std::atomic<unsigned> Begun = 0, Ended = 0;
};

// A server that has lost its power or its cable says nothing, and a call would wait
// for it for hours. But a long query or a wait for a row is silent, too. So when a
// call has taken a third of the patience, the server is asked on the side whether it
// works on it; when that isn't confirmed within the rest, the call is broken off.
class TServerWatch {
public:
    // IsWorking runs on a thread of its own, may hang as well, and may outlive the watch.
    TServerWatch(const TServerCalls& Calls, std::chrono::milliseconds Patience,
                 std::function<bool()> IsWorking, std::function<void()> BreakOff);

private:
    std::jthread FThread;
};
