#pragma once

#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

// What the fiscal device did is told in large letters that stay in front, so that no cashier misses it.

inline void ShowN18Error(const QString& Text)
{
    ShowCustomMessage(Text);
}

inline void ShowN18Message(const QString& Text)
{
    ShowCustomMessageOK(Text);
}

inline void ShowN18Success(const QString& Text)
{
    ShowCustomSuccess(Text);
}

inline bool AskN18(const QString& Text)
{
    return CustomConfirm(Text);
}

inline bool AskN18Warning(const QString& Text)
{
    return CustomWarningConfirm(Text);
}

// Runs work with the device and shows what it raises, after the heading if there is one. False when it
// raised. A lost connection to the database travels on: no further try would help.
bool ShowingN18Errors(const std::function<void()>& Work, const QString& Heading = {});

// Says what the device is busy with for as long as it lives, and what the device waits for meanwhile.
class TN18Progress : public TProgressMessage {
public:
    explicit TN18Progress(const QString& Text);
    ~TN18Progress() override;
};
