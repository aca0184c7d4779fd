#pragma once

#include "Platform/db/Routines.h"

// Finding names that resemble a typed text: those that have its words in the same order, and those that have
// at least its first two.

struct TNameCondition {
    QString Sql; // stands in brackets; empty when the texts hold nothing to search for
    TParams Params;

    bool IsEmpty() const { return Sql.isEmpty(); }
};

struct TSearchedName {
    QString Column;
    QString Text;
};

// A condition for articles A that are sold and match any of the texts in its column.
TNameCondition BuildNameSearchCondition(const QList<TSearchedName>& Names);

// The same for suppliers' lists, which abbreviate as they
// like: dots, commas and words for tablets don't count.
TNameCondition BuildSupplierNameSearchCondition(const QList<TSearchedName>& Names);

QString EscapeSearchWord(const QString& Text);            // the word as patterns need it
QString NormalizeSupplierSearchWord(const QString& Text); // the same for suppliers' lists

// Replaces each text by its partner, one pair after the other.
QString ReplaceAllPairs(QString Text, const QStringList& Old, const QStringList& New,
                        Qt::CaseSensitivity Case = Qt::CaseSensitive);

// A warning that lists articles with similar names; empty when there are none.
QString FindSimilarArticleNames(const QString& LatinName, const QString& CyrillicName);
