#pragma once

#include "Src/verification/packs/EMVSInfo.h"

#include <QToolButton>

#include <functional>

// The two buttons beside a line whose article is verified: how its packs stand, which shows their results,
// and how many of them are scanned, which scans one more.
class TEMVSInfoGUI : public QWidget {
    Q_OBJECT

public:
    // ScanHint tells what the second button does.
    TEMVSInfoGUI(const std::function<void()>& Scan, const QString& ScanHint);

    // Hidden without packs to show: for an empty line, and an article that isn't verified.
    void Refresh(const TEMVSItemInfo* Packs, int PacksNeeded, bool CanScan = true);

private:
    QToolButton* const btnStatus = new QToolButton;
    QToolButton* const btnCounter = new QToolButton;
    std::optional<TEMVSItemInfo> FPacks;
};
