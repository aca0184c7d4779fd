#include "Src/reports/layouts/LayoutExpressions.h"
#include "Platform/data/MemTable.h"
#include "Platform/reports/ReportPages.h"

#include <gtest/gtest.h>

TEST(LayoutExpressions, ComputeFromTheRow)
{
    InstallLayoutExpressions();
    TMemTable Lines({{"NAME", TFieldType::String, 20},
                     {"QUANTITY", TFieldType::Integer},
                     {"PRICE", TFieldType::Currency},
                     {"NOTHING", TFieldType::Integer}});
    Lines.Open();
    Lines.AppendRow({"Чай", 3, Currency::FromString("2.5"), {}});
    Lines.AppendRow({"Крем", 4, Currency(10), {}});
    TReportData Data{{{"Lines", &Lines}}, [](const QString& Name, QVariant& Value) {
                         static const QVariantMap Variables{{"Windows User", "Мария"},
                                                            {"IsTaxed", "T"},
                                                            {"Due", QDate(2026, 2, 20)},
                                                            {"ToDate", QDate(2026, 3, 1)}};
                         Value = Variables.value(Name);
                         return Variables.contains(Name);
                     }};
    const struct {
        const char *Text, *Printed, *When = "1 = 1";
    } Cases[] = {
        {"{QUANTITY * PRICE:0.00}", "7,50"},
        {"{PRICE * 2} лв.", "5,00 лв."},
        {"{Lines.QUANTITY + 1} и {Windows User}", "4 и Мария"},
        {"{sum(QUANTITY * (PRICE + 1)):0.0}", "54,5"},
        {"{sum(QUANTITY) - count} от {max(NAME)}", "5 от Чай"},
        {"{QUANTITY + NOTHING}", ""},
        {"{ToDate - Due} дни, до {ToDate + 30}", "9 дни, до 31.03.2026"},
        {"да", "да", "Due < ToDate - 8"},
        {"{PRICE / (QUANTITY - 3)}", ""},
        {"да", "да", "[Windows User] = 'Мария'"},
        {"{IsTaxed:с ДДС;без ДДС}", "с ДДС"},
        {"да", "да", "(QUANTITY > 2) and (NAME = 'Чай') # remark"},
        {"да", "", "not (Lines.PRICE > 1)"},
        {"да", "", "(IsTaxed = 'F') or (QUANTITY = 0)"},
    };
    for (const auto& [Text, Printed, When] : Cases) {
        const QString Layout =
            QString("each Lines\n    \"%1\" when %2\n    \"\"\n    newpage").arg(Text, When);
        TReportPages Pages(TReportLayout::Read(Layout), Data);
        QString First;
        for (const auto& [At, Block] : Pages.Page(0)->Blocks)
            for (const TPageText& Each : Block->Texts)
                First += Each.Text;
        EXPECT_EQ(First.toStdString(), Printed) << Text << " when " << When;
    }
}
