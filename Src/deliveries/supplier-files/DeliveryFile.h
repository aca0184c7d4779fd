#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QList>

// A supplier's invoice as a file. A text file is called like the invoice, with the ending .S$$ or .S_ for
// free sale and .K$$ or .K_ for the fund; an XML file ends in .avd and tells both inside. What another
// pharmacy of the chain sends is a third kind (CentralFile.h).
struct TDeliveryFile {
    QString Path;
    QString InvoiceNo;
    TDeliveryKind Kind = dkFreeSale;
    bool IsXml = false;
    bool IsCentral = false;
    QDate InvoiceDate = {}; // for a text that came by itself; else the day of the file
};

inline constexpr char InvalidDeliveryFile[] = "Невалиден формат на файла за автоматично завеждане!";

std::optional<TDeliveryFile> DescribeDeliveryFile(const QString& Path); // nothing when it is none
QList<TDeliveryFile> ScanFolder(const QString& Folder);

// Gives it an ending by which it is not found again, and a number where that name is taken.
void RenameImportedFile(const TDeliveryFile& File);
