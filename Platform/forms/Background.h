#pragma once

#include <QObject>

#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>

// What came of a question that was asked in the background.
template <typename TAnswer>
class TOutcome {
public:
    // Raises what the question has raised.
    TAnswer Take()
    {
        if (FFailure)
            std::rethrow_exception(FFailure);
        return std::move(FAnswer).value();
    }

    template <typename TAsk>
    void Keep(TAsk& Ask)
    {
        try {
            FAnswer.emplace(Ask());
        } catch (...) {
            FFailure = std::current_exception();
        }
    }

private:
    std::optional<TAnswer> FAnswer;
    std::exception_ptr FFailure;
};

// The work runs on a thread of its own, the sequel afterwards in this one.
void RunInBackground(QObject* Owner, const std::function<void()>& Work, const std::function<void()>& Sequel);

// Asks a server or reads a file while the user goes on. Ask runs on a thread of its own and touches nothing
// of the program; Then gets the outcome here, never inside a unit of work, and not at all when the owner has
// gone by then. The program's end breaks waiting for a server off.
//
//     InBackground(this, [=] { return AskStock(Server, Articles); },
//                  [this](auto Stock) { ShowStock(Stock.Take()); });
template <typename TAsk, typename TThen>
void InBackground(QObject* Owner, TAsk Ask, TThen Then)
{
    const auto Outcome = std::make_shared<TOutcome<std::invoke_result_t<TAsk&>>>();
    RunInBackground(
        Owner, [Outcome, Ask]() mutable { Outcome->Keep(Ask); },
        [Outcome, Then]() mutable { Then(std::move(*Outcome)); });
}

// Work that waits for a server in small steps calls this: it
// raises EAbort in a thread whose answer nobody will read.
void StopIfNobodyWaits();
