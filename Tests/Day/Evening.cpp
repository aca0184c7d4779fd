#include "Tests/Day/Day.h"

#include "Tests/Src/report-catalogue/Printed.h"

TTakings Day::TakingsOfTheDay() const
{
    TTakings Sum;
    for (const TTakings& Each : Noted)
        Sum = {Sum.Cash + Each.Cash, Sum.Card + Each.Card, Sum.Fund + Each.Fund, Sum.State + Each.State};
    return Sum;
}

void Day::CheckTheDevice()
{
    const TTakings Takings = TakingsOfTheDay();
    QMap<QString, Currency> Paid;
    for (const TTill::TReceipt& Receipt : Desk.Receipts())
        for (const auto& [Code, Amount] : Receipt.Paid.asKeyValueRange())
            Paid[Code] += Receipt.Mode == TTill::Storno ? -Amount : Amount;
    const auto AsText = [](const QMap<QString, Currency>& Sums) {
        QString Text;
        for (const auto& [Code, Sum] : Sums.asKeyValueRange())
            Text += Code + ' ' + Money(Sum) + "; ";
        return Text.toStdString();
    };
    EXPECT_EQ(AsText(Paid), AsText({{"P", Takings.Cash}, {"D", Takings.Card}, {"I", Takings.Fund}}));

    Answers.Do([this](TForm& Operations) {
        Answers.Click("OK"); // yes, with zeroing
        Answers.Click("OK"); // done
        RunAction(Operations, "acZReport");
        Operations.close();
    });
    Menu("acN18FDOperations");
    EXPECT_THAT(
        Desk.Paper.last().simplified().toStdString(),
        testing::EndsWith("С НУЛИРАНЕ " + Money(Takings.Cash + Takings.Card + Takings.Fund).toStdString()));
}

void Day::CheckTheCashBook()
{
    TForm& Book = Open("acShowCashBook");
    QCoreApplication::processEvents();
    TDataSet& Rows = GridRows(Book);
    Currency Sales;
    for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
        Sales += Rows["INCOME_TOTAL"].AsCurrency();
        if (Rows["EXPENSE_NAME"].AsString().contains("Сторно"))
            Sales -= Rows["AMOUNT_PAID"].AsCurrency();
    }
    EXPECT_EQ(Sales, TakingsOfTheDay().Cash);
    EXPECT_TRUE(Main->CloseChildren()); // now, for its picture
}

void Day::CheckTheReports()
{
    const TTakings Takings = TakingsOfTheDay();
    const auto Totals = [this](const QString& Report, const QVariantMap& Choices) {
        ::Choose(Answers, Choices);
        const std::string Text = Printed(Report);
        return Text.substr(std::min(Text.rfind("Общо"), Text.size())) + ' ';
    };
    const auto Has = [](Currency Sum) {
        return testing::HasSubstr(Format(" %.2f ", {Sum.ToDouble()}).toStdString());
    };
    const Currency OfCustomers = Takings.Cash + Takings.Card;
    const auto AreTheDays = testing::AllOf(Has(OfCustomers), Has(OfCustomers + Takings.Fund + Takings.State));
    const QDate Today = QDate::currentDate();
    EXPECT_THAT(Totals("Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.",
                       {{"Day", Today}}),
                AreTheDays);
    EXPECT_THAT(
        Totals("Реализация за период от време - По дни", {{"dpStartDate", Today}, {"dpEndDate", Today}}),
        AreTheDays);

    ::Choose(Answers, {{"Day", Today}});
    const QString List = QString::fromStdString(Printed("Дневен опис на продажбите - Обобщено"));
    EXPECT_EQ(List.count("с карта"), 1) << "the storno of that sale was paid out in cash";
}
