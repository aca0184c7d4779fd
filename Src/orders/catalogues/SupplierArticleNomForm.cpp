#include "Src/orders/catalogues/SupplierArticleNomForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

const char CatalogueGoods[] = R"(
    SELECT SA.SUPPLIER_ARTICLE_ID S_A_ARTICLE_ID, SA.NZOK_CODE S_A_NZOK_CODE, SA.NAME S_A_ARTICLE_NAME,
           A.ID PH_ARTICLE_ID, A.CYR_NAME PH_ARTICLE_NAME, AN.NZOK_CODE PH_ARTICLE_NZOK_CODE,
           SA.SUPPLIER_PRODUCER_NAME S_A_PROD_NAME, SA.SALE_PRICE S_A_SALE_PRICE, SA.DISCOUNT_PERCENT S_A_DISCOUNT,
           SA.SALE_PRICE_WITH_DISCOUNT S_A_SALE_PRICE_W_DISC, SA.NZOK_RETAILER_MAX_PRICE S_A_NZOK_MAX_PRICE,
           SA.NZOK_SALE_PRICE S_A_NZOK_SALE_PRICE, SA.NZOK_DISCOUNT_PERCENT S_A_NZOK_DISCOUNT,
           SA.NZOK_SALE_PRICE_WITH_DISCOUNT S_A_NZOK_SALE_PRICE_W_DISC, SA.IS_DRUG S_A_IS_DRUG,
           SA.IN_STOCK S_A_IN_STOCK, SA.IS_REJECTION_DELIVERED S_A_IS_REJ_DELIVERED, SA.EXPIRY_DATE S_A_EXPIRY_DATE,
           IIF(COALESCE(SA.PROMO_QUANTITY, 0) > 0 OR SA.IS_IN_TARGET_ACTION = 'T', 'T', 'F') S_A_IN_ACTION
    FROM SUPPLIER_ARTICLE SA
    LEFT OUTER JOIN SUPPLIER_CODE SC ON SC.SUPPLIER_ID = SA.SUPPLIER_ID AND SC.SUPPLIER_CODE = SA.SUPPLIER_ARTICLE_ID
    LEFT OUTER JOIN ARTICLE A ON A.ID = SC.ARTICLE_ID
    LEFT OUTER JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
    WHERE SA.SUPPLIER_ID = :SUPPLIER_ID
    ORDER BY S_A_ARTICLE_ID)";

TGridColumns CatalogueColumns(const QString& Supplier)
{
    const QString His = Supplier + '|';
    return {
        {"S_A_ARTICLE_ID", His + "Код", 9},
        {"S_A_NZOK_CODE", His + "НЗОК Код", 8},
        {"S_A_ARTICLE_NAME", His + "Наименование", 36, Count("0 стоки|1 стока")},
        {"PH_ARTICLE_ID", "Аптека|Код", 7},
        {"PH_ARTICLE_NAME", "Аптека|Наименование", 32},
        {"PH_ARTICLE_NZOK_CODE", "Аптека|НЗОК Код", 8},
        {"S_A_PROD_NAME", His + "Производител", 18},
        {"S_A_SALE_PRICE", His + "Цена", 8, "0.00"},
        {"S_A_DISCOUNT", His + "ТО%", 6, "0.##"},
        {"S_A_SALE_PRICE_W_DISC", His + "Цена с отст.", 9, "0.00"},
        {"S_A_NZOK_MAX_PRICE", His + "НЗОК Пред. цена", 9, "0.00"},
        {"S_A_NZOK_SALE_PRICE", His + "НЗОК Цена", 8, "0.00"},
        {"S_A_NZOK_DISCOUNT", His + "НЗОК ТО%", 7, "0.##"},
        {"S_A_NZOK_SALE_PRICE_W_DISC", His + "НЗОК Цена с отст.", 9, "0.00"},
        {"S_A_IS_DRUG", His + "Опиат", 7, CheckBox()},
        {"S_A_IN_STOCK", His + "Налично", 8, CheckBox()},
        {"S_A_IS_REJ_DELIVERED", His + "Дост. отказ", 7, CheckBox()},
        {"S_A_EXPIRY_DATE", His + "Срок на годност", 10, "dd.mm.yyyy"},
        {"S_A_IN_ACTION", His + "Акция", 7, CheckBox()},
    };
}

QString CatalogueWindow(int SupplierID)
{
    return "SupplierArticleNomForm" + QString::number(SupplierID);
}

} // namespace

void ShowSupplierCatalogue(int SupplierID)
{
    if (!MainWindow->ShowMDIChildByName(CatalogueWindow(SupplierID)))
        MainWindow->ShowMDIChild(new TSupplierArticleNomForm(SupplierID));
}

TSupplierArticleNomForm::TSupplierArticleNomForm(int SupplierID, QWidget* Owner)
    : TGridForm("Стоки от доставчик", Owner),
      FSupplierID(SupplierID),
      FSupplierName(GetSupplierName(SupplierID)),
      FList(CreateQuery(CatalogueGoods, {{"SUPPLIER_ID", SupplierID}}))
{
    setObjectName(CatalogueWindow(SupplierID));
    ShowCaption();
    for (const TGridColumn& Column : CatalogueColumns(FSupplierName))
        dgrSupplierArticles->AddColumn(Column);
    dgrSupplierArticles->OnCell = [](TGridCell& Cell) {
        if (Cell.Column.Field.startsWith("PH_") && Cell["PH_ARTICLE_ID"].isNull())
            Cell.Background = QColor(255, 170, 170);
    };
    FList->KeyFields = "S_A_ARTICLE_ID";
    dgrSupplierArticles->SetDataSet(FList.get());
    ServeGrid(dgrSupplierArticles);
    EnableWhen({acArticleLink, acArticleLinkSpecial}, [this] { return !FList->IsEmpty(); });
    EnableWhen({acNewArticle},
               [this] { return !FList->IsEmpty() && (*FList)["PH_ARTICLE_ID"].AsInteger() == 0; });
    acArticleLinkSpecial->setToolTip("Търсене на стоката по наименованието при доставчика");
    Lay({{Toolbar({acUpdate, nullptr, acArticleLink, acArticleLinkSpecial, acNewArticle, nullptr, acFilter,
                   acColumns, acExport, acPrint})},
         {dgrSupplierArticles},
         {acClose}});
    FitToColumns();
    FormStore.RestorePlacement();
    FList->Open();
    dgrSupplierArticles->SetCurrentField("S_A_ARTICLE_NAME");
    dgrSupplierArticles->setFocus();
}

void TSupplierArticleNomForm::ShowCaption()
{
    const QDateTime Last = GetWSOrderLastNomUpdateDate(FSupplierID);
    setWindowTitle(
        QString("Стоки от доставчик %1 - [%2]")
            .arg(FSupplierName, Last.isValid() ? Last.toString("dd.MM.yyyy HH:mm:ss") : "няма актуализация"));
}

void TSupplierArticleNomForm::acUpdateExecute()
{
    RefreshSupplierCatalogue(FSupplierID);
    ShowCaption();
    FList->Refresh();
}

void TSupplierArticleNomForm::Link(int ArticleID)
{
    LinkSupplierCode(FSupplierID, ArticleID, (*FList)["S_A_ARTICLE_ID"].AsString());
    FList->Refresh();
}

void TSupplierArticleNomForm::acArticleLinkExecute()
{
    if (int ID = (*FList)["PH_ARTICLE_ID"].AsInteger(); SelectArticle(ID, {.ActiveNZOKData = true}))
        Link(ID);
}

void TSupplierArticleNomForm::acArticleLinkSpecialExecute()
{
    if (int ID = -1; SelectArticleExtended(ID, (*FList)["S_A_ARTICLE_NAME"].AsString()))
        Link(ID);
}

void TSupplierArticleNomForm::acNewArticleExecute()
{
    TArticle Article;
    Article.SetANAME((*FList)["S_A_ARTICLE_NAME"].AsString());
    Article.SetCYR_NAME(Article.ANAME());
    Article.SetNZOK_CODE((*FList)["S_A_NZOK_CODE"].AsString());
    if (Article.AddNew() && Article.ID() > 0) // in a chain the article may only be requested so far
        Link(Article.ID());
}
