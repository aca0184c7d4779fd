#pragma once

#include <QVariant>

class QWidget;

struct TCheckedItem {
    QString Text;
    QVariant Key;
    bool Checked = false;
};

// Lets the user tick some of the items; false, and the items as they were, when he gave up.
//
//     if (SelectChecked("Мерки, забранени в своб. продажба", Measures))
//         for (const TCheckedItem& Measure : Measures)
//             ...
bool SelectChecked(const QString& Title, std::vector<TCheckedItem>& Items, QWidget* Owner = nullptr);
