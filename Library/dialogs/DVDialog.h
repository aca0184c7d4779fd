#pragma once

#include "Library/dialogs/DVParam.h"
#include "Platform/forms/Form.h"

class TDVDialog;

// The window of a TDVDialog: its controls above, "Потвърди" and "Откажи" below. Enter confirms.
class TDVDialogFrm : public TForm {
    Q_OBJECT

public:
    explicit TDVDialogFrm(TDVDialog& Dialog);

    TDVDialog& GetDialog() const { return FDialog; }
    void Lay(TLayoutRows Rows); // adds the buttons

    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

protected:
    bool CloseQuery(int& Result) override;
    void keyPressEvent(QKeyEvent* Event) override;

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TDVDialog& FDialog;
};

// Asks for the parameters of a report or an operation. Each is one line: it is a value for the caller and a
// control for the user, made by its type. They stand in the window in the order of their declaration.
//
//     class TStockReportDialog : public TDVDialog {
//     public:
//         PARAMETER(QDate, ToDate, "Към дата:", QDate::currentDate());
//         PARAMETER(int, GroupID, "Група стоки:", AllGroups, ArticleGroups());
//         PARAMETER(int, QntUnder, "Нал. под минимум:", 0, "опаковки");
//         PARAMETER(bool, OnlyActive, "Само активните стоки");
//
//         TStockReportDialog() : TDVDialog("Стокова наличност") {}
//     };
//
//     TStockReportDialog Dialog;
//     Dialog.GroupID = Article.GROUP_ID();
//     if (Dialog.Execute())
//         Print(Dialog.ToDate, Dialog.GroupID);
//
// A dialog of another look names its own window in
// CreateForm, fills it in InitForm and reads it in ApplyForm.
class TDVDialog {
public:
    explicit TDVDialog(const QString& Caption = {}) : Caption(Caption) {}
    virtual ~TDVDialog() = default;

    QString Caption;
    int DlgWidth = 0; // 0: what the controls need
    int DlgHeight = 0;
    bool SilentMode = false; // ExecuteSilent answers in place of the user

    bool Execute();                                       // true when the user confirmed
    TDVDialogFrm* GetForm() const { return FForm.get(); } // while it runs

protected:
    virtual std::unique_ptr<TDVDialogFrm> CreateForm();
    virtual TLayoutRows Rows() const; // where the parameters stand
    virtual void InitForm();          // before the window shows
    virtual void CheckForm() {}       // raises what is wrong with the entries; the window stays open
    virtual void ApplyForm();         // the user confirmed
    virtual bool ExecuteSilent(TDVDialogFrm& Form) { return false; }

private:
    friend class TDVCustomParam;
    friend class TDVDialogFrm;

    std::vector<TDVCustomParam*> FParams;
    std::unique_ptr<TDVDialogFrm> FForm;
};
