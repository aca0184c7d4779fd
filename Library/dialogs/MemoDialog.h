#pragma once

#include <QStringList>

// Shows a longer text in a window of its own and lets the user change it.
//
//     TDVMemoDialog Memo;
//     Memo.Caption = "Забележка";
//     Memo.Text = Sale.REMARK();
//     if (Memo.Execute())
//         Sale.SetREMARK(Memo.Text);
class TDVMemoDialog {
public:
    QString Caption;
    QString Text;
    bool ReadOnly = false; // Text stays as it is
    bool WordWrap = true;
    int DlgWidth = 437;
    int DlgHeight = 303;

    void FillScreen(double Share = 1); // of its width and height
    bool Execute();                    // true when the user confirmed
};

// Shows a text that can only be read, such as the warnings of an import. Does nothing without lines.
void ShowLines(const QString& Caption, const QStringList& Lines, double ShareOfScreen = 0.8);
