#pragma once

#include "Platform/data/MemTable.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/shared-ui/lists/GridForm.h"

// An order that has come through the chain: who placed it, and what it may become here.
struct TChainOrderInfo {
    struct TItem {
        int ArticleID;
        int Packs;
        QString Name;
        QString Dosage = {};
    };

    QString Name, Caption; // of the window
    TLayoutRows Header;
    QString OrderedTitle;
    QString ServeCaption;
    QString NothingGranted;           // the error when the user grants nothing
    std::function<bool()> Accept;     // asks the user before the order is served; false: the form stays open
    std::function<bool()> Reject;     // false when the user gave up
    TDeliveryKind Store = dkFreeSale; // from which it is served
    QList<TItem> Items = {};
    QMap<int, int> Served = {}; // atomic units by article, of an order that was served before
    QString WhyClosed = {};     // empty while it can be served
};

struct TGrantedArticle {
    int ArticleID;
    int Quantity; // in atomic units; 0 when the article is left out
    int Ordered;
};

// Asks how much of each ordered article is granted, or refuses the order. It closes with OK when the order is
// to be served.
class TChainOrderForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrItems);
    ACTION(acSelectAll, "&Маркирай всички", "");
    ACTION(acDeselectAll, "&Размаркирай всички", "");
    ACTION(acReject, "&Откажи", "");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Затвори", "Esc");

public:
    explicit TChainOrderForm(const TChainOrderInfo& Order);

    QList<TGrantedArticle> Granted() const; // all lines of the order

protected:
    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override; // Enter marks a line, too

private:
    bool IsOpen() const { return FOrder.WhyClosed.isEmpty(); }
    void LoadItems();
    QWidget* NewDosageMemo(); // of the current line
    void FieldEntered(int Field);
    void Give(int Quantity); // grants so much of the current line, or all that there is
    void GiveAll(bool Wanted);
    void PaintItem(TGridCell& Cell) const;
    void acSelectAllExecute() { GiveAll(true); }
    void acDeselectAllExecute() { GiveAll(false); }
    void acRejectExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const TChainOrderInfo& FOrder;
    TMemTable FItems;
    QHash<int, TArticleMeasures> FMeasures; // by article
    bool FIsGiving = false;
};
