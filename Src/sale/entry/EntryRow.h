#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"
#include "Platform/grid/Grid.h"
#include "Src/counter/closing/SaleAddOn.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/sale/entry/EntryRules.h"
#include "Src/sale/model/SaleItem.h"
#include "Src/shared-ui/forms/ScanWatch.h"

#include <QTimer>

class QBoxLayout;
class TArticleNotes;
class TObjectView;
class TSale;

// Where goods come into a sale: the field that takes scans and names, the quantity, and under them the lots
// that it comes from. It works on the sale's working line, which is empty, a new line, or the copy of a line
// that was taken back to be changed. A sale has one line of an article: scanning it again adds to that line.
class TEntryRow : public TFormPart {
    Q_OBJECT
    CONTROL(TTypedField, edArticle);
    CONTROL(QLabel, lblArticleName);
    CONTROL(QLabel, lblEdit, "РЕДАКЦИЯ");
    CONTROL(TTypedField, edQuantity, 200);
    CONTROL(TDVObjectComboBox, cbxMeasure);
    CONTROL(QLabel, lblArticleFacts);
    ACTION(acSelectArticle, "Избор F1", "");

public:
    CONTROL(TGrid, dgrSaleDeliveryItems,
            {
                {"DOCUMENT_NO", "Доставка No", 8},
                {"PARCEL_NO", "Партида", 9},
                {"EXPIRY_DATE", "Срок на годност", 10},
                {"SUPPLIER", "Доставчик", 16},
                {"INVOICE_NO", "Фактура No", 11},
                {"INVOICE_DATE", "Фактура дата", 11},
                {"QUANTITY_VISUAL", "Кол.", 6, Aligned(Qt::AlignCenter)},
                {"BUY_PRICE", "Пок. цена", 7, "0.00"},
                {"SUPPLIER_UNIT_PRICE_VAT", "ЦТЕ с ДДС", 7, "0.00"},
                {"UNIT_PRICE", "Ед. цена оп.", 8, "0.00"},
                {"DISCOUNT", "Отстъпка", 8, R"(0.## "%")", Editable()},
                {"TOTAL_PRICE", "Стойност", 9, "0.00", Editable()},
            });
    ACTION(acTransferNZOKQuantities, "От НЗОК", "");

    TEntryRow(TSale& Sale, TSaleAddOns& AddOns, TArticleNotes& Notes, const TEntryRules& Rules);

    std::function<void()> OnChanged;                 // the working line or the lines of the sale have changed
    std::function<void(const QString& Code)> OnCard; // a customer's card was scanned in place of an article

    bool HasArticle() const;
    bool IsTakenBack() const { return FIsTakenBack; }
    bool CanAdd() const; // the row holds a new line with something to sell
    // A copy of the working line with its money, also when it belongs to a line of the sale that is being
    // changed. Null where there is nothing to sell.
    std::unique_ptr<TSaleItem> AsItWillBeSold() const;
    // Whether a short number was taken for goods by the key at hand, and not by Enter. In a sale that has
    // some already, it may have been meant as a quantity or as the customer's money.
    bool TakeDoubt() { return std::exchange(FIsInDoubt, false) && IsInArticle(); }
    int TakeLastArticleID() { return std::exchange(FLastArticleID, -1); } // of a line that has left the row

    void Refresh();
    void Focus()
    {
        FIsCorrected = false;
        edArticle->Enter();
    }
    // Puts a field behind the quantity; Enter leads through it if it takes the focus.
    void AddField(QWidget* Field);

    // EntryRow.cpp: the article
    void SetArticle(const TScanned& Scanned, int Quantity = 0); // a quantity comes with imports only
    // As if the user ended what he is entering, and typed the article's number and Enter. Goes to the
    // quantity of an article that is being entered already.
    void Enter(int ArticleID);
    // Takes a code that was scanned elsewhere, after what is being entered.
    void TakeScan(const QString& Code);
    void SelectArticle() { acSelectArticle->Execute(); }
    void TakeBack(const TSaleItem& Line);
    bool Commit(); // stores the line in the sale; false when it has to stay here
    void Finish(); // asks about a changed line that was taken back, and drops a new one
    bool Drop();   // false when there was nothing to drop
    void EditArticle();
    QStringList Import(const QList<TImportedLine>& Lines); // answers the lines that could not be taken

    // EntryRow_Quantity.cpp: quantity, measure, lots, and the way of Enter
    // Takes what was typed. False when it has to be corrected, or confirmed as the lots have cut it.
    bool EndQuantity();
    void NextMeasure();
    void ToggleLots();
    bool HandleKey(QKeyEvent& Key); // takes a key that was pressed inside the row
    bool ReadsCodes() const;        // the field that has the focus takes scanned codes itself

    // What the recovery file keeps of the row.
    struct TState {
        bool QuantityTyped, IsTakenBack;
        QString ArticleText;
    };
    TState State() const { return {FQuantityTyped, FIsTakenBack, edArticle->text()}; }
    void Restore(const TState& State);

private:
    // Also just behind a message, when the window isn't active yet and no field has the focus.
    bool IsInArticle() const { return window()->focusWidget() == edArticle; }
    TDirectSaleType Mode() const;
    bool IsUsable() const;
    QString ArticleFacts() const;
    void Changed();
    void Typed(const QString& Text);
    void Bring(const TScanned& Scanned, int Quantity);
    bool Begin(int ArticleID);
    bool IsMeasureOffered(int MeasureNameID) const;
    void WarnAboutArticle();
    void Open(const TSaleItem& Line);
    void ShowArticle();
    void StoreBack();
    void Empty();
    void Clear();
    void acSelectArticleExecute();
    void acTransferNZOKQuantitiesExecute();

    void SetUpQuantity();
    void TakeFirstQuantity(int LotID, int Quantity);
    void TakeMore(int LotID, int Quantity);
    void QuantityTyped(const QString& Text);
    void SetMeasure(int MeasureID);
    bool ApplyQuantity();
    void OfferTransfer();
    void Distribute(int LotID = -1);
    void TellShortage(int LotID = -1);
    void MoveOn();
    void TakeScans();
    void TakeWaitingScans();
    void EndLine(const QString& Code);
    void RefreshLots();
    void FocusLots();
    void StartBlink();

    TSale& FSale;
    TSaleItem& FLine;
    TSaleAddOns& FAddOns;
    TArticleNotes& FNotes;
    const TEntryRules& FRules;
    TObjectView* ovSaleDeliveryItems = nullptr;
    QBoxLayout* FMoreFields = nullptr;
    TLineFields* FOwnFields = nullptr;
    QList<QWidget*> FEnterPath; // the fields that Enter leads to behind quantity and measure
    int FShownArticleID = -1;   // the article whose measures and shelf the row has
    QString FShelf;
    TWaitingScans FWaiting{*this, [this] { TakeWaitingScans(); }};
    TScanWatch FSpeed;
    bool FIsScanned = false; // the last key in the row was the Enter of a scanner
    QTimer tmrBlink;
    int FBlinks = 0;
    int FLastArticleID = -1;
    int FShortArticleID = -1; // the article of which the store had too little just now
    bool FIsTakenBack = false;
    bool FIsCorrected = false;         // behind Shift+Enter: a pack takes the place of what is in the row
    bool FQuantityTyped = false;       // and not yet distributed over the lots
    bool FIsInDoubt = false;           // see TakeDoubt
    bool FGoesToQuantity = false;      // by Tab, also where one more goes into a line of the sale
    bool FGoesStraightIn = false;      // the scan at hand becomes a line at once: the row needn't show it
    QStringList* FImportLog = nullptr; // set while lines are imported
};
