#pragma once

#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDate>
#include <QList>

// A text file is called like its invoice, with the ending .S$$ or .S_ for free
// sale and .K$$ or .K_ for the fund. An XML file ends in .avd and tells both
// inside. A central file comes from another pharmacy of the chain (CentralFile.h).
enum class EDeliveryFormat { Text, Xml, Central };

// A supplier's invoice as a file.
struct TDeliveryFile {
    QString Path;
    QString InvoiceNo;
    TDeliveryKind Kind = dkFreeSale;
    EDeliveryFormat Format = EDeliveryFormat::Text;
    QDate InvoiceDate = {}; // for a text file that came by itself; otherwise the day of the file

    bool IsCentral() const { return Format == EDeliveryFormat::Central; }
    bool IsFromDistributor() const { return Format == EDeliveryFormat::Xml; } // nobody else sends XML
    bool CountsPacks() const; // quantities are in packs, not in the measure in which the article is delivered
    bool MayNameInactiveGoods() const { return Format == EDeliveryFormat::Xml; }
};

inline constexpr char InvalidDeliveryFile[] = "Невалиден формат на файла за автоматично завеждане!";

std::optional<TDeliveryFile> DescribeDeliveryFile(const QString& Path); // nothing: it is no delivery
QList<TDeliveryFile> ScanFolder(const QString& Folder);

// Gives the file an ending by which it isn't found again, and a number when that name is taken.
void RenameImportedFile(const TDeliveryFile& File);
