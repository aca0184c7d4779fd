#pragma once

#include <QStringList>

// Files that the program exchanges with suppliers and with its companions.

// The names of the suppliers' delivery files; without a folder, those in the folder of orders.
QStringList ListDeliveryFiles(const QString& Folder = {});

bool CanCreateFile(const QString& FileName); // an existing one is emptied

// Asks for the name of an export; whatever the user types, it ends with the extension (".xls").
bool SelectSaveFileName(QString& FileName, const QString& Extension, const QString& Filter,
                        const QString& Proposed = {});

// A file, or all that is in a folder, in place of what
// has the same name there. False at the first that fails.
bool ShellCopyPath(const QString& Source, const QString& TargetFolder);

// A line of two numbers, such as an article and its quantity; raises for any other.
void SplitIntPair(const QString& Text, QChar Separator, int& First, int& Second);

// What the order client of the pharmacy's own warehouse keeps in the settings file beside its program.
struct TWarehouseClientSettings {
    QString AutoDeliveryFolder; // empty without that file
    int SupplierID = 0;
};
TWarehouseClientSettings ReadWarehouseClientSettings(const QString& ClientProgram);
