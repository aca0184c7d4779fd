#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

class QWidget;

// Who lets held lots be sold, and why.
struct TRelease {
    int UserID;
    QString Remark;
};

bool MayRelease(TDeliveryKind Kind); // whether the current user may release lots

// Asks for a remark, and lets the person who answers for the release log in. Nothing when the user gave up or
// may not release.
std::optional<TRelease> AskRelease(QWidget* Owner);
