#include "Src/customers/documents/CustomerFiles.h"

#include "Platform/files/Files.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/customers/record/Customer.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QFileInfo>

namespace {

constexpr qint64 Kilobyte = 1024, Megabyte = Kilobyte * Kilobyte;

} // namespace

QString FileSizeText(qint64 Bytes)
{
    if (Bytes < Kilobyte)
        return QString::number(Bytes) + "B";
    return Bytes < Megabyte ? FormatFloat("0.00", double(Bytes) / Kilobyte) + "kB"
                            : FormatFloat("0.00", double(Bytes) / Megabyte) + "MB";
}

void CheckCustomerFileSize(const QString& Path)
{
    const int Largest = GeneralOptions->ClientFilesMaxSize();
    if (QFileInfo(Path).size() > Largest * Megabyte)
        throw EError(QString("Избраният файл е по-голям от %1МБ!").arg(Largest));
}

int AddCustomerFile(int CustomerID, const QString& Name, const QString& Description, const QString& Path)
{
    CheckCustomerFileSize(Path);
    const QByteArray Content = ReadFile(Path);
    const int ID = NextID("CUSTOMER_FILES_ID");
    ChangeDatabase({}, [&] {
        if (!RecordExistsByKey("CUSTOMER", "ID", CustomerID))
            throw ECustomerDeleted();
        ExecSQL(
            R"(INSERT INTO CUSTOMER_FILES (ID, CUSTOMER_ID, NAME, DESCRIPTION, FILE_SIZE, UPLOAD_DATE, UPLOADED_FILE, FILE_NAME)
               VALUES (:ID, :CUSTOMER, :NAME, :DESCRIPTION, :FILE_SIZE, :MOMENT, :CONTENT, :FILE_NAME))",
            {{"ID", ID},
             {"CUSTOMER", CustomerID},
             {"NAME", Name},
             {"DESCRIPTION", Description},
             {"FILE_SIZE", FileSizeText(Content.size())},
             {"MOMENT", N18Now()},
             {"CONTENT", Content},
             {"FILE_NAME", QFileInfo(Path).fileName()}});
    });
    return ID;
}

void SaveCustomerFileAs(int ID, const QString& Path)
{
    const auto File = OpenQuery("SELECT UPLOADED_FILE FROM CUSTOMER_FILES WHERE ID = :ID", {{"ID", ID}});
    if (File->IsEmpty())
        throw EError("Файлът не е намерен!");
    WriteFile(Path, [&](QIODevice& Target) { WriteAll(Target, File->Field("UPLOADED_FILE").AsBytes()); });
}

void DeleteCustomerFile(int ID)
{
    ChangeDatabase({}, [ID] { ExecSQL("DELETE FROM CUSTOMER_FILES WHERE ID = :ID", {{"ID", ID}}); });
}

bool IsViewableFile(const QString& FileName)
{
    static const QStringList Kinds{"",     "pdf", "txt",  "rtf",  "doc",  "docx", "odt", "xls",
                                   "xlsx", "ods", "csv",  "xps",  "jpg",  "jpeg", "png", "gif",
                                   "bmp",  "tif", "tiff", "webp", "heic", "djvu"};
    return Kinds.contains(QFileInfo(FileName).suffix(), Qt::CaseInsensitive);
}
