#include "Platform/db/ServerWatch.h"

#include <condition_variable>
#include <mutex>

namespace {

constexpr int Glances = 15; // how often the watch looks within the patience

using TConfirmed = std::shared_ptr<std::atomic<bool>>;

TConfirmed AskOnTheSide(const std::function<bool()>& IsWorking)
{
    const auto Confirmed = std::make_shared<std::atomic<bool>>(false);
    std::thread([=] { *Confirmed = IsWorking(); }).detach();
    return Confirmed;
}

bool SleepUnlessStopped(const std::stop_token& Stop, std::chrono::milliseconds Time)
{
    std::mutex Mutex;
    std::unique_lock Lock(Mutex);
    std::condition_variable_any().wait_for(Lock, Stop, Time, [] { return false; });
    return !Stop.stop_requested();
}

} // namespace

TServerWatch::TServerWatch(const TServerCalls& Calls, std::chrono::milliseconds Patience,
                           std::function<bool()> IsWorking, std::function<void()> BreakOff)
    : FThread([=, &Calls](const std::stop_token& Stop) {
          unsigned Ended = Calls.Ended;
          int Silent = 0;
          TConfirmed Confirmed;
          while (SleepUnlessStopped(Stop, Patience / Glances)) {
              const unsigned EndedBefore = std::exchange(Ended, Calls.Ended.load());
              if (Ended != EndedBefore || Calls.Begun == Ended || (Confirmed && *Confirmed)) {
                  Silent = 0;
                  Confirmed.reset();
              } else if (++Silent == Glances / 3)
                  Confirmed = AskOnTheSide(IsWorking);
              else if (Silent == Glances)
                  BreakOff();
          }
      })
{}
