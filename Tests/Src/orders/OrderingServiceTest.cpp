#include "Tests/Peers/orders/OrderingService.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/orders/distributor/DistributorChannel.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/services/DeliveryNoteText.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/orders/services/ServiceChannel.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"

#include <QTemporaryDir>
#include <QTest>

namespace {

using EDialect = TOrderingService::EDialect;

constexpr int SupplierOf[] = {2, 3, 4}; // by the service's dialect

// A pharmacy that orders from the service of one supplier.
struct TCounter {
    TCounter(EDialect Dialect) : Service(Dialect)
    {
        const int SupplierID = SupplierOf[static_cast<int>(Dialect)];
        TWSOrderSettings Settings;
        Settings.LoadForSupplier(SupplierID);
        Settings.SetServerURL1(Service.Address());
        Settings.SetUserName(Service.User);
        Settings.SetPwd(Service.Password);
        Settings.SetCustomerCode(Service.Customer);
        Settings.SetIsActiveForOrders(true);
        Settings.Save();
        Channel.emplace(SupplierID);
        Order.SupplierID = SupplierID;
    }
    ~TCounter() { EXPECT_EQ(Service.Complaints(), QStringList()); }

    void Add(const QString& Code, int Ordered)
    {
        TOrderLine& Line = Order.Lines().Add();
        Line.Offer.Code = Code;
        Line.Ordered = Ordered;
    }

    TOrderingService Service;
    std::optional<TServiceChannel> Channel;
    TInternetOrder Order;
};

class ServiceOrders : public TOpenPharmacyTest {
    const TOrdersFolder Alone; // it keeps the orders sent today
};

} // namespace

TEST_F(ServiceOrders, SpeakEachSuppliersDialect)
{
    for (const EDialect Dialect : {EDialect::Distributor, EDialect::Resource, EDialect::Plain}) {
        TCounter Counter(Dialect);
        const TWSOrderSettings& Settings = Counter.Channel->Settings();
        EXPECT_EQ(There(QString("SELECT PWD FROM WS_ORDER_SETTINGS WHERE SUPPLIER_ID = %1")
                            .arg(Settings.SupplierID()))
                      .toString()
                      .contains(Settings.Pwd()),
                  false);
        const TOrderingServiceClient Client(Settings, DialectOf(Settings.SupplierID()));
        EXPECT_EQ(Client.Prices().Root()->ChildNodes().size(), Counter.Service.Goods.size());

        const auto Tours = Counter.Channel->Tours(Counter.Order);
        EXPECT_EQ(Tours.size(), Counter.Service.Tours.size());
        if (!Tours.empty()) {
            Counter.Order.TourID = Tours.back().ID;
            Counter.Order.Delivery = Tours.back().Delivery;
        }
        Counter.Add("100001", 3);
        Counter.Add("", 1);      // the supplier doesn't know this code
        TInternetOrder Question; // asks for the price, before a tour is chosen
        Question.SupplierID = Counter.Order.SupplierID;
        Question.IsProforma = true;
        Question.Lines().Add().Offer.Code = "100001";
        EXPECT_NE(Counter.Channel->Send(Question).Document[0], "");
        EXPECT_EQ(Counter.Service.Orders().size(), 0);
        const TOrderAnswer Answer = Counter.Channel->Send(Counter.Order);
        EXPECT_TRUE(Answer.Document[0].contains(Answer.Number));
        ASSERT_EQ(Counter.Service.Orders().size(), 1);
        EXPECT_EQ(Counter.Service.Orders().firstKey().toInt(), Counter.Order.StoredID);
        EXPECT_EQ(Counter.Service.Orders().first().Goods, (QMap<QString, int>{{"100001", 3}}));
        EXPECT_EQ(
            There(
                QString("SELECT SUPPLIER_ORDER_ID FROM WS_ORDER WHERE ID = %1").arg(Counter.Order.StoredID)),
            Answer.Number);
        const auto Today = Counter.Channel->OrderedToday(Counter.Order);
        ASSERT_EQ(Today.size(), 1U);
        EXPECT_EQ(Today[0].Ordered, 3);
    }
}

TEST_F(ServiceOrders, KeepWhatTwoPeopleSetOfOneService)
{
    TWSOrderSettings Here, Elsewhere, Late;
    for (TWSOrderSettings* Open : {&Here, &Elsewhere, &Late})
        Open->LoadForSupplier(SupplierOf[0]);
    Elsewhere.SetPwd("нова");
    Elsewhere.Save();
    Here.SetStoreCode("7");
    Here.Save();
    EXPECT_EQ(std::pair(Here.Pwd(), Here.StoreCode()), std::pair(QString("нова"), QString("7")));
    Late.SetPwd("друга");
    EXPECT_REFUSAL(Late.Save(), "Друго работно място междувременно промени");
}

TEST_F(ServiceOrders, KeepTheirNumberUntilTheyAreAnswered)
{
    AppOptions->SetTCPClientArticleOrvelReadTimeOut(1500);
    size_t Earlier = 0;
    for (const auto Fault : {TOrderingService::EFault::SilentAfter, TOrderingService::EFault::HalfReply,
                             TOrderingService::EFault::HtmlPage}) {
        TCounter Counter(EDialect::Plain);
        Counter.Add("100001", 3);
        Counter.Service.Fail(Fault, 1);
        EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENoAnswer);
        const int Number = Counter.Order.StoredID;
        EXPECT_EQ(Counter.Channel->OrderedToday(Counter.Order).size(), Earlier++);
        Answers.Click("Yes");
        Counter.Channel->Send(Counter.Order);
        EXPECT_EQ(Counter.Order.StoredID, Number);
        ASSERT_EQ(Counter.Service.Orders().size(), 1);
        EXPECT_EQ(Counter.Service.Orders().first().Times, 2);
    }
}

// An order that surely wasn't taken is sent as it is now. One that may have been taken is sent again exactly
// as it was.
TEST_F(ServiceOrders, AreTakenOnceWhateverBecameOfTheFirstTry)
{
    AppOptions->SetTCPClientArticleOrvelReadTimeOut(1500);
    struct TCase {
        const char* What;
        std::function<void(TCounter& Counter, bool IsWrong)> Break;
        bool MayHaveCome;
    };
    const auto Mend = [](TCounter& Counter, const QString& User, const QString& Address) {
        TWSOrderSettings Settings;
        Settings.LoadForSupplier(Counter.Order.SupplierID);
        Settings.SetUserName(User);
        Settings.SetServerURL1(Address);
        Settings.Save();
    };
    for (const TCase& Case : std::initializer_list<TCase>{
             {"refused",
              [&](TCounter&Counter, bool IsWrong) {
                  Mend(Counter, IsWrong ? "друг" : Counter.Service.User, Counter.Service.Address());
              },
              false},
             {"not reached",
              [&](TCounter&Counter, bool IsWrong) {
                  Mend(Counter, Counter.Service.User,
                       IsWrong ? "http://127.0.0.1:1" : Counter.Service.Address());
              },
              false},
             {"answer lost",
              [&](TCounter&Counter, bool IsWrong) {
                  Counter.Service.Fail(TOrderingService::EFault::SilentAfter, IsWrong);
              },
              true},
         }) {
        SCOPED_TRACE(Case.What);
        TCounter Counter(EDialect::Plain);
        Counter.Add("100001", 50);
        Case.Break(Counter, true);
        if (Case.MayHaveCome)
            EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENoAnswer);
        else
            EXPECT_THROW(Counter.Channel->Send(Counter.Order), ERefused);
        EXPECT_EQ(Counter.Order.UnderWay.isEmpty(), !Case.MayHaveCome);
        EXPECT_EQ(FindUnconfirmed(Counter.Order.SupplierID) > 0, Case.MayHaveCome);
        Case.Break(Counter, false);
        if (Case.MayHaveCome) { // a refusal now doesn't mean that the first try failed
            Mend(Counter, "друг", Counter.Service.Address());
            Answers.Click("Yes");
            EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENoAnswer);
            EXPECT_GT(FindUnconfirmed(Counter.Order.SupplierID), 0);
            Mend(Counter, Counter.Service.User, Counter.Service.Address());
            Answers.Click("Yes");
        } else {
            Counter.Order.Lines()[0].Ordered = 5;
        }
        Counter.Channel->Send(Counter.Order);
        ASSERT_EQ(Counter.Service.Orders().size(), 1);
        EXPECT_EQ(Counter.Service.Orders().first().Goods["100001"], Case.MayHaveCome ? 50 : 5);
    }
}

TEST_F(ServiceOrders, ArentSentWhereThatCannotBeNoted)
{
    TCounter Counter(EDialect::Plain);
    Counter.Add("100001", 50);
    Counter.Order.Keep = [] { throw EError("Дискът е пълен."); };
    EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENotDone);
    EXPECT_EQ(FindUnconfirmed(Counter.Order.SupplierID), 0);
    Counter.Order.Keep = {};
    Counter.Order.Lines()[0].Ordered = 5;
    Counter.Channel->Send(Counter.Order);
    ASSERT_EQ(Counter.Service.Orders().size(), 1);
    EXPECT_EQ(Counter.Service.Orders().first().Goods["100001"], 5);
}

// The program may end before the answer comes. It has noted that the order is under way. Lines that were
// added since are sent as another order.
TEST_F(ServiceOrders, AreKnownToBeUnderWay)
{
    AppOptions->SetTCPClientArticleOrvelReadTimeOut(1500);
    TCounter Counter(EDialect::Distributor);
    const QTemporaryDir Folder;
    const QString Kept = Folder.filePath("kept.dat");
    Counter.Order.Keep = [&] { KeepOrder(Counter.Order, Kept); };
    Counter.Order.TourID = Counter.Service.Tours.back().ID;
    Counter.Order.Delivery = Counter.Service.Tours.back().Delivery;
    Counter.Add("100001", 3);
    bool WasKept = false;
    Counter.Service.OnOrder = [&] { WasKept = QFile::exists(Kept); };
    Counter.Service.Fail(TOrderingService::EFault::SilentAfter, 1);
    EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENoAnswer);
    const int First = Counter.Order.StoredID;
    EXPECT_TRUE(WasKept);
    TInternetOrder Left;
    ReadKeptOrder(Kept, Left);
    EXPECT_EQ(Left.UnderWay.toInt(), First);
    EXPECT_EQ(FindUnconfirmed(Counter.Order.SupplierID), First);

    Counter.Order.Lines()[0].Ordered = 5;
    Counter.Add("100003", 1);
    Answers.Click("Yes");
    EXPECT_THROW(Counter.Channel->Send(Counter.Order), ERefused);
    EXPECT_EQ(Counter.Service.Orders().size(), 1);
    EXPECT_EQ(FindUnconfirmed(Counter.Order.SupplierID), 0);
    Counter.Channel->Send(Counter.Order);
    EXPECT_EQ(Counter.Service.Orders().value(QString::number(First)).Goods,
              (QMap<QString, int>{{"100001", 3}}));
    EXPECT_EQ(Counter.Service.Orders().value(QString::number(Counter.Order.StoredID)).Goods,
              (QMap<QString, int>{{"100001", 2}, {"100003", 1}}));
}

TEST_F(ServiceOrders, WaitWithTheCodesOfTheirSupplier)
{
    TCounter Counter(EDialect::Plain);
    const QStringList Codes{"100001", "0100001", "AB-7"};
    for (const QString& Code : Codes)
        Counter.Add(Code, 1);
    const QTemporaryDir Folder;
    KeepOrder(Counter.Order, Folder.filePath("kept.dat"));
    TInternetOrder Resumed;
    ReadKeptOrder(Folder.filePath("kept.dat"), Resumed);
    QStringList Read;
    for (const TOrderLine& Line : Resumed.Lines())
        Read += Line.Offer.Code;
    EXPECT_EQ(Read, Codes);
}

// When a supplier has got an order for an article today, the user is asked before another one gets it, too.
TEST_F(ServiceOrders, RememberWhatOtherSuppliersGot)
{
    TCounter One(EDialect::Plain);
    One.Add("100001", 3);
    One.Order.Lines()[0].Article.ID = 1;
    One.Channel->Send(One.Order);
    TInternetOrder Next;
    Next.SupplierID = SupplierOf[0];
    TOrderLine& Line = Next.Lines().Add();
    Line.Article.ID = 1;
    Line.Offer.Code = "100 777";
    TServiceChannel Service(Next.SupplierID);
    TDistributorChannel Server;
    for (TOrderChannel* Channel : std::initializer_list<TOrderChannel*>{&Service, &Server}) {
        const auto Today = Channel->OrderedToday(Next);
        ASSERT_EQ(Today.size(), 1U);
        EXPECT_EQ(Today[0].Code, "100 777");
        EXPECT_EQ(Today[0].Ordered, 3);
        EXPECT_EQ(Today[0].Supplier, There("SELECT NAME FROM SUPPLIER WHERE ID = 4").toString());
    }
}

// After the day's last tour, an order is sent without one.
TEST_F(ServiceOrders, ChooseAmongToursThatTheyCanCatch)
{
    TCounter Counter(EDialect::Distributor);
    const QDateTime Evening(QDate::currentDate(), QTime(23, 0));
    Counter.Service.Tours = {{"GONE", Evening.addDays(-1), Evening}};
    Answers.Click("acSendOrder");
    ASSERT_TRUE(ChooseServiceDelivery(Counter.Order, *Counter.Channel));
    EXPECT_EQ(Counter.Order.TourID, "0");
    EXPECT_EQ(Counter.Order.Delivery->date(), Evening.date());
    Counter.Service.Tours.push_back({"LAST", Evening.addDays(1), Evening});
    Answers.Do([](TForm& Tours) {
        for (int Stop = 0; Stop < 3; ++Stop) // the day, the tours and the button
            QTest::keyClick(Tours.focusWidget(), Qt::Key_Return);
    });
    ASSERT_TRUE(ChooseServiceDelivery(Counter.Order, *Counter.Channel));
    EXPECT_EQ(Counter.Order.TourID, "LAST");
}

TEST_F(ServiceOrders, TellWhyTheyAreRefused)
{
    TCounter Counter(EDialect::Plain);
    Counter.Add("100099", 1); // a controlled drug, which the service refuses
    EXPECT_THROW(Counter.Channel->Send(Counter.Order), ERefused);
    EXPECT_EQ(Counter.Order.UnderWay, "");
    EXPECT_EQ(FindUnconfirmed(Counter.Order.SupplierID), 0);
    Counter.Order.SpecialFormNo = "77 \"А\" & Б";
    Counter.Channel->Send(Counter.Order);
    EXPECT_EQ(Counter.Service.Orders().first().FormNo, Counter.Order.SpecialFormNo);
}

TEST_F(ServiceOrders, ComeBackAsDeliveriesThatTheProgramReads)
{
    TCounter Counter(EDialect::Plain);
    Counter.Add("100030", 5);
    Counter.Order.Params.Store = dkNZOK;
    Counter.Channel->Send(Counter.Order);
    const TOrderingServiceClient Client(Counter.Channel->Settings(), EServiceDialect::Plain);
    const auto Notes = Client.DeliveryNotes(QDate::currentDate(), QDate::currentDate());
    ASSERT_EQ(Notes.size(), 1U);
    EXPECT_TRUE(AttachDeliveryNote(Counter.Order.SupplierID, Notes[0]));
    EXPECT_FALSE(AttachDeliveryNote(Counter.Order.SupplierID, Notes[0])); // the order has that invoice
    TDeliveryNote Rest = Notes[0];                                        // the order came in parts
    Rest.InvoiceNo = "2000";
    EXPECT_TRUE(AttachDeliveryNote(Counter.Order.SupplierID, Rest));
    EXPECT_FALSE(AttachDeliveryNote(Counter.Order.SupplierID, Rest));
    const QStringList Fields = ReadDeliveryLines(Counter.Order.StoredID).value(0).split('\t');
    ASSERT_EQ(Fields.size(), 10);
    EXPECT_EQ(Fields[0], "         100030K");
    EXPECT_EQ(Fields[2].trimmed(), "5");
    EXPECT_EQ(Fields[5], "7.85700");
    EXPECT_EQ(Fields[7], "B&<1>/100030");

    Counter.Service.Fail(TOrderingService::EFault::OddPrice, 1);
    const auto Odd = Client.DeliveryNotes(QDate::currentDate(), QDate::currentDate());
    EXPECT_TRUE(ToDeliveryLines(Odd[0])[0].split('\t')[5].startsWith("about ")); // nor is it free
}

// An answer that isn't a complete confirmation doesn't count.
TEST_F(ServiceOrders, AreSentOnlyWhenTheyAreConfirmed)
{
    TCounter Counter(EDialect::Plain);
    Counter.Add("100001", 3);
    Counter.Service.Fail(TOrderingService::EFault::EmptyHead, 1);
    EXPECT_THROW(Counter.Channel->Send(Counter.Order), ENoAnswer);
}

TEST(DeliveryNoteText, KeepsToItsWidths)
{
    TDeliveryNote Note;
    TDeliveryNoteLine Line;
    Line.Code = "12345";
    Line.Name = QString(70, 'x');
    Line.Quantity = "12.000";
    Line.Price = "3.5";
    Line.InvoicedPrice = "1,234.50";
    Line.Batch = " AB12\n";
    Line.ExpiryDay = "20251131"; // a day that doesn't exist
    Note.Lines = {Line};
    const QStringList Fields = ToDeliveryLines(Note)[0].split('\t');
    EXPECT_EQ(Fields[0], QString(10, ' ') + "12345S");
    EXPECT_EQ(Fields[1].size(), 64);
    EXPECT_EQ(Fields[2], QString(10, ' ') + "12");
    EXPECT_EQ(Fields[4], "3.50");
    EXPECT_EQ(Fields[5], "1,234.50"); // left as it came, for the import to judge
    EXPECT_EQ(Fields[6], "20251131");
    EXPECT_EQ(Fields[7], "AB12");
}
