#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/deliveries/editor/DeliveryArticles.h"
#include "Src/deliveries/supplier-files/DeliveredArticle.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/medicines/MedicineMerge.h"
#include "Src/nzok-prescriptions/periods/FundCounters.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/SentReports.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/nzok-reporting/file/ReportFile.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Src/stock/availability/StockList.h"
#include "Src/stock/inactive/InactiveArticles.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"

#include <QScopedValueRollback>
#include <QTemporaryDir>

namespace {

// The last day of a half-month. The lists for the next one are taken over already.
class HalfMonthTurn : public TOwnMedicinesTest {
protected:
    HalfMonthTurn()
    {
        GetHalfMonthPeriod(N18Date(), First, Last);
        GoTo(Last);
        CreditNoteHooks.LoadPrescription = LoadPrescription;
    }
    ~HalfMonthTurn() override { CreditNoteHooks = {}; }

    void GoTo(QDate Day)
    {
        ProgramClock = [Day] { return QDateTime(Day, QTime(10, 0)); };
    }
    static QString CodeOf(int ArticleID)
    {
        return GetQueryValue("SELECT NZOK_CODE FROM ARTICLE_NZOK WHERE ID = :ID", {{"ID", ArticleID}})
            .toString();
    }
    void Apply(TNZOKUpdateType Type, const QString& Name, const QStringList& Lines, int Days = 0)
    {
        const QString FileName = Folder.filePath(Name.arg(Last.addDays(1 + Days).toString("dd-MM-yyyy")));
        WriteFile(FileName,
                  [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines.join("\r\n") + "\r\nEOF|\r\n")); });
        ApplyFundList(Type, FileName);
    }
    static QString Listed(int ArticleID, const char* FundPrice, int UnitsInPack = 1)
    {
        return QString("C08|амлодипин|%1|Лекарство|Велмордис|5 мг|х %3|%3|Таблетка||1|0|1|0|%2|0|1|10|9|0||")
            .arg(CodeOf(ArticleID), FundPrice)
            .arg(UnitsInPack);
    }

    // Sells a medicine by its code, as the counter does. Answers the fund's price, or nothing when the fund
    // doesn't pay it.
    std::string Sold(int ArticleID, QDate Day, int* SaleID = nullptr, int Units = 1)
    {
        TArticle Found;
        if (!Found.FindForNZOKSaleOnDate(CodeOf(ArticleID), "I10", Day))
            return "";
        const auto Rp = NewPrescription();
        Rp->SetSaleDate(QDateTime(Day, QTime(9, 0)));
        Rp->SetPrescriptionDate(Day);
        Prescribe(*Rp, ArticleID, Units);
        Rp->Save();
        if (SaleID)
            *SaleID = Rp->ID();
        return There(QString("SELECT UNIT_REIMBURSATION_PRICE FROM PRESCRIPTION_ITEM WHERE ID = "
                             "(SELECT MAX(ID) FROM SALE_ITEM WHERE SALE_ID = %1)")
                         .arg(Rp->ID()))
            .value<Currency>()
            .ToString()
            .toStdString();
    }
    Currency Claimed(TFundClaim::EStorno Storno = TFundClaim::Claimed) const
    {
        return TFundClaim(DM->MainTransaction, First, Last, Storno).Sums().Fund;
    }

    QDate First, Last;
    const QTemporaryDir Folder;
    const QScopedValueRollback<std::function<QDateTime()>> Clock{ProgramClock};
};

} // namespace

TEST_F(HalfMonthTurn, EachDayGoesByItsOwnListsAndAllSumsAddUp)
{
    const int Dearer = StockedMedicine("10", "5.03"), Leaving = StockedMedicine("10", "4"),
              Coming = StockedMedicine("10", "3");
    Change("DELETE FROM DRUG_DISEASE WHERE NZOK_CODE = :CODE", {{"CODE", CodeOf(Coming)}});
    const QDate Next = Last.addDays(1);

    Apply(ukDrugs, "DrugsNew-%1.ndu", {Listed(Dearer, "5.10"), Listed(Coming, "3")});
    Apply(ukDrugDisease, "Drug-MKB-%1.idl",
          {CodeOf(Dearer) + "|I10|", CodeOf(Leaving) + "|I10|", CodeOf(Coming) + "|I10|"});
    Apply(ukDrugs, "DrugsNew-%1.ndu", {Listed(Dearer, "5.18"), Listed(Coming, "3")}, 1); // corrects the first

    int Cancelled = 0;
    EXPECT_EQ(Sold(Dearer, Last), "5.03");
    EXPECT_EQ(Sold(Leaving, Last, &Cancelled), "4");
    EXPECT_EQ(Sold(Coming, Last), "");
    EXPECT_EQ(LoadArticleForDelivery(Dearer, dkNZOK)->REINBURSEMENT(), Currency(5.03));
    EXPECT_EQ(LoadDeliveredArticle(Dearer, 1).Article->REINBURSEMENT(), Currency(5.03));
    EXPECT_NO_THROW(LoadArticleForDelivery(Leaving, dkNZOK)) << "it is still sold";
    Change("UPDATE ARTICLE_NZOK SET PRESCRIPTION_TYPE_ID = 8 WHERE ID = :ID", {{"ID", Leaving}});
    const TArticleConditions ForVeterans{.VeteranMarker = CodeOf(Leaving).mid(1, 1)};
    const auto IsOffered = [&](const TArticleConditions& Of) {
        return QueryHasRows("SELECT 1 " + Of.From() + "WHERE A.ID = :ID AND " + Of.Where(),
                            Of.Params() + TParams{{"ID", Leaving}});
    };
    EXPECT_TRUE(IsOffered(ForVeterans));
    EXPECT_TRUE(IsOffered({.NZOKOnly = true, .ActiveNZOKData = true})) << "a refusal can still be noted";
    EXPECT_EQ(RowsOf(QString("SP_SPR_ALL_INACTIVE WHERE ARTICLE_ID = %1").arg(Leaving)), 0);
    EXPECT_EQ(GetArticleReimbursement(Dearer), Currency(5.03)) << "on labels";
    EXPECT_EQ(
        GetQueryValue("SELECT ANZOK_REINBURSEMENT FROM (" + StockListSql(false) + ") WHERE ARTICLE_ID = :ID",
                      {{"STORE", 2}, {"ID", Dearer}})
            .value<Currency>(),
        Currency(5.03));
    EXPECT_THAT(GenerateZeroingIssueProtocols({Leaving}, true, "").toStdString(),
                testing::HasSubstr("защото там се продават"));

    GoTo(Next);
    EXPECT_FALSE(IsOffered(ForVeterans));
    EXPECT_EQ(LoadArticleForDelivery(Dearer, dkNZOK)->REINBURSEMENT(), Currency(5.18));
    EXPECT_EQ(Sold(Dearer, Last), "5.03") << "entered late";
    EXPECT_EQ(Sold(Dearer, Next), "5.18");
    EXPECT_EQ(Sold(Leaving, Next), "") << "the links name it still";
    EXPECT_EQ(Sold(Coming, Next), "3");

    TNZOKUpdateProcessForm Log("");
    MakeFundReport({.First = First, .Last = Last}, Folder.path(), Log);
    AskWhetherReportIsHandedIn(First);
    const Currency Reported = Claimed();
    TSaleCorrection Note;
    ASSERT_TRUE(Note.PrepareStorno(Cancelled));
    Note.Save();
    EXPECT_EQ(Claimed(), Reported - Currency(4));
    EXPECT_EQ(Claimed(TFundClaim::OnlyStorned), Currency(4)) << "goes back to the fund";
    EXPECT_EQ(Claimed(TFundClaim::WithStorned), Reported) << "what it was told first";
    EXPECT_NE(There(QString("SELECT PRESCRIPTION_NO FROM PRESCRIPTION WHERE ID = %1").arg(Cancelled)), 0)
        << "nobody gets its number again";
}

TEST_F(HalfMonthTurn, PacksChangeOnTheirDay)
{
    const int Grown = StockedMedicine("10", "5", 28), OfBlisters = FindArticleIDByNZOKCode("CF102");
    Apply(ukDrugs, "DrugsNew-%1.ndu", {Listed(Grown, "5", 30), Listed(OfBlisters, "5", 7)});
    EXPECT_TRUE(TMedicineMerge().ChangeDuePacks().isEmpty());
    const Currency Others = Claimed();
    const auto Reported = [&] { // the quantity of Grown in the file and on paper, in the units of that day's list
        const TFundClaim Claim(DM->MainTransaction, First, Last);
        const auto Paper = Claim.SpecificationRows({});
        while ((*Paper)["ARTICLE_ID"].AsInteger() != Grown)
            Paper->Next();
        for (const auto& P : Claim.Prescriptions())
            for (const auto& Line : P.Lines)
                if (Line.ArticleID == Grown)
                    return std::pair(ReportedQuantity(Line.Given, Line), (*Paper)["GIVEN_QUANTITY"].AsInteger());
        return std::pair(0, 0);
    };
    const auto IsAskedAbout = [&] {
        return ListNZOKQuantityPerPackProblems(First, Last).join('|').contains(CodeOf(Grown));
    };
    Sold(Grown, Last, nullptr, 28);
    LogDenial(Grown, dkNZOK, N18Now()); // counts packs, which no new pack changes
    EXPECT_EQ(Reported(), std::pair(28, 28));
    EXPECT_FALSE(IsAskedAbout());
    EXPECT_EQ(Claimed() - Others, Currency(5)) << "a whole pack";
    EXPECT_EQ(GetArticleQuantityLeft(Grown, dkNZOK), 99 * 28);

    GoTo(Last.addDays(1));
    const QStringList Refusals = TMedicineMerge().ChangeDuePacks();
    ASSERT_EQ(Refusals.size(), 1) << "seven tablets can't fill three blisters";
    EXPECT_TRUE(Refusals[0].startsWith("CF102: "));
    EXPECT_EQ(Sold(OfBlisters, Last.addDays(1)), "");
    EXPECT_EQ(GetArticleQuantityLeft(Grown, dkNZOK), 99 * 30);
    EXPECT_EQ(Reported(), std::pair(28, 28));
    EXPECT_FALSE(IsAskedAbout());
    EXPECT_EQ(Claimed() - Others, Currency(5));
    EXPECT_TRUE(TMedicineMerge().ChangeDuePacks().isEmpty()) << "once is enough";
    TArticle Late;
    Late.LoadForNHIFDate(Grown, Last);
    EXPECT_EQ(Late.QUANTITY_PER_PACK(), 30) << "a whole pack in a prescription that is corrected now";
}
