#include "Src/stock/transfers/LotTransferForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/messages/WaitForm.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/transfers/StoreTransfer.h"

static std::vector<TObjectColumn<TArticleTransferInfoLink>> TransferLinkColumns()
{
    using TLink = TArticleTransferInfoLink;
    const auto SetQuantity = [](TLink& Link, const QVariant& Quantity) {
        if (Quantity.toInt() < 1)
            throw EError("Прехвърляното количество трябва да е по-голямо от нула!");
        Link.Quantity = std::min(Quantity.toInt(), Link.QuantityLeft);
    };
    return {
        {"DEL_ITEM_ID", &TLink::DeliveryItemID},
        {"PARCEL_NO", &TLink::ParcelNo},
        {"EXPIRY_DATE", &TLink::ExpiryDate},
        {"QUANTITY_LEFT", &TLink::QuantityLeft},
        {"GIVEN_QUANTITY", &TLink::Quantity, SetQuantity},
        {"SRC_ARTICLE_ID", [](const TLink& Link) { return Link.Source.ID; }},
        {"SRC_ART_NAME", [](const TLink& Link) { return Link.Source.Name; }},
        {"SRC_ART_NZOK_CODE", [](const TLink& Link) { return Link.Source.NZOKCode; }},
        {"DEST_ARTICLE_ID", [](const TLink& Link) { return Link.Destination.ID; }},
        {"DEST_ART_NAME", [](const TLink& Link) { return Link.Destination.Name; }},
        {"DEST_ART_NZOK_CODE", [](const TLink& Link) { return Link.Destination.NZOKCode; }},
    };
}

TLotTransferForm::TLotTransferForm(const QString& Caption, const QString& DeleteQuestion,
                                   const TGridColumns& Chosen, QWidget* Owner)
    : TTVNForm(Caption, Owner),
      dgrTransferLinks(TakeControl("dgrTransferLinks", new TGrid(Chosen))),
      FDeleteQuestion(DeleteQuestion),
      FLots(CreateQuery({})),
      FLinks(TransferLinkColumns()),
      FLinksView(&ShowObjects(*dgrTransferLinks, FLinks))
{
    FLots->KeyFields = "DELIVERY_ITEM_ID";
    dgrSrcArticle->SetDataSet(FLots.get());
    connect(dgrSrcArticle, &TGrid::DoubleClicked, this, [this] { Guarded([this] { OpenLot(); }); });
    EnableWhen({acDelete, acConfirm}, [this] { return FLinks.Count() > 0; });
    FormStore.Keep({dgrSrcArticle, dgrTransferLinks});
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 48);
}

bool TLotTransferForm::Execute(int& ArticleID)
{
    ShowModal();
    if (FFirstMoved >= 0)
        ArticleID = FFirstMoved;
    return FFirstMoved >= 0;
}

void TLotTransferForm::ListLots(const QString& Condition, const TParams& Params)
{
    TDVExecWaitForm Wait("Прочитане на данни за наличности...");
    Wait.Show();
    const QStringList Order = dgrSrcArticle->SortExpressions();
    FLots->Close();
    FLots->SetSql(
        QString(R"(
        SELECT DI.ID DELIVERY_ITEM_ID, A.ID ARTICLE_ID, AN.NZOK_CODE ARTICLE_NZOK_CODE, A.NAME ARTICLE_NAME,
               A.CYR_NAME ARTICLE_CYR_NAME, A.BARCODE1, A.BARCODE2, DI.QUANTITY_LEFT, DI.SALE_PRICE,
               MNA.SHORT_NAME MEASURE_NAME, D.DOCUMENT_NO, D.DEL_DATE, D.DEL_TYPE_ID, NDT.NAME DELIVERY_TYPE_NAME,
               P.PARCEL_NO, P.EXPIRY_DATE
        FROM DELIVERY_ITEM DI
        JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        JOIN ARTICLE A ON A.ID = DI.ARTICLEID
        JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        LEFT JOIN MEASURE MA ON MA.ARTICLE_ID = A.ID AND MA.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MNA ON MNA.ID = MA.MEASURE_NAME_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        LEFT JOIN N_DELIVERY_TYPE NDT ON NDT.ID = D.DEL_TYPE_ID
        WHERE %1 AND A.IS_SALABLE = 'T' AND %2
        ORDER BY %3)")
            .arg(SalableLot, Condition, Order.isEmpty() ? "A.ID, D.DEL_DATE, DI.ID" : Order.join(", ")));
    for (const auto& [Name, Value] : Params)
        FLots->SetParam(Name, Value);
    FLots->Open();
}

TArticleTransferInfoLink::TArticleName TLotTransferForm::SourceArticle() const
{
    return {Lots()["ARTICLE_ID"].AsInteger(), Lots()["ARTICLE_CYR_NAME"].AsString(),
            Lots()["ARTICLE_NZOK_CODE"].AsString()};
}

int TLotTransferForm::PackOfSource() const
{
    return std::max(GetAtomicMeasureFactor(SourceArticle().ID), 1);
}

void TLotTransferForm::Choose(const TLink::TArticleName& Destination, int Quantity)
{
    FLinksView->CheckBrowse();
    const int LotID = Lots()["DELIVERY_ITEM_ID"].AsInteger(), Left = Lots()["QUANTITY_LEFT"].AsInteger();
    TLink& Link =
        FLinksView->Locate("DEL_ITEM_ID", LotID) ? *CurrentObject(FLinks, *FLinksView) : FLinks.Add();
    Link = {.DeliveryItemID = LotID,
            .Store = KindOfStore(Lots()["DEL_TYPE_ID"].AsInteger()),
            .ParcelNo = Lots()["PARCEL_NO"].AsString(),
            .ExpiryDate = Lots()["EXPIRY_DATE"].AsDate(),
            .QuantityLeft = Left,
            .Quantity = std::min(Quantity, Left),
            .Source = SourceArticle(),
            .PackFactor = PackOfSource(),
            .Destination = Destination};
    FLinksView->Refresh();
    FLinksView->Locate("DEL_ITEM_ID", LotID);
    dgrTransferLinks->SetCurrentField("GIVEN_QUANTITY");
    dgrTransferLinks->setFocus();
}

void TLotTransferForm::GoToScanned(const QString& Code, TGrid& List)
{
    if (List.DataSet()->Locate("ARTICLE_ID", FindArticleIDByBarcode(ReadBarcode(Code))))
        List.setFocus();
    else
        ShowInfo("Търсеното от вас лекарство не бе намерено!");
}

bool TLotTransferForm::KeyPreview(QKeyEvent& Key)
{
    if (const QString Code = FScan.See(Key); !Code.isEmpty()) {
        GoToScanned(Code, *dgrSrcArticle);
        return true;
    }
    if (!IsPlainEnter(Key) || !dgrSrcArticle->hasFocus() || FLots->IsEmpty())
        return false;
    OpenLot();
    return true;
}

void TLotTransferForm::acDeleteExecute()
{
    FLinksView->CheckBrowse();
    if (Confirm(FDeleteQuestion))
        FLinksView->Delete();
}

void TLotTransferForm::acConfirmExecute()
{
    FLinksView->CheckBrowse();
    for (int At = 0; At < FLinks.Count();) {
        TLink& Link = FLinks[At];
        const bool IsMoved = Guarded([&] {
            const auto [From, To] = Stores(Link);
            TStoreTransfer().TransferQuantity(GetCurrentUserID(), From, To,
                                              {Link.DeliveryItemID, Link.Source.ID, Link.PackFactor},
                                              Link.Quantity, Link.Destination.ID);
        });
        if (IsMoved && FFirstMoved < 0)
            FFirstMoved = Link.Destination.ID;
        if (IsMoved) {
            FLinks.Delete(At);
        } else {
            Link.QuantityLeft = GetDeliveryItemQuantityLeft(Link.DeliveryItemID);
            ++At;
        }
    }
    if (FLinks.Count() == 0)
        return CloseWith(mrOk);
    FLinksView->Refresh();
    FLots->Refresh();
}
