#include "Platform/grid/Export.h"

#include "Platform/values/Errors.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QSaveFile>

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

void ExportGrid(const TGrid& Grid, const QString& Path, EExport Format, bool Everything)
{
    const TGridTable Table(Grid, Everything ? TGridTable::Everything : TGridTable::SelectionOrAll);
    const QByteArray Content = Written(Table, Format);
    QSaveFile File(Path);
    if (!File.open(QIODevice::WriteOnly) || File.write(Content) != Content.size() || !File.flush() ||
        !File.commit())
        throw EError(
            QString("Файлът „%1“ не може да се запише (%2). Проверете дали не е отворен в друга програма и "
                    "дали има място на диска.")
                .arg(QDir::toNativeSeparators(Path), File.errorString()));
}

void ExportGrid(const TGrid& Grid, const QString& Path)
{
    static const QHash<QString, EExport> Formats = {{"xls", EExport::Xls},  {"rtf", EExport::Rtf},
                                                    {"htm", EExport::Html}, {"html", EExport::Html},
                                                    {"txt", EExport::Txt},  {"csv", EExport::Csv}};
    const auto Format = Formats.constFind(QFileInfo(Path).suffix().toLower());
    if (Format == Formats.cend())
        ExportGrid(Grid, Path + ".xls", EExport::Xls);
    else
        ExportGrid(Grid, Path, *Format);
}
