#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

class QWidget;

// Who lets lots be sold that were held back, and why.
struct TRelease {
    int UserID;
    QString Remark;
};

bool MayRelease(TDeliveryKind Kind); // the current user

// Asks for the remark and lets the one who answers for it log in. Nothing when he gave up or may not.
std::optional<TRelease> AskRelease(QWidget* Owner);
