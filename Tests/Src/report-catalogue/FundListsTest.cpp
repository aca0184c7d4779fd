#include "Platform/values/Format.h"
#include "Src/core/ProgramClock.h"
#include "Src/counter/document/SaleRounding.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Tests/Src/report-catalogue/Printed.h"

using testing::HasSubstr;
using testing::Not;

namespace {

struct FundLists : TOpenPharmacyTest {
    std::string Print(const QString& Name, QVariantMap Choices = {})
    {
        if (!Choices.contains("Day") && !Choices.contains("dpEndDate"))
            Choices.insert({{"dpStartDate", First.startOfDay()}, {"dpEndDate", Last.startOfDay()}});
        Choose(Answers, Choices);
        return Printed(Name);
    }
    static std::string Shown(const char* Mask, double Number)
    {
        return FormatFloat(Mask, Number).simplified().toStdString();
    }

    const QDate Last = N18Date(), First = Last.addDays(-60);
};

} // namespace

TEST_F(FundLists, SoldMedicinesAreWorthWhatIsClaimed)
{
    const TClaimSums Sums = TFundClaim(DM->MainTransaction, First, Last).Sums();
    const std::string Worth =
        Shown("#,##0.00", Sums.Paid.ToDouble()) + ' ' + Shown("#,##0.00", Sums.Fund.ToDouble());
    EXPECT_THAT(Print("Опис на продадените лекарства - НЗОК"), HasSubstr(Worth));
    Change("UPDATE DELIVERY_ITEM SET STICKER = 'QQ' WHERE MOD(ID, 2) = 0");
    EXPECT_THAT(Print("Опис на продадените лекарства - НЗОК"), HasSubstr(Worth))
        << "whoever the lots are from";
}

TEST_F(FundLists, APartOfAPackCostsTheFundWhatTheCounterReckoned)
{
    Change("UPDATE MEASURE SET FACTOR = FACTOR + 2 WHERE IS_ATOMIC = 'T' AND FACTOR > 1");
    Change("UPDATE SALE SET ROUNDING = :CUT", {{"CUT", int(srFundCut)}});
    const QVariantList Patient = GetQueryValue(R"(SELECT FIRST 1 S.CUSTOMER_ID, SUM(V.REIMBURSED)
                                                  FROM PRESCRIPTION P
                                                  JOIN SALE S ON S.ID = P.ID
                                                  LEFT JOIN SP_PURCHASE_VALUE(S.ID) V ON TRUE
                                                  WHERE S.SALE_DATE >= :SINCE AND S.ID NOT IN (SELECT SALE_ID FROM SALE_COR)
                                                  GROUP BY 1
                                                  ORDER BY COUNT(*) DESC)",
                                               {{"SINCE", First}})
                                     .toList();
    EXPECT_THAT(Print("Отпуснати лекарства на пациент - НЗОК", {{"edCustomer", Patient[0]}}),
                HasSubstr(' ' + Shown("#,##0.00", Patient[1].value<Currency>().ToDouble()) + " ---"));
}

TEST_F(FundLists, TheInvoicesToTheFundAreListedOnceElectronicOrNot)
{
    Change(R"(INSERT INTO NHIF_REPORT_MN_DATA (ID, DATE_FROM, DATE_TO, E_INV_NUMBER, E_INV_DATE, MN_TOTAL)
              VALUES (-1, CURRENT_DATE - 30, CURRENT_DATE - 16, 7701, CURRENT_DATE - 5, 123.45))");
    const QString List = "Опис на фактури към НЗОК";
    EXPECT_THAT(Print(List), testing::ContainsRegex("7701 .* 123,45 "));
    Change(R"(INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, PERIOD_START, PERIOD_END, IS_INVOICE)
              VALUES (-1, 7701, CURRENT_DATE - 5, CURRENT_DATE - 30, CURRENT_DATE - 16, 'F'))");
    EXPECT_THAT(Print(List), AllOf(testing::ContainsRegex("7701 .* 123,45 "),
                                   Not(testing::ContainsRegex("7701 .* 7701 "))));
}

TEST_F(FundLists, AMedicineIsOfTheKindThatItHadThen)
{
    const QVariantList Medicine = GetQueryValue(R"(
        SELECT FIRST 1 H.NZOK_CODE, H.NHIF_PERIOD_ID, P.START_DATE
        FROM NHIF_ART_NZOK_HIST H
        JOIN NHIF_PERIOD P ON P.ID = H.NHIF_PERIOD_ID
        JOIN ARTICLE_NZOK N ON N.NZOK_CODE = H.NZOK_CODE AND N.IS_FREE IS DISTINCT FROM 'T'
        ORDER BY P.START_DATE DESC)")
                                      .toList();
    Change("UPDATE NHIF_ART_NZOK_HIST SET IS_FREE = 'T' WHERE NZOK_CODE = :CODE AND NHIF_PERIOD_ID = :PERIOD",
           {{"CODE", Medicine[0]}, {"PERIOD", Medicine[1]}});
    const auto IsFree = [&](QDate Day) {
        TReportChoices Range;
        Range.StartArticle = Range.EndArticle = {Medicine[0].toString(), 1};
        TChosenMedicines Chosen(Range);
        Chosen.AddKind(fkFree, Day);
        return !MedicineIDs(DM->MainTransaction, Chosen).isEmpty();
    };
    EXPECT_TRUE(IsFree(Medicine[2].toDate()));
    EXPECT_FALSE(IsFree(Medicine[2].toDate().addDays(-1)));
}

TEST_F(FundLists, ARangeLeftFromOtherMedicinesHidesNoLifeSavingOnes)
{
    const QString Name = "Опис на продадените лекарства - НЗОК";
    const QVariantMap Range{{"edStartArticle", GetQueryValue("SELECT MAX(NZOK_CODE) FROM ARTICLE_NZOK")}};
    EXPECT_THAT(Print(Name, Range), HasSubstr("От лекарство"));
    Choose(Answers, {{"PrescriptionType", fkFree}});
    Answers.Click("OK", "Началното и крайно лекарство");
    EXPECT_THAT(Printed(Name), Not(HasSubstr("От лекарство")));
    EXPECT_THAT(Print(Name, Range), HasSubstr("От лекарство")) << "typed for them";
}

TEST_F(FundLists, WhatCameAndWentMakesUpTheStock)
{
    const QVariantList Medicine = GetQueryValue(R"(
        SELECT FIRST 1 N.NZOK_CODE, SUM(L.QUANTITY_LEFT) / MAX(M.FACTOR)
        FROM DELIVERY_ITEM L
        JOIN DELIVERY D ON D.ID = L.DELIVERY_ID AND D.DEL_TYPE_ID = 2
        JOIN ARTICLE_NZOK N ON N.ID = L.ARTICLEID AND N.IS_ACTIVE = 'T'
        JOIN MEASURE M ON M.ARTICLE_ID = N.ID AND M.IS_ATOMIC = 'T'
        WHERE N.ID IN (SELECT I.ARTICLE_ID FROM PRESCRIPTION P JOIN SALE_ITEM I ON I.SALE_ID = P.ID)
        GROUP BY N.NZOK_CODE
        HAVING SUM(L.QUANTITY_LEFT) > 0 AND MOD(SUM(L.QUANTITY_LEFT), MAX(M.FACTOR)) = 0)")
                                      .toList();
    const auto Moves = [&](QVariantMap Choices = {}) {
        Choices.insert({{"edStartArticle", Medicine[0]}, {"edEndArticle", Medicine[0]}});
        return Print("Приход, разход, наличност на лекарства - НЗОК", Choices);
    };
    const auto HasItsStock = testing::ContainsRegex(' ' + Medicine[1].toString().toStdString() + " Общо");
    EXPECT_THAT(Moves(), testing::AllOf(HasSubstr("Рецепта"), HasItsStock))
        << "one medicine is listed document by document";
    const QDate Tomorrow = Last.addDays(1);
    EXPECT_THAT(Moves({{"dpStartDate", Tomorrow}, {"dpEndDate", Tomorrow}}),
                testing::ContainsRegex(' ' + Medicine[1].toString().toStdString() + " 0 0 "))
        << "with its stock when there is none";

    Change("DELETE FROM NHIF_MAPPING");
    Change("INSERT INTO NHIF_MAPPING SELECT NZOK_CODE, '' FROM ARTICLE_NZOK");
    EXPECT_THAT(Moves({{"IncludeLinkedArticles", true}}), HasItsStock)
        << "medicines without a common product aren't one";

    Change("INSERT INTO SUPPLIER (ID, NAME) VALUES (:ID, 'Трансфер')", {{"ID", CodeTransferPartnerID}});
    Change(R"(UPDATE DELIVERY
              SET SUPPLIER_ID = :PARTNER, DEL_DATE = :MOMENT
              WHERE ID = (SELECT MAX(L.DELIVERY_ID)
                          FROM DELIVERY_ITEM L
                          JOIN DELIVERY D ON D.ID = L.DELIVERY_ID AND D.DEL_TYPE_ID = 2
                          JOIN ARTICLE_NZOK N ON N.ID = L.ARTICLEID
                          WHERE N.NZOK_CODE = :CODE))",
           {{"PARTNER", CodeTransferPartnerID}, {"MOMENT", First.startOfDay()}, {"CODE", Medicine[0]}});
    Change(R"(INSERT INTO STORE_TRANSFER (ID, DEST_DOC_ID)
              SELECT NEXT VALUE FOR STORE_TRANSFER_ID, ID FROM DELIVERY WHERE SUPPLIER_ID = :PARTNER)",
           {{"PARTNER", CodeTransferPartnerID}});
    EXPECT_THAT(Moves({{"ExcludeTransfers", true}}), HasItsStock) << "what isn't listed has moved it, too";
}
