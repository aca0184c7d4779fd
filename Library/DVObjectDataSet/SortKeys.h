#pragma once

#include <QCollator>

#include <vector>

class TColumnReader;

// The values of one column, read once and made quick to compare.
class TSortKeys {
public:
    TSortKeys(const TColumnReader& Column, int Rows, bool Descending);

    int Compare(int RowA, int RowB) const;

private:
    std::vector<double> FNumbers; // in a column of texts they only tell which are null
    std::vector<QCollatorSortKey> FTexts;
    bool FDescending;
};
