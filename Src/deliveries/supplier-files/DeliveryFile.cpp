#include "Src/deliveries/supplier-files/DeliveryFile.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/TextRoutines.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QRegularExpression>

bool TDeliveryFile::CountsPacks() const
{
    return IsCentral() ||
           (Format == EDeliveryFormat::Xml && !GeneralOptions->UseAutoDeliveryMeasureIDForAVDFiles());
}

std::optional<TDeliveryFile> DescribeDeliveryFile(const QString& Path)
{
    static const QRegularExpression TextName(R"(^(.+)\.([SK])(\$\$|_)$)",
                                             QRegularExpression::CaseInsensitiveOption);
    if (const auto Name = TextName.match(QFileInfo(Path).fileName()); Name.hasMatch())
        return TDeliveryFile{Path, Name.captured(1).trimmed().left(20),
                             Name.captured(2).toUpper() == "K" ? dkNZOK : dkFreeSale};
    QFile File(Path);
    if (!Path.endsWith(".avd", Qt::CaseInsensitive) || !File.open(QIODevice::ReadOnly))
        return {};
    const QString Text = FromUtf8OrWin1251(File.readAll());
    const QString No = ExtractXMLTagText(Text, "document").trimmed();
    const QString Type = ExtractXMLTagText(Text, "delivery_type").left(1);
    if (No.isEmpty() || (Type != "F" && Type != "N"))
        return {};
    return TDeliveryFile{Path, No.left(20), Type == "N" ? dkNZOK : dkFreeSale, EDeliveryFormat::Xml};
}

QList<TDeliveryFile> ScanFolder(const QString& Folder)
{
    QList<TDeliveryFile> Files;
    for (const char* Mask : {"*.?$$", "*.?_", "*.avd"})
        for (const QFileInfo& Entry : QDir(Folder).entryInfoList({Mask}, QDir::Files))
            if (const auto File = DescribeDeliveryFile(Entry.filePath()))
                Files += *File;
    return Files;
}

void RenameImportedFile(const TDeliveryFile& File)
{
    const QString Stem = File.Path.left(File.Path.lastIndexOf('.'));
    const QString Ending = File.Format == EDeliveryFormat::Xml ? ".A~~"
                           : File.Kind == dkNZOK               ? ".KI$"
                                                               : ".SI$";
    QString Name = Stem + Ending;
    for (int No = 2; QFile::exists(Name); ++No)
        Name = Stem + " (" + QString::number(No) + ')' + Ending;
    if (!QDir().rename(File.Path, Name))
        throw EError(Format("Файлът %s не може да бъде преименуван автоматично! Моля преименувайте го ръчно.",
                            {QDir::toNativeSeparators(File.Path)}));
}
