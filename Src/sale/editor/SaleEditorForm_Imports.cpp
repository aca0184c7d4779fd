#include "Src/sale/editor/SaleEditorForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/ArticleOffers.h"
#include "Src/sale/entry/EntryRow.h"

namespace {

QList<TImportedLine> GetSaleItemQuantities(int SaleID)
{
    const auto Rows = OpenQuery(R"(SELECT ARTICLE_ID, SUM(GIVEN_QUANTITY) GIVEN_QUANTITY
                                   FROM SALE_ITEM
                                   WHERE SALE_ID = :ID
                                   GROUP BY ARTICLE_ID)",
                                {{"ID", SaleID}});
    QList<TImportedLine> Lines;
    for (; !Rows->IsEof(); Rows->Next())
        Lines.append({Rows->Field("ARTICLE_ID").AsInteger(), Rows->Field("GIVEN_QUANTITY").AsInteger()});
    return Lines;
}

} // namespace

void TSaleEditorForm::ImportLines(const QList<TImportedLine>& Lines)
{
    GoToPage(GoodsPage);
    ShowLines("Предупреждения при импортиране", FEntry->Import(Lines));
}

void TSaleEditorForm::acTransferExecute()
{
    FEntry->acTransferNZOKQuantities->Execute();
}

void TSaleEditorForm::acTargetArticlesExecute()
{
    if (int ID = -1; SelectTargetActionArticle(ID, FSale.SaleDate().date()))
        FEntry->Enter(ID);
}

void TSaleEditorForm::acShowExpiringArticlesExecute()
{
    if (int ID = -1; SelectExpiringArticle(ID))
        FEntry->Enter(ID);
}

void TSaleEditorForm::acSelectCustomerPrevSaleDataExecute()
{
    if (FSale.Customer.ID() <= DefaultCustomerID)
        throw EError("Не е избран пациент!");
    if (const int SaleID = ExecutePatientPrescriptionsInfo(FSale.Customer.ID(), FRules.EarlierSales);
        SaleID >= 0)
        TakeEarlierSale(SaleID);
}

void TSaleEditorForm::TakeEarlierSale(int SaleID)
{
    ImportLines(GetSaleItemQuantities(SaleID));
}

void TSaleEditorForm::EnterArticle(int ArticleID)
{
    GoToPage(GoodsPage);
    FEntry->Enter(ArticleID);
}
