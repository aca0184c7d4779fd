#include "Platform/grid/Grid.h"
#include "Src/core/N18Mode.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Src/report-catalogue/Printed.h"

#include <QScopedValueRollback>

// The tablets cost 15.00 and come from two lots. The fund pays 6.00 of that, and the patient 8.10 after the
// line's discount. The syrup costs 20.00: the fund pays 15.00, and the patient 5.00. With 10 per cent off the
// whole prescription the patient pays 11.79.
class PrescriptionPaper : public TOwnMedicinesTest {
protected:
    PrescriptionPaper()
    {
        Rp->SetDiscount(10);
        Prescribe(*Rp, Tablets, 45, 10);
        Prescribe(*Rp, Syrup, 1);
    }

    void Store()
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale() && AssignN18DocumentUNP(Rp->N18Document, Rp->UserID()));
        Rp->Save();
    }
    void StoreAndPrint()
    {
        Store();
        EXPECT_TRUE(TPrescription::PrintPrescriptionReceiptByID(Rp->ID()));
    }

    const QScopedValueRollback<bool> Mode{N18Mode, true};
    TCashDesk Desk;
    const int Tablets = NewMedicine("10", "4", 30), Syrup = StockedMedicine("20", "15");
    const int A = NewLot(Tablets, {.Units = 20}), B = NewLot(Tablets, {.Units = 40});
    const std::unique_ptr<TPrescription> Rp = NewPrescription();
};

TEST_F(PrescriptionPaper, TheReceiptRegistersBothSharesOnce)
{
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    StoreAndPrint();
    EXPECT_TRUE(TPrescription::PrintPrescriptionReceiptByID(Rp->ID()));
    ASSERT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Receipts()[0].UNP, Rp->N18Document.N18UNP());
    EXPECT_THAT(Desk.Receipts()[0].Paid.values(), testing::UnorderedElementsAre(Leva("11.79"), Currency(21)));
    EXPECT_TRUE(LoadPrescription(Rp->ID())->IsTicketPrinted());
    EXPECT_REFUSAL(VoidN18PrescriptionById(Rp->ID()), "Фискалният бон на продажбата е отпечатан");
}

TEST_F(PrescriptionPaper, PaidLaterOnlyTheFundsShareIsRegisteredAndThroughABankNothing)
{
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    Rp->SetPaymentType(ptBank);
    Store();
    EXPECT_FALSE(TPrescription::PrintPrescriptionReceiptByID(Rp->ID()));
    Rp->SetPaymentType(ptDeferred);
    Rp->Save();
    EXPECT_TRUE(TPrescription::PrintPrescriptionReceiptByID(Rp->ID()));
    ASSERT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Receipts()[0].Total, 21);
}

TEST_F(PrescriptionPaper, AFullyPaidMedicineEarnsTheFeeOfItsDayOnce)
{
    General.SetFullyPaidArtsBonusAmountBefore(1);
    General.SetTvn2NZOKBonusFixedAmount(Leva("2.5"));
    General.SetFullyPaidArtsBonusAmountStartDate(N18Date());
    General.Save();
    Store();
    const auto Fee = [this] {
        return GetQueryValue("SELECT BONUS_AMOUNT FROM SP_GET_IS_FULLY_PAID_STATUS(:ID)", {{"ID", Rp->ID()}})
            .value<Currency>();
    };
    EXPECT_EQ(Fee(), 0);
    SetFundData(Tablets, "IS_FULLY_PAID = 'T'");
    EXPECT_EQ(Fee(), Leva("2.5"));

    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    AppOptions->AdvancedOptions()->SetStoreTicketInfoAboutFullyPaidBonus(true);
    TPrescription::PrintPrescriptionReceiptByID(Rp->ID());
    EXPECT_EQ(Desk.Receipts().back().Total, Leva("35.29"));
    Rp->Load(Rp->ID());
    Rp->SetSaleDate(N18Now().addDays(-1));
    Rp->Save();
    EXPECT_EQ(Fee(), 1);
}

TEST_F(PrescriptionPaper, OutsideTheOrdinanceAReceiptMayHaveChosenLinesOrDefaultPrices)
{
    N18Mode = false;
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetUseN18FDCommForNonSupto(true);
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    Rp->Save();
    EXPECT_REFUSAL(Rp->PrintChosenLines(0b100), "Изберете поне една позиция за фискалния");
    EXPECT_TRUE(Rp->PrintChosenLines(0b010));
    EXPECT_EQ(Desk.Receipts().back().Total, Leva("19.5"));
    EXPECT_TRUE(Rp->IsTicketPrinted() && !Rp->IsModified());

    AppOptions->SetAllowPrescDefaulPrices(true);
    Change("UPDATE ARTICLE SET DEFAULT_NZOK_SALE_PRICE = 8 WHERE ID = :ID", {{"ID", Tablets}});
    const TReceiptSource Receipt = Rp->Receipt();
    EXPECT_EQ(std::tuple(Receipt.Lines[0].Total, Receipt.Lines[0].Discount, Receipt.Total),
              std::tuple(6, 0, Leva("9.9")));
}

TEST_F(PrescriptionPaper, VoidingReturnsTheGoodsAndLogsEachLine)
{
    Store();
    EXPECT_TRUE(VoidN18PrescriptionById(Rp->ID()));
    EXPECT_EQ(Left(A) + Left(B), 60);
    const QString Logged = QString("N18_VOID_SALE_ITEM WHERE ARTICLE_ID = %1").arg(Tablets);
    EXPECT_EQ(RowsOf(Logged), 1);
    EXPECT_EQ(RowsOf(Logged + " AND QUANTITY = 45 AND DISCOUNT = 20 AND TOTAL_AMOUNT = 8.1"), 1);
    EXPECT_REFUSAL(TPrescription::PrintPrescriptionReceiptByID(Rp->ID()), "Продажбата е анулирана и за нея");
}

TEST_F(PrescriptionPaper, AStornoGivesBackWhatThePatientPaidAndFreesTheNumber)
{
    StoreAndPrint();
    const QScopedValueRollback Hook(CreditNoteHooks.LoadPrescription, {LoadPrescription});
    Answers.Click("OK");   // says that it can only be taken back as a whole
    Answers.Click("acOk"); // confirms the lines
    Answers.Click("acOk"); // the reason for the storno
    Answers.Click("OK");   // the till has enough money
    EXPECT_TRUE(OpenStornoOfSale(Rp->ID()));
    ASSERT_EQ(Desk.Receipts().size(), 2u);
    EXPECT_EQ(std::tuple(Desk.Receipts().back().Total, Left(A), Left(B)), std::tuple(Leva("11.79"), 20, 40));

    TMultipleSalesByCustomerForm Calculator(Rp->Customer.ID(), N18Date(), N18Date().startOfDay(),
                                            N18Date().endOfDay());
    TDataSet& Sales = *Find<TGrid>(Calculator, "dgrData")->DataSet();
    ASSERT_TRUE(Sales.Locate("ID", Rp->ID()));
    EXPECT_EQ(std::pair(Sales["SALE_TOTAL"].AsCurrency(), Sales["REIMBURSATION_TOTAL"].AsCurrency()),
              std::pair(Currency(0), Currency(0)));

    const auto Storned = LoadPrescription(Rp->ID());
    Storned->SetRemark("върната");
    Storned->Save();
    EXPECT_EQ(LoadPrescription(Rp->ID())->PrescriptionNo(), 0);
}

TEST_F(PrescriptionPaper, WithoutAReceiptWhatTheFundHasComesBackWithoutOne)
{
    Store();
    Change(
        "INSERT INTO FUND_REPORT (ID, FIRST_DAY, LAST_DAY, IS_AT_FUND) VALUES (1, CURRENT_DATE, CURRENT_DATE, 'T')");
    Change("INSERT INTO FUND_REPORT_LINE (SALE_ID, FUND_REPORT_ID, NZOK_CODE) VALUES (:ID, 1, 'CF101')",
           {{"ID", Rp->ID()}});
    ChangeDatabase({}, [&] { NoteOwedReceipt(Rp->ID()); });
    EXPECT_REFUSAL(VoidN18PrescriptionById(Rp->ID()), "Сторнирайте я");
    const QScopedValueRollback Hook(CreditNoteHooks.LoadPrescription, {LoadPrescription});
    Answers.Click("OK", "се извършва единствено за всички позиции");
    Answers.Click("OK", "Не е издаден фискален бон");
    Answers.Click("acOk"); // confirms the lines
    EXPECT_TRUE(OpenStornoOfSale(Rp->ID()));
    EXPECT_TRUE(Desk.Receipts().empty());
    EXPECT_EQ(Left(A) + Left(B), 60);
    EXPECT_EQ(RowsOf("PENDING_RECEIPT"), 0) << "nobody is reminded of a receipt that can't be printed";
}

TEST_F(PrescriptionPaper, TheCustomersSumAndTheTurnoverShowTheSameShares)
{
    Store();
    TMultipleSalesByCustomerForm Calculator(Rp->Customer.ID(), N18Date(), N18Date().startOfDay(),
                                            N18Date().endOfDay());
    TDataSet& Marked = *Find<TGrid>(Calculator, "dgrMarked")->DataSet();
    ASSERT_TRUE(Marked.Locate("ID", Rp->ID()));
    EXPECT_EQ(std::pair(Marked["SALE_TOTAL"].AsCurrency(), Marked["REIMBURSATION_TOTAL"].AsCurrency()),
              std::pair(Leva("11.79"), Currency(21)));
    EXPECT_EQ(GetQueryValue(R"(SELECT SUM(CLIENT) || ' ' || SUM(FUND)
                               FROM SP_SPR_STAT_NA_PRODAVBITE(CURRENT_DATE, CURRENT_DATE + 1)
                               WHERE SALE_ID = :ID)",
                            {{"ID", Rp->ID()}}),
              "11.79 21.00");
}

TEST_F(PrescriptionPaper, TheInvoiceIsForThePatientsShareAndKeepsItsNumber)
{
    Store();
    InstallReports();
    RegisterReportCatalogue();
    Rp->Customer.SetBulstat({});
    Rp->Customer.SetVatID({});
    Answers.Click("OK");
    Rp->PrintInvoice();
    Rp->Customer.SetBulstat("831641791");
    Rp->Customer.SetCompanyName("Здраве ООД");
    Rp->Customer.SetCompanyAddress("София");
    Rp->SetInvoiceDate(Rp->SaleDate().addDays(-1));
    Answers.Click("OK");
    Rp->PrintInvoice();
    EXPECT_TRUE(Rp->InvoiceNo().isNull());

    Rp->SetInvoiceDate(Rp->SaleDate());
    QVariantList Numbers;
    for (int Copy = 0; Copy < 2; ++Copy) {
        const TReportController Controller(nullptr);
        Answers.Do([](TForm& Preview) { Preview.close(); });
        Rp->PrintInvoice();
        Numbers += LoadPrescription(Rp->ID())->InvoiceNo();
    }
    EXPECT_FALSE(Numbers[0].isNull());
    EXPECT_EQ(Numbers[0], Numbers[1]);
    EXPECT_THAT(Printed("Рецепта - фактура 07", Rp.get()),
                testing::ContainsRegex("Лекарство Z.*Обща стойност: 10.92.*Сума за плащане: 11.79"));
}
