#pragma once

#include <QElapsedTimer>
#include <QPointer>

#include <memory>

class TDVExecWaitForm;

// Lets the user give up what takes longer than he notices: in the wait window that stands in front already,
// or in one of its own. Whoever has more to do in that window sees there that he has given up.
//
//     TPatience Patience("Изтегляне от сървъра...");
//     while (!IsDone() && Patience.Lasts())
//         ...
class TPatience {
public:
    explicit TPatience(const QString& Message);
    ~TPatience();

    // Keeps the windows alive; false once the user has given up. The progress shows where the total is known.
    bool Lasts(qint64 Done = 0, qint64 Total = 0);

private:
    void Offer();

    const QString FMessage;
    QElapsedTimer FWaited;
    std::unique_ptr<TDVExecWaitForm> FOwn;
    QPointer<TDVExecWaitForm> FFront;
};
