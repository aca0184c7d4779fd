#pragma once

#include <QDateTime>

// What the maker tells the pharmacies, as far as this user has not seen it yet.
struct TNews {
    int Count = -1; // -1: the server didn't answer, or not in its own words
    bool IsImportant = false;
    QDateTime Newest;
};
TNews CheckNews(const QString& BaseURL, int ReadTimeout, const QDateTime& After); // in any thread

QDateTime GetLastNewsDate(); // 1 January 1900 for a user who has seen none
void SaveLastNewsDate(const QDateTime& Newest);

// The program keeps in such a file what this user of the computer has seen.
QString UserFile(const QString& Name);
