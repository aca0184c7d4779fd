#pragma once

#include "Platform/db/Routines.h"

// Names that resemble what somebody typed: those that hold its words in their order, and those that hold at
// least its first two.

struct TNameCondition {
    QString Sql; // in brackets; empty when the texts say nothing
    TParams Params;

    bool IsEmpty() const { return Sql.isEmpty(); }
};

struct TSearchedName {
    QString Column;
    QString Text;
};

// Any of the texts in its column, among the articles A that are sold.
TNameCondition BuildNameSearchCondition(const QList<TSearchedName>& Names);

// The same for suppliers' lists, which abbreviate as they like: dots, commas and what stands for tablets
// don't count.
TNameCondition BuildSupplierNameSearchCondition(const QList<TSearchedName>& Names);

QString EscapeSearchWord(const QString& Text);            // as patterns hold it
QString NormalizeSupplierSearchWord(const QString& Text); // the same for suppliers' lists

// Replaces each text by its partner, one pair after the other.
QString ReplaceAllPairs(QString Text, const QStringList& Old, const QStringList& New,
                        Qt::CaseSensitivity Case = Qt::CaseSensitive);

// A warning with the articles that are called alike; empty when there are none.
QString FindSimilarArticleNames(const QString& LatinName, const QString& CyrillicName);
