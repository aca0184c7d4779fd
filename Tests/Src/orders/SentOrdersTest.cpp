#include "Src/orders/sent/SentOrders.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/Orders.h"
#include "Src/orders/sent/InternetOrdersForm.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDir>
#include <QPlainTextEdit>
#include <QRadioButton>
#include <QTemporaryDir>

namespace {

class SentOrders : public TOpenPharmacyTest {
protected:
    static void File(const QString& Name, const QByteArray& Text, int DaysAgo = 0)
    {
        WriteFile(OrderFilePath(Name), [&](QIODevice& Target) { WriteAll(Target, Text); });
        QFile Written(OrderFilePath(Name));
        Written.open(QFile::ReadWrite);
        Written.setFileTime(QDateTime::currentDateTime().addDays(-DaysAgo),
                            QFileDevice::FileModificationTime);
    }

    const TOrdersFolder Folder;
};

QString NamesOf(const std::vector<TSentOrder>& Orders)
{
    QStringList Names;
    for (const TSentOrder& Order : Orders)
        Names += Order.Name.first(2);
    return Names.join(' ');
}

} // namespace

TEST_F(SentOrders, AreListedByDayAndStore)
{
    File("a-K1.lib", "");
    File("b-S1.lib", "");
    File("c-S2.lib", "", 1);
    File("d-SP3.lib", "");
    File("b-S1_STATUS.TXT", ToWin1251(u"Приета\r\nв 10:30\r\n"));
    File("b-S1_OTKAZI.TXT", "x");
    const QDate Today = QDate::currentDate();
    EXPECT_EQ(NamesOf(ListSentOrders(Today, Today, 0)), "a- b-");
    EXPECT_EQ(NamesOf(ListSentOrders(Today.addDays(-1), Today, 1)), "b- c-");
    EXPECT_EQ(NamesOf(ListSentOrders(Today.addDays(-1), Today, 2)), "a-");
    const TSentOrder Order = ListSentOrders(Today, Today, 1)[0];
    EXPECT_EQ(Order.Status, "Приета в 10:30");
    EXPECT_TRUE(Order.HasRefusals);
    EXPECT_EQ(DeleteSentOrder("b-S1.lib"), QStringList());
    EXPECT_EQ(QDir(TAppOptions::OrdersFolder()).entryList({"b-*"}), QStringList());
}

TEST_F(SentOrders, ShowWhatWasRefusedInEitherAlphabet)
{
    const QString Text = "Тервадол 500 мг\t3 оп. - изчерпан";
    EXPECT_EQ(DecodeRefusals(ToMik(Text)), Text);
    EXPECT_EQ(DecodeRefusals(ToWin1251(Text)), Text);

    File("a-S1.lib", ToWin1251(u"001\tАптека\r\n011\t100007\tCF141\tТервадол\t3\t\t\t\r\n"));
    File("a-S1_OTKAZI.TXT", ToMik(Text));
    const std::unique_ptr<TForm> List(NewSentOrdersForm());
    Answers.Do([&](TForm& Form) {
        const TDataSet& Lines = *Find<TGrid>(Form, "dgrAutoOrderFileData")->DataSet();
        EXPECT_EQ(Lines.Value(0, "ARTICLE_CYR_NAME").toString(), "Тервадол");
        EXPECT_EQ(Lines.Value(0, "QUANTITY").toInt(), 3);
        EXPECT_EQ(Find<QPlainTextEdit>(Form, "memDenials")->toPlainText(), Text);
        Form.close();
    });
    Find<TAction>(*List, "acPreview")->Execute();
}

TEST_F(SentOrders, BeginWithAChoiceThatIsHandedOn)
{
    Change("UPDATE WS_ORDER_SETTINGS SET IS_ACTIVE_FOR_ORDERS = 'F' WHERE SUPPLIER_ID <> 3");
    const auto Choose = [] {
        TAutomaticOrdersSelectForm Form;
        EXPECT_EQ(Form.ShowModal(), mrOk);
        return Form.Choice();
    };
    Answers.Do([](TForm& Form) {
        Find<QCheckBox>(Form, "chkAutoDenial")->setChecked(false);
        Find<TAction>(Form, "acOk")->Execute();
    });
    const TInternetOrderChoice Chosen = Choose();
    EXPECT_EQ(Chosen.SupplierID, 0);
    EXPECT_FALSE(Chosen.ChecksRefusals);

    Answers.Do([](TForm& Form) {
        Find<QComboBox>(Form, "cbSupplier")->setCurrentIndex(1);
        EXPECT_EQ(Form.findChildren<QRadioButton*>().size(), 1); // this supplier has no older orders
        Find<TAction>(Form, "acOk")->Execute();
    });
    EXPECT_EQ(Choose().SupplierID, 3);
}

TEST(OrderRefusals, LieBesideTheFileOfAnotherProgram)
{
    const QTemporaryDir Folder, Received;
    const QString Refusals = Received.filePath("a_OTKAZI.TXT");
    const QByteArray AsReceived = ToMik(QString("Тервадол\r\n"));
    WriteFile(Refusals, [&](QIODevice& File) { WriteAll(File, AsReceived); });
    WriteRefusalsBeside(Folder.filePath("O_7.xml"), Refusals);
    WriteRefusalsBeside(Folder.filePath("7.xml"), Refusals);
    WriteRefusalsBeside(Folder.filePath("O_8.xml"), {});
    EXPECT_EQ(QDir(Folder.path()).entryList(QDir::Files), QStringList{"R_7.xml"});
    EXPECT_EQ(ReadFile(Folder.filePath("R_7.xml")), AsReceived);
}
