#pragma once

#include "Platform/values/Currency.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QPlainTextEdit>

// Texts that the distributor sends about an order, to be read and printed.
class TOrderAnswerForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QPlainTextEdit, memText);
    ACTION(acPrint, "Печат", "Ctrl+P");
    ACTION(acFont, "Шрифт", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acClose, "", "Esc");

public:
    struct TKind {
        QString Name, Caption, Intro, PrintTitle;
        bool IsWide = false;   // printed across the page, with a font that the user chooses
        QString Headline = {}; // right above the text
    };
    TOrderAnswerForm(const TKind& Kind, const QStringList& Lines);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acPrintExecute();
    void acFontExecute();
    void acOkExecute() { CloseWith(mrOk); }
    void acCloseExecute() { CloseWith(mrCancel); }

    const TKind FKind;
};

void ShowOrderRefusals(const QStringList& Refusals);
void ShowProforma(const QStringList& Proforma);

// Prints a text as it stands, in its font, between the margins of letters.
void PrintOrderText(const QPlainTextEdit& Text, const QString& Title, bool IsWide = false);

// Shows what the distributor owes in goods for a period.
void ShowRabatCheckResults(QDate From, QDate To, Currency Own, Currency Group);
