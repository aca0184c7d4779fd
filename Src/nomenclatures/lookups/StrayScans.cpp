#include "Src/nomenclatures/lookups/StrayScans.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/grid/Grid.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QCoreApplication>

static QLineEdit* EditIn(QWidget* Field)
{
    auto* Edit = qobject_cast<QLineEdit*>(Field);
    const bool HoldsOne = qobject_cast<QComboBox*>(Field) || qobject_cast<QAbstractSpinBox*>(Field);
    return HoldsOne ? Field->findChild<QLineEdit*>() : Edit;
}

[[noreturn]] static void RefuseCode(const QString& Code)
{
    throw EError(
        Format("Кодът \"%s\" не е въведен. Потвърдете първо въведеното и го сканирайте отново.", {Code}));
}

std::optional<QString> TStrayScans::See(const QKeyEvent& Key, QWidget* Field)
{
    if (Key.text().isEmpty())
        return {};
    const quint64 Pause = Key.timestamp() - std::exchange(FLastKeyAt, Key.timestamp());
    if (Pause > ScannerPauseMs || Field != FField || Key.key() == Qt::Key_Tab)
        FKeys.clear();
    if (Key.key() == Qt::Key_Tab)
        return {}; // the next key may be typed in another cell
    if (!IsEnter(Key)) {
        if (FKeys.empty())
            BeforeKeys();
        if (const QLineEdit* Edit = EditIn(Field); Edit && FKeys.empty()) {
            FBefore = Edit->text();
            FCursor = Edit->cursorPosition();
            FWasModified = Edit->isModified();
            FWasSelected = Edit->selectedText() == FBefore;
        }
        FField = Field;
        FKeys.emplace_back(Key.clone());
        return {};
    }
    const TKeyPresses Keys = std::exchange(FKeys, {});
    if (Keys.size() < ShortestCode)
        return {};
    QLineEdit Reader; // reads the keys as the field for articles would
    if (ReadScannedCodes)
        ReadScannedCodes(Reader);
    for (const auto& Each : Keys)
        QCoreApplication::sendEvent(&Reader, Each.get());
    return Reader.text();
}

void TStrayScans::GiveBack()
{
    QLineEdit* Edit = EditIn(std::exchange(FField, nullptr)); // once: a broken scan is begun again
    if (!Edit)
        return;
    Edit->setText(FBefore);
    Edit->setModified(FWasModified);
    Edit->setCursorPosition(FCursor);
    if (FWasSelected)
        Edit->selectAll();
}

bool TStrayScans::Take(const QKeyEvent& Key, QWidget* Field,
                       const std::function<bool(const QString& Code)>& TakeCode)
{
    const std::optional<QString> Code = See(Key, Field);
    bool IsTaken = Code.has_value();
    if (Code)
        Insist([&] { IsTaken = TakeCode(*Code); });
    return IsTaken;
}

bool TStrayScans::Refuse(const QKeyEvent& Key, QWidget* Field, const std::function<void()>& PutBack)
{
    return Take(Key, Field, [&](const QString& Code) -> bool {
        GiveBack();
        PutBack();
        RefuseCode(Code);
    });
}

bool TStrayScans::RefuseGoods(const QKeyEvent& Key, QWidget* Field,
                              const std::function<bool(const QString& Code)>& UseCode)
{
    return Take(Key, Field, [&](const QString& Code) {
        if (!NamesGoods(Code))
            return false;
        GiveBack();
        if (!UseCode(Code))
            RefuseCode(Code);
        return true;
    });
}

bool TStrayScans::RefuseInStoredSale(const QKeyEvent& Key, QWidget* Field)
{
    return Take(Key, Field, [this](const QString& Code) -> bool {
        if (IsCustomerCard(Code) || !NamesGoods(Code)) // a card may look like a maker's code
            return false;
        GiveBack();
        throw EError(Format("Кодът \"%s\" не е въведен, защото тази продажба не може да се променя.\r\n"
                            "Приключете с нея и го сканирайте отново.",
                            {Code}));
    });
}

bool TStrayScans::TakeInCells(const QKeyEvent& Key, TGrid& Grid,
                              const std::function<void(const QString& Code)>& UseCode)
{
    const QModelIndex Current = Grid.currentIndex();
    auto* Cell = qobject_cast<QLineEdit*>(Grid.indexWidget(Current)); // the first key opens the cell
    if (std::exchange(FOpensCell, !Cell) && Cell && Key.timestamp() == FLastKeyAt)
        return false; // the grid hands the same key on to the cell
    const QString Before = Cell ? Cell->text() : Current.data().toString();
    BeforeKeys = [this, Before] { FBefore = Before; };
    return Take(Key, &Grid, [&](const QString& Code) {
        if (Cell) {
            Cell->setText(FBefore);
            UseCode(Code);
        }
        return Cell != nullptr;
    });
}

bool TStrayScans::RefuseInCells(const QKeyEvent& Key, TGrid& Quantities)
{
    return TakeInCells(Key, Quantities, RefuseCode);
}

bool NamesGoods(const QString& Code)
{
    return !ScannedProductCode(Code).isEmpty() || ParseDeliveryItemBarcode(Code) ||
           (IsMakersBarcode(Code) && !IsInternalEAN13(Code)) || ArticleOfCode(Code) >= 0;
}

int ArticleOfCode(const QString& Code)
{
    const auto Lot = ParseDeliveryItemBarcode(Code);
    return Lot ? Lot->ArticleID : FindArticleIDByBarcode(ReadBarcode(Code));
}

bool IsCustomerCard(const QString& Code)
{
    return QueryHasRows("SELECT 1 FROM CUSTOMER WHERE BARCODE = :CODE", {{"CODE", Code.left(20)}});
}
