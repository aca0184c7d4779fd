#include "Src/core/CatalogueRefresh.h"
#include "Tests/Support/Pharmacy.h"

#include <QTest>

namespace {

class CatalogueRefresh : public TPharmacyTest {
protected:
    CatalogueRefresh()
    {
        QObject::connect(&Module.Events, &TDatabaseEvents::Happened,
                         [this](const QString& Name, int Count) { Heard += QStringList(Count, Name); });
        DownloadDistributorCatalogue = [this] {
            ++Downloads;
            EXPECT_FALSE(LockHolder(lkChainGoods).isEmpty());
            if (Downloads == 2)
                throw EError("Сървърът не отговаря.");
        };
        ImportDistributorCatalogue = [](const TCatalogueProgress& Progress) {
            Progress("Стоки", 3, 2);
            ExecSQL("UPDATE ARTICLE_GROUP SET NAME = 'нова' WHERE ID = 1");
        };
    }
    ~CatalogueRefresh() override
    {
        DownloadDistributorCatalogue = {};
        ImportDistributorCatalogue = {};
    }

    static QString Failure()
    {
        try {
            RefreshDistributorCatalogue();
            return {};
        } catch (const EError& Error) {
            return Error.Message();
        }
    }

    int Downloads = 0;
    QStringList Heard;
};

} // namespace

TEST_F(CatalogueRefresh, IsAnnouncedAndEndsHoweverItGoes)
{
    EXPECT_EQ(Failure(), "");
    EXPECT_EQ(There("SELECT NAME FROM ARTICLE_GROUP WHERE ID = 1"), "нова");
    EXPECT_EQ(Failure(), "Грешка при сваляне на номенклатурата!\r\nСървърът не отговаря.");
    EXPECT_TRUE(QTest::qWaitFor([this] { return Heard.count("VERMAK_END") == 2; }));
    EXPECT_EQ(Heard.count("VERMAK_START"), 2);
    EXPECT_EQ(LockHolder(lkChainGoods), "");
}

TEST_F(CatalogueRefresh, RunsOnOneWorkstation)
{
    TDatabase Other;
    Other.Connect(Pharmacy.Path());
    TTransaction Transaction(Other);
    CallProcedure(Transaction, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkChainGoods}});
    Transaction.Commit();
    EXPECT_TRUE(Failure().contains("от друг компютър"));
    Other.Disconnect();
    EXPECT_EQ(Failure(), "") << "a workstation that is gone stops nobody";
    DistributorChannelBusy = true;
    EXPECT_TRUE(Failure().contains("каналът за връзка се използва"));
    DistributorChannelBusy = false;
    EXPECT_EQ(Downloads, 1);
}
