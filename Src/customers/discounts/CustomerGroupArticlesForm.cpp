#include "Src/customers/discounts/CustomerGroupArticlesForm.h"

#include "Library/Controls/DVEdit.h"
#include "Library/dialogs/DVDialog.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <QGuiApplication>

namespace {

constexpr int AnyOfThem = -1;

TKeyItems AllOrOneOf(const QString& Table)
{
    TKeyItems Items = FillKeyedListsFromQuery(
        QString("SELECT ID, NAME FROM %1 WHERE ID >= 0 ORDER BY NAME").arg(Table), "ID", "NAME");
    Items.insert(Items.begin(), {"Всички", AnyOfThem});
    return Items;
}

class TCustomerGroupArticlesFilters : public TDVDialog {
public:
    PARAMETER(int, GroupID, "Група :", AnyOfThem, AllOrOneOf("ARTICLE_GROUP"));
    PARAMETER(int, ProducerID, "Производител :", AnyOfThem, AllOrOneOf("PRODUCER"));
    PARAMETER(double, Discount, "ТО % :", 0.0);

    TCustomerGroupArticlesFilters() : TDVDialog("Отстъпка за много стоки") {}
};

} // namespace

TCustomerGroupArticlesForm::TCustomerGroupArticlesForm(int CustomerGroupID, const QString& GroupName,
                                                       QWidget* Owner)
    : TGridForm("Стоки - Клиентска група - " + GroupName, Owner), FGroupID(CustomerGroupID)
{
    FRows.Open();
    dgrArticles->SetDataSet(&FRows);
    dgrArticles->SortBy("ARTICLE_NAME");
    LoadRows(-1);
    FRows.BeforePost = [this] {
        UpTo100Percent.Demand(FRows["DISCOUNT"].AsFloat());
        Change( // another workstation may have removed the discount meanwhile
            R"(MERGE INTO CUST_GROUP_ARTICLE D
               USING (SELECT ID FROM ARTICLE WHERE ID = :ARTICLE) A
               ON D.CUSTOMER_GROUP_ID = :CUSTOMER_GROUP AND D.ARTICLE_ID = A.ID
               WHEN MATCHED THEN UPDATE SET DISCOUNT = :DISCOUNT
               WHEN NOT MATCHED THEN INSERT (ID, CUSTOMER_GROUP_ID, ARTICLE_ID, DISCOUNT)
                   VALUES (NEXT VALUE FOR CUST_GROUP_ARTICLE_ID, :CUSTOMER_GROUP, A.ID, :DISCOUNT))",
            {{"DISCOUNT", FRows["DISCOUNT"].AsFloat()}, {"ARTICLE", FRows["ARTICLE_ID"].Value()}});
    };
    ServeGrid(dgrArticles);
    DownOnEnter(*dgrArticles);
    acDelete->OnUpdate = [this] { acDelete->setEnabled(!FRows.IsEmpty()); };
    Lay({{Toolbar({acAdd, acAddGroup, acDelete, nullptr, acFilter, acExport, acPrint})},
         {dgrArticles},
         {acClose}});
    dgrArticles->setFocus();
    dgrArticles->SetCurrentField("DISCOUNT");
    FitToColumns();
}

void TCustomerGroupArticlesForm::LoadRows(int OnArticleID)
{
    const auto Stored = OpenQuery(
        R"(SELECT D.ARTICLE_ID, A.CYR_NAME ARTICLE_NAME, D.DISCOUNT, G.NAME GROUP_NAME, P.NAME PRODUCER_NAME
           FROM CUST_GROUP_ARTICLE D
           JOIN ARTICLE A ON A.ID = D.ARTICLE_ID
           LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
           LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
           WHERE D.CUSTOMER_GROUP_ID = :ID)",
        {{"ID", FGroupID}});
    const THeldStill Still(FRows);
    const QScopedValueRollback NotSaving(FRows.BeforePost, std::function<void()>());
    FRows.Clear();
    FRows.CopyFrom(*Stored);
    if (!FRows.Locate("ARTICLE_ID", OnArticleID))
        FRows.First();
}

void TCustomerGroupArticlesForm::Change(const QString& Sql, TParams Params)
{
    Params.append({"CUSTOMER_GROUP", FGroupID});
    ChangeDatabase({}, [&] { ExecSQL(Sql, Params); });
}

void TCustomerGroupArticlesForm::acAddExecute()
{
    if (QGuiApplication::keyboardModifiers() & Qt::ControlModifier)
        return acAddGroupExecute();
    FRows.CheckBrowse();
    int ID = -1;
    if (!SelectDirectSaleArticleFull(
            ID, EDrugs::All,
            {
                .Info = AppOptions->ShowArticleAdditionalInfoF1SaleEditDlg(),
                .Shelf = AppOptions->ShowArticleShelfF1SaleEditDlg(),
                .MeasureQuantities = AppOptions->DisplayAvailQInDirectSaleAndDrugSaleWithDelimitter(),
                .DeliveredToo =
                    AppOptions->AdvancedOptions()->ShowDeliveredButNotAvailableArticlesInDirectSale(),
            }))
        return;
    Change(R"(INSERT INTO CUST_GROUP_ARTICLE (ID, CUSTOMER_GROUP_ID, ARTICLE_ID, DISCOUNT)
              SELECT NEXT VALUE FOR CUST_GROUP_ARTICLE_ID, G.ID, A.ID, 0
              FROM CUSTOMER_GROUP G, ARTICLE A
              WHERE G.ID = :CUSTOMER_GROUP AND A.ID = :ARTICLE
                AND NOT EXISTS (SELECT 1 FROM CUST_GROUP_ARTICLE WHERE CUSTOMER_GROUP_ID = G.ID AND ARTICLE_ID = A.ID))",
           {{"ARTICLE", ID}});
    LoadRows(ID);
}

void TCustomerGroupArticlesForm::acAddGroupExecute()
{
    FRows.CheckBrowse();
    TCustomerGroupArticlesFilters Which;
    if (!Which.Execute())
        return;
    const int GroupID = Which.GroupID, ProducerID = Which.ProducerID;
    const double Discount = Which.Discount;
    UpTo100Percent.Demand(Discount);
    if (GroupID == AnyOfThem && ProducerID == AnyOfThem &&
        !ConfirmWithCare("Сигурни ли сте, че желаете да приложите отстъпката за цялата номенклатура стоки?"))
        return;
    Change(R"(MERGE INTO CUST_GROUP_ARTICLE D
              USING (SELECT ID FROM ARTICLE
                     WHERE CAST(:GROUP_ID AS INTEGER) IN (-1, GROUP_ID) AND CAST(:PRODUCER_ID AS INTEGER) IN (-1, PRODUCER_ID)) A
              ON D.CUSTOMER_GROUP_ID = :CUSTOMER_GROUP AND D.ARTICLE_ID = A.ID
              WHEN MATCHED THEN UPDATE SET DISCOUNT = :DISCOUNT
              WHEN NOT MATCHED THEN INSERT (ID, CUSTOMER_GROUP_ID, ARTICLE_ID, DISCOUNT)
                  VALUES (NEXT VALUE FOR CUST_GROUP_ARTICLE_ID, :CUSTOMER_GROUP, A.ID, :DISCOUNT))",
           {{"GROUP_ID", GroupID}, {"PRODUCER_ID", ProducerID}, {"DISCOUNT", Discount}});
    LoadRows(FRows.IsEmpty() ? -1 : FRows["ARTICLE_ID"].AsInteger());
}

void TCustomerGroupArticlesForm::acDeleteExecute()
{
    FRows.CheckBrowse();
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете позицията?"))
        return;
    Change(
        "DELETE FROM CUST_GROUP_ARTICLE WHERE CUSTOMER_GROUP_ID = :CUSTOMER_GROUP AND ARTICLE_ID = :ARTICLE",
        {{"ARTICLE", FRows["ARTICLE_ID"].Value()}});
    FRows.Delete();
}

void TCustomerGroupArticlesForm::acCloseExecute()
{
    if (FRows.IsEditing())
        FRows.Post();
    else
        CloseWith(mrOk);
}
