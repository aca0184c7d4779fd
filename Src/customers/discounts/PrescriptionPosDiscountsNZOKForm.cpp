#include "Src/customers/discounts/PrescriptionPosDiscountsNZOKForm.h"

#include "Library/messages/WaitForm.h"
#include "Library/values/Rounding.h"
#include "Platform/grid/PrintGrid.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/DiscountMethod.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <QScopedValueRollback>

namespace {

Currency WithPositionDiscount(const TField& Price, const TField& Discount)
{
    const Currency Full = Price.AsCurrency();
    const double Rate = Discount.AsFloat() / 100;
    return TDiscountMethod(GeneralOptions->SALE_DISCOUNT_METHOD()) == dmMathematical
               ? Full - RoundCurrencyTo2(rmHalfUp, Full * Rate)
               : RoundCurrencyTo2(rmHalfUp, Full / (1 + Rate));
}

} // namespace

TPrescriptionPosDiscountsNZOKForm::TPrescriptionPosDiscountsNZOKForm(QWidget* Owner)
    : TGridForm("Позиционни отстъпки в рецепти НЗОК", Owner)
{
    FRows.Open();
    acRefreshExecute();
    FRows.BeforePost = [this] { SaveDiscount(); };
    dgrArticles->SetDataSet(&FRows);
    dgrArticles->OnCell = [](TGridCell& Cell) {
        if (Cell["DEFAULT_DISCOUNT_NZOK"].toDouble() > 0)
            Cell.Background = QColor(255, 255, 205);
    };
    ServeGrid(dgrArticles);
    DownOnEnter(*dgrArticles);
    Lay({{Toolbar({acRefresh, acFilter, nullptr, acExport, acPrint})}, {dgrArticles}, {acClose}});
    dgrArticles->setFocus();
    dgrArticles->SetCurrentField("DEFAULT_DISCOUNT_NZOK");
    FitToColumns();
}

void TPrescriptionPosDiscountsNZOKForm::acRefreshExecute()
{
    FRows.CheckBrowse();
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    const auto Articles = OpenQuery(R"(
        SELECT N.ID, N.NZOK_CODE, A.CYR_NAME, N.MAX_PRICE, N.REINBURSEMENT, N.IS_FULLY_PAID,
               COALESCE(N.MAX_PRICE, 0) - COALESCE(N.REINBURSEMENT, 0) PATIENT_PRICE,
               COALESCE(N.DEFAULT_DISCOUNT_NZOK, 0) DISCOUNT,
               COALESCE((SELECT FIRST 1 DI.BUY_PRICE
                         FROM DELIVERY_ITEM DI
                         JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID AND D.DEL_TYPE_ID + 0 = 2
                         WHERE DI.ARTICLEID = N.ID
                         ORDER BY DI.ID + 0 DESC), 0) LAST_BUY_PRICE
        FROM ARTICLE_NZOK N
        JOIN ARTICLE A ON A.ID = N.ID
        WHERE N.IS_ACTIVE = 'T'
        ORDER BY N.NZOK_CODE)");
    const THeldStill Still(FRows);
    const QScopedValueRollback NotSaving(FRows.BeforePost, std::function<void()>());
    FRows.Clear();
    for (TDataSet& Row = *Articles; !Row.IsEof(); Row.Next())
        FRows.AppendRow(
            {Row["ID"].Value(), Row["NZOK_CODE"].Value(), Row["CYR_NAME"].Value(), Row["MAX_PRICE"].Value(),
             WithPositionDiscount(Row["MAX_PRICE"], Row["DISCOUNT"]), Row["PATIENT_PRICE"].Value(),
             WithPositionDiscount(Row["PATIENT_PRICE"], Row["DISCOUNT"]), Row["REINBURSEMENT"].Value(),
             Row["LAST_BUY_PRICE"].Value(), Row["IS_FULLY_PAID"].Value(), Row["DISCOUNT"].Value()});
    FRows.First();
}

// Stores the typed discount. After a failure the row stays open, and Esc brings the old discount back.
void TPrescriptionPosDiscountsNZOKForm::SaveDiscount()
{
    const TField Discount = FRows["DEFAULT_DISCOUNT_NZOK"];
    if (Discount.AsFloat() <= -100 || Discount.AsFloat() > 100)
        throw EError("Въведете отстъпка до 100 %.");
    TArticle Article;
    if (!Article.LoadByID(FRows["ID"].AsInteger()))
        throw EError("Стоката е изтрита от друго работно място.");
    Article.SetDEFAULT_DISCOUNT_NZOK(Discount.AsFloat());
    Article.Save();
    FRows["MAX_PRICE_WITH_DISCOUNT"] = WithPositionDiscount(FRows["MAX_PRICE"], Discount);
    FRows["PATIENT_PRICE_WITH_DISCOUNT"] = WithPositionDiscount(FRows["PATIENT_PRICE"], Discount);
}

bool TPrescriptionPosDiscountsNZOKForm::CloseQuery(int&)
{
    FRows.CheckBrowse();
    return true;
}

void TPrescriptionPosDiscountsNZOKForm::PrintRows()
{
    TPrintGrid Print(*dgrArticles);
    Print.Title = windowTitle();
    Print.Header = "Дата на разпечатване: " + N18Now().toString("dd.MM.yyyy HH:mm");
    Print.Preview(this);
}
