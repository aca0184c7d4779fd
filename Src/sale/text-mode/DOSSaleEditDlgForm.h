#pragma once

#include "Src/counter/closing/SaleClosing.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QScrollArea>

class QGridLayout;
class TTypedField;

// The retail sale as on a character terminal: a row for each line, the keyboard alone, every article at its
// average price. The oldest line stands first; the last row is that of the line being entered.
class TDOSSaleEditDlgForm : public TTVNForm, public TSaleHost {
    Q_OBJECT
    CONTROL(QLabel, lblHeading);
    CONTROL(QScrollArea, sbxRows);
    CONTROL(QLabel, lblSaleTotal);
    CONTROL(QLabel, lblSaleTotalNoTO);
    ACTION(acSelectArticle, "Избор", "F1");
    ACTION(acDrugReference, "Лек. справ.", "F7");
    ACTION(acDelete, "Изтриване", "F8");
    ACTION(acFinish, "Край", "Ctrl+Return");
    ACTION(acEscape, "Край", "Esc");

public:
    explicit TDOSSaleEditDlgForm(QWidget* Owner = nullptr);

    void LoadSale(int ID, bool ReadOnly);
    bool Execute(); // true when there is a complete sale

    ESaleKind Kind() const override { return ESaleKind::TextMode; }
    TForm& Window() override { return *this; }
    TSaleDocument& Document() override { return FSale; }
    TSaleSource* Source() const override { return nullptr; }
    bool IsEditable() const override { return !FReadOnly && !FClosing.MayHaveReceipt(); }
    TSaleLine* WorkingLine() override;
    TSaleLine* CurrentLine() override;
    void Offer(EOfferPlace Place, TAction* Action) override { addAction(Action); }
    void FocusField(const QString&) override {} // this window has no fields of the customer
    void Refresh() override;

protected:
    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

private:
    struct TRow {
        TTypedField* Code;
        QLabel* Name;
        TTypedField* Quantity;
        QLabel *Measure, *Price, *Discount, *Total;
    };

    void AddRow();
    void ShowRow(int Row);
    int WorkingRow() const { return FSale.Items.Count(); }
    int CurrentRow() const;
    TSaleItem& LineOf(int Row) const;
    void GoTo(int Row);
    void CodeTyped(const QString& Text);
    void AddArticle(int ID, const QString& Scanned = {});
    void AddPack(TSaleItem& Sold, const QString& PackCode);
    void ChangeWhole(TSaleItem& Line, const std::function<void()>& Work);
    bool TakeStrayCode(const QString& Code);
    void QuantityTyped(int Row, const QString& Text);
    bool DistributeAndPrice(TSaleItem& Line);
    bool CommitWorkingLine(); // false when the line has to stay
    void ShowOutputs();

    void acSelectArticleExecute();
    void acDrugReferenceExecute();
    void acDeleteExecute();
    void acFinishExecute();
    void acEscapeExecute();

    TStrayScans FStray;
    TSale FSale;
    TSaleAddOns FAddOns;
    TSaleClosing FClosing{*this, FAddOns, {.Finish = [this] { ShowOutputs(); }}};
    QGridLayout* FTable;
    QList<TRow> FRows; // rows behind the working row are hidden
    bool FReadOnly = false;
    bool FWasRefused = false; // the sale couldn't be closed
};
