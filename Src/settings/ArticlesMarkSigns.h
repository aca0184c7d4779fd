#pragma once

#include "Platform/values/Published.h"
#include "Src/settings/SettingList.h"

// Articles whose names contain the sign are shown in the colour.
class TArticleMarkSigns : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(QString, MarkSigns)
    PUBLISHED(int, MarkColor)

public:
    // The table keeps the colour as a text: "255,0,0" is red. A text that is no colour reads as black.
    Q_PROPERTY(QString ColorText READ ColorText WRITE SetColorText)
    QString ColorText() const;
    void SetColorText(const QString& Text);
};

class TArticlesMarkSigns : public TSettingList<TArticleMarkSigns> {
public:
    TArticlesMarkSigns();

    // The colour of the first sign that the name contains, letter case included; none when it contains none.
    std::optional<int> FindMarkColor(const QString& ArticleName) const;
};
