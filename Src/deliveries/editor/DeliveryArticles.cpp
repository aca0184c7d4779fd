#include "Src/deliveries/editor/DeliveryArticles.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/LookupID.h"

namespace {

TArticleConditions Deliverable(TDeliveryKind Kind)
{
    return {.NZOKOnly = Kind == dkNZOK,
            .ForOrders = true,
            .Drugs = Kind == dkConsignment ? EDrugs::NotControlled : EDrugs::All};
}

// A medicine of the fund's coming list may arrive before the list holds.
bool IsInNewestFundList(int ArticleID)
{
    return QueryHasRows("SELECT 1 FROM ARTICLE_NZOK WHERE ID = :ID AND IS_ACTIVE = 'T'", {{"ID", ArticleID}});
}

} // namespace

int FindArticleForDelivery(const QString& Text, std::optional<int> ByCodeOfSupplier)
{
    if (ByCodeOfSupplier) {
        const QVariant ID =
            GetQueryValue(R"(SELECT FIRST 1 ARTICLE_ID FROM SUPPLIER_CODE
                             WHERE SUPPLIER_ID = :SUPPLIER AND UPPER(SUPPLIER_CODE) = :CODE)",
                          {{"SUPPLIER", *ByCodeOfSupplier}, {"CODE", Text.left(15).toUpper()}});
        if (!ID.isNull())
            return ID.toInt();
        if (!IsValidNZOKCode(Text) && Text.size() <= 5)
            return -1;
    }
    return FindArticleIDByText(Text, {.IncludeNotSalable = true, .ForOrders = true});
}

int ChooseArticleForDelivery(const QString& Search, TDeliveryKind Kind)
{
    int ID = -1;
    SelectArticle(ID, Deliverable(Kind),
                  {.Search = Search,
                   .Barcodes = AppOptions->ShowBarcodesInDeliveryArticleF1(),
                   .Info = AppOptions->ShowArticleAdditionalInfoF1DeliveryEditDlg(),
                   .Shelf = AppOptions->ShowArticleShelfF1DeliveryEditDlg()});
    return ID;
}

int ChooseArticleBySupplierCode(int SupplierID, TDeliveryKind Kind)
{
    TGridColumns Columns{{"SUPPLIER_CODE", "Код на доставчика", 14},
                         {"ID", "Код", 7, SortedBy("A.ID")},
                         {"CYR_NAME", "Наименование", 44},
                         {"NZOK_CODE", "НЗОК код", 9}};
    if (AppOptions->ShowArticleAdditionalInfoF1DeliveryEditDlg())
        Columns.push_back({"ADDITIONAL_INFO", "Допълнителна информация", 30});
    if (AppOptions->ShowArticleShelfF1DeliveryEditDlg())
        Columns.push_back({"SHELF", "Рафт", 12, SortedBy("S.NAME")});
    const TArticleConditions Of = Deliverable(Kind);
    int ID = -1;
    SelectIDFromLookup(
        ID,
        {
            .Caption = "Стоки по код на доставчика",
            .Key = "ArticleBySupplierCodeSelect",
            .Sql =
                QString(
                    R"(SELECT SC.SUPPLIER_CODE, A.ID, A.CYR_NAME, AN.NZOK_CODE, I.ADDITIONAL_INFO, S.NAME SHELF
                       %1
                       JOIN SUPPLIER_CODE SC ON SC.ARTICLE_ID = A.ID
                       LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
                       LEFT JOIN SHELF S ON S.ID = %2
                       WHERE SC.SUPPLIER_ID = :SUPPLIER AND %3
                       ORDER BY A.CYR_NAME)")
                    .arg(Of.From(), Of.NZOKOnly ? "AN.NZOK_SHELF_ID" : "A.SHELF_ID", Of.Where()),
            .Params = {{"SUPPLIER", SupplierID}},
            .Columns = Columns,
        });
    return ID;
}

int OfferToAssignBarcode(const QString& Text, bool NZOKOnly)
{
    int ID = -1;
    if (!ConfirmNewBarcode(Text) ||
        !SelectArticle(ID, {.NZOKOnly = NZOKOnly, .ForOrders = true}, {.NeedsChoice = true}))
        return -1;
    MoveBarcode(ReadBarcode(Text), ID);
    return ID;
}

std::unique_ptr<TArticle> LoadArticleForDelivery(int ID, TDeliveryKind Kind)
{
    auto Article = std::make_unique<TArticle>();
    RefuseReplacedArticle(ID);
    if (!Article->LoadForNHIFDate(ID, N18Date()) || !Article->IS_SALABLE())
        throw EError(Format("Стока с номер \"%d\" не е активна!", {ID}));
    if (Article->BLOCK_ORDERS_AND_DELS())
        throw EError(Format("Стоката %s е блокирана за заявки и доставки!", {Article->CYR_NAME()}));
    if (Kind == dkNZOK && !Article->HasNZOKData())
        throw EError(Format(
            "Стоката %s не е от списъка на НЗОК!\r\nВ доставка по здравна каса можете да доставяте само стоки от този списък.",
            {Article->CYR_NAME()}));
    if (Kind == dkNZOK && !Article->IS_ACTIVE() && !IsInNewestFundList(ID))
        throw EError(
            "Стоката не е активна! Не може да се доставя или редактира.\r\nОпитайте да я изтриете или да я инвентаризирате.");
    CheckArticleMayMove(ID, Kind);
    return Article;
}
