#pragma once

#include <QString>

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

    bool Execute(); // true when the user confirmed
};
