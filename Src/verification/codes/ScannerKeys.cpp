#include "Src/verification/codes/ScannerKeys.h"

#include "Platform/system/Keyboard.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/codes/GS1Barcode.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>

#include <optional>

namespace {

std::optional<TKeyboardLayout> RememberedKeyboardLayout;

class TScannerKeys : public QObject {
public:
    explicit TScannerKeys(QLineEdit& Edit) : QObject(&Edit), FEdit(Edit) { Edit.installEventFilter(this); }

protected:
    bool eventFilter(QObject*, QEvent* Event) override
    {
        const QEvent::Type Type = Event->type();
        if (Type != QEvent::ShortcutOverride && Type != QEvent::KeyPress && Type != QEvent::KeyRelease)
            return false;
        const auto& Key = *static_cast<QKeyEvent*>(Event);
        if (Type == QEvent::KeyRelease)
            return Key.key() == Qt::Key_Alt && EndAltNumber();

        CatchUpWithEdit();
        const bool IsOurs = IsSeparator(Key) || IsAltDigit(Key) || (IsPackCode() && IsCharacter(Key));
        if (Type == QEvent::ShortcutOverride) {
            if (IsOurs)
                Event->accept();
            return IsOurs;
        }

        if (IsSeparator(Key))
            TypeSeparator();
        else if (IsAltDigit(Key))
            FAltNumber += QChar(Key.key());
        else if (IsCharacter(Key))
            return TakeCharacter(Key.text(), USCharacter(Key));
        return IsOurs;
    }

private:
    static bool IsSeparator(const QKeyEvent& Key)
    {
        return Key.text() == GS1Separator ||
               (Key.modifiers() == Qt::ControlModifier &&
                (USCharacter(Key) == u']' || Key.key() == Qt::Key_BracketRight));
    }

    static bool IsAltDigit(const QKeyEvent& Key)
    {
        return Key.modifiers() == (Qt::AltModifier | Qt::KeypadModifier) && Key.key() >= Qt::Key_0 &&
               Key.key() <= Qt::Key_9;
    }

    static bool IsCharacter(const QKeyEvent& Key)
    {
        return !(Key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !Key.text().isEmpty() &&
               Key.text().front().isPrint();
    }

    bool IsPackCode() const
    {
        const bool IsChecked = GeneralOptions && GeneralOptions->EMVSKeyScanCheck(); // none before the login
        return IsChecked && FEdit.cursorPosition() == FEdit.text().size() &&
               TGS1Barcode(FMeant).HasProductCode();
    }

    // Starts anew with what the edit holds: the keys of a text that was pasted, corrected or set by the
    // program are not known.
    void CatchUpWithEdit()
    {
        const QString Kept = FEdit.selectedText() == FEdit.text() ? QString() : FEdit.text();
        if (Kept != FShown)
            FShown = FMeant = Kept;
    }

    // Notes the character that a key has typed. True when this has put it into the edit already.
    bool TakeCharacter(const QString& Shown, QChar Meant)
    {
        FShown += Shown;
        FMeant += Meant.isNull() ? Shown : QString(Meant);
        if (!IsPackCode())
            return false;
        FShown = FMeant;
        FEdit.selectAll();
        FEdit.insert(FMeant);
        return true;
    }

    // Types the separator only once: after Alt and a number some systems send the character as well.
    void TypeSeparator()
    {
        if (!FShown.endsWith(GS1SeparatorSubstitute) && !TakeCharacter(GS1SeparatorSubstitute, {}))
            FEdit.insert(GS1SeparatorSubstitute);
    }

    bool EndAltNumber()
    {
        if (std::exchange(FAltNumber, {}).toInt() != GS1Separator.unicode())
            return false;
        TypeSeparator();
        return true;
    }

    QLineEdit& FEdit;
    QString FShown; // what the edit holds, as far as it was typed
    QString FMeant; // the same keys on a US keyboard
    QString FAltNumber;
};

} // namespace

void CaptureGS1ScannerKeys(QLineEdit& Edit)
{
    new TScannerKeys(Edit);
    Edit.setProperty(TakesCodes, true);
}

QString ReadGS1ScannerKeys(const TKeyPresses& Keys)
{
    QLineEdit Reader;
    CaptureGS1ScannerKeys(Reader);
    for (const auto& Each : Keys)
        QCoreApplication::sendEvent(&Reader, Each.get());
    return Reader.text();
}

void SwitchToUSLayoutForScan()
{
    if (!GeneralOptions->EMVSAutoChangeKbdLayout() || ActiveKeyboardLayout() == TKeyboardLayout::US)
        return;
    RememberedKeyboardLayout = ActiveKeyboardLayout();
    ActivateKeyboardLayout(TKeyboardLayout::US);
}

void RestoreKeyboardLayoutAfterScan()
{
    if (const auto Layout = std::exchange(RememberedKeyboardLayout, {}))
        ActivateKeyboardLayout(*Layout);
}
