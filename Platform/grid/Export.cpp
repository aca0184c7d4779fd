#include "Platform/grid/Export.h"

#include "Platform/files/Files.h"
#include "Platform/values/Errors.h"

#include <QFileInfo>

namespace {

QByteArray Written(const TGridTable& Table, EExport Format)
{
    switch (Format) {
    case EExport::Xls:
        return ToXls(Table.ToTextTable());
    case EExport::Rtf:
        return ToRtf(Table.ToTextTable());
    case EExport::Html:
        return ToHtml(Table.ToTextTable());
    case EExport::Txt:
        return ToTxt(Table);
    case EExport::Csv:
        return ToCsv(Table);
    }
    return {};
}

} // namespace

void ExportGrid(const TGrid& Grid, const QString& Path, EExport Format)
{
    const QByteArray Content = Written(TGridTable(Grid, TGridTable::SelectionOrAll), Format);
    try {
        WriteFile(Path, [&](QIODevice& File) { WriteAll(File, Content); });
    } catch (const EError& Error) {
        throw EError(Error.Message() +
                     "\r\nПроверете дали не е отворен в друга програма и дали има място на диска.");
    }
}

void ExportGrid(const TGrid& Grid, const QString& Path)
{
    static const std::pair<const char*, EExport> Formats[] = {{"xls", EExport::Xls},  {"rtf", EExport::Rtf},
                                                              {"htm", EExport::Html}, {"html", EExport::Html},
                                                              {"txt", EExport::Txt},  {"csv", EExport::Csv}};
    const QString Ending = QFileInfo(Path).suffix();
    for (const auto& [Known, Format] : Formats)
        if (Ending.compare(Known, Qt::CaseInsensitive) == 0)
            return ExportGrid(Grid, Path, Format);
    ExportGrid(Grid, Path + ".xls", EExport::Xls);
}
