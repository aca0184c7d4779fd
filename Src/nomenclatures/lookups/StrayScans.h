#pragma once

#include "Src/shared-ui/forms/ScanWatch.h"

#include <QLineEdit>
#include <QPointer>

#include <functional>
#include <optional>

class TGrid;

// A scanner types wherever the focus stands, and its code must not become an address or the number of a
// batch. This finds the codes among the keys of a window:
//
//     bool KeyPreview(QKeyEvent& Key) override
//     {
//         if (FStray.Take(Key, focusWidget(), [this](const QString& Code) { return TakeStrayCode(Code); }))
//             return true;
//         ...
class TStrayScans {
public:
    std::function<void()> BeforeKeys = [] {}; // called at a key that may be the first of a code

    std::optional<QString> See(const QKeyEvent& Key, QWidget* Field); // answers a code when its Enter comes
    void GiveBack(); // gives the field the text that it had before the code

    // When a code was scanned, TakeCode gives the field its text back and uses the code. When it answers
    // false, the code stays in the field.
    bool Take(const QKeyEvent& Key, QWidget* Field, const std::function<bool(const QString& Code)>& TakeCode);
    // Refuses every code, and tells the user. For choosing lots: there the next article is no quantity, and
    // its Enter confirms nothing.
    bool Refuse(const QKeyEvent& Key, QWidget* Field, const std::function<void()>& PutBack = [] {});
    // Refuses only codes of goods, unless UseCode has a use
    // for them. For fields where other codes may be meant.
    bool RefuseGoods(const QKeyEvent& Key, QWidget* Field,
                     const std::function<bool(const QString& Code)>& UseCode);
    // For a sale that takes no more goods. One Enter too many behind F3 opens the last one, whose F3 closes the
    // window, too: the next customer would get his goods unpaid.
    bool RefuseInStoredSale(const QKeyEvent& Key, QWidget* Field);
    // These two do the same in the cells of a grid, while one is being typed in.
    bool TakeInCells(const QKeyEvent& Key, TGrid& Grid,
                     const std::function<void(const QString& Code)>& UseCode);
    bool RefuseInCells(const QKeyEvent& Key, TGrid& Quantities);

private:
    TKeyPresses FKeys;
    quint64 FLastKeyAt = 0;
    QPointer<QWidget> FField; // the field in which the keys are typed
    QString FBefore;
    int FCursor = 0;
    bool FWasModified = false;
    bool FWasSelected = false; // the whole text was selected, so the next key replaces it
    bool FOpensCell = false;
};

// Whether a code belongs to an article, a lot or a pack. Also true for codes that only makers print and no
// article has yet.
bool NamesGoods(const QString& Code);
int ArticleOfCode(const QString& Code); // -1 for goods that nobody has yet
bool IsCustomerCard(const QString& Code);
