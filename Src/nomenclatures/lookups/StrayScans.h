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
    std::function<void()> BeforeKeys = [] {}; // the first of some that may become a code

    std::optional<QString> See(const QKeyEvent& Key, QWidget* Field); // a code, at its Enter
    void GiveBack();                                                  // the field shows what it held before

    // Where a code is seen, TakeCode gives the field back and uses it, or answers false: then the field has
    // it.
    bool Take(const QKeyEvent& Key, QWidget* Field, const std::function<bool(const QString& Code)>& TakeCode);
    // Where lots are chosen the next article is no quantity, and its Enter agrees to nothing: the user is
    // told.
    bool Refuse(const QKeyEvent& Key, QWidget* Field, const std::function<void()>& PutBack = [] {});
    // Where other codes may be meant, only those of goods, unless UseCode has a use for them.
    bool RefuseGoods(const QKeyEvent& Key, QWidget* Field,
                     const std::function<bool(const QString& Code)>& UseCode);
    // The same in the cells of a grid, while one is being typed in.
    bool TakeInCells(const QKeyEvent& Key, TGrid& Grid,
                     const std::function<void(const QString& Code)>& UseCode);
    bool RefuseInCells(const QKeyEvent& Key, TGrid& Quantities);

private:
    TKeyPresses FKeys;
    quint64 FLastKeyAt = 0;
    QPointer<QWidget> FField; // in which they are typed
    QString FBefore;
    int FCursor = 0;
    bool FWasModified = false;
    bool FWasSelected = false; // all of it: the next key replaces it
    bool FOpensCell = false;
};

// Of an article, of a lot or of a pack; or one that only a maker prints, though nobody has it yet.
bool NamesGoods(const QString& Code);
int ArticleOfCode(const QString& Code); // -1 for goods that nobody has yet
bool IsCustomerCard(const QString& Code);
