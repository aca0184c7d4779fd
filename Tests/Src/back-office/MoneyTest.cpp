#include "Src/back-office/money/CashBookForm.h"
#include "Src/back-office/money/Expense.h"
#include "Src/back-office/money/ExpensesForm.h"
#include "Src/back-office/money/ExpenseTypeNomForm.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

namespace {

class BackOfficeMoney : public TOwnGoodsTest {
protected:
    const QDate First = N18Date().addDays(10); // after all days of the sample

    int SellOn(QDate Day, const char* Price, int PaymentType)
    {
        const auto Sale = NewSale();
        Sell(*Sale, Stocked(Price));
        Sale->Save();
        Change("UPDATE SALE SET SALE_DATE = :DAY, PAYMENT_TYPE_ID = :TYPE WHERE ID = :ID",
               {{"DAY", QDateTime(Day, QTime(23, 59))}, {"TYPE", PaymentType}, {"ID", Sale->ID()}});
        return Sale->ID();
    }

    static void Spend(QDate Day, Currency Amount)
    {
        TExpense Expense;
        Expense.SetEXPENSE_DATE(Day);
        Expense.SetAMOUNT(Amount);
        Expense.Save();
    }

    static QList<double> Page(QDate Day)
    {
        TCashBookForm Book;
        Find<TDVObjectDateTimePicker>(Book, "dtpStartDate")->setDate(Day);
        Find<TAction>(Book, "acRefresh")->Execute();
        return {Book.SaldoInit.ToDouble(), Book.TotalIncome.ToDouble(), Book.TotalExpense.ToDouble(),
                Book.SaldoFinal().ToDouble()};
    }
};

} // namespace

TEST_F(BackOfficeMoney, TheCashBookCountsCashOnlyAndCarriesItOn)
{
    SellOn(First, "100", 1);
    SellOn(First, "40", 2);
    SellOn(First, "70", 6);
    Change(R"(INSERT INTO SALE_MIXED_PAYMENT (ID, SALE_ID, PAYMENT_TYPE_ID, PAYMENT_AMOUNT)
              SELECT ID, :SALE, ID, IIF(ID = 1, 5, 25) FROM N_PAYMENT_TYPE WHERE ID IN (1, 2))",
           {{"SALE", SellOn(First, "30", 14)}});
    Spend(First, 10);
    Change(
        R"(INSERT INTO DELIVERY_PAYMENT (ID, DOCUMENT_ID, DOCUMENT_TYPE_ID, PAYMENT_DATE, AMOUNT, PAYMENT_TYPE_ID)
           SELECT 9000 + ID, 26, 1, CAST(:DAY AS DATE), 20, ID FROM N_DEL_PAYMENT_TYPE)",
        {{"DAY", First}});
    EXPECT_EQ(Page(First), QList<double>({0, 105, 32, 73}));

    SellOn(First, "2", 1);        // somebody has already looked at this day's page
    Spend(First.addDays(2), -10); // nobody looks at this day's page
    Answers.Click("OK");
    EXPECT_EQ(Page(First.addDays(1)), QList<double>({75, 0, 0, 75}));
    EXPECT_TRUE(Answers.Seen().last().contains("Няма данни за дата"));
    SellOn(First.addDays(3), "3", 1);
    EXPECT_EQ(Page(First.addDays(3)), QList<double>({87, 3, 0, 90}));
}

TEST_F(BackOfficeMoney, EnterBehindADateTurnsToItsPageAndTheNextDateCanBeTyped)
{
    TCashBookForm Book;
    Book.show();
    TAtTheKeyboard::Return(Book);
    auto* Day = Find<TDVObjectDateTimePicker>(Book, "dtpStartDate");
    for (const QDate Typed : {First, First.addDays(1)}) {
        SellOn(Typed, "5", 1);
        TypeText(Day, Typed.toString("ddMMyyyy"));
        QTest::keyClick(Day, Qt::Key_Return);
        EXPECT_EQ(Book.StartDate, Typed);
        EXPECT_TRUE(Day->hasFocus());
    }
}

TEST_F(BackOfficeMoney, AChangeOnAnEarlierDayReachesTheLastPageAtOnce)
{
    QList<int> Sales;
    for (const int Day : {0, 1, 2, 3}) {
        Sales += SellOn(First.addDays(Day), "100", 1);
        Page(First.addDays(Day));
    }
    const auto Opening = [&] { return Page(First.addDays(3)).first(); };
    Spend(First.addDays(-1), 10);
    EXPECT_EQ(Opening(), 300) << "the book had not begun";
    Spend(First.addDays(1), 10);
    EXPECT_EQ(Opening(), 288);
    Page(First.addDays(2));
    Change("UPDATE SALE SET PAYMENT_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Sales[0]}});
    EXPECT_EQ(Opening(), 188);
    Page(First.addDays(2));
    Change("UPDATE EXPENSE SET EXPENSE_DATE = EXPENSE_DATE - 5 WHERE EXPENSE_DATE > :DAY", {{"DAY", First}});
    EXPECT_EQ(Opening(), 200);
}

TEST_F(BackOfficeMoney, ADayBeforeTheFirstPageIsOnlyLookedAt)
{
    SellOn(First, "100", 1);
    SellOn(First.addDays(2), "5", 1);
    Page(First.addDays(2));
    Answers.Click("No", "Да започне ли от");
    EXPECT_EQ(Page(First), QList<double>({0, 100, 0, 100}));
    EXPECT_EQ(Page(First.addDays(2)), QList<double>({0, 5, 0, 5}));
    Answers.Click("Yes");
    Page(First);
    SellOn(First.addDays(3), "1", 1);
    EXPECT_EQ(Page(First.addDays(3)), QList<double>({105, 1, 0, 106}));
    EXPECT_EQ(Page(First.addDays(2)), QList<double>({100, 5, 0, 105}));
}

TEST_F(BackOfficeMoney, ADebtIsCashOnTheDaysOfItsPayments)
{
    for (const int Type : {1, 5}) {
        const TParams Sale{{"ID", SellOn(First, "100", Type)}, {"DAY", First.addDays(1)}};
        Change("UPDATE SALE SET PAYMENT_DATE = :DAY WHERE ID = :ID", Sale);
        Change("INSERT INTO SALE_PAYMENT VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :ID, :DAY, 60)", Sale);
    }
    SellOn(First, "3", 1);
    const int Unpaid = SellOn(First, "10", 1);
    Change("UPDATE SALE SET PAYMENT_DATE = :DAY WHERE ID = :ID", {{"ID", Unpaid}, {"DAY", First.addDays(9)}});
    TSaleCorrection Note;
    Note.PrepareForSale(Unpaid);
    Note.StornoAll();
    Note.Save();
    Change("UPDATE SALE_COR SET DOCUMENT_DATE = :DAY WHERE ID = :ID", {{"ID", Note.ID}, {"DAY", First}});
    EXPECT_EQ(Page(First), QList<double>({0, 3, 0, 3}));
    EXPECT_EQ(Page(First.addDays(1)), QList<double>({3, 60, 0, 63}));
}

TEST_F(BackOfficeMoney, APaymentOfAMixedDebtIsCashByItsShare)
{
    const TParams Sale{{"ID", SellOn(First, "100", 14)}, {"DAY", First.addDays(1)}};
    Change(R"(INSERT INTO SALE_MIXED_PAYMENT (ID, SALE_ID, PAYMENT_TYPE_ID, PAYMENT_AMOUNT)
              SELECT ID, :ID, ID, IIF(ID = 1, 25, 75) FROM N_PAYMENT_TYPE WHERE ID IN (1, 2))",
           {Sale.first()});
    Change("UPDATE SALE SET PAYMENT_DATE = :DAY WHERE ID = :ID", Sale);
    Change("INSERT INTO SALE_PAYMENT VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :ID, :DAY, 60)", Sale);
    EXPECT_EQ(Page(First.addDays(1)), QList<double>({0, 15, 0, 15}));
}

TEST_F(BackOfficeMoney, APatientsDiscountsSpareTheFundsShare)
{
    const TParams Sale{{"ID", SellOn(First, "100", 1)}};
    Change(
        "UPDATE SALE SET SALE_TYPE_ID = 2, DISCOUNT = 10, DISCOUNT_METHOD = 1, DOCUMENT_NO = 9000 WHERE ID = :ID",
        Sale);
    Change("UPDATE SALE_ITEM SET DISCOUNT = 50 WHERE SALE_ID = :ID", Sale);
    Change(
        R"(INSERT INTO PRESCRIPTION_ITEM (ID, PRESCRIBED_QUANTITY, UNIT_REIMBURSATION_PRICE)
           SELECT ID, GIVEN_QUANTITY, 80 FROM SALE_ITEM WHERE SALE_ID = :ID)",
        Sale);
    EXPECT_EQ(Page(First), QList<double>({0, 9, 0, 9}));
}

TEST_F(BackOfficeMoney, GoodsThatAreConsignedOrMoveInsideTheFirmCostNoCash)
{
    const auto PaidOut = [&] {
        return GetQueryValue("SELECT COUNT(*) FROM SP_CASH_MOVES(:DAY, :DAY)", {{"DAY", First}});
    };
    const int ID = There("SELECT MIN(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 1 AND SUPPLIER_ID > 1").toInt();
    Change("DELETE FROM DELIVERY_PAYMENT");
    Change(R"(UPDATE DELIVERY SET DEL_DATE = :DAY, PAYMENT_DATE = :DAY, DEL_PAYMENT_TYPE_ID = 1
              WHERE ID = :ID OR DEL_TYPE_ID = 3)",
           {{"DAY", First}, {"ID", ID}});
    EXPECT_EQ(PaidOut(), 1) << "only what isn't consigned";
    Change("INSERT INTO STORE_TRANSFER (ID, DEST_DOC_ID) VALUES (9000, :ID)", {{"ID", ID}});
    EXPECT_EQ(PaidOut(), 0);
    Change("DELETE FROM STORE_TRANSFER WHERE ID = 9000");
    Change(
        "UPDATE SUPPLIER SET BULSTAT = (SELECT BULSTAT FROM COMPANY_DATA) WHERE ID = (SELECT SUPPLIER_ID FROM DELIVERY WHERE ID = :ID)",
        {{"ID", ID}});
    EXPECT_EQ(PaidOut(), 0);
}

TEST_F(BackOfficeMoney, AnExpenseIsTypedInAndStaysInSight)
{
    TExpensesForm List;
    List.show();
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Form.findChild<QComboBox*>()->findText("Помещение"), -1) << "it has subtypes";
        Form.findChild<QDateTimeEdit*>()->setDate(First);
        Find<TAction>(Form, "acConfirm")->Execute();
        EXPECT_TRUE(Answers.Seen().last().contains("Не е въведена сума"));
        EnterText(Find<QWidget>(Form, "AMOUNT"), "-100");
        Find<TAction>(Form, "acConfirm")->Execute();
    });
    Answers.Click("OK");
    Answers.Click("OK"); // confirms that the sum is an income
    List.acAdd->Execute();
    EXPECT_EQ(Find<TGrid>(List, "dgrExpenses")->DataSet()->Field("WITH_VAT").AsCurrency(), Currency(-120));
    Answers.Click("Yes");
    List.acDelete->Execute();
    EXPECT_EQ(RowsOf("EXPENSE WHERE AMOUNT < 0"), 0);
}

TEST_F(BackOfficeMoney, OnlyTypesWithoutExpensesHaveSubtypes)
{
    constexpr int Premises = 1, Rent = 2, Supplies = 4;
    const auto Parents = [&] {
        return There("SELECT LIST(COALESCE(PARENT_ID, 0)) FROM (SELECT * FROM EXPENSE_TYPE ORDER BY ID)");
    };
    TExpenseTypeNomForm Types;
    EXPECT_REFUSAL(Types.Move(Rent, Supplies), "Типът Консумативи не може да съдържа");
    Types.Move(Premises, Rent); // a type can't move into its own branch
    EXPECT_EQ(Parents(), "0,1,1,0");
    Types.Move(Supplies, Premises);
    Types.Move(Rent, 0);
    EXPECT_EQ(Parents(), "0,0,1,1");

    Answers.Click("OK");
    Find<TAction>(Types, "acAdd")->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("Типът Наем не може да съдържа подтипове"));
    Answers.Click("Yes");
    Answers.Click("OK");
    Find<TAction>(Types, "acDelete")->Execute();
    EXPECT_EQ(Parents(), "0,0,1,1");
}
