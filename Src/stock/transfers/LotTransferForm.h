#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/grid/Grid.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/lists/GridScan.h"

// A quantity of a lot that shall go to an article, which may be the lot's own.
struct TArticleTransferInfoLink {
    struct TArticleName {
        int ID = -1;
        QString Name = {};
        QString NZOKCode = {};
    };

    int DeliveryItemID = -1;
    TDeliveryKind Store = dkFreeSale;
    QString ParcelNo;
    QDate ExpiryDate;
    int QuantityLeft = 0;
    int Quantity = 0;
    TArticleName Source;
    int PackFactor = 1; // of the source article, whose units the quantity counts
    TArticleName Destination;
};

// The base of windows in which the user picks lots from a list and says how much of each shall be moved.
// Confirming makes a store transfer of each. Lots that fail are told, and stay in the open window.
class TLotTransferForm : public TTVNForm {
    Q_OBJECT

public:
    // True when something was moved; ArticleID is then the article that got the first lot.
    bool Execute(int& ArticleID);

protected:
    using TLink = TArticleTransferInfoLink;

    TLotTransferForm(const QString& Caption, const QString& DeleteQuestion, const TGridColumns& Chosen,
                     QWidget* Owner);

    CONTROL(TGrid, dgrSrcArticle,
            {
                {"ARTICLE_ID", "Код", 5, SortedBy("A.ID")},
                {"ARTICLE_NZOK_CODE", "НЗОК код", 6, SortedBy("AN.NZOK_CODE")},
                {"ARTICLE_NAME", "Наименование (лат.)", 24, SortedBy("A.NAME")},
                {"ARTICLE_CYR_NAME", "Наименование (кир.)", 32, SortedBy("A.CYR_NAME")},
                {"QUANTITY_LEFT", "Нал. кол.", 6, SortedBy("DI.QUANTITY_LEFT")},
                {"MEASURE_NAME", "Мярка", 6, SortedBy("MNA.SHORT_NAME")},
                {"PARCEL_NO", "Партида", 8},
                {"EXPIRY_DATE", "Ср. годност", 10, "dd.mm.yyyy"},
                {"DOCUMENT_NO", "Ном. дост.", 6},
                {"DEL_DATE", "Дата на дост.", 10, "dd.mm.yyyy"},
            });
    TGrid* const dgrTransferLinks;
    ACTION(acDelete, "Изтрий", "F8");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    // Lists lots that may be sold and fulfil the condition. It can use DI, D, A, AN, and S for the supplier.
    void ListLots(const QString& Condition, const TParams& Params = {});
    TQuery& Lots() const { return *FLots; }

    TLink::TArticleName SourceArticle() const;
    // Takes as much of the current lot as there is.
    void Choose(const TLink::TArticleName& Destination, int Quantity);
    int PackOfSource() const;
    void GoToScanned(const QString& Code, TGrid& List); // goes to the first row of the scanned article

    using TStores = std::pair<TDeliveryKind, TDeliveryKind>; // from and to

    virtual void OpenLot() = 0; // called by Enter or a double click in the list
    virtual TStores Stores(const TLink& Link) const = 0;

    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acDeleteExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const QString FDeleteQuestion;
    TGridScan FScan{*dgrSrcArticle};
    std::unique_ptr<TQuery> FLots;
    TObjectList<TLink> FLinks;
    TObjectView* FLinksView;
    int FFirstMoved = -1;
};
