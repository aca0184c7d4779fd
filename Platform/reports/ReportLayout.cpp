#include "Platform/reports/ReportLayout.h"

#include "Platform/reports/Letterhead.h"
namespace {

TReportParts PartsOf(const QString& Text)
{
    TLayoutLine Whole = TLayoutLine::Read(Text);
    return ReadParts(Whole.Inner);
}

QString Quoted(QString Text)
{
    return '"' + Text.replace('"', "\"\"") + '"';
}

void Append(TReportParts& Parts, TReportParts More, const TReportCondition& When)
{
    for (const TReportPartPtr& Part : More)
        Part->When = When;
    std::move(More.begin(), More.end(), std::back_inserter(Parts));
}

} // namespace

std::shared_ptr<TReportLayout> TReportLayout::Read(const QString& Text)
{
    auto Layout = std::make_shared<TReportLayout>();
    Layout->Paper = QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Portrait, {12, 10, 12, 10},
                                QPageLayout::Millimeter);
    for (TLayoutLine& Line : TLayoutLine::Read(Text).Inner)
        Layout->ReadLine(Line);
    return Layout;
}

void TReportLayout::ReadLine(TLayoutLine& Line)
{
    if (Line.Take("report")) {
        while (Line.TakeText())
            ; // the reports with this layout are named for those who make the database
    } else if (Line.Take("paper")) {
        ReadPaper(Line);
    } else if (Line.Take("font")) {
        FontFamily = Line.TakeText().value_or(QString());
        Letters.Size = static_cast<float>(Line.TakeNumber().value_or(Letters.Size));
    } else if (Line.Take("tray")) {
        Tray = Line.NeedText("тавата на първата страница");
    } else if (Line.Take("variable")) {
        const QString Name = Line.NeedWord("името на стойността");
        Variables[Name] = Line.NeedText("какво се печата, когато я няма");
    } else if (Line.Take("title")) {
        const QString Title = Line.NeedText("заглавието");
        const TReportCondition When = Line.TakeCondition();
        Titles.push_back({TReportText(Title), When});
        if (!Letterhead.isEmpty()) {
            Variables["Letterhead"] = Letterhead;
            Append(Parts, PartsOf("\"{Letterhead}\" small"), When);
        }
        Append(Parts, PartsOf("text " + Quoted(Title) + " heading\nspace 1.5"), When);
        Append(Running,
               PartsOf("text " + Quoted(Title) + " small grey \"" +
                       (Letterhead.isEmpty() ? "" : "{Letterhead}") + "\" 60 right small grey"),
               When);
        if (Bottom.empty())
            Bottom =
                PartsOf("\"Отпечатано на {now}\" small grey \"Стр. {page} от {pages}\" 40 right small grey");
    } else if (Line.Take("subtitle")) {
        const QString Text = "text " + Quoted(Line.NeedText("текстът"));
        const TReportCondition When = Line.TakeCondition();
        Append(Parts, PartsOf(Text + " center\nspace 1.5"), When);
        Append(Running, PartsOf(Text + " small grey"), When);
    } else if (Line.Take("top")) {
        Top = ReadParts(Line.Inner);
    } else if (Line.Take("bottom")) {
        Bottom = ReadParts(Line.Inner);
    } else {
        Parts.push_back(ReadPart(Line));
    }
    Line.CheckTaken();
}

void TReportLayout::ReadPaper(TLayoutLine& Line)
{
    double Sides = Paper.margins().left(), Ends = Paper.margins().top();
    static const QMap<QString, QPageSize::PageSizeId> Sizes{
        {"A3", QPageSize::A3}, {"A4", QPageSize::A4}, {"A5", QPageSize::A5}, {"A6", QPageSize::A6}};
    if (const auto Size = Line.TakeSize()) {
        Paper.setPageSize(QPageSize(*Size, QPageSize::Millimeter, {}, QPageSize::ExactMatch));
    } else {
        const QString Name = Line.NeedWord("размерът на листа");
        if (!Sizes.contains(Name))
            Line.Fail("размерът „" + Name + "“ е непознат. Може A3, A4, A5, A6 или например 80x200.");
        Paper.setPageSize(QPageSize(Sizes[Name]));
    }
    if (Line.Take("landscape"))
        Paper.setOrientation(QPageLayout::Landscape);
    else
        Line.Take("portrait");
    if (Line.Take("margins")) {
        Sides = Line.NeedNumber("полето отляво и отдясно");
        Ends = Line.AtEnd() ? Sides : Line.NeedNumber("полето отгоре и отдолу");
    }
    const QSizeF Sheet = Paper.fullRect(QPageLayout::Millimeter).size();
    if (2 * Sides > Sheet.width() - 20 || 2 * Ends > Sheet.height() - 20)
        Line.Fail("полетата не оставят място за печат.");
    Paper.setMinimumMargins({0, 0, 0, 0});
    Paper.setMargins({Sides, Ends, Sides, Ends});
}
