#pragma once

#include "Src/WS/chain/availability/CentralAvailability.h"

#include <QPointer>
#include <QWidget>

#include <atomic>
#include <memory>

class TAction;

struct TAskedArticle {
    int ID = -1; // -1: the window has no article at the moment
    QString Name = {};
};

// Asks beside the user's work what the chain's pharmacies have of the window's article, and shows it when the
// answer comes. The action shows whether it still asks; pressed meanwhile, it gives up. With Ctrl the
// pharmacies themselves are asked. When the window has gone, no answer arrives.
//
//     ACTION(acCheckAvailability, "Наличности", "");
//     TAvailabilityCheck FAvailability{*acCheckAvailability, [this] { return TAskedArticle{FID, FName}; }};
//     void acCheckAvailabilityExecute() { FAvailability.Toggle(); }
class TAvailabilityCheck : public QObject {
public:
    TAvailabilityCheck(TAction& Action, std::function<TAskedArticle()> Article);
    ~TAvailabilityCheck() override;

    void Toggle();
    bool IsRunning() const { return FAsking != nullptr; }

private:
    void Stop();
    void ShowOver(const QPointer<QWidget>& Window, const QString& ArticleName, const TCentralStock& Stock);
    void ShowState();

    TAction& FAction;
    const std::function<TAskedArticle()> FArticle;
    const QString FHintEnd;
    std::unique_ptr<QObject> FAsking; // the owner of the answer that is waited for
    std::shared_ptr<std::atomic<bool>> FIsGivenUp;
};

bool MayAskTheChain(); // the pharmacy has a chain, and the user the right

void ShowCentralAvailability(const QString& ArticleName, const TCentralStock& Stock);
