#pragma once

#include <QStringList>

// Writes off all that can be sold of inactive articles in one store, with a protocol for every fifty. A
// protocol that fails doesn't affect the others. Answers a text with their numbers and failures, and with
// articles that stay because they are still sold. The text is empty when there was nothing to do.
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
    QString Transfer() const; // answers a sentence about the success, or raises the reason of a failure
};
