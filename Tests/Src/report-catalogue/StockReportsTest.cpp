#include "Library/Controls/DVObjectControls.h"
#include "Platform/values/Format.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/N18Mode.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/inventory/Inventory.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Tests/Src/stock/counting/Counting.h"
#include "Tests/Support/SettingsFolder.h"

#include <QScopedValueRollback>

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

// Tablets that were delivered today: a pack of ten costs
// 12 and is sold at 15. They have no earlier movements.
class StockReports : public TCountingTest {
protected:
    StockReports()
    {
        Change(
            "UPDATE SALE SET SALE_DATE = :NOW, DISCOUNT = 0, IS_TAXED = 'T' WHERE ID = (SELECT MAX(ID) FROM SALE)",
            {{"NOW", N18Now()}});
    }

    static int Move(int TypeID, int LotID, int Quantity)
    {
        int ID = 0;
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] {
            ID = InsertInvCor({TypeID, N18Now(), -1}).ID;
            EXPECT_TRUE(TakeWithInvCor(ID, LotID, -Quantity));
        });
        return ID;
    }

    static void ComeFromAnotherStore(int LotID)
    {
        Change(
            R"(INSERT INTO STORE_TRANSFER (ID, DEST_DOC_ID)
               SELECT NEXT VALUE FOR STORE_TRANSFER_ID, DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
            {{"ID", LotID}});
    }

    static void Backdate(int LotID, QDate Day)
    {
        Change(
            "UPDATE DELIVERY SET DEL_DATE = :ON_DAY WHERE ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
            {{"ON_DAY", Day}, {"ID", LotID}});
    }

    std::string Report(const QString& Name, const QVariantMap& Values = {}, QObject* Context = nullptr)
    {
        Choose(Answers, Values);
        return Printed(Name, Context);
    }

    // The first words of a printed text, beginning with the tablets' name.
    std::string AfterTablets(const std::string& Text, int Words) const
    {
        const QString Name = Tablets.CYR_NAME().section(' ', 0, 0);
        const QStringList All = QString::fromStdString(Text).split(' ');
        return All.contains(Name) ? All.mid(All.indexOf(Name), Words).join(' ').toStdString() : "";
    }

    static std::string Row(const QString& Sql, const TParams& Params = {})
    {
        QStringList Words;
        for (const QVariant& Value : GetQueryValue(Sql, Params).toList())
            Words += Format("%.2f", {Value.toDouble()});
        return Words.join(' ').toStdString();
    }

    // The values of these columns in the tablets' rows. The report's dialog must be answered before.
    std::string Columns(const QString& Name, const QString& Columns) const
    {
        InstallReports();
        RegisterReportCatalogue();
        const auto Data = TReportController(nullptr).CreateReportDataModule(Name, Name);
        TDataSet& Rows = *Data->Report.MainDataSet();
        QStringList Words;
        for (Rows.Open(); !Rows.IsEof(); Rows.Next())
            if (Rows["ARTICLE_ID"].AsInteger() == Tablets.ID())
                for (const QString& Column : Columns.split(' '))
                    Words += QString::number(Rows[Column].AsFloat());
        return Words.join(' ').toStdString();
    }

    // Subtracts a column of the report from Sums, article by article.
    static void TakeOff(QMap<int, double>& Sums, const QString& Name, const QString& Column)
    {
        const auto Data = TReportController(nullptr).CreateReportDataModule(Name, Name);
        TDataSet& Rows = *Data->Report.MainDataSet();
        for (Rows.Open(); !Rows.IsEof(); Rows.Next())
            Sums[Rows["ARTICLE_ID"].AsInteger()] -= Rows[Column].AsFloat();
    }

    const QDate Today = N18Date();
    TSettingsFolder Remembered; // without the choices that other tests have made
};

} // namespace

TEST_F(StockReports, AgreeWithEachOtherAndWithTheLots)
{
    const QScopedValueRollback Mode(N18Mode, false);
    const int Gone = Receive(Tablets, 20, dkConsignment, "А"), Old = Receive(Tablets, 80, dkConsignment, "Б");
    Backdate(Gone, Today.addDays(-4));
    Backdate(Old, Today.addDays(-3));
    const int New = Receive(Tablets, 50, dkConsignment, "В");

    TSale Sale;
    Sale.Customer.Load(DefaultCustomerID);
    Sale.EditItem().SetArticle(Tablets.ID());
    Sale.EditItem().SetQuantityVisual("3");
    Sale.EditItem().DistributeAutomatically();
    Sale.AddEditItemToItems();
    Sale.Save();
    TSaleCorrection Note;
    Note.PrepareForSale(Sale.ID());
    Note.Items[Note.Items.Count() - 1].SetDeltaQuantity(-5);
    Note.Save();
    TIzpisvane WriteOff(ikWriteOff, false);
    WriteOff.PrepareNew("счупени");
    TIzpisvaneArticle& Broken = WriteOff.ArticleFor(Tablets.ID());
    Broken.Items = WriteOff.OfferedLots(Broken);
    std::ranges::find(Broken.Items, Old, &TIzpisvaneArticleItem::DeliveryItemID)->GivenQuantity = 5;
    WriteOff.Save();
    StartInventory({Tablets.ID()}, csAll);
    TInventorisationItem Count(Tablets.ID());
    Parcel(Count, "Б").Found = 70;
    Parcel(Count, "В").Found = 47;
    Count.Save();
    FinishInventory();
    ASSERT_EQ(std::tuple(Left(Gone), Left(Old), Left(New)), std::tuple(0, 70, 47));

    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    const QVariantMap OfToday{{"dpStartDate", Today}};
    for (const char* Card : {"Картон на стока - пълен", "Картон на стока - опростен"})
        EXPECT_THAT(Report(Card, OfToday, &Tablets), HasSubstr("Крайно салдо: 117")) << Card;
    EXPECT_THAT(Report("Картон на стока - пълен", {{"UsePackQuantities", true}}, &Tablets),
                HasSubstr("Крайно салдо: 11,7"));
    for (const char* Sheet : {"Оборотна ведомост", "Оборотна ведомост - Вътрешен оборот",
                              "Оборотна ведомост - допълнителни данни"})
        EXPECT_THAT(Report(Sheet, OfToday), HasSubstr(" 11,7 117,00 ")) << Sheet;
    EXPECT_THAT(Report("Стокова наличност по стоки", {{"Type", 3}, {"cbSupplier", Multiplying}}),
                HasSubstr("Общо: 11,7 117,00 140,40 175,50"));
    EXPECT_THAT(Report("Стокова наличност", {{"Type", 3}}), HasSubstr("Общо: 11,7 117,00 140,40 175,50"));
    EXPECT_THAT(Report("Стокова наличност", {{"Type", 3}, {"QntUnder", 5}}), HasSubstr("Общо: 4,7 "));
    EXPECT_THAT(Report("Стокова наличност"), HasSubstr("Общо: 4,7 ")) << "the choices are remembered";

    Choose(Answers, {{"Type", 3}, {"QntUnder", 0}, {"ToDate", Today.addDays(-1)}});
    Answers.Click("Yes");
    EXPECT_THAT(Printed("Стокова наличност"), HasSubstr("Общо: 10 100,00 120,00 150,00"));

    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", Old}});
    EXPECT_THAT(Report("Стокова наличност по партиди (блок. позиции)", {{"Type", 3}}),
                HasSubstr("Общо: 7 70,00"));
    EXPECT_THAT(Report("Стокова наличност по стоки (блок. позиции)", {{"Type", 3}}),
                HasSubstr("Общо: 7 70,00"));
    EXPECT_THAT(Report("Статистика на инвентаризациите", {{"HideIzpIBrakStoki", true}}),
                AllOf(HasSubstr("-0,3 -3,60 -4,50"), Not(HasSubstr("Бракуване"))));
}

TEST_F(StockReports, EachArticleClosesAtItsLotsOnAnyDay)
{
    const int Note = Move(1, Receive(Tablets, 50, dkConsignment), 0);
    Change("UPDATE INV_COR SET DOCUMENT_DATE = :ON_DAY WHERE ID = :ID",
           {{"ON_DAY", Today.addDays(-40)}, {"ID", Note}});
    Change(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE)
              SELECT NEXT VALUE FOR INV_COR_ITEM_ID, :ID, ID, -BUY_PRICE / 4 FROM DELIVERY_ITEM WHERE MOD(ID, 2) = 0)",
           {{"ID", Note}});
    InstallReports();
    RegisterReportCatalogue();
    for (const int DaysAgo : {0, 30, 50, 120})
        for (const auto& [Closing, OfLots] : {std::pair("KRAJNO_SALDO_KOL", "PACKS"),
                                              {"KRAJNO_SALDO_SUMA_BEZ_DDS", "SUMA_POKUPNI_CENI_BEZ_DDS"}}) {
            const QDate Day = Today.addDays(-DaysAgo);
            QMap<int, double> Sums;
            Choose(Answers, {{"dpStartDate", Day.addDays(-25)}, {"dpEndDate", Day}});
            TakeOff(Sums, "Оборотна ведомост", Closing);
            for (double& Sum : Sums)
                Sum = -Sum;
            EXPECT_GT(Sums.size(), 100);
            Choose(Answers, {{"ToDate", Day}});
            if (DaysAgo)
                Answers.Click("Yes");
            TakeOff(Sums, "Стокова наличност", OfLots);
            for (const auto& [ArticleID, Difference] : Sums.asKeyValueRange())
                EXPECT_NEAR(Difference, 0, 1e-4)
                    << Closing << " of " << ArticleID << ' ' << DaysAgo << " days ago";
        }
}

TEST_F(StockReports, AreOfOneMomentWhileTheTillsGoOn)
{
    const int Lent = Receive(Tablets, 100, dkConsignment);
    InstallReports();
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    Controller.Context = &Tablets;
    Choose(Answers, {{"dpStartDate", Today}, {"cbDeliveryType", 1}});
    const auto Card = Controller.CreateReportDataModule("Картон на стока", "Картон на стока - пълен");
    Card->Report.MainDataSet()->Open();
    Sell(Lent, 30);
    EXPECT_THAT(MatrixText(*Card->Report.MakePages(R"("{KartonNaStoka_Na4alnoSaldo.KRAJNO_SALDO}")", true))
                    .simplified()
                    .toStdString(),
                HasSubstr("100"));
}

TEST_F(StockReports, TheCardTakesADiscountOffThePatientsShareOnly)
{
    const int Line = GetQueryValue("SELECT MAX(ID) FROM PRESCRIPTION_ITEM").toInt();
    const TParams Of{{"ID", Line}};
    Change("UPDATE PRESCRIPTION_ITEM SET UNIT_REIMBURSATION_PRICE = 6 WHERE ID = :ID", Of);
    Change("UPDATE SALE_ITEM SET UNIT_SALE_PRICE = 10, DISCOUNT = 50 WHERE ID = :ID", Of);
    Change(R"(UPDATE SALE SET SALE_DATE = DATE '2001-03-05', DISCOUNT = 10, DISCOUNT_METHOD = 1
              WHERE ID = (SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID))",
           Of);
    EXPECT_EQ(Row(R"(SELECT SALE_ITEM_UNIT_SALE_PRICE, SALE_ITEM_SPR_UNIT_TOTAL_PRICE
                     FROM SP_SPR_KARTON_NA_STOKA_MAIN((SELECT ARTICLE_ID FROM SALE_ITEM WHERE ID = :ID),
                                                      DATE '2001-03-05', DATE '2001-03-05'))",
                  Of),
              "10,00 7,80");
}

TEST_F(StockReports, PutEachMovementUnderItsHeadingAndCloseAtTheCorrectedPrice)
{
    const int Lent = Receive(Tablets, 200, dkConsignment);
    Backdate(Lent, Today.addDays(-3));
    Sell(Lent, 20);
    Change("UPDATE SALE_ITEM SET DISCOUNT = 10, VAT = 20 WHERE DELIVERY_ITEM_ID = :ID", {{"ID", Lent}});
    Change("UPDATE SALE SET DISCOUNT_METHOD = 1 WHERE ID = (SELECT MAX(ID) FROM SALE)");
    TakeBack(Lent, 10);
    for (const auto& [Type, Quantity] :
         {std::pair(2, 6), {17, -7}, {3, -8}, {4, -9}, {5, -10}, {10, -12}, {9, 3}})
        Move(Type, Lent, Quantity);
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -2 WHERE INV_COR_ID = :ID", {{"ID", Move(1, Lent, 0)}});

    enum { Yes = 1, No };
    const auto Sheet = [&](const QString& Names, QVariantMap Choices = {}, const QString& Kind = {}) {
        for (const char* Choice : {"SaleIsTaxed", "SaleIsTicketPrinted", "DeliveryIsTaxed"})
            Choices[Choice] = Choices.value(Choice, 0);
        Choices["dpStartDate"] = Today;
        Choose(Answers, Choices);
        return Columns("Оборотна ведомост" + Kind, Names);
    };
    const QString Internal = " - Вътрешен оборот";
    EXPECT_EQ(Sheet("KOL_NACHALNO_SALDO PRODADENO_KOLICHESTWO KOL_KOREK_PROD_DEBIT KOL_INVENTARIZACII_DEBIT "
                    "KOL_INVENTARIZACII_KREDIT KOL_IZPISWANE_BRAK KOL_IZPISWANE_MOSTRI KOL_WRY6TANE_KONSIGN"),
              "20 2 1 0.6 0.7 0.8 0.9 1");
    const QString Corrections = "KOL_KOREKCIONNI_DEBIT KOL_KOREKCIONNI_KREDIT SUMA_KOREKCIONNI_KREDIT";
    EXPECT_EQ(Sheet(Corrections), "0.3 1.2 52");
    EXPECT_EQ(Sheet(Corrections + " KOL_WYTRE6NO_IZPISWANE KOL_WYTR_KOREK_DEBIT SUMA_WYTR_KOREK_KREDIT", {},
                    Internal),
              "0 0 40 1.2 0.3 0");
    EXPECT_EQ(
        Sheet("SUMA_NACHALNO_SALDO KRAJNO_SALDO_SUMA_BEZ_DDS SUMA_OT_PRODAVBITE SUMA_KOR_PR_DEBIT_BEZ_DDS"),
        "240 127.5 27 11.25");

    const QString Kinds = "KOL_NACHALNO_SALDO PRODADENO_KOLICHESTWO SUMA_OT_PRODAVBITE";
    EXPECT_EQ(Sheet(Kinds, {{"SaleIsTaxed", Yes}}), "0 2 27");
    EXPECT_EQ(Sheet(Kinds, {{"SaleIsTaxed", No}}), "");
    EXPECT_EQ(Sheet(Kinds, {{"DeliveryIsTaxed", Yes}}), "20 2 27");
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = (SELECT MAX(ID) FROM SALE)");
    EXPECT_EQ(Sheet(Kinds, {{"SaleIsTicketPrinted", No}}), "20 0 0");
    EXPECT_EQ(Sheet(Kinds, {{"SaleIsTicketPrinted", Yes}}, " - допълнителни данни"), "0 2 27");

    const int Transferred = Receive(Tablets, 30, dkConsignment);
    ComeFromAnotherStore(Transferred);
    EXPECT_EQ(Sheet("ZAKUPENO_KOLICHESTWO KOL_KOREKCIONNI_DEBIT"), "0 3.3");
    const QString Received = "ZAKUPENO_KOLICHESTWO KOL_WYTRE6NO_ZAPRIHODQWANE SUMA_WYTR_ZAPRIHODQWANE";
    EXPECT_EQ(Sheet(Received, {}, Internal), "0 3 36");
    const int Repricing = Move(1, Transferred, 0);
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -2 WHERE INV_COR_ID = :ID", {{"ID", Repricing}});
    EXPECT_EQ(Sheet(Received, {}, Internal), "0 3 36") << "at the price of its paper, as what is bought";
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = 0 WHERE INV_COR_ID = :ID", {{"ID", Repricing}});
    Change("UPDATE SUPPLIER SET BULSTAT = (SELECT BULSTAT FROM COMPANY_DATA) WHERE ID = :ID",
           {{"ID", Multiplying}});
    Receive(Tablets, 50, dkConsignment);
    EXPECT_EQ(Sheet("ZAKUPENO_KOLICHESTWO SUMA_KOREKCIONNI_KREDIT"), "5 52");
    EXPECT_EQ(Sheet("ZAKUPENO_KOLICHESTWO KOL_WYTRE6NO_ZAPRIHODQWANE SUMA_WYTR_KOREK_KREDIT", {}, Internal),
              "0 8 40");
}

TEST_F(StockReports, APastDayHasItsOwnLotsAndPrices)
{
    const int Emptied = Receive(Tablets, 20, dkConsignment, "б"),
              Repriced = Receive(Tablets, 80, dkConsignment, "В");
    Backdate(Emptied, Today.addDays(-2));
    Backdate(Repriced, Today.addDays(-1));
    Receive(Tablets, 50, dkConsignment, "А");
    const int Gone = Move(3, Emptied, -20);
    Change("UPDATE INV_COR SET DOCUMENT_DATE = :MIDNIGHT WHERE ID = :ID",
           {{"MIDNIGHT", Today}, {"ID", Gone}});
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -2 WHERE INV_COR_ID = :ID", {{"ID", Move(1, Repriced, 0)}});
    for (const auto& [ID, Time, Price] : {std::tuple(900, Today.startOfDay(), 14), {901, N18Now(), 13}}) {
        Change("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_DATE) VALUES (:ID, :TIME)",
               {{"ID", ID}, {"TIME", Time}});
        Change("INSERT INTO SALE_PRICE_COR_ITEM VALUES (:ID, :ID, :LOT, 80, :OLD, 15)",
               {{"ID", ID}, {"LOT", Repriced}, {"OLD", Price}});
    }

    enum { ByArticle = 0, ByParcel = 2, ByPacks = 4 };
    const auto At = [&](QDate Day, int Order) {
        Choose(Answers, {{"ToDate", Day}, {"cbSort", Order}});
        if (Day < Today)
            Answers.Click("Yes");
        return Columns("Стокова наличност", "PACKS SUMA_POKUPNI_CENI SALE_PRICE");
    };
    EXPECT_EQ(At(Today, ByArticle), "5 60 15 8 80 15");
    EXPECT_EQ(At(Today, ByPacks), "8 80 15 5 60 15");
    EXPECT_EQ(At(Today.addDays(-1), ByParcel), "2 24 15 8 96 14");
    EXPECT_EQ(At(Today.addDays(-2), ByPacks), "2 24 15");
    EXPECT_EQ(At(Today.addDays(-3), ByPacks), "");
}

TEST_F(StockReports, CountOneShelf)
{
    Change("INSERT INTO SHELF (ID, NAME) VALUES (900, 'Витрина')");
    const int Shown = Receive(Tablets, 20, dkConsignment);
    Receive(Tablets, 50, dkConsignment);
    Change("UPDATE DELIVERY_ITEM SET SHELF_ID = 900 WHERE ID = :ID", {{"ID", Shown}});
    const auto Packs = [&](const QString& Name, const QVariantMap& Choices) {
        Choose(Answers, Choices);
        return Columns(Name, "PACKS");
    };
    const QString Lots = "Стокова наличност", Articles = "Стокова наличност по стоки";
    EXPECT_EQ(Packs(Lots, {{"cbShelf", 900}}), "2");
    EXPECT_EQ(Packs(Articles, {{"cbShelf", 900}}), "");
    Change("UPDATE ARTICLE SET SHELF_ID = 900 WHERE ID = :ID", {{"ID", Tablets.ID()}});
    EXPECT_EQ(Packs(Articles, {{"cbShelf", 900}}), "7");
}

TEST_F(StockReports, KeepEachPriceForItsTimeWhenASupplierOrThePharmacyChangesIt)
{
    const auto MoveOn = [](QDate Day, int TypeID, int LotID, int Quantity) {
        const int ID = Move(TypeID, LotID, Quantity);
        Change("UPDATE INV_COR SET DOCUMENT_DATE = :ON_DAY WHERE ID = :ID", {{"ON_DAY", Day}, {"ID", ID}});
        return ID;
    };
    const int Lot = Receive(Tablets, 80, dkConsignment, "Ц");
    Backdate(Lot, Today.addDays(-3));
    MoveOn(Today.addDays(-2), 3, Lot, -10);
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = -2 WHERE INV_COR_ID = :ID",
           {{"ID", MoveOn(Today.addDays(-1), 1, Lot, 0)}});
    Change("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_DATE) VALUES (900, :ON_DAY)",
           {{"ON_DAY", Today.addDays(-1)}});
    Change("INSERT INTO SALE_PRICE_COR_ITEM VALUES (900, 900, :LOT, 80, 14, 15)", {{"LOT", Lot}});
    MoveOn(Today, 3, Lot, -70);

    EXPECT_EQ(
        Joined(
            QString(
                R"(SELECT CAST(BUY_PRICE AS INTEGER) || '/' || CAST(DELIVERY_ITEM_SALE_PRICE AS INTEGER) TEXT
                   FROM SP_SPR_KARTON_NA_STOKA_MAIN(%1, CURRENT_DATE - 9, CURRENT_DATE)
                   WHERE PARCEL_NO = 'Ц')")
                .arg(Tablets.ID())),
        "12/14 12/14 10/15 10/15");
    Choose(Answers, {{"dpStartDate", Today.addDays(-9)}});
    EXPECT_EQ(Columns("Статистика на инвентаризациите", "BUY_DELTA SALE_DELTA"), "-12 -14 -70 -105");
    Choose(Answers, {{"DeliveriesAfter", Today.addDays(-9)}});
    EXPECT_EQ(Columns("Стоки с нулева наличност", "BUY_PRICE"), "10");
}

TEST_F(StockReports, RoundWhatInventoriesFoundOnlyInTheSum)
{
    const int Lot = Receive(Tablets, 50, dkConsignment, "Ц");
    Change("UPDATE DELIVERY_ITEM SET BUY_PRICE = 12.04, SALE_PRICE = 15.04 WHERE ID = :ID", {{"ID", Lot}});
    for (const int Kind : {2, 2, 17, 17})
        Move(Kind, Lot, -1);
    const QVariantMap OfToday{{"dpStartDate", Today}};
    EXPECT_THAT(Report("Статистика на инвентаризациите", OfToday), HasSubstr("-0,4 -4,82 -6,02"));
    EXPECT_THAT(Report("Рекапитулация", OfToday), HasSubstr(" -4,82 "));
}

TEST_F(StockReports, PointAtWhatNeedsAttention)
{
    const QString Expiry = "Справка за изтекъл срок на годност",
                  Reserve = "Справка за минимален и максимален запас", SoldOut = "Стоки с нулева наличност";
    const QVariantMap Ever{{"DeliveriesAfter", Today.addYears(-2)}};
    EXPECT_THAT(Report(SoldOut, Ever), HasSubstr("Мигренелан"));
    const int Lent = Receive(Tablets, 50, dkConsignment, "КРАЙ");
    EXPECT_THAT(Report(SoldOut, Ever), Not(HasSubstr(Tablets.CYR_NAME().toStdString())));

    Change("UPDATE PARCEL SET EXPIRY_DATE = :LAST_DAY WHERE PARCEL_NO = 'КРАЙ'",
           {{"LAST_DAY", Today.addDays(Today.daysInMonth() - Today.day() + 10)}}); // a month is asked for
    EXPECT_THAT(Report(Expiry, {{"ExpiryDate", Today}}), AllOf(HasSubstr("изтекъл"), Not(HasSubstr("КРАЙ"))));
    EXPECT_THAT(Report(Expiry, {{"ExpiryDate", Today}, {"MinDays", 11}}),
                AllOf(HasSubstr("изтичащ"), HasSubstr("КРАЙ")));

    Sell(Lent, 20);
    TakeBack(Lent, 10);
    EXPECT_THAT(Report("Справка за свръхналичности според продажбите"), HasSubstr(" 4 1 3 48,00 36,00"));

    Change(R"(UPDATE ARTICLE A SET MIN_RESERVE = 6, MAX_RESERVE = 9,
                  MIN_RESERVE_MEASURE_ID = (SELECT ID FROM MEASURE WHERE ARTICLE_ID = A.ID AND FACTOR = 1)
              WHERE ID = :ID)",
           {{"ID", Tablets.ID()}});
    EXPECT_THAT(Report(Reserve), HasSubstr(" 4 6 9 2 5"));

    const QString First = "Стоки с първа доставка след дата";
    EXPECT_THAT(Report(First, {{"AfterDate", Today}}), Not(HasSubstr("Мигренелан")));
    EXPECT_THAT(Report(First, {{"AfterDate", Today.addYears(-2)}}), HasSubstr("Мигренелан"));
}

TEST_F(StockReports, ListPricesDenialsAndTheInternalTurnover)
{
    const QString Internal = "Справка вътрешен оборот";
    ComeFromAnotherStore(Receive(Tablets, 20));
    EXPECT_THAT(Report(Internal, {{"dpStartDate", Today}}), HasSubstr("Общо: 24,00 0,00"));
    Change("UPDATE SUPPLIER SET BULSTAT = (SELECT BULSTAT FROM COMPANY_DATA) WHERE ID = :ID",
           {{"ID", Multiplying}});
    Move(10, Receive(Tablets, 50), -20);
    EXPECT_THAT(Report(Internal, {{"dpStartDate", Today}}), HasSubstr(" 60,00 0,00"));
    EXPECT_THAT(Report(Internal, {{"dpStartDate", Today}, {"DocumentType", 2}}), HasSubstr("Общо: 0,00 "));
    Answers.Do([](TForm& Form) {
        EXPECT_FALSE(Find<QWidget>(Form, "OwnSupplier")->isEnabled()) << "issues are still chosen";
        Form.CloseWith(mrCancel);
    });
    EXPECT_THROW(Printed(Internal), EAbort);

    EXPECT_THAT(AfterTablets(Report("Ценоразпис"), 12), HasSubstr("15,00"));
    EXPECT_THAT(Report("Ценоразпис", {{"Store", 2}}),
                AllOf(HasSubstr("Доплаща"), Not(HasSubstr("Мигренелан"))));

    for (const int DaysAgo : {0, 0, 1})
        LogDenial(Tablets.ID(), dkFreeSale, N18Now().addDays(-DaysAgo));
    EXPECT_THAT(Report("Откази"), AllOf(HasSubstr(" 2 24,00"), Not(HasSubstr("Няма данни"))));
    EXPECT_THAT(Report("Откази", {{"cbSaleOrDeliveryType", 2}}), HasSubstr("Няма данни"));
}

TEST_F(StockReports, NumberTheDrugRegisterAnewEachYearAndEndItAtTheStock)
{
    const QDate NewYear(Today.year() - 2, 1, 1);
    const int Lot = Receive(Tablets, 100, dkConsignment);
    Backdate(Lot, NewYear.addDays(-1));
    Backdate(Receive(Tablets, 30, dkConsignment), NewYear);
    const int Latest = Receive(Tablets, 20, dkConsignment);
    Backdate(Latest, NewYear.addDays(5));
    Sell(Lot, 7);
    const QVariantMap OfTablets{{"edArticle", Tablets.ID()}, {"dpStartDate", Today}};
    Choose(Answers, OfTablets);
    Answers.Click("OK");
    EXPECT_THAT(Printed("Специален регистър"), HasSubstr(" 0 7 143"));
    EXPECT_TRUE(Told("не е опиат"));

    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Tablets.ID()}});
    const auto Register = [&](QDate From) {
        return Joined(QString(R"(SELECT OPERATION_NO || ':' || NACHALNO_SALDO TEXT
                                 FROM SP_SPR_SPECIALEN_REGISTYR(%1, %1, '%2', '%3', 1, 1))")
                          .arg(Tablets.ID())
                          .arg(From.toString(Qt::ISODate), NewYear.addDays(9).toString(Qt::ISODate)));
    };
    EXPECT_EQ(Register(NewYear.addDays(-1)), "0:0 1:100 1:130 2:150");
    EXPECT_EQ(Register(NewYear.addDays(1)), "0:130 2:150");
    EXPECT_THAT(Report("Специален регистър 2", OfTablets), HasSubstr(" 0 7 143"));

    const QString Turnover = "Отчет за упойващи и психотропни вещества";
    EXPECT_THAT(Report(Turnover, {{"dpStartDate", NewYear}, {"dpEndDate", NewYear.addMonths(3).addDays(-1)}}),
                AllOf(HasSubstr("1. тримесечие"), HasSubstr(" 10 5 0 0 0 0 0 0 0 15")));
    EXPECT_THAT(Report(Turnover, {{"DrugType", 1}}), Not(HasSubstr("Мигренелан")));
    ComeFromAnotherStore(Latest);
    EXPECT_THAT(Report(Turnover, {{"dpStartDate", NewYear}, {"dpEndDate", NewYear.addDays(9)}}),
                HasSubstr(" 10 3 2 0 0 0 0 0 0 15"));

    const int Returned = Move(1, Lot, -3), Wasted = Move(3, Lot, -2), Transferred = Move(10, Lot, -1);
    Change("INSERT INTO STORE_TRANSFER (ID, SRC_DOC_ID) VALUES (NEXT VALUE FOR STORE_TRANSFER_ID, :ID)",
           {{"ID", Transferred}});
    Change(
        "UPDATE INV_COR SET DELIVERY_ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :LOT) WHERE ID = :ID",
        {{"LOT", Lot}, {"ID", Returned}});
    for (const int ToNobody : {Wasted, Transferred})
        Change("UPDATE INV_COR SET CUSTOMER_ID = 1 WHERE ID = :ID", {{"ID", ToNobody}});
    EXPECT_EQ(Joined(QString(R"(SELECT COALESCE(SUPPLIER_OR_CUSTOMER_NAME, 'никой') TEXT
                                FROM SP_SPR_SPECIALEN_REGISTYR(%1, %1, '%2', '%2', 1, 1)
                                WHERE INV_COR_ID > 0)")
                         .arg(Tablets.ID())
                         .arg(Today.toString(Qt::ISODate))),
              "Медориста Дистрибуция никой никой");
}

TEST_F(StockReports, AnOperationKeepsTheNumberThatTheDrugRegisterHasShown)
{
    const QDate NewYear(Today.year() - 2, 1, 1);
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Tablets.ID()}});
    const auto Numbers = [&] {
        return Joined(
            QString("SELECT OPERATION_NO TEXT FROM SP_SPR_SPECIALEN_REGISTYR(%1, %1, '%2', '%3', 1, 1)")
                .arg(Tablets.ID())
                .arg(NewYear.toString(Qt::ISODate), NewYear.addDays(9).toString(Qt::ISODate)));
    };
    for (const int Days : {2, 4})
        Backdate(Receive(Tablets, 10), NewYear.addDays(Days));
    const auto NumbersInAllRegisters = [&] {
        return Joined(
            QString(R"(SELECT OPERATION_NO TEXT FROM SP_SPR_SPECIALEN_REGISTYR(1, 9999999, '%1', '%2', 1, 1)
                       WHERE ARTICLE_ID = %3)")
                .arg(NewYear.toString(Qt::ISODate), NewYear.addDays(9).toString(Qt::ISODate))
                .arg(Tablets.ID()));
    };
    EXPECT_EQ(Numbers(), "0 1 2");
    Report("Специален регистър 2", {{"dpStartDate", NewYear}, {"dpEndDate", NewYear.addDays(9)}});
    for (const int Days : {1, 3})
        Backdate(Receive(Tablets, 10), NewYear.addDays(Days));
    EXPECT_EQ(Numbers(), "0 3 1 4 2");
    EXPECT_EQ(NumbersInAllRegisters(), "0 3 1 4 2");

    const auto Turnover = [&] {
        return Joined(
            QString("SELECT ZAKUPENO_KOLICHESTWO TEXT FROM SP_SPR_OT4ET_UPOIWA6TI_PSIHOTR('%1', '%2', 0, 2) "
                    "WHERE ARTICLE_ID = %3")
                .arg(NewYear.toString(Qt::ISODate), NewYear.addDays(9).toString(Qt::ISODate))
                .arg(Tablets.ID()));
    };
    const std::string Bought = Turnover();
    EXPECT_NE(Bought, "");
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 0 WHERE ID = :ID",
           {{"ID", Tablets.ID()}}); // it is no longer a controlled drug
    EXPECT_EQ(NumbersInAllRegisters(), "0 1 2");
    EXPECT_EQ(Turnover(), Bought);
}

TEST_F(StockReports, ListTheSpecialFormsOfDrugs)
{
    const int Lot = Receive(Tablets, 100);
    Sell(Lot, 15);
    Change("UPDATE DELIVERY SET SPECIAL_FORM_NO = 'Ф77' WHERE ID = (SELECT MAX(ID) FROM DELIVERY)");
    EXPECT_THAT(Report("Опис на специалните формуляри", {{"dpStartDate", Today}}),
                AllOf(HasSubstr("Ф77"), HasSubstr("формуляри: 1")));
    ComeFromAnotherStore(Lot);
    EXPECT_THAT(Report("Опис на специалните формуляри", {{"dpStartDate", Today}}), Not(HasSubstr("Ф77")));

    Change(
        R"(UPDATE OR INSERT INTO DRUG_SALE (ID, DRUG_TYPE_ID, SALE_DOC_NO, PRESCRIPTION_DATE, DOCTOR_ID, FORM_NO)
           VALUES ((SELECT MAX(ID) FROM SALE), 2, 900, :ISSUED, (SELECT MAX(ID) FROM DOCTOR), 'Ж55'))",
        {{"ISSUED", Today}});
    const QString List = "Списък на рецептите за опиати";
    const QString Copies = "Опис втори екземпляри от специалните рецептурни бланки";
    EXPECT_THAT(Report(List, {{"DrugType", 1}}), Not(HasSubstr("Ж55")));
    EXPECT_THAT(Report(List, {{"DrugType", 2}, {"cbSaleType", 2}}), Not(HasSubstr("Ж55")));
    EXPECT_THAT(Report(List, {{"DrugType", 2}, {"cbSaleType", 1}}), HasSubstr("Ж55"));
    EXPECT_THAT(Report(Copies), AllOf(HasSubstr("Ж55"), HasSubstr("(1,50")));

    Change("UPDATE N18_SALE SET IS_STORNED = 'T' WHERE ID = (SELECT MAX(ID) FROM SALE)");
    EXPECT_THAT(Report(List), Not(HasSubstr("Ж55")));
    TakeBack(Lot, 5);
    EXPECT_THAT(Report(List), HasSubstr("Ж55")) << "the patient has kept a part";
    EXPECT_THAT(Report(Copies), HasSubstr("(1 "));

    Change("UPDATE PRESCRIPTION SET PRESCRIPTION_TYPE_ID = 5, FORM_NO = 'З66' ORDER BY ID ROWS 1");
    const auto OfFund = [](int DrugType) {
        return QVariantMap{{"dpStartDate", QDate(2001, 1, 1)}, {"DrugType", DrugType}, {"cbSaleType", 2}};
    };
    for (const QString& Name : {List, Copies}) {
        EXPECT_THAT(Report(Name, OfFund(1)), HasSubstr("З66"));
        EXPECT_THAT(Report(Name, OfFund(2)), Not(HasSubstr("З66")));
    }
}
