#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

class QLabel;
class TSale;

// Where a sale of the text mode goes once it is stored: a numbered menu.
class TDOSSalePrintDlgForm : public TTVNForm {
    Q_OBJECT

public:
    TDOSSalePrintDlgForm(TSale& Sale, QWidget* Owner);

    void Execute(); // prints a receipt that the pharmacy requires without asking

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    enum TOutput { toScreen, toPrinter, toTextFile, toReceipt };

    bool OffersReceipt() const;
    void Select(int Item);
    void CarryOut(int Item);

    TSale& FSale;
    QList<QLabel*> FItems;
    int FSelected = toScreen;
};

// Fills the whole screen, in light letters of one width on blue.
void LookLikeTerminal(QWidget& Window);
