#include "Platform/reports/ReportFiles.h"

#include <cmath>

namespace {

// Lines of signs that texts are put into at their places.
class TSheet {
public:
    void Put(const TPageText& Text, QPointF At, const QString& Count)
    {
        const QRectF Place = Text.Place.translated(At);
        int Row = static_cast<int>(std::floor(Place.top() / TReportFont::SignHeight + 0.01));
        const int Room = static_cast<int>(std::floor(Place.width() / TReportFont::SignWidth + 0.01));
        const int Left = static_cast<int>(std::floor(Place.left() / TReportFont::SignWidth + 0.01));
        for (QString Line : Text.Text.split('\n')) {
            Line.replace(PageCountMark, Count).replace(QChar::Nbsp, ' '); // which many a printer doesn't know
            const int Rest = Room - static_cast<int>(Line.size()); // below 0 for a number that is too long
            PutLine(Row++,
                    qMax(Left + (Text.Side & Qt::AlignRight     ? Rest
                                 : Text.Side & Qt::AlignHCenter ? Rest / 2
                                                                : 0),
                         0),
                    Line);
        }
    }

    QString Text() const
    {
        QString Result;
        for (const QString& Line : FLines) {
            qsizetype End = Line.size();
            while (End > 0 && Line[End - 1] == ' ')
                --End;
            Result += Line.left(End) + "\r\n";
        }
        return Result;
    }

private:
    void PutLine(int Row, int Left, const QString& Text)
    {
        Row = qMax(Row, 0); // parts may stand above a sheet that has no room for them
        while (FLines.size() <= Row)
            FLines += QString();
        QString& Line = FLines[Row];
        Line = Line.leftJustified(Left + Text.size());
        Line.replace(Left, Text.size(), Text);
    }

    QStringList FLines;
};

} // namespace

QString MatrixText(TReportPages& Pages)
{
    const int Count = Pages.Count();
    QString Result;
    for (int At = 0; At < Count; ++At) {
        TSheet Sheet;
        const TPrintedPage& Page = *Pages.Page(At);
        const QString PageCount = Pages.CountText(Page);
        for (const auto& [Place, Block] : Page.Blocks)
            for (const TPageText& Text : Block->Texts)
                Sheet.Put(Text, Place, PageCount);
        Result += Sheet.Text() + '\f';
    }
    return Result;
}
