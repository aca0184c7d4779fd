#include "Src/nzok-lists/files/UpdateFile.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Companion.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-lists/files/FixFile.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

bool IsCorrectionDue(const QString& FileName, int FixIndex, QDate Date, QDate Newest)
{
    return !(Newest.isValid() && Date < Newest) && !IsNZOKUpdateFixApplied(FileName, FixIndex, Date);
}

bool IsNewer(QDate Date, QDate Applied)
{
    return Date.isValid() && (!Applied.isValid() || Date > Applied);
}

} // namespace

QString DecodeFundList(const QString& FileName, TNZOKUpdateType Type, const QString& Folder)
{
    const char* Decoded = KindOf(Type).DecodedName;
    if (!Decoded)
        return FileName;
    const QString Result = QDir(Folder).filePath(Decoded);
    const TCompanion Decoder("NZOKDecoder");
    if (Decoder.Path().isEmpty())
        throw EError("Файлът " + QFileInfo(FileName).fileName() +
                     " е в стар формат, за който е нужна програмата NZOKDecoder. Тя не е намерена.");
    if (Decoder.Run({"-d", '#' + QDir::toNativeSeparators(FileName) + '#',
                     '#' + QDir::toNativeSeparators(Result) + '#'}) != 0)
        throw EError("Грешка при декодирането на файла!");
    return Result;
}

QDate DateInFundList(const QString& DecodedName)
{
    const QString First =
        FromWin1251(ReadFile(DecodedName)).section('\n', 0, 0).section('\t', 0, 0).trimmed();
    if (First.isEmpty())
        return N18Date();
    const QDate Date = QDate::fromString(First, "d.M.yyyy");
    if (!Date.isValid())
        throw EError("Първият ред на актуализационния файл не е дата: " + First.left(40));
    return Date;
}

TNZOKUpdateFile DescribeNZOKUpdateFile(const QString& FileName, bool FromArchive)
{
    TNZOKUpdateFile File{FileName, ClassifyNZOKUpdateFile(FileName), {}, FromArchive};
    switch (File.UpdateType) {
    case ukOldDrugs:
    case ukOldDrugDisease:
    case ukOldDiseases: {
        const QTemporaryDir Folder;
        File.UpdateDate = DateInFundList(DecodeFundList(FileName, File.UpdateType, Folder.path()));
        break;
    }
    case ukOldSuppliers:
    case ukDivisibleDrugs:
        File.UpdateDate = QDate::fromString(QFileInfo(FileName).completeBaseName(), "ddMMyyyy");
        if (!File.UpdateDate.isValid())
            throw EError("Невалидно име на актуализационен файл!");
        break;
    case ukFix: {
        const TFixFile Fix(FileName);
        File.UpdateDate = Fix.Date;
        File.FixIndex = Fix.FixIndex;
        File.Comment = Fix.Comment;
        break;
    }
    default:
        File.UpdateDate = GetNZOKUpdateFileDate(FileName, File.UpdateType);
    }
    return File;
}

QString TNZOKUpdateFile::Description() const
{
    return Comment.isEmpty() ? KindOf(UpdateType).Words.Label : Comment;
}

bool TNZOKUpdateFile::IsDue() const
{
    if (UpdateType == ukFix)
        return IsCorrectionDue(QFileInfo(FileName).fileName(), FixIndex, UpdateDate, NewestAppliedDate());
    return IsNewer(UpdateDate,
                   KindOf(UpdateType).AppliedDate ? AppliedDateOf(UpdateType) : NewestAppliedDate());
}

QChar TNZOKUpdateFile::Mark() const
{
    return IsDue() ? FromArchive ? 'Z' : 'N' : FromArchive ? 'D' : 'O';
}

bool IsNZOKUpdateDue(const QString& FileName, int FixIndex, QDate UpdateDate)
{
    const TNZOKUpdateType Type = ClassifyNZOKUpdateFile(FileName);
    if (KindOf(Type).AppliedDate)
        return IsNewer(UpdateDate, AppliedDateOf(Type));
    const QDate Newest = NewestAppliedDate({ukDrugs, ukDrugDisease, ukDiseases});
    return Type == ukFix ? IsCorrectionDue(FileName, FixIndex, UpdateDate, Newest)
                         : IsNewer(UpdateDate, Newest);
}

void SortNZOKUpdateFiles(std::vector<TNZOKUpdateFile>& Files)
{
    const auto Place = [](const TNZOKUpdateFile& File) {
        // The maker's corrections come after the lists that they correct.
        return std::tuple(File.UpdateDate, File.UpdateType == ukFix, File.UpdateType, File.FixIndex);
    };
    std::ranges::stable_sort(Files, {}, Place);
}

void RemoveTwinDrugFiles(std::vector<TNZOKUpdateFile>& Files)
{
    QStringList Replaced;
    for (const TNZOKUpdateFile& File : Files)
        if (File.UpdateType == ukDrugs && File.FileName.contains("DrugsNew", Qt::CaseInsensitive))
            Replaced += QFileInfo(File.FileName).fileName().replace("DrugsNew", "Drugs", Qt::CaseInsensitive);
    std::erase_if(Files, [&](const TNZOKUpdateFile& File) {
        return Replaced.contains(QFileInfo(File.FileName).fileName(), Qt::CaseInsensitive);
    });
}
