#include "Platform/values/Format.h"
#include "Platform/values/Errors.h"

#include <QLocale>

#include <gtest/gtest.h>

namespace {

class Formats : public testing::Test {
protected:
    Formats() { QLocale::setDefault(QLocale(QLocale::Bulgarian)); }
    ~Formats() override { QLocale::setDefault(FBefore); }

private:
    QLocale FBefore;
};

// Replaces the sign between thousands, a space that doesn't break, by an ordinary one.
QString Plain(QString Text)
{
    return Text.replace(QChar::Nbsp, ' ');
}

} // namespace

TEST_F(Formats, FillPatterns)
{
    const struct {
        const char* Pattern;
        QVariantList Values;
        const char* Text;
    } Cases[] = {
        {"Продажба %d на %s", {12, "Иван"}, "Продажба 12 на Иван"},
        {"%2.1f%%", {12.25}, "12,3%"},
        {"%.10d|%10.10u|%.2d|%2d", {1234567, 42, -3, 7}, "0001234567|0000000042|-03| 7"},
        {"%1:s %0:s %s", {"a", "b"}, "b a b"},
        {"%8.2n|%-6s|%8.3s|", {1234567.891, "ab", "abcdef"}, "1 234 567,89|ab    |     abc|"},
        {"%.2f %f %.0f", {Currency(2.345), 2.675, 0.5}, "2,35 2,68 1"},
        {"%x %.4x %u", {255, 255, -1}, "FF 00FF 4294967295"},
        {"%d", {9000000000LL}, "9000000000"},
        {"[%s%d]", {QVariant(), QVariant()}, "[]"},
        {"%g %g", {0.1, 100.0}, "0,1 100"},
        {"%m", {Currency(12.345)}, "12,35 лв."},
        {"%m", {Currency(-12.345)}, "-12,35 лв."},
        {"%m", {Currency(1234567.891)}, "1 234 567,89 лв."},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(Plain(Format(Case.Pattern, Case.Values)), QString(Case.Text));
    EXPECT_THROW(Format("%s %s", {1}), EAssertion);
    EXPECT_THROW(Format("%d", {"abc"}), EAssertion);
    EXPECT_THROW(Format("100%", {}), EAssertion);
}

TEST_F(Formats, MaskNumbers)
{
    const struct {
        const char* Mask;
        double Value;
        const char* Text;
    } Cases[] = {
        {"##00.## \"%\"", 5, "05 %"},
        {"##00.## \"%\"", 12.345, "12,35 %"},
        {"#####0.00", 1234567.005, "1234567,01"},
        {"#,##0.00", 1234567.5, "1 234 567,50"},
        {",0.00", -999.999, "-1 000,00"},
        {"#0.##", -0.001, "0"},
        {"0.00 лв.", 1.005, "1,01 лв."},
        {"#.##", 0.5, ",5"},
        {"#####0 продажби", 3, "3 продажби"},
        {"0.00;(0.00);-", -2.5, "(2,50)"},
        {"0.00;(0.00);-", 0.001, "-"},
        {"0.00;;-", -2.5, "-2,50"},
        {"000-000", 123456, "123-456"},
        {"", 1234.5, "1234,5"},
        {"0", 3800123456789.0, "3800123456789"},
        {"0.00", 35 * 0.067, "2,35"}, // 2.3450000000000002
        {"0.0", 1e-7, "0,0"},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(Plain(FormatFloat(Case.Mask, Case.Value)), QString(Case.Text)) << Case.Mask;

    // A number with more digits than a double can hold.
    EXPECT_EQ(FormatFloat("0.0000", Currency::FromUnits(-9223372036854775807)), "-922337203685477,5807");
    EXPECT_EQ(FormatFloat("0.0", Currency::FromUnits(12345678901234499)), "1234567890123,4");
}

TEST_F(Formats, MaskDates)
{
    const QDateTime Moment(QDate(2024, 3, 5), QTime(7, 8, 9, 12));
    const struct {
        const char* Mask;
        const char* Text;
    } Cases[] = {
        {"dd.MM.yyyy", "05.03.2024"},
        {"dd.mm.yyyy hh:nn:ss", "05.03.2024 07:08:09"},
        {"yyyyMMddhhmmss", "20240305070809"},
        {"ddmmyyyyhhnnsszzz", "05032024070809012"},
        {"yyyy-mm-dd_hh-mm-ss", "2024-03-05_07-08-09"},
        {"mm/yyyy", "03.2024"},
        {"d.m.yy 'г.' h", "5.3.24 г. 7"},
        {"d mmmm", "5 март"},
    };
    for (const auto& Case : Cases)
        EXPECT_EQ(FormatDateTime(Case.Mask, Moment), QString(Case.Text));
    EXPECT_EQ(FormatDateTime("dd.mm.yy hh:nn", QDate(1999, 12, 31)), "31.12.99 00:00");
    EXPECT_EQ(FormatDateTime("dd.mm.yyyy", QDate()), "");
}

TEST_F(Formats, ShowWhatAFieldHolds)
{
    EXPECT_EQ(FormatValue("0.00", Currency(3)), "3,00");
    EXPECT_EQ(FormatValue("0.00", QVariant()), "");
    EXPECT_EQ(FormatValue("dd.mm.yyyy", QDate(2024, 2, 29)), "29.02.2024");
    EXPECT_EQ(FormatValue("", "Аспирин"), "Аспирин");
}
