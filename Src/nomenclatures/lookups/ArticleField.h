#pragma once

#include "Library/Controls/ObjectBinding.h"
#include "Src/shared-ui/choosing/LookupField.h"

// The article that a property of a record names: typed, scanned or chosen from the list.
class TArticleField : public TLookupField, public IObjectControl {
public:
    explicit TArticleField(const QString& Property);

    void RefreshFromObject() override;

private:
    TFound Take(int ArticleID); // 0 for no article
};
