#include "Src/stock/transfers/NZOKToFreeSaleTransferForm.h"

#include "Src/core/Messages.h"
#include "Src/stock/Stock.h"

TNZOKToFreeSaleTransferForm::TNZOKToFreeSaleTransferForm(QWidget* Owner)
    : TLotTransferForm("Прехвърляне наличности НЗОК към своб. продажба",
                       "Сигурни ли сте, че желаете да изтриете информацията за прехвърлянето на позицията?",
                       {{"SRC_ARTICLE_ID", "Код", 7},
                        {"SRC_ART_NZOK_CODE", "НЗОК код", 9},
                        {"SRC_ART_NAME", "Наименование", 44},
                        {"QUANTITY_LEFT", "Нал. кол.", 9},
                        {"GIVEN_QUANTITY", "Прехв. кол.", 11, Editable()},
                        {"PARCEL_NO", "Партида", 12},
                        {"EXPIRY_DATE", "Срок на годност", 14, "dd.mm.yyyy"}},
                       Owner)
{
    setObjectName("NZOKToFreeSaleTransferForm");
    dgrSrcArticle->AddColumn({"SALE_PRICE", "Прод. цена", 9, "0.00", SortedBy("DI.SALE_PRICE")}, 5);
    Lay({{Toolbar({acFocusLots, acSearchByBarcode, acDelete})},
         {Group("Наличности в склад НЗОК (Enter избира партидата)", {{dgrSrcArticle}})},
         {Group("За прехвърляне", {{dgrTransferLinks}})},
         {acConfirm, acCancel}});
    FormStore.RestorePlacement();
    ListLots("D.DEL_TYPE_ID = 2 AND S.IS_SPECIAL IS DISTINCT FROM 'T'");
    dgrSrcArticle->SetCurrentField("ARTICLE_CYR_NAME");
    dgrSrcArticle->setFocus();
}

void TNZOKToFreeSaleTransferForm::Preselect(int ArticleID, int RequiredQuantity)
{
    const QList<int> Article{Lots().FieldIndex("ARTICLE_ID")};
    if (const int First = Lots().Find(Article, {ArticleID}, TDataSet::Exact, 0); First >= 0)
        Lots().MoveTo(First);
    for (int Row = 0, Rest = RequiredQuantity;
         Rest > 0 && (Row = Lots().Find(Article, {ArticleID}, TDataSet::Exact, Row)) >= 0; ++Row) {
        Lots().MoveTo(Row);
        const int Quantity = std::min(Rest, Lots()["QUANTITY_LEFT"].AsInteger());
        Choose(SourceArticle(), Quantity);
        Rest -= Quantity;
    }
}

void TNZOKToFreeSaleTransferForm::acSearchByBarcodeExecute()
{
    QString Scanned;
    if (InputQueryWithIcon("Търсене по Баркод", "Моля, сканирайте баркода", Scanned))
        GoToScanned(Scanned, *dgrSrcArticle);
}

bool ExecuteNZOKToFreeSaleTransfer(int& ArticleID, int RequiredQuantity)
{
    TNZOKToFreeSaleTransferForm Form;
    Form.Preselect(ArticleID, RequiredQuantity);
    return Form.Execute(ArticleID);
}
