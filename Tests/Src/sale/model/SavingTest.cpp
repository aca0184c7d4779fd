#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Src/core/N18Mode.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/counter/saving/AutoRecover.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/list/MergeSales.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/TestServer.h"

#include <QMetaProperty>
#include <QScopedValueRollback>

class SaleSaving : public TOwnGoodsTest {
protected:
    void SellElsewhere(const char* Quantity)
    {
        const auto Other = NewSale();
        Sell(*Other, Article, Quantity);
        Other->Save();
    }
    int OfSale(const char* Table, const char* Key = "ID")
    {
        return RowsOf(QString("%1 WHERE %2 = %3").arg(Table, Key).arg(Sale->ID()));
    }
    static void Scan(TSaleItem& Line, const QString& Serial)
    {
        TProductInfo Product;
        Product.Serial = Serial;
        Line.EMVSInfo.AddPack({.PackID = RegisterEMVSPack(Product, Serial)});
    }

    const int Article = NewArticle(1, 9);
    const int A = NewLot(Article, 5, 10), B = NewLot(Article, 10, 20);
    const std::unique_ptr<TSale> Sale = NewSale();
};

TEST_F(SaleSaving, TheLaterOfTwoTillsIsSpreadAnewOnItsOwnTerms)
{
    Options->AdvancedOptions()->SetAutoAddToDenialsOnSaleSave(true);
    Sell(*Sale, Article, "4", 10);
    Sell(*Sale, Stocked("1"));
    Sale->Customer.SetName("Нов клиент");
    Sale->SetPaymentType(ptMixed);
    Sale->MixedPaymentsInfo.SetSaleTotalPrice(Sale->GetTotalPrice());
    Sale->MixedPaymentsInfo.SetPayment(ptCard, 30);
    SellElsewhere("3");
    const int Sales = RowsOf("SALE");

    Answers.Do([](TForm& Shortage) {
        EXPECT_TRUE(
            Shortage.findChild<QLabel*>("Message")->text().contains("Недостатъчно количество на Стока"));
        Shortage.CloseWith(mrOk);
    });
    Answers.Click("OK");
    EXPECT_THROW(Sale->Save(), EAbort) << "the customer was told another sum";
    Sale->Save();
    EXPECT_EQ(RowsOf("SALE"), Sales + 1);
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(0, 8));
    EXPECT_EQ(RowsOf("DENIAL WHERE ARTICLE_ID = " + QString::number(Article)), 0);

    const auto Stored = Loaded(Sale->ID());
    EXPECT_EQ(Stored->GetTotalPrice(), 55);
    EXPECT_EQ(Stored->FindDeliverySale(B)->VAT, 9);
    EXPECT_EQ(Stored->MixedPaymentsInfo.Payments(), (QList<TSaleMixedPayment>{{ptCash, 25}, {ptCard, 30}}));
    EXPECT_EQ(Stored->Customer.Name(), "Нов клиент");
    EXPECT_EQ(RowsOf("CUSTOMER WHERE NAME = 'Нов клиент' AND ID > 1"), 1);
    EXPECT_EQ(RowsOf("GDPR_EVENT WHERE ACTION_TYPE = 1 AND CUSTOMER_ID = " +
                     QString::number(Stored->Customer.ID())),
              1);

    SellElsewhere("8");
    EXPECT_EQ(RowsOf("DENIAL WHERE ARTICLE_ID = " + QString::number(Article)), 1);
}

TEST_F(SaleSaving, WhatOthersChangeUnderAnOpenSaleIsNotSoldAsIfItHadStayed)
{
    const int Tablets = NewArticle(10);
    NewLot(Tablets, 100, 20);
    Sell(*Sale, Article, "4");
    const auto Opened = NewSale();
    Sell(*Opened, Tablets, "1");
    Change(
        "UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :LOT)",
        {{"LOT", A}});
    Answers.Do([this](TForm& Stopped) {
        EXPECT_TRUE(Answers.Seen().last().contains("спряна от продажба"));
        Stopped.CloseWith(mrOk);
    });
    Answers.Click("OK"); // proposes another lot, for another sum
    EXPECT_THROW(Sale->Save(), EAbort);
    Sale->Save();
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(5, 6));

    Change("UPDATE MEASURE SET FACTOR = 100 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'", {{"ID", Tablets}});
    EXPECT_REFUSAL(Opened->Save(), "междувременно са променени и количествата");

    const auto Here = Loaded(Sale->ID()), There = Loaded(Sale->ID());
    Sell(*There, Stocked("7"));
    There->Save();
    There->SetPaymentType(ptCard);
    There->Save(); // its own earlier change is no conflict
    Sell(*Here, Stocked("3"));
    EXPECT_REFUSAL(Here->Save(), "Продажбата е променена от друго работно");
    const auto Printed = Loaded(Sale->ID());
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", {{"ID", Sale->ID()}});
    Printed->SetDiscount(50);
    EXPECT_REFUSAL(Printed->Save(), "Фискалният бон на продажбата е отпечатан");
    EXPECT_EQ(Loaded(Sale->ID())->GetTotalPrice(), 87);
}

TEST_F(SaleSaving, WithoutEnoughStockNothingIsStoredAndTheSaleShowsWhatThereIs)
{
    const TSaleItem& Line = Sell(*Sale, Article, "10");
    const TSaleItem& Other = Sell(*Sale, Stocked("1"));
    SellElsewhere("12");
    const int Sales = RowsOf("SALE");
    Answers.Click("OK");
    Answers.Click("OK");
    EXPECT_THROW(Sale->Save(), EAbort);
    EXPECT_EQ(Quantities(Line), QList{3});
    EXPECT_TRUE(Sale->IsNew() && Sale->IsModified());
    EXPECT_EQ(Other.DeliverySales[0].ID, -1);
    EXPECT_EQ(RowsOf("SALE"), Sales);

    SellElsewhere("3");
    Answers.Click("OK");
    Answers.Click("OK");
    EXPECT_THROW(Sale->Save(), EAbort);
    EXPECT_EQ(Sale->Items.Count(), 1);

    NewLot(Article, 1, 10);
    const auto LastPack = NewSale();
    Sell(*LastPack, Article, "1");
    SellElsewhere("1");
    Answers.Click("OK"); // and no sum of 0.00 to tell the customer
    EXPECT_THROW(LastPack->Save(), EAbort);
    EXPECT_EQ(LastPack->Items.Count(), 0);
}

TEST_F(SaleSaving, ADeletedCustomerIsRefusedAndTheSaleOfAnErasedOneCanStillChange)
{
    Sell(*Sale, Article, "1");
    Change("INSERT INTO CUSTOMER (ID, NAME) VALUES (900, 'Изтрит')");
    Sale->Customer.Load(900);
    Change("DELETE FROM CUSTOMER WHERE ID = 900");
    EXPECT_THROW(Sale->Save(), ECustomerDeleted);

    Sale->Customer.Load(5);
    Sale->Save();
    EraseCustomer(5);
    const auto Stored = Loaded(Sale->ID());
    Sell(*Stored, Stocked("1"));
    Stored->Save();
    EXPECT_EQ(RowsOf(QString("SALE_ITEM WHERE SALE_ID = %1").arg(Sale->ID())), 2);
}

TEST_F(SaleSaving, TwoLinesOfOneArticleShareTheLots)
{
    Sell(*Sale, Article, "4");
    Sell(*Sale, Article, "4");
    Answers.Click("OK");
    Answers.Click("OK");
    EXPECT_THROW(Sale->Save(), EAbort);
    Sale->Save();
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(0, 7));
}

TEST_F(SaleSaving, AStoredSaleFollowsItsChanges)
{
    General.SetHasPfizerContractNew(true);
    General.SetHasMerzContractNew(true);
    TSaleItem& First = Sell(*Sale, Article, "7");
    First.SetCard({cpMerz, "M1", 2, 1, 9});
    First.SetIsSubstitution(true);
    First.SetSubstitutionReason("липсва");
    Scan(First, "S1");
    Scan(Sell(*Sale, Stocked("3")), "S2");
    Sale->SetPfizerCustomerCard("111");
    Sale->SetMerzCustomerCard("222");
    Sale->SetIsVeteranSale(true);
    Sale->SetSespaCountryCode("DE");
    Sale->SetPaymentType(ptMixed);
    Sale->Save();
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", {{"ID", Sale->ID()}});

    const auto Again = Loaded(Sale->ID());
    EXPECT_FALSE(Again->IsModified() || Again->IsCreatedNew);
    EXPECT_EQ(Again->TotalCardDiscountSum(cpMerz), 7);
    EXPECT_FALSE(Again->HasCardItems(cpPfizer));
    TSaleItem& Line = *Again->FindItemByArticleID(Article);
    EXPECT_EQ(std::tuple(Line.MKB(), SumOf(Line.DeliverySales, &TDeliverySale::PrescribedQuantity),
                         Line.SubstitutionReason(), Line.AvgUnitSalePrice),
              std::tuple("Z00", 7, "липсва", Currency(14)));

    Again->DeleteItem(1 - Again->Items.IndexOf(Line));
    Line.SetQuantity(1); // the first lot, which had the pack, is no longer needed
    Line.DistributeQuantity();
    Again->SetPfizerCustomerCard({});
    Again->SetIsVeteranSale(false);
    Again->SetSespaCountryCode({});
    Again->SetPaymentType(ptCash);
    const int Logged = RowsOf("DELETED_ITEM");
    Again->Save();

    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(5, 9));
    EXPECT_EQ(RowsOf("DELETED_ITEM"), Logged + 2);
    EXPECT_EQ(OfSale("VETERAN_SALE") + OfSale("SESPA_SALE") + OfSale("SALE_MIXED_PAYMENT", "SALE_ID"), 0);
    EXPECT_EQ(std::pair(RowsOf("EMVS_SALE_ITEM_INFO"), RowsOf("SALE_ITEM_SUBSTITUTION")), std::pair(1, 1));
    const auto Last = Loaded(Sale->ID());
    EXPECT_EQ(std::tuple(Last->GetTotalPrice(), Last->PfizerCustomerCard(), Last->MerzCustomerCard(),
                         Last->IsTicketPrinted()),
              std::tuple(Leva("18.62"), "", "222", true)); // 20 less 1, then less 2 per cent
    EXPECT_EQ(Last->Items[0].EMVSBarcodesCount(), 1);
}

// When a line gets a new value, it has to be added in many places; docs/counter.md lists them.
TEST_F(SaleSaving, EveryValueOfALineSurvivesItsCopyTheRecoveryFileAndTheDatabase)
{
    const auto ValuesOf = [](const TSaleItem& Line) {
        QVariantMap Values;
        const QMetaObject& Class = *Line.metaObject();
        for (int Index = QObject::staticMetaObject.propertyCount(); Index < Class.propertyCount(); ++Index)
            if (const QMetaProperty Value = Class.property(Index); Value.isWritable())
                Values[Value.name()] = Value.read(&Line);
        return Values;
    };
    Sale->SetIsVeteranSale(true);
    TSaleItem& Line = Sell(*Sale, Stocked("10", 10), "3/10");
    Line.SetMeasureID(Line.Article.Measures().back().ID);
    Line.SetIsStorned(true);
    Line.SetMKB("I10");
    Line.SetPeriod(30);
    Line.SetIsSubstitution(true);
    Line.SetSubstitutedArticleID(Article);
    Line.SetSubstitutedSequenceID("2");
    Line.SetSubstitutionType("E");
    Line.SetSubstitutionReason("липсва");

    const QVariantMap Values = ValuesOf(Line);
    TSaleItem Other(*Sale);
    Other.SetArticle(Line.Article.ID());
    for (const QVariantMap Empty = ValuesOf(Other); const QString& Name : Empty.keys())
        EXPECT_NE(Empty[Name], Values[Name]) << Name.toStdString() << " is new: give it a value here";

    Other.Assign(Line);
    EXPECT_EQ(ValuesOf(Other), Values);

    QBuffer Record;
    Record.open(QIODevice::ReadWrite);
    TDVBinWriter Writer(&Record);
    Sale->WriteToStream(Writer);
    const auto Resumed = NewSale();
    Record.seek(0);
    TDVBinReader Reader(&Record);
    Resumed->ReadFromStream(Reader);
    EXPECT_EQ(ValuesOf(Resumed->Items[0]), Values);

    Sale->Save();
    EXPECT_EQ(ValuesOf(Loaded(Sale->ID())->Items[0]), Values);
}

TEST_F(SaleSaving, WhatJoinsTheSaveIsStoredWithItOrTakesAllOfItBack)
{
    Sell(*Sale, Article, "7");
    Sale->Customer.SetName("Нов клиент");
    Sale->SetLoyaltyEventID(31);
    Sale->SetLoyaltyDiscountSum(Leva("1.50"));
    Sale->SetPartnerOrderID(32);
    const auto Join = [this] { Sale->InsertLoyaltySale(), Sale->InsertPartnerSale(); };
    EXPECT_THROW(Sale->Save([&] { Join(), throw EAbort(); }), EAbort);
    EXPECT_EQ(std::tuple(Sale->ID(), Sale->Customer.ID(), Left(A),
                         RowsOf("LOYALTY_SALE WHERE LOYALTY_EVENT_ID = 31")),
              std::tuple(-1, DefaultCustomerID, 5, 0));

    Sale->Save(Join);
    const auto Stored = Loaded(Sale->ID());
    EXPECT_EQ(std::tuple(Stored->LoyaltyEventID(), Stored->LoyaltyDiscountSum(),
                         Stored->LoyaltyDiscountSumEventID(), Stored->PartnerOrderID(),
                         Stored->Customer.Name()),
              std::tuple(31, Leva("1.50"), -1, 32, "Нов клиент"));
}

TEST_F(SaleSaving, ACardGivesNothingOnAPartOfAPack)
{
    General.SetHasPfizerContractNew(true);
    Sell(*Sale, Stocked("10", 10), "1/5").Card.Programme = cpPfizer;
    Answers.Click("OK");
    EXPECT_THROW(Sale->Save(), EAbort);
    EXPECT_TRUE(Answers.Seen().last().contains("цели опаковки"));
}

TEST_F(SaleSaving, PrescriptionsAreNumberedWithinTheirSeries)
{
    const auto NumberOf = [this](bool IsVeteran, int Typed) {
        const auto Next = NewSale();
        Next->UseSaveTimeAsSaleDate = false;
        Next->SetSaleDate(QDate(2020, 5, 5).startOfDay());
        Next->Doctor.Load(There("SELECT MAX(ID) FROM DOCTOR").toInt());
        Next->SetIsVeteranSale(IsVeteran);
        Next->SetPrescriptionNo(Typed);
        Sell(*Next, Article);
        Next->Save();
        Next->Save();
        return Loaded(Next->ID())->PrescriptionNo();
    };
    General.SetUseIndependentNumberingVetAndVPIPrescr(false);
    EXPECT_EQ((QList{NumberOf(false, 0), NumberOf(false, 7), NumberOf(false, 1), NumberOf(true, 7)}),
              (QList{1, 7, 8, 7}));
}

TEST_F(SaleSaving, TheRunningTotalTakesNewSalesOnly)
{
    TSalesTotalInfo Total;
    const QScopedValueRollback Current(SalesTotalInfo, &Total);
    Sell(*Sale, Article, "2");
    Sale->Save();
    EXPECT_EQ(Total.Direct(), 20);
    Sale->Save();
    EXPECT_EQ(Total.Direct(), 0);
}

TEST_F(SaleSaving, TheRunningTotalHasNothingThatCameBack)
{
    TSalesTotalInfo Total;
    const QScopedValueRollback Current(SalesTotalInfo, &Total);
    const QScopedValueRollback Listening(OnTakenBack, {TakeOffRunningTotal});
    const auto SellTwo = [&] {
        auto New = NewSale();
        Sell(*New, Article, "2");
        New->Save();
        return New;
    };
    const auto OfYesterday = SellTwo();
    Total.Clear();
    const auto Kept = SellTwo(), GivenUp = SellTwo();
    DeleteSaleDocument(OfYesterday->ID());
    EXPECT_EQ(Total.Direct(), 50) << "two at 10, one at 10 and one at 20";
    DeleteSaleDocument(GivenUp->ID());
    EXPECT_EQ(Total.Direct(), 20);
    TSaleCorrection Note;
    Note.PrepareForSale(Kept->ID());
    Note.Items[0].SetDeltaQuantity(-1);
    Note.Save();
    Note.TellOthers();
    EXPECT_EQ(Total.Direct(), 10);
}

TEST_F(SaleSaving, CancellingReturnsTheGoodsAndLogsThemOnce)
{
    const QScopedValueRollback Mode(N18Mode, true);
    Sale->N18Document.SetN18UNP("AB123456-0001-0000001");
    Sale->SetDiscount(50);
    Sell(*Sale, Article, "7");
    Sale->Save();
    EXPECT_TRUE(VoidN18SaleById(Sale->ID()));
    CancelSaleDocument(*Sale);
    EXPECT_EQ(std::pair(Left(A), Left(B)), std::pair(5, 10));
    EXPECT_EQ(There("SELECT SUM(TOTAL_AMOUNT) FROM N18_VOID_SALE_ITEM").value<Currency>(), 45);
    EXPECT_REFUSAL(Sale->Save(), "Продажбата е променена от друго работно");
    EXPECT_REFUSAL(TSale::PrintTicket(Sale->ID()), "Продажбата е анулирана и за нея");

    const auto Paid = NewSale();
    Sell(*Paid, Article);
    Paid->SetIsTicketPrinted(true);
    Paid->Save();
    EXPECT_FALSE(VoidN18SaleById(Paid->ID()));
    EXPECT_REFUSAL(CancelSaleDocument(*Paid), "Фискалният бон на продажбата е отпечатан");
    EXPECT_EQ(Left(A), 4);
}

TEST_F(SaleSaving, NoneIsTakenBackWhileItHasPaymentsOrPapers)
{
    Sell(*Sale, Article, "7");
    Sale->Save();
    const struct {
        const char *Comes, *Goes;
    } Obstacles[] = {
        {"INSERT INTO SALE_PAYMENT VALUES (-1, :ID, CURRENT_DATE, 5)",
         "DELETE FROM SALE_PAYMENT WHERE SALE_ID = :ID"},
        {"UPDATE SALE SET INVOICE_NO = 77 WHERE ID = :ID",
         "UPDATE SALE SET INVOICE_NO = NULL WHERE ID = :ID"},
        {"UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID",
         "UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID"},
    };
    for (const auto& Obstacle : Obstacles) {
        SCOPED_TRACE(Obstacle.Comes);
        Change(Obstacle.Comes, {{"ID", Sale->ID()}});
        EXPECT_THROW(DeleteSaleDocument(Sale->ID()), EError);
        EXPECT_THROW(CancelSaleDocument(*Sale), EError);
        Change(Obstacle.Goes, {{"ID", Sale->ID()}});
    }
    DeleteSaleDocument(Sale->ID());
    EXPECT_EQ(std::tuple(OfSale("SALE"), Left(A), Left(B)), std::tuple(0, 5, 10));
    EXPECT_REFUSAL(Loaded(Sale->ID()), "Не съществува продажба с ID=");
}

TEST_F(SaleSaving, AnInvoiceGetsOneNumberAboveAllOthers)
{
    Sell(*Sale, Article);
    Sale->Save();
    Change("UPDATE SALE SET INVOICE_NO = 2000000000 WHERE ID = (SELECT MIN(ID) FROM SALE)");
    const auto Elsewhere = Loaded(Sale->ID());
    SaveSaleInvoice(*Sale);
    SaveSaleInvoice(*Elsewhere);
    EXPECT_EQ(Sale->InvoiceNo(), 2000000001);
    EXPECT_EQ(Elsewhere->InvoiceNo(), 2000000001);

    EXPECT_REFUSAL(DeleteSaleInvoice(Sale->InvoiceNo(), stFundSale, GetCurrentUserID()),
                   "Няма фактура с такъв номер");
    DeleteSaleInvoice(Sale->InvoiceNo(), stFreeSale, GetCurrentUserID());
    EXPECT_TRUE(Loaded(Sale->ID())->InvoiceNo().isNull());
}

TEST_F(SaleSaving, AnInvoiceTouchesNothingThatAnotherTillHasChanged)
{
    Sell(*Sale, Article);
    Sale->Save();
    const auto Open = Loaded(Sale->ID()), OpenToo = Loaded(Sale->ID());
    Change("UPDATE SALE SET PAYMENT_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Sale->ID()}});
    SaveSaleInvoice(*Open);
    EXPECT_EQ(Loaded(Sale->ID())->PaymentType(), ptCard);
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", {{"ID", Sale->ID()}});
    SaveSaleInvoice(*OpenToo);
    EXPECT_TRUE(OpenToo->IsTicketPrinted()) << "it would get a second receipt";
}

TEST_F(SaleSaving, WhatAnotherTillHasChangedIsNeitherUndoneNorOverlooked)
{
    Sell(*Sale, Article);
    Sale->Save();
    const auto Untouched = Loaded(Sale->ID()), Changed = Loaded(Sale->ID()), Elsewhere = Loaded(Sale->ID());
    Elsewhere->SetDiscount(10);
    Elsewhere->SetRemark("там");
    Elsewhere->Save();
    for (TSale* Open : {Sale.get(), Changed.get()}) { // one was made here, the other one was loaded
        Open->SetPaymentType(ptBank);
        EXPECT_REFUSAL(Open->Save(), "Продажбата е променена от друго работно");
        EXPECT_REFUSAL(SaveSaleInvoice(*Open), "Продажбата е променена от друго работно");
    }
    SaveSaleInvoice(*Untouched);
    EXPECT_EQ(std::tuple(Untouched->GetTotalPrice(), Untouched->Remark(), Untouched->Items.Count()),
              std::tuple(Currency(9), "там", 1));
    EXPECT_EQ(Loaded(Sale->ID())->InvoiceNo(), Untouched->InvoiceNo());
}

TEST_F(SaleSaving, AnInvoiceStoresNoHeaderOverLinesThatWereChanged)
{
    TSaleItem& Line = Sell(*Sale, Article);
    Sale->Save();
    SaveSaleInvoice(*Sale);
    Line.SetDiscount(10);
    Sale->SetDiscount(5);
    EXPECT_REFUSAL(SaveSaleInvoice(*Sale), "Позициите на продажбата не са същите като");
    EXPECT_TRUE(Sale->IsModified());
    EXPECT_EQ(Loaded(Sale->ID())->GetTotalPrice(), 10);
}

TEST_F(SaleSaving, OneBegunBeforeMidnightKeepsItsDaysForPaying)
{
    Sell(*Sale, Article);
    Sale->SetSaleDate(N18Now().addDays(-1));
    Sale->SetInvoiceDate(Sale->SaleDate());
    Sale->SetPaymentDate(N18Date());
    Sale->Save();
    EXPECT_EQ(std::pair(Loaded(Sale->ID())->PaymentDate(), Sale->InvoiceDate().date()),
              std::pair(N18Date().addDays(1), N18Date()));
}

TEST_F(SaleSaving, OneBegunLastYearHasAPrescriptionNumberOfThisOne)
{
    Sell(*Sale, Article);
    Sale->Doctor.Load(There("SELECT MAX(ID) FROM DOCTOR").toInt());
    Sale->SetSaleDate(QDate(N18Date().year(), 1, 1).startOfDay().addSecs(-60));
    Sale->SetPrescriptionNo(70000);
    Sale->Save();
    EXPECT_LT(Loaded(Sale->ID())->PrescriptionNo(), 70000);
}

class SaleRecovery : public SaleSaving {
protected:
    // Leaves the recovery file as a power cut does.
    void Interrupt()
    {
        {
            TAutoRecover Recovery(File, *Sale, [this](TDVWriter& To) { Sale->WriteToStream(To); });
            Recovery.Save();
            EXPECT_FALSE(HasInterruptedSale(File));
            QFile::copy(File, File + "~");
        }
        EXPECT_TRUE(QFile::rename(File + "~", File));
    }
    std::unique_ptr<TSale> Resume()
    {
        auto Resumed = std::make_unique<TSale>();
        TAutoRecover(File, *Resumed, {}).Restore([&](TDVReader& From) { Resumed->ReadFromStream(From); });
        return Resumed;
    }

    const QString File = Pharmacy.Path() + ".rci";
};

TEST_F(SaleRecovery, AnInterruptedSaleGoesOnAndIsStoredOnce)
{
    TSaleItem& Line = Sell(*Sale, Article, "7", 10);
    Line.SetCard({cpMerz, "M1", 2, 1, 9});
    Scan(Line, "S1");
    Sale->EditItem().SetArticle(Article);
    Sale->SetDiscount(5);
    Sale->SetSespaCountryCode("DE");
    Sale->SetInvoiceRemark("по договор");
    Sale->SetIsAdditionalDiscountAdded(true);
    Sale->SetAdditionalDiscountAdded(3);
    Sale->UseSaveTimeAsSaleDate = false;
    Sale->Customer.SetName("Нов клиент");
    Interrupt();
    ASSERT_TRUE(HasInterruptedSale(File));
    const auto Resumed = Resume();
    EXPECT_EQ(std::tuple(Resumed->GetTotalPrice(), Resumed->TotalCardDiscountSum(cpMerz),
                         Resumed->SespaCountryCode()),
              std::tuple(Sale->GetTotalPrice(), Currency(7), "DE"));
    EXPECT_EQ(std::tuple(Resumed->InvoiceRemark(), Resumed->IsAdditionalDiscountAdded(),
                         Resumed->AdditionalDiscountAdded(), Resumed->UseSaveTimeAsSaleDate),
              std::tuple("по договор", true, 3, false));
    EXPECT_EQ(std::pair(Resumed->EditItem().Article.ID(), Resumed->Items[0].EMVSBarcodesCount()),
              std::pair(Article, 1));

    Interrupt();
    Resumed->Save();
    EXPECT_EQ(Loaded(Resumed->ID())->Customer.Name(), "Нов клиент");
    EXPECT_FALSE(HasInterruptedSale(File) || QFile::exists(File));

    Sale->Save(); // saved again, as after a commit whose answer was lost
    EXPECT_EQ(std::tuple(Sale->ID(), Sale->DocumentNo(), Left(B)),
              std::tuple(Resumed->ID(), Resumed->DocumentNo(), 8));
    EXPECT_EQ(There("SELECT COUNT(*) FROM CUSTOMER WHERE NAME = 'Нов клиент'"), 1);
    EXPECT_EQ(Loaded(Sale->ID())->Customer.ID(), Resumed->Customer.ID());
}

// After a backup was restored, new sales can get IDs that were given out before.
TEST_F(SaleRecovery, AnotherSaleWithItsIDIsNotTakenForIt)
{
    Sell(*Sale, Article, "7");
    const int ID = Sale->ReserveID();
    Interrupt();
    Change(QString("SET GENERATOR SALE_ID TO %1").arg(ID - 1));
    const auto Other = NewSale();
    Sell(*Other, Stocked("3"));
    Other->Save();
    ASSERT_EQ(Other->ID(), ID);

    ASSERT_TRUE(HasInterruptedSale(File));
    const auto Resumed = Resume();
    CancelSaleDocument(*Resumed);
    Resumed->Save();
    EXPECT_EQ(std::pair(Loaded(ID)->GetTotalPrice(), Left(A) + Left(B)), std::pair(Currency(3), 8));
}

// The server dies while a sale is being entered, and nothing is committed until it is back.
class SaleAndServer : public SaleRecovery {
protected:
    void SetUp() override
    {
        if (!TTestServer::IsAvailable())
            GTEST_SKIP() << "no database server";
        Module.MainDatabase.Disconnect();
        Server.emplace(Pharmacy.Path());
        Connect();
    }
    void TearDown() override { Module.MainDatabase.Disconnect(); }

    void KillAndStartServer()
    {
        Server->Kill();
        Module.MainDatabase.Disconnect();
        Server->Start();
        Connect();
    }
    void Connect()
    {
        Module.MainDatabase.PatienceSeconds = 15;
        Module.Connect(Server->Path(), "SYSDBA", TTestServer::Password);
    }

    std::optional<TTestServer> Server;
};

TEST_F(SaleAndServer, AResumedSaleAndOneThatOvertakesItAreBothKept)
{
    Sell(*Sale, Article, "7");
    Server->Kill();
    Interrupt(); // writing the file doesn't need the server
    KillAndStartServer();

    const auto Resumed = Resume(), Other = NewSale();
    Sell(*Other, Stocked("3"));
    Other->Save();
    Resumed->Save();
    EXPECT_EQ(std::pair(Loaded(Other->ID())->GetTotalPrice(), Loaded(Resumed->ID())->GetTotalPrice()),
              std::pair(Currency(3), Currency(90)));
}

// The failed unit had drawn numbers, and the server gives them out again.
TEST_F(SaleAndServer, ASaleThatFailedWithTheServerTakesNobodysNumbers)
{
    const auto Other = NewSale();
    Sell(*Sale, Article, "7");
    Sell(*Other, Stocked("3"));
    Scan(Sale->Items[0], "A");
    Scan(Other->Items[0], "B");
    EXPECT_THROW(Sale->Save([this] { Server->Kill(); }), EError);
    KillAndStartServer();
    Other->Save();
    Sale->Save();
    EXPECT_GT(Sale->ID(), Other->ID());
    for (const TSale* Each : {Sale.get(), Other.get()})
        EXPECT_EQ(Loaded(Each->ID())->Items[0].EMVSInfo.Packs(), Each->Items[0].EMVSInfo.Packs());
}

TEST_F(SaleAndServer, AReservedIDIsNotGivenOutAgain)
{
    const int Reserved = Sale->ReserveID();
    KillAndStartServer();
    EXPECT_GT(NewSale()->ReserveID(), Reserved);
}

TEST_F(SaleRecovery, AShorterRecordLoadsAndADamagedOneIsTold)
{
    Sell(*Sale, Article, "7");
    Interrupt();
    QFile::resize(File, QFileInfo(File).size() - 40);
    EXPECT_EQ(Resume()->GetTotalPrice(), 90);

    Interrupt();
    QFile::resize(File, QFileInfo(File).size() / 2);
    try {
        Resume();
        ADD_FAILURE();
    } catch (const EError& Error) {
        EXPECT_TRUE(Error.Message().contains("повреден"));
    }
}

TEST_F(SaleSaving, ALotThatIsSplitForAMergedSaleStaysItsConsignors)
{
    const int Consigned = Stocked("2", 10);
    QList<int> Sales;
    while (Sales.size() < 2) {
        const auto Each = NewSale();
        Sell(*Each, Consigned, "1");
        Each->Save();
        Sales << Each->ID();
    }
    Change("INSERT INTO STORE_TRANSFER (ID) VALUES (-1)");
    Change(R"(INSERT INTO STORE_TRANSFER_ITEM (ID, STORE_TRANSFER_ID, SRC_DEL_ITEM_ID, DEST_DEL_ITEM_ID)
              SELECT -1, -1, -1, ID FROM DELIVERY_ITEM WHERE ARTICLEID = :ID)",
           {{"ID", Consigned}});
    MergeSales(Sales);
    EXPECT_EQ(RowsOf(QString(R"(DELIVERY_ITEM L
                                JOIN STORE_TRANSFER_ITEM T ON T.DEST_DEL_ITEM_ID = L.ID AND T.SRC_DEL_ITEM_ID = -1
                                WHERE L.ARTICLEID = %1)")
                         .arg(Consigned)),
              2);
}

// Three tablets cost 0.105 each, so a receipt is over 0.32. Six tablets cost 0.63, not 0.64.
TEST_F(SaleSaving, SalesThatWouldCostAnotherSumTogetherStayApart)
{
    const int Tablets = Stocked("1.05", 10);
    QList<int> Sales;
    while (Sales.size() < 2) {
        const auto Each = NewSale();
        Sell(*Each, Tablets, "1/3");
        Each->Save();
        Sales << Each->ID();
    }
    EXPECT_REFUSAL(MergeSales(Sales), "избраните продажби биха имали обща сума");
    EXPECT_EQ(RowsOf(QString("SALE WHERE ID IN (%1, %2)").arg(Sales[0]).arg(Sales[1])), 2);
    EXPECT_EQ(RowsOf(QString("DELIVERY_ITEM WHERE ARTICLEID = %1").arg(Tablets)), 1);
}
