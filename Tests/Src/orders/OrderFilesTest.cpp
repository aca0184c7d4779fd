#include "Platform/files/Files.h"
#include "Src/orders/distributor/DistributorChannel.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/DistributorServer.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/orders/files/SupplierFiles.h"
#include "Src/orders/internet/DistributorOrder.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/SettingsFolder.h"
#include "Tests/Support/Windows.h"

namespace {

constexpr int Distributor = 2, WithService = 4;

using TQuantities = QMap<QString, int>; // by the supplier's codes

TQuantities QuantitiesOf(const TInternetOrderForm& Form)
{
    TQuantities Ordered;
    for (const TOrderLine& Line : Form.Lines())
        Ordered.insert(Line.Offer.Code, Line.Ordered);
    return Ordered;
}

std::unique_ptr<TInternetOrderForm> OpenForm(int SupplierID, bool ByService)
{
    auto Form = ByService ? NewServiceOrder(SupplierID)
                          : std::make_unique<TInternetOrderForm>(DistributorRules("AutomaticOrderForm", {}),
                                                                 std::make_unique<TDistributorChannel>());
    Form->OpenEmpty(dkFreeSale);
    return Form;
}

// Ten articles whose names are difficult for some files.
class OrderFiles : public TOpenPharmacyTest {
protected:
    OrderFiles()
    {
        const QString Name = "Мед & <Ко> \"А\"";
        Change("UPDATE ARTICLE SET CYR_NAME = :NAME WHERE ID = 5", {{"NAME", Name}});
        Change("UPDATE ARTICLE_ORVEL SET NAME = :NAME WHERE ID = 100005", {{"NAME", Name}});
        Change("UPDATE SUPPLIER_ARTICLE SET NAME = :NAME WHERE SUPPLIER_ARTICLE_ID = 'L-5'",
               {{"NAME", Name}});
        for (int ID = 3; ID < 13; ++ID)
            Wanted.push_back({.ArticleID = ID, .Quantity = 2 * ID});
    }

    std::unique_ptr<TInternetOrderForm> OpenFilled(int SupplierID, bool ByService)
    {
        auto Form = OpenForm(SupplierID, ByService);
        EXPECT_EQ(Form->Add(Wanted, ERepeated::Refuse), QStringList());
        return Form;
    }

    std::vector<TWanted> Wanted;
    const TSettingsFolder Remembered;
    const TOrdersFolder Alone;
    const QTemporaryDir Folder;
};

TEST_F(OrderFiles, OfOneWindowAreReadByTheOthersOfTheSupplier)
{
    struct {
        int SupplierID;
        bool FromService, ToService;
        const char* FileName;
    } Cases[] = {{Distributor, false, true, "a.ordf"},
                 {Distributor, true, false, "b.ordf"},
                 {WithService, true, true, "c.wsordf"}};
    for (const auto& Case : Cases) {
        const auto Writer = OpenFilled(Case.SupplierID, Case.FromService);
        const QString FileName = Folder.filePath(Case.FileName);
        Answers.Choose({FileName});
        Answers.Click("OK");
        RunAction(*Writer, "acSaveToFile");
        const auto Reader = OpenForm(Case.SupplierID, Case.ToService);
        Answers.Choose({FileName});
        RunAction(*Reader, "acLoadFromFile");
        EXPECT_EQ(Reader->Lines().Count(), 10);
        EXPECT_EQ(QuantitiesOf(*Reader), QuantitiesOf(*Writer)) << Case.FileName;
    }
    EXPECT_EQ(Remembered.Told.join('\n'), "");
}

// The file's name doesn't tell the store. The program that starts this one with the file does.
TEST_F(OrderFiles, OfAnotherProgramAreForEitherStore)
{
    const QString FileName = Folder.filePath("QUARNEL_27122026090500.XML");
    WriteDataPacket(FileName, {.Store = dkNZOK, .Lines = {{.Code = "100035", .Quantity = 4}}}, false);
    for (const TDeliveryKind Store : {dkNZOK, dkFreeSale}) {
        TInternetOrderForm Form(DistributorRules("AutomaticOrderForm", {}),
                                std::make_unique<TDistributorChannel>());
        EXPECT_TRUE(Form.OpenFile(FileName, Store));
        EXPECT_EQ(QuantitiesOf(Form), (TQuantities{{"100035", 4}}));
    }
}

TEST_F(OrderFiles, ForSuppliersAreReadBack)
{
    const auto Order = OpenFilled(WithService, true);
    TSupplierShare Share;
    Share.SupplierID = WithService;
    Share.SupplierName = "А & Б";
    for (const TOrderLine& Line : Order->Lines())
        Share.Lines.push_back(&Line);
    for (const ESupplierFile Kind : {ESupplierFile::Document, ESupplierFile::EDI}) {
        const QString FileName = Folder.filePath(SupplierFileName(Kind, Share));
        WriteSupplierFile(Kind, Share, FileName);
        const QByteArray Text = ReadFile(FileName).replace("<ILN>4</ILN>", "<ILN>99</ILN>");
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Text); });
        const auto Reader = OpenForm(WithService, true);
        Answers.Choose({FileName});
        RunAction(*Reader, "acLoadFromFile");
        EXPECT_EQ(QuantitiesOf(*Reader), QuantitiesOf(*Order)) << FileName.toStdString();
    }

    const auto Sent = OpenFilled(Distributor, false);
    const QString Name = NewOrderFileName(dkFreeSale);
    WriteOrdersText(Name, OrderRecords(Sent->Order(), ReadDistributorAccess().Pharmacy));
    const auto Reader = OpenForm(Distributor, false);
    Answers.Choose({OrderFilePath(Name)});
    RunAction(*Reader, "acLibFileImport");
    EXPECT_EQ(QuantitiesOf(*Reader), QuantitiesOf(*Sent));
    EXPECT_EQ(Remembered.Told.join('\n'), "");
}

} // namespace
