#include "Src/settings/ArticlesMarkSigns.h"

#include "Src/core/workstation/Colors.h"

static const TRecordTable Table{"ARTICLE_MARK_COLOR", {"ID", "MARK_SIGNS=MarkSigns", "MARK_COLOR=ColorText"}};

QString TArticleMarkSigns::ColorText() const
{
    const QColor Color = ToQColor(MarkColor());
    return QString("%1,%2,%3").arg(Color.red()).arg(Color.green()).arg(Color.blue());
}

void TArticleMarkSigns::SetColorText(const QString& Text)
{
    const QStringList Parts = Text.split(',');
    int Shares[3] = {};
    bool Ok = Parts.size() >= 3;
    for (int At = 0; Ok && At < 3; ++At) {
        Shares[At] = Parts[At].trimmed().toInt(&Ok);
        Ok = Ok && Shares[At] >= 0 && Shares[At] <= 255;
    }
    SetMarkColor(Ok ? FromQColor({Shares[0], Shares[1], Shares[2]}) : 0);
}

TArticlesMarkSigns::TArticlesMarkSigns()
    : TSettingList(Table, {{"MARK_SIGNS", "MarkSigns", 200}, {"MARK_COLOR", "MarkColor"}})
{}

std::optional<int> TArticlesMarkSigns::FindMarkColor(const QString& ArticleName) const
{
    for (const TArticleMarkSigns& Mark : *this)
        if (!Mark.MarkSigns().isEmpty() && ArticleName.contains(Mark.MarkSigns()))
            return Mark.MarkColor();
    return {};
}
