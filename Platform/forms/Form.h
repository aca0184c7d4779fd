#pragma once

#include "Platform/forms/Action.h"
#include "Platform/forms/Layout.h"

#include <QDialog>

// What a modal window answers. The numbers are stored and passed around; they don't change.
enum TModalResult {
    mrNone = 0,
    mrOk = 1,
    mrCancel = 2,
    mrAbort = 3,
    mrRetry = 4,
    mrIgnore = 5,
    mrYes = 6,
    mrNo = 7,
    mrAll = 8,
    mrNoToAll = 9,
    mrYesToAll = 10
};

// A control whose text becomes a value when the user leaves it.
class IPendingEntry {
public:
    virtual ~IPendingEntry() = default;
    virtual bool CommitEntry() = 0; // false when the value was refused; the user has been told
};

// A window: controls and actions declared once, laid out top to bottom, with hooks around its life. It runs
// modally (ShowModal) or as a child of the main frame. Names in the code are names on the window: tests,
// saved settings and bindings find controls by them.
//
//     class TGroupForm : public TForm {
//         Q_OBJECT
//         CONTROL(QLineEdit, edName);
//         ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
//
//     public:
//         explicit TGroupForm(QWidget* Owner = nullptr) : TForm("Група стоки", Owner)
//         {
//             Lay({{"Наименование:", edName}, {acConfirm}});
//         }
//
//     private:
//         void acConfirmExecute() { CloseWith(mrOk); }
//     };
class TForm : public QDialog {
    Q_OBJECT

public:
    explicit TForm(const QString& Caption, QWidget* Owner = nullptr);
    ~TForm() override;

    int ShowModal();
    void CloseWith(int Result); // asks CloseQuery first
    int ModalResult() const { return FModalResult; }
    bool IsMessage = false; // tells or asks something, and has nothing to fill in

    // Before a modal window waits for the user. Tests answer here; true means that it was answered.
    static std::function<bool(TForm& Form)> BeforeModal;

protected:
    void Lay(const TLayoutRows& Rows);

    // Takes over what the user is typing, as if he had left the control. Every action does so before it runs,
    // but for those on Esc, which give up.
    bool CommitPending();

    virtual void DoAfterShow() {} // each time the window has become visible
    virtual bool CloseQuery(int& Result) { return true; }

    // Sees a key before the focused control does; true when
    // it is used up. Shortcuts of enabled actions come first.
    virtual bool KeyPreview(QKeyEvent& Key) { return false; }

    template <typename TControl>
    TControl* TakeControl(const char* Name, TControl* Control)
    {
        Control->setParent(this);
        Control->setObjectName(Name);
        return Control;
    }
    TAction* MakeAction(const char* Name, const char* Caption, const char* Shortcut,
                        std::function<void()> Handler);

    void showEvent(QShowEvent* Event) override;
    void keyPressEvent(QKeyEvent* Event) override;
    void closeEvent(QCloseEvent* Event) override;
    void changeEvent(QEvent* Event) override;
    void reject() override;
    void accept() override;
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    bool MayClose(int& Result);

    int FModalResult = mrNone;
    bool FClosing = false;
};

// Keeps a window without an owner in front of another, by default the one that has the user's attention now.
// It takes input even when the other one is modal.
void StayInFront(QWidget& Window, const QWidget* Other = nullptr);

// A member of a form: CONTROL(TGrid, dgrGroups, arguments of its constructor ...);
#define CONTROL(Type, Name, ...) Type* const Name = TakeControl(#Name, new Type(__VA_ARGS__))

// ACTION(acAdd, "&Добави", "F5"); runs acAddExecute().
#define ACTION(Name, Caption, Shortcut)                                                                      \
    TAction* const Name = MakeAction(#Name, Caption, Shortcut, [this] { Name##Execute(); })
