#pragma once

#include <QStringList>

// Writes off all that can be sold of inactive articles in one store, with a protocol for every fifty. Each
// stands or falls by itself. Answers in words their numbers and failures, and which articles are sold there
// and stay; nothing when there was nothing to do.
QString GenerateZeroingIssueProtocols(const QList<int>& ArticleIDs, bool IsNZOK, const QString& Remark);

// An article, and the one that takes over all its movements.
struct TArticleSuccession {
    struct TArticleName {
        int ID = -1;
        QString Name = {};
        QString NZOKCode = {};
    };

    TArticleName Source;
    TArticleName Destination = {};

    bool HasSameMeasures() const;
    QString Transfer() const; // tells of the success; raises why not
};
