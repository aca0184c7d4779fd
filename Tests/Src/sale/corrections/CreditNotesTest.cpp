#include "Src/sale/corrections/CreditNotes.h"
#include "Platform/grid/Grid.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/fiscal/receipts/Receipt.h"
#include "Src/fiscal/receipts/ReceiptNote.h"
#include "Src/fiscal/receipts/TaxGroups.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/corrections/SaleCorrectionEditForm.h"
#include "Src/sale/Sale.h"
#include "Src/verification/PackScanning.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <QLineEdit>
#include <QRandomGenerator>
#include <QScopedValueRollback>
#include <QTest>

// Seven packs were sold, with 10 per cent off the line: five of lot A at 10, and two of lot B at 20.
class CreditNotes : public TOwnGoodsTest {
protected:
    CreditNotes() { Sell(*Sale, Article, "7", 10); }

    std::unique_ptr<TSaleCorrection> NewNote()
    {
        auto Note = std::make_unique<TSaleCorrection>();
        Note->PrepareForSale(Sale->ID());
        return Note;
    }
    static void Credit(TForm& Form, int Row, const char* Field, const char* Text)
    {
        auto* Grid = Find<TGrid>(Form, "dgrItems");
        Grid->DataSet()->MoveTo(Row);
        Grid->SetCurrentField(Field);
        for (const QChar Letter : QString(Text))
            TypeText(Grid->focusWidget(), Letter); // the first key opens the cell
    }
    Currency TotalByDatabase(const TSaleCorrection& Note)
    {
        return There(QString("SELECT TOTAL FROM SP_SALE_COR_TOTAL(%1)").arg(Note.ID)).value<Currency>();
    }
    int Notes() { return RowsOf(QString("SALE_COR WHERE SALE_ID = %1").arg(Sale->ID())); }
    bool IsStorned()
    {
        return RowsOf(QString("N18_SALE WHERE IS_STORNED = 'T' AND ID = %1").arg(Sale->ID())) > 0;
    }

    const QScopedValueRollback<bool> Mode{N18Mode, false};
    const int Article = NewArticle();
    const int A = NewLot(Article, 5, 10), B = NewLot(Article, 10, 20);
    const std::unique_ptr<TSale> Sale = NewSale();
};

TEST_F(CreditNotes, ALineReturnsGoodsOrLowersThePriceOfThoseThatStay)
{
    Sale->SetDiscount(50);
    Sale->Save();
    const auto First = NewNote();
    TSaleCorrectionItem& Item = First->Items[0];
    Item.SetDeltaQuantity(3);
    EXPECT_FALSE(Item.HasDelta());
    EXPECT_REFUSAL(First->Items.SetValue(0, "DELTA_QUANTITY", 3), "Върнатото количество се въвежда със знак")
        << "who types it is told";
    Item.SetDeltaPrice(-1000);
    EXPECT_EQ(Item.DeltaPrice(), -10);
    Item.SetDeltaQuantity(-999);
    EXPECT_EQ(std::pair(Item.DeltaQuantity(), Item.DeltaPrice()), std::pair(-5, Currency()));
    Item.SetDeltaQuantity(-3);
    First->Save();
    EXPECT_EQ(std::tuple(First->GetTotalDeltaPrice(), First->GetTotalWithDiscount(), TotalByDatabase(*First)),
              std::tuple(Leva("-30"), Leva("-13.50"), Leva("-13.50")));

    const auto Second = NewNote();
    Second->Items[0].SetDeltaPrice(-1); // lowers the price of the two that the customer still has
    Second->Save();
    EXPECT_EQ(std::pair(Second->GetTotalWithDiscount(), TotalByDatabase(*Second)),
              std::pair(Leva("-0.90"), Leva("-0.90")));
    EXPECT_EQ(Left(A), 3);
    EXPECT_REFUSAL(DeleteSaleDocument(Sale->ID()), "Към тази продажба съществува вече");
}

TEST_F(CreditNotes, TheWholeSaleGivesBackExactlyWhatWasPaid)
{
    const int Split = NewArticle(3);
    NewLot(Split, 1, 2);
    NewLot(Split, 1, 2);
    Sell(*Sale, Split, "0/2"); // costs 1.33, but each half is rounded to 0.67
    Sale->Save();
    const auto Note = NewNote();
    Note->StornoAll();
    Note->Save();
    EXPECT_EQ(std::pair(Note->GetTotalWithDiscount(), TotalByDatabase(*Note)),
              std::pair(Leva("-82.33"), Leva("-82.33")));
}

TEST_F(CreditNotes, GoodsThatWereMadeCheaperComeBackAtTheirNewPrice)
{
    Sale->Save();
    const auto Cheaper = NewNote(), Unaware = NewNote();
    Cheaper->Items[0].SetDeltaPrice(-2);
    Cheaper->Save();
    Unaware->Items[0].SetDeltaQuantity(-5);
    EXPECT_REFUSAL(Unaware->Save(), "Междувременно към продажбата е записано");

    const auto Returned = NewNote();
    Returned->Items[0].SetDeltaQuantity(-5);
    Returned->Save();
    TSaleCorrection Again;
    Again.LoadByID(Cheaper->ID);
    EXPECT_EQ(std::pair(Again.GetTotalWithDiscount(), Returned->GetTotalWithDiscount()),
              std::pair(Currency(-9), Currency(-36)));

    Again.Items[0].SetDeltaPrice(-1);
    EXPECT_REFUSAL(Again.Save(), "Това би променило сумата на по-късната");
    EXPECT_REFUSAL(Again.Delete(), "Това би променило сумата на по-късната");
    EXPECT_EQ(TotalByDatabase(*Returned), -36);
    EXPECT_EQ(There(QString(R"(SELECT SUM(TOTAL)
                               FROM SP_SPR_STAT_NA_PRODAVBITE(CURRENT_DATE, CURRENT_DATE + 1)
                               WHERE SALE_COR_ID = %1 AND QUANTITY <> 0)")
                        .arg(Returned->ID))
                  .value<Currency>(),
              -36)
        << "in reports that tell articles apart";
    Again.Items[0].SetDeltaPrice(-2);
    Again.Items[1].SetDeltaQuantity(-1); // the later note has nothing of this lot
    Again.Save();
    EXPECT_EQ(TotalByDatabase(Again), -27);
}

TEST_F(CreditNotes, AtNinePercentEachStatesTheTaxOfItsOwnTotalAndTogetherNoMoreThanTheInvoice)
{
    const auto Milk = NewSale();
    Sell(*Milk, Stocked("11.66", 1, 9), "100");
    Milk->Save();
    Currency Returned;
    for (const bool IsLast : {false, true}) {
        TSaleCorrection Note;
        Note.PrepareForSale(Milk->ID());
        if (IsLast)
            Note.Items[0].SetDeltaQuantity(-100);
        else
            Note.Items[0].SetDeltaPrice(Leva("-4.72"));
        const TInvoiceTotals Totals = Note.Totals();
        EXPECT_EQ(-Totals.VAT(), IsLast ? Leva("57.30") : Leva("38.97"));
        Returned -= Totals.VAT();
        Note.Save();
    }
    EXPECT_LE(Returned, InvoiceTotals(*Milk).VAT());
}

TEST_F(CreditNotes, EachRateHasItsOwnTaxHoweverSmallTheNote)
{
    QRandomGenerator Dice(3);
    for (int No = 0; No < 20; ++No) {
        const auto Small = NewSale();
        for (const int VAT : {0, 20, 9, 20})
            Sell(*Small, Stocked(qPrintable(QString::number(Dice.bounded(1, 30) / 100.0)), 1, VAT), "2");
        Small->Save();
        Currency TaxLeft = InvoiceTotals(*Small).VAT();
        while (true) {
            TSaleCorrection Note;
            Note.PrepareForSale(Small->ID());
            for (TSaleCorrectionItem& Item : Note.Items)
                Item.SetDeltaQuantity(-std::min(Item.Quantity, Dice.bounded(3)));
            if (!Note.HasDeltas())
                break;
            const TInvoiceTotals Totals = Note.Totals();
            Currency Tax;
            for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups()) {
                EXPECT_EQ(Group.TaxBase + Group.VATAmount, Group.Total);
                EXPECT_TRUE(Group.Total <= Group.VATAmount && Group.VATAmount <= 0) << Group.VATRate;
                Tax += Group.VATAmount;
            }
            EXPECT_EQ(Tax, Totals.VAT());
            TaxLeft += Tax;
            Note.Save();
        }
        EXPECT_GE(TaxLeft, 0);
    }
}

TEST_F(CreditNotes, EachRateGetsBackOnPaperWhatTheReceiptsSay)
{
    const auto OnReceipt = [](const TReceiptSource& Source) {
        QMap<double, Currency> Sums;
        for (const TTaxGroupInfo& Group : TReceipt(Source, EReceiptDevice::N18).TaxGroups)
            if (!Group.Total.IsZero())
                Sums[Group.VAT] = Group.Total;
        return Sums;
    };
    QRandomGenerator Dice(8);
    for (int No = 0; No < 30; ++No) {
        SCOPED_TRACE(No);
        const auto Sold = NewSale();
        for (const int VAT : {20, 9, 20, 0})
            Sell(*Sold, Stocked(qPrintable(QString::number(Dice.bounded(99, 4000) / 100.0)), 7, VAT), "0/5",
                 Dice.bounded(30));
        Sold->SetDiscount(7.5);
        Sold->Save();
        TSaleCorrection Note;
        Note.PrepareForSale(Sold->ID());
        Note.StornoAll();
        EXPECT_EQ(OnReceipt(Note.Receipt(stReturn)), OnReceipt(Sold->Receipt()));
        for (const bool IsWhole : {true, false}) {
            if (!IsWhole)
                Note.Items[0].SetDeltaQuantity(-3);
            QMap<double, Currency> OnNote;
            const TInvoiceTotals Totals = Note.Totals();
            for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups())
                OnNote[Group.VATRate] = -Group.Total;
            EXPECT_EQ(OnNote, OnReceipt(Note.Receipt(stReturn))) << IsWhole;
        }
    }
}

TEST_F(CreditNotes, SeveralTogetherGiveBackNoMoreThanWasPaid)
{
    const int Cheap = NewArticle(10);
    NewLot(Cheap, 10, Leva("0.06"));
    const auto Sold = NewSale();
    Sell(*Sold, Cheap, "1");
    Sold->Save();
    QList<Currency> Returned;
    for (const int Tablets : {3, 3, 1, 1, 1, 1}) { // 0.018 and 0.006 are both rounded up
        TSaleCorrection Note;
        Note.PrepareForSale(Sold->ID());
        Note.Items[0].SetDeltaQuantity(-Tablets);
        Note.Save();
        EXPECT_EQ(Note.GetTotalWithDiscount(), TotalByDatabase(Note));
        Returned += -Note.GetTotalWithDiscount();
    }
    EXPECT_EQ(Returned, QList<Currency>({Leva("0.02"), Leva("0.02"), Leva("0.01"), Leva("0.01"), 0, 0}));
}

TEST_F(CreditNotes, HoweverASaleComesBackAllItsMoneyDoesAndTheDatabaseAgrees)
{
    QRandomGenerator Dice(17);
    const auto Percent = [&Dice] { return Dice.bounded(3) == 0 ? 0 : Dice.bounded(4000) / 100.0; };
    QList<int> Articles;
    for (const auto& [Units, VAT] : {std::pair{1, 20}, {3, 20}, {28, 9}, {30, 0}}) {
        Articles += NewArticle(Units, VAT);
        NewLot(Articles.last(), 2, Currency(Dice.bounded(1, 9999) / 100.0));
        NewLot(Articles.last(), 500, Currency(Dice.bounded(1, 9999) / 100.0));
    }
    for (int Round = 0; Round < 20; ++Round) {
        SCOPED_TRACE(Round);
        const auto Sold = NewSale();
        Sold->SetDiscountMethodNumber(Round % 2);
        Sold->SetIsVeteranSale(Round % 5 == 0);
        Sold->SetDiscount(Percent());
        for (const int Each : Articles)
            Sell(*Sold, Each, Each == Articles[0] ? "3" : QString("1/%1").arg(Dice.bounded(3)), Percent());
        Sold->Save();
        Currency Left =
            There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(Sold->ID())).value<Currency>();
        ASSERT_EQ(Left, Sold->GetTotalPrice());

        for (const bool IsLast : {false, false, true}) {
            TSaleCorrection Note;
            Note.PrepareForSale(Sold->ID());
            for (TSaleCorrectionItem& Item : Note.Items)
                if (Dice.bounded(3) == 0)
                    Item.SetDeltaPrice(Currency(-Dice.bounded(1, 200) / 100.0));
                else
                    Item.SetDeltaQuantity(-Dice.bounded(Item.Quantity / 2 + 1));
            if (IsLast)
                Note.StornoAll();
            Note.Save();
            const TInvoiceTotals Totals = Note.Totals();
            ASSERT_EQ(Totals.Total, TotalByDatabase(Note));
            ASSERT_EQ(Totals.Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::TaxBase) +
                          Totals.Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::VATAmount),
                      Totals.Total);
            Left += Totals.Total;
        }
        ASSERT_EQ(Left, 0);
    }
}

TEST_F(CreditNotes, ASaleIsInvoicedToANameAndAnAddressWhileNothingOfItHasComeBack)
{
    const auto WhyNot = [this] {
        Answers.Click("OK");
        EXPECT_FALSE(MayBeInvoiced(*Sale));
        return Answers.Seen().last();
    };
    Sale->Save();
    Sale->Customer.SetBulstat("831641791");
    EXPECT_TRUE(WhyNot().contains("името и адреса"));
    Sale->Customer.SetCompanyName("Здраве ООД");
    Sale->Customer.SetCompanyAddress("София");
    EXPECT_TRUE(MayBeInvoiced(*Sale));

    const auto OpenElsewhere = Loaded(Sale->ID());
    const auto Note = NewNote();
    Note->Items[0].SetDeltaQuantity(-1);
    Note->Save();
    Change("UPDATE SALE SET PAYMENT_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Sale->ID()}});
    EXPECT_REFUSAL(SaveSaleInvoice(*OpenElsewhere), "Към продажбата има сторно или корекция")
        << "it follows the other change, and has no more of its own";
    Sale->HasCorrection = Loaded(Sale->ID())->HasCorrection;
    EXPECT_TRUE(WhyNot().contains("има сторно"));
}

TEST_F(CreditNotes, AfterANewRateAnOldSaleStatesAndReturnsItsOwn)
{
    const auto Old = NewSale();
    Sell(*Old, Stocked("10.90", 1, 9));
    Old->Save();
    Change("UPDATE VAT_LEVEL SET VAT = 10 WHERE VAT = 9");
    General.VATLevels.Load();
    const auto Rates = [&] {
        QList<double> Stated;
        const TInvoiceTotals Totals = InvoiceTotals(*Loaded(Old->ID()));
        for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups())
            Stated += Group.VATRate;
        return Stated;
    };
    EXPECT_EQ(Rates(), QList{9.0});
    EXPECT_EQ(TTaxGroupsInfo().GetTaxGroupOfVAT(9), TTaxGroupsInfo().GetTaxGroupOfVAT(10));
    Change("DELETE FROM FORMER_VAT_RATE");
    EXPECT_EQ(Rates(), QList{9.0}) << "paper needs no group of a device";
}

TEST_F(CreditNotes, AReturnedPackIsScannedStoredWithTheNoteAndActiveAgain)
{
    const TTestGateway Gateway;
    General.SetEMVSVerifyGeneral(true);
    General.SetEMVSVerifySaleCors(true);
    Options->SetEMVSUseRealtimeCheck(false);
    Sell(*Sale, FindArticleIDByBarcode(SampleProductCode));
    Sale->Save();

    Answers.Do([](TForm& Form) {
        Credit(Form, 0, "DELTA_QUANTITY", "-1");
        RunAction(Form, "acOk");
        EXPECT_EQ(Find<TGrid>(Form, "dgrItems")->DataSet()->Field("EMVS_BARCODES_INFO").AsString(), "1 / 1");
        RunAction(Form, "acOk");
    });
    Answers.Click("Yes"); // stays to scan the missing pack
    Answers.Do([](TForm& Scan) {
        auto* Code = Find<QLineEdit>(Scan, "edBarcode");
        Code->setText(SamplePackCode("SOLD1"));
        QTest::keyClick(Code, Qt::Key_Return);
    });
    Answers.Do([](TForm& Sending) {
        TAction* Close = Find<TAction>(Sending, "acClose");
        EXPECT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
    });
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));

    TSaleCorrection Stored;
    Stored.LoadByID(There("SELECT MAX(ID) FROM SALE_COR").toInt());
    ASSERT_EQ(Stored.Items[0].Packs.ItemsCount(), 1);
    EXPECT_EQ(Stored.Items[0].EMVSBarcodesStatus(), bsPassed);
}

TEST_F(CreditNotes, TheScannedPackIsNoQuantityButTheNextLine)
{
    const int Other = Stocked("3");
    Change("UPDATE ARTICLE SET BARCODE1 = '38099900' || ID WHERE ID = :ID", {{"ID", Other}});
    Sell(*Sale, Other);
    Sale->Save();
    const auto Note = NewNote();
    TSaleCorrectionEditForm Form(*Note);
    Form.show();
    TAtTheKeyboard::Return(Form);
    for (const char* Field : {"DELTA_QUANTITY", "DELTA_PRICE"}) {
        GridRows(Form).MoveTo(0);
        Find<TGrid>(Form, "dgrItems")->SetCurrentField(Field);
        ScanAt(Form, QString("38099900%1").arg(Other));
        EXPECT_EQ(GridRows(Form)["ARTICLE_ID"].AsInteger(), Other);
    }
    EXPECT_FALSE(Note->HasDeltas());
}

TEST_F(CreditNotes, APackThatComesBackWithoutAScanIsNamed)
{
    const TTestGateway Gateway;
    General.SetEMVSVerifyGeneral(true);
    General.SetEMVSVerifySaleCors(true);
    Sell(*Sale, FindArticleIDByBarcode(SampleProductCode));
    Answers.CloseWith(mrOk);
    ASSERT_TRUE(ScanEMVSPack(Sale->Items[0].EMVSInfo, SamplePackCode("UNSEEN"), true));
    Sale->Save();

    Answers.Do([](TForm& Form) {
        Credit(Form, 0, "DELTA_QUANTITY", "-1");
        RunAction(Form, "acOk");
    });
    Answers.Click("No"); // goes on without scanning the pack
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("UNSEEN"));
}

// The IDs were drawn in the unit that failed, so the server may give them out again.
TEST_F(CreditNotes, PacksOfANoteThatFailedKeepNoNumbers)
{
    Sale->Save();
    const auto Note = NewNote();
    Note->StornoAll();
    Change("INSERT INTO EMVS_PACK (ID) VALUES (7)");
    Note->Items[0].Packs.AddPack({.PackID = 7});
    const QList<TEMVSPackInfo> Before = Note->Items[0].Packs.Packs();
    EXPECT_THROW(ChangeDatabase({},
                                [&] {
                                    Note->Save();
                                    throw EError("Срив");
                                }),
                 EError);
    EXPECT_EQ(Note->Items[0].Packs.Packs(), Before);
}

TEST_F(CreditNotes, TwoWorkstationsCannotReturnTheSameGoods)
{
    Sale->Save();
    SaveSaleInvoice(*Sale);
    const auto Here = NewNote(), Elsewhere = NewNote();
    Here->StornoAll();
    Elsewhere->Items[1].SetDeltaQuantity(-1);
    Elsewhere->Save();
    EXPECT_REFUSAL(Here->Save(), "Вероятно междувременно количеството");
    EXPECT_TRUE(Here->IsNew() && Here->InvoiceNo.isNull() && Here->Items[0].ID < 0);
    EXPECT_EQ(std::tuple(Notes(), Left(A), Left(B)), std::tuple(1, 0, 9));
    EXPECT_EQ(Elsewhere->InvoiceNo, Sale->InvoiceNo().toLongLong() + 1);
    EXPECT_EQ(PeekInvoiceNo(), Sale->InvoiceNo().toLongLong() + 2);
}

TEST_F(CreditNotes, AStoredOneShrinksOnlyWhileItsGoodsAreThereAndGoesWhenEmpty)
{
    Sale->Save();
    const auto Made = NewNote();
    Made->Items[0].SetDeltaQuantity(-3);
    Made->Items[1].SetDeltaQuantity(-1);
    Made->SespaSaleCorTypeID = 6;
    Made->Save();
    Change("UPDATE SALE_COR SET DOCUMENT_DATE = DOCUMENT_DATE - 1 WHERE ID = :ID", {{"ID", Made->ID}});
    const auto Later = NewSale();
    Sell(*Later, Article, "3");
    Later->Save();

    TSaleCorrection Note;
    Note.Load(Made->DocumentNo);
    EXPECT_EQ(Note.SespaSaleCorTypeID, 6) << "the drug agency is told the kind of return";
    Answers.Click("OK");
    Note.Items.SetValue(0, "DELTA_QUANTITY", -1);
    EXPECT_EQ(Note.Items[0].DeltaQuantity(), -3);
    Note.Items.SetValue(0, "DELTA_QUANTITY", -4);
    Note.Items[1].SetDeltaQuantity(0);
    Note.Save();
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(1, 8));

    Note.Items[0].SetDeltaQuantity(0);
    EXPECT_REFUSAL(Note.Save(), "което не позволява изтриването");
    DeleteSaleDocument(Later->ID());
    Note.Save();
    EXPECT_EQ(std::pair(Notes(), Left(A)), std::pair(0, 0));
    EXPECT_EQ(RowsOf("DELETED_ITEM WHERE DOCUMENT_TYPE_NAME = 'кредитно продажба'"), 2);
}

TEST_F(CreditNotes, OneThatIsOpenAtTwoTillsKeepsWhatBothHaveEntered)
{
    Sale->Save();
    const auto Made = NewNote();
    Made->Items[1].SetDeltaQuantity(-1);
    Made->Save();
    TSaleCorrection Here, Elsewhere, Cheaper;
    for (TSaleCorrection* Open : {&Here, &Elsewhere, &Cheaper})
        Open->Load(Made->DocumentNo);
    Elsewhere.Items[0].SetDeltaQuantity(-3);
    Elsewhere.Save();
    Here.Items[1].SetDeltaQuantity(-2);
    Here.Save();
    Cheaper.Items[0].SetDeltaPrice(-1);
    EXPECT_REFUSAL(Cheaper.Save(), "Друго работно място междувременно промени")
        << "the three packs would be sold again";
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(3, 10));
}

TEST_F(CreditNotes, OneThatAnotherTillHasTakenBackIsRefusedWithASentence)
{
    Sale->Save();
    const auto Made = NewNote();
    Made->Items[1].SetDeltaQuantity(-1);
    Made->Save();
    TSaleCorrection Here;
    Here.Load(Made->DocumentNo);
    Made->Items[1].SetDeltaQuantity(0);
    Made->Save();
    Here.Items[0].SetDeltaQuantity(-1);
    EXPECT_REFUSAL(Here.Save(), "междувременно е изтрито от друго работно място");
    EXPECT_EQ(Notes(), 0);
}

TEST_F(CreditNotes, TheMenuMakesOneForATypedSaleAndRefusesASecond)
{
    Sale->Save();
    const auto TypeSale = [this](TForm& Form) {
        EnterText(Find<QWidget>(Form, "edSale"), QString("00%1").arg(Sale->DocumentNo()));
        RunAction(Form, "acOk");
    };
    Answers.Click("acConfirm"); // takes the next number
    Answers.Do(TypeSale);
    Answers.Do([](TForm& Form) {
        Credit(Form, 1, "DELTA_PRICE", "-5");
        RunAction(Form, "acFinish");
    });
    OpenSaleCorrection();
    EXPECT_EQ(There("SELECT DELTA_PRICE FROM SALE_COR_ITEM ORDER BY ID DESC").value<Currency>(), -5);

    Answers.Click("acConfirm"); // takes the next number
    Answers.Do([&](TForm& Form) {
        TypeSale(Form);
        RunAction(Form, "acCancel");
    });
    Answers.Click("OK");
    OpenSaleCorrection();
    EXPECT_TRUE(Answers.Seen().last().contains("повече от една корекция"));
    EXPECT_EQ(Notes(), 1);
}

TEST_F(CreditNotes, AControlledPrescriptionLosesItsNumberWithItsLastPack)
{
    Sale->Save();
    Change("INSERT INTO DRUG_SALE (ID, DRUG_TYPE_ID, SALE_DOC_NO) VALUES (:ID, 1, 77)", {{"ID", Sale->ID()}});
    for (const auto& [Row, Number] : {std::pair{0, 77}, {1, 0}}) {
        const auto Note = NewNote();
        Note->Items[Row].SetDeltaQuantity(-99);
        Note->Save();
        EXPECT_EQ(There(QString("SELECT SALE_DOC_NO FROM DRUG_SALE WHERE ID = %1").arg(Sale->ID())), Number);
    }
}

class Storno : public CreditNotes {
protected:
    Storno()
    {
        N18Mode = true;
        EXPECT_TRUE(CheckN18DeviceBeforeSale() && AssignN18DocumentUNP(Sale->N18Document, Sale->UserID()));
        Sale->Save();
        EXPECT_TRUE(TSale::PrintTicket(Sale->ID()));
    }

    void Return(int Row, const char* Quantity)
    {
        Answers.Do([=](TForm& Form) {
            Credit(Form, Row, "DELTA_QUANTITY", Quantity);
            RunAction(Form, "acOk");
        });
        GiveReason();
    }
    void GiveReason()
    {
        Answers.Click("acOk");
        Answers.Click("OK"); // the till has enough money
    }

    TCashDesk Desk;
};

TEST_F(Storno, APartIsReturnedThenTheRestAndAThirdIsRefused)
{
    Return(1, "-2");
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));
    EXPECT_EQ(std::tuple(Left(A), Left(B), IsStorned()), std::tuple(0, 10, true));
    Return(0, "-9");
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));
    EXPECT_EQ(Left(A), 5);

    ASSERT_EQ(Desk.Receipts().size(), 3u);
    EXPECT_EQ(std::tuple(Desk.Receipts()[0].Total, Desk.Receipts()[1].Total, Desk.Receipts()[2].Total),
              std::tuple(Currency(81), Currency(36), Currency(45)));
    EXPECT_EQ(Desk.Receipts()[2].UNP, Sale->N18Document.N18UNP());

    Answers.Click("OK");
    EXPECT_FALSE(OpenStornoOfSale(Sale->ID()));
    Answers.Click("acOk"); // opening a stored note prints nothing again
    EXPECT_FALSE(OpenStornoOfSale(Sale->ID(), There("SELECT MAX(ID) FROM SALE_COR").toInt()));
    EXPECT_EQ(std::pair(Notes(), Desk.Receipts().size()), std::pair(2, size_t(3)));
}

TEST_F(Storno, TheReceiptsOfThreeThirdsPayBackWhatWasPaidAndNoneComesBeforeTheSales)
{
    const auto Thirds = NewSale();
    Sell(*Thirds, Stocked("2", 3));
    AssignN18DocumentUNP(Thirds->N18Document, Thirds->UserID());
    Thirds->Save();
    Answers.Click("OK");
    EXPECT_FALSE(OpenStornoOfSale(Thirds->ID()));
    EXPECT_TRUE(Answers.Seen().last().contains("няма отпечатан фискален бон"));

    TSale::PrintTicket(Thirds->ID());
    for (const char* PaidBack : {"0.67", "0.67", "0.66"}) {
        Return(0, "-0/1");
        EXPECT_TRUE(OpenStornoOfSale(Thirds->ID()));
        EXPECT_EQ(Desk.Receipts().back().Total, Leva(PaidBack));
    }
}

TEST_F(Storno, APrescriptionOfTheFundGoesBackWholeAndFreesItsNumber)
{
    Change("INSERT INTO PRESCRIPTION (ID, PRESCRIPTION_NO) VALUES (:ID, 77)", {{"ID", Sale->ID()}});
    Change("UPDATE SALE SET SALE_TYPE_ID = 2, DOCUMENT_NO = 99999 WHERE ID = :ID", {{"ID", Sale->ID()}});
    const QScopedValueRollback Hooks(CreditNoteHooks, {.LoadPrescription = Loaded});
    Answers.Click("OK");
    Answers.Do([](TForm& Form) {
        EXPECT_FALSE(Find<TGrid>(Form, "dgrItems")->IsEditable());
        RunAction(Form, "acOk");
    });
    GiveReason();
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));
    EXPECT_EQ(std::tuple(Desk.Receipts().back().Total, Left(A), Left(B)), std::tuple(Currency(81), 5, 10));
    EXPECT_EQ(There(QString("SELECT PRESCRIPTION_NO FROM PRESCRIPTION WHERE ID = %1").arg(Sale->ID())), 0);
}

TEST_F(Storno, WithoutItsReceiptTheNoteIsDeletedWhenTheCashierGivesUp)
{
    Answers.Do([this](TForm& Form) {
        Credit(Form, 0, "DELTA_QUANTITY", "-1");
        RunAction(Form, "acOk");
        EXPECT_EQ(std::tuple(Notes(), Left(A), IsStorned()), std::tuple(1, 1, false));
        RunAction(Form, "acCancel");
    });
    Answers.Do([this](TForm& Reason) {
        Desk.Device->IsPaperOut = true;
        RunAction(Reason, "acOk");
    });
    Answers.Click("OK"); // enough money in the till, no paper, giving up
    Answers.Click("OK");
    Answers.Click("OK");
    EXPECT_FALSE(OpenStornoOfSale(Sale->ID()));
    EXPECT_EQ(std::tuple(Notes(), Left(A), Desk.Receipts().size()), std::tuple(0, 0, size_t(1)));
}

TEST_F(Storno, WhoHasToKnowOfItHearsOnceAlsoWhenTheDevicesAnswerWasLost)
{
    QList<int> Told;
    const QScopedValueRollback Listening(OnTakenBack, {[&](const TTakenBack& What) { Told += What.SaleID; }});
    for (const char* Then : {"acOk", "acCancel"}) {
        SCOPED_TRACE(Then);
        Told.clear();
        Answers.Do([&](TForm& Form) {
            Credit(Form, 0, "DELTA_QUANTITY", "-1");
            RunAction(Form, "acOk");
            EXPECT_TRUE(Form.isVisible() && Told.isEmpty());
            Desk.PlugIn();
            RunAction(Form, Then);
        });
        Answers.Do([&](TForm& Reason) {
            Desk.PullOutWhen([Before = Desk.Receipts().size()](const TTill& Till) {
                return Till.Receipts().size() > Before;
            });
            RunAction(Reason, "acOk");
        });
        Answers.Click("OK"); // the till has enough money
        Answers.Click("OK"); // it isn't known whether the receipt was printed
        Answers.Click("Yes");
        OpenStornoOfSale(Sale->ID());
        EXPECT_EQ(Told, QList{Sale->ID()});
    }
}

TEST_F(Storno, WhoHasToKnowOfItHearsAlsoAfterAPowerCutBehindTheReceipt)
{
    ConnectSale();
    QList<int> Told;
    const QScopedValueRollback Listening(OnTakenBack,
                                         {[&](const TTakenBack& What) { Told += What.CreditNoteID; }});
    const auto Note = NewNote();
    AssignN18DocumentUNP(Note->N18Document, Note->UserID, Sale->ID());
    Note->StornoAll();
    Note->Save();
    ASSERT_EQ(PrintReceipt(Note->Receipt(stReturn), Note->N18Document), EReceipt::Printed);
    EXPECT_TRUE(CheckN18DeviceBeforeSale() && CheckN18DeviceBeforeSale());
    EXPECT_EQ(Told, QList{Note->ID});
}

TEST_F(Storno, OneThatAPowerCutLeftUnprintedIsToldOfUntilItIsConfirmedAndPrints)
{
    const auto Note = NewNote();
    AssignN18DocumentUNP(Note->N18Document, Note->UserID, Sale->ID());
    Note->StornoAll();
    Note->Save();
    Answers.Click("OK");
    EXPECT_TRUE(CheckN18DeviceBeforeSale());
    EXPECT_TRUE(Answers.Seen().last().contains(QString("сторно № %1").arg(Note->DocumentNo)));
    EXPECT_TRUE(CheckN18DeviceBeforeSale()) << "not before each sale";
    {
        const QScopedValueRollback Clock(
            ProgramClock, std::function([] { return QDateTime::currentDateTime().addDays(1); }));
        Answers.Click("OK", Answers.Seen().last());
        TellOwedReceipts();
    }

    Answers.Click("acOk");
    GiveReason();
    EXPECT_TRUE(OpenStornoOfSale(Sale->ID(), Note->ID));
    EXPECT_TRUE(CheckN18DeviceBeforeSale());
    EXPECT_EQ(std::tuple(Desk.Receipts().back().Total, Notes(), IsStorned()),
              std::tuple(Currency(81), 1, true));
}

// A kind of sale, and what is said when it comes back: under Ordinance N-18
// by a storno, without the ordinance by a credit note, or for the fund's
// sales by deletion. When IsBarred, the fund's sale can't be deleted.
struct TReturned {
    const char* Name;
    const char* Rows; // the statements that make such a sale
    const char *Told, *ToldWithoutOrdinance;
    bool IsOfFund = false, IsBarred = false, IsInReport = false;
};

const char OfFund[] = "UPDATE SALE SET SALE_TYPE_ID = 2 WHERE ID = :ID;"
                      "INSERT INTO PRESCRIPTION (ID, PRESCRIPTION_NO) VALUES (:ID, 77);";
const char ReportMade[] =
    "UPDATE SALE SET SALE_TYPE_ID = 2 WHERE ID = :ID;"
    "INSERT INTO PRESCRIPTION (ID, PRESCRIPTION_NO) VALUES (:ID, 77);"
    "INSERT INTO FUND_REPORT (ID, FIRST_DAY, LAST_DAY, IS_AT_FUND) VALUES (9001, :SINCE, :UNTIL, 'F');"
    "INSERT INTO FUND_REPORT_LINE (SALE_ID, FUND_REPORT_ID, NZOK_CODE) VALUES (:ID, 9001, 'CF102');";
const std::string ReportSent =
    std::string(ReportMade) +
    "UPDATE FUND_REPORT SET IS_AT_FUND = 'T' WHERE ID = 9001 AND :ID > 0;";
const char WholeOnly[] = "за всички позиции от рецептата";

const TReturned Returned[] = {
    {"free", "", nullptr, nullptr},
    {"with points", "INSERT INTO LOYALTY_SALE (ID, LOYALTY_EVENT_ID) VALUES (:ID, 7);",
     "няма да доведе до промяна на натрупаните точки", "Не се допуска", false, true},
    {"of a customer whose data were erased",
     "INSERT INTO CUSTOMER (ID, NAME) SELECT 9001, 'Изтрит' FROM SALE WHERE ID = :ID;"
     "UPDATE SALE SET CUSTOMER_ID = 9001 WHERE ID = :ID;"
     "UPDATE CUSTOMER SET SOCIAL_STATUS = '', DIAGNOSIS = '' WHERE ID = 9001 AND :ID > 0;",
     nullptr, nullptr},
    {"of the fund, before its report", OfFund, WholeOnly, nullptr, true},
    {"of the fund, with a report that lies here", ReportMade, WholeOnly, nullptr, true, false, true},
    {"of the fund, which has the report", ReportSent.c_str(), "Тя е отчетена към НЗОК",
     "Рецептата е отчетена", true, true, true},
};

void PrintTo(const TReturned& Case, std::ostream* Out)
{
    *Out << Case.Name;
}

class ComesBack : public CreditNotes, public testing::WithParamInterface<std::tuple<TReturned, bool>> {
protected:
    // The quantity that has left the lots by documents that the agency is told of.
    int ToldToAgency()
    {
        return There(
                   QString(
                       "SELECT COALESCE(SUM(QUANTITY), 0) FROM SESPA_MOVE WHERE ARTICLE_ID = %1 AND SOURCE IN (2, 4)")
                       .arg(Article))
            .toInt();
    }
    void MakeIt(const QString& Rows)
    {
        QDate First, Last;
        GetHalfMonthPeriod(N18Date(), First, Last);
        const QMap<QString, QVariant> All{{"ID", Sale->ID()}, {"SINCE", First}, {"UNTIL", Last}};
        for (const QString& Sql : Rows.split(';', Qt::SkipEmptyParts)) {
            TParams Params;
            for (const auto& [Name, Value] : All.asKeyValueRange())
                if (Sql.contains(':' + Name))
                    Params.append({Name, Value});
            Change(Sql, Params);
        }
    }
    void Storno(const TReturned& Case)
    {
        if (Case.Told)
            Answers.Click("OK", Case.Told);
        Answers.Do([&](TForm& Form) {
            if (!Case.IsOfFund)
                for (const auto& [Row, Packs] : {std::pair{0, "-5"}, {1, "-2"}})
                    EnterCell(GridRows(Form, "dgrItems"), Row, "DELTA_QUANTITY", Packs);
            RunAction(Form, "acOk");
        });
        Answers.Click("acOk"); // the reason for the storno
        Answers.Click("OK");   // the till has enough money
        EXPECT_TRUE(OpenStornoOfSale(Sale->ID()));
    }
    void CreditByMenu(const TReturned& Case)
    {
        Answers.Click("acConfirm"); // takes the next number
        Answers.Do([&](TForm& Form) {
            EnterText(Find<QWidget>(Form, "edSale"), QString::number(Sale->DocumentNo()));
            RunAction(Form, "acOk");
            if (Case.IsBarred)
                RunAction(Form, "acCancel");
        });
        if (Case.ToldWithoutOrdinance)
            Answers.Click("OK", Case.ToldWithoutOrdinance);
        if (!Case.IsBarred)
            Answers.Do([&](TForm& Form) {
                for (const auto& [Row, Packs] : {std::pair{0, "-5"}, {1, "-2"}})
                    EnterCell(GridRows(Form, "dgrItems"), Row, "DELTA_QUANTITY", Packs);
                RunAction(Form, "acFinish");
            });
        OpenSaleCorrection();
    }
    void Delete(const TReturned& Case)
    {
        try {
            DeleteSaleDocument(Sale->ID());
            EXPECT_FALSE(Case.IsBarred);
        } catch (const EError& Refusal) {
            EXPECT_THAT(Refusal.Message().toStdString(), testing::HasSubstr(Case.ToldWithoutOrdinance));
        }
    }

    TCashDesk Desk;
};

TEST_P(ComesBack, WithItsMoneyAndItsGoodsAndTheAgencyHearsOfIt)
{
    const auto& [Case, IsUnderOrdinance] = GetParam();
    SCOPED_TRACE(Case.Name);
    N18Mode = IsUnderOrdinance;
    const QScopedValueRollback Hooks(CreditNoteHooks, {.LoadPrescription = Loaded});
    if (IsUnderOrdinance)
        ASSERT_TRUE(CheckN18DeviceBeforeSale() && AssignN18DocumentUNP(Sale->N18Document, Sale->UserID()));
    Sale->Save();
    if (IsUnderOrdinance)
        ASSERT_TRUE(TSale::PrintTicket(Sale->ID()));
    MakeIt(Case.Rows);
    EXPECT_EQ(ToldToAgency(), -7);

    const bool Stays = Case.IsBarred && !IsUnderOrdinance;
    if (IsUnderOrdinance)
        Storno(Case);
    else
        Case.IsOfFund ? Delete(Case) : CreditByMenu(Case);
    EXPECT_EQ(std::pair(Left(A), Left(B)), Stays ? std::pair(0, 8) : std::pair(5, 10));
    EXPECT_EQ(ToldToAgency(), Stays ? -7 : 0);
    if (IsUnderOrdinance)
        EXPECT_EQ(Desk.Receipts().back().Total, Currency(81));
    else if (!Stays && !Case.IsOfFund)
        EXPECT_EQ(There("SELECT TOTAL FROM SALE_COR ORDER BY ID DESC").value<Currency>(), -81);
    if (Case.IsOfFund && !Stays) // a report finds the prescription by its number
        EXPECT_EQ(RowsOf(QString("PRESCRIPTION WHERE PRESCRIPTION_NO = 77 AND ID = %1").arg(Sale->ID())),
                  IsUnderOrdinance && Case.IsInReport);
}

INSTANTIATE_TEST_SUITE_P(All, ComesBack, testing::Combine(testing::ValuesIn(Returned), testing::Bool()));
