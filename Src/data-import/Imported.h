#pragma once

#include "Platform/db/Statement.h"
#include "Platform/values/Currency.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/nomenclatures/articles/ArticleStock.h"

#include <QDateTime>
#include <QHash>
#include <QSet>

#include <map>
#include <optional>

inline constexpr int ImportingUser = 2; // the administrator of a new pharmacy

// Inserts rows through one prepared statement. Add gets the columns without a constant, in their order.
//
//     TInserter Sales("SALE", {"ID", "SALE_DATE", "DISCOUNT=0"});
//     Sales.Add({ID, Date});
class TInserter {
public:
    TInserter(const QString& Table, const QStringList& Columns);
    void Add(const std::vector<QVariant>& Values);

private:
    QString FSql;
    std::unique_ptr<TStatement> FStatement; // prepared with the first row, inside the unit of work
};

// A small table whose rows the other program knows by their names alone, in any letter case.
class TNamedRows {
public:
    TNamedRows(const QString& Table, const QStringList& Columns) : FInsert(Table, Columns) {}

    int IDOf(const QString& Name); // a new ID for a new name
    void Keep(int ID, const QString& Name);
    void WriteNew(); // the names that are new since the last call

private:
    TInserter FInsert;
    QHash<QString, int> FIDs;
    std::vector<std::pair<int, QString>> FNew;
    int FLast = 0;
};

// A lot as it came into the pharmacy, in the smallest units.
struct TOpeningLot {
    int ArticleID = 0, Quantity = 0;
    Currency BuyPrice = {}, SalePrice = {};
    double VAT = 20;
    QString ParcelNo = {}, Sticker = "LA";
    QDate ExpiryDate = {};
};

// What the files have told so far, while they are checked or taken over. Thousands of lines look things up
// here, not in the database.
class TImported {
public:
    struct TGoods {
        TArticleMeasures Measures;
        int ShelfID = 1;
        double VAT = 20;
        int Units() const { return AtomicFactor(Measures); }
    };
    QHash<int, TGoods> Goods; // by the article's ID
    QHash<QString, int> FundCodes;
    QSet<QString> Barcodes;
    QSet<int> Groups, Producers, Shelves{1}, Suppliers, Customers, Measures;
    int LastOldCustomer = DefaultCustomerID;            // the imported customers' numbers follow this one
    QHash<QString, int> Patients;                       // by EGN
    QHash<int, int> Foreigners;                         // customers by their numbers in the other program
    std::map<std::pair<QString, QString>, int> Doctors; // by UIN and practice
    QHash<QString, QString> DoctorNames;                // by UIN

    TNamedRows MeasureNames{"MEASURE_NAME", {"ID", "NAME"}};
    TNamedRows GroupNames{"ARTICLE_GROUP",
                          {"ID", "NAME", "TICKET_GROUP=1", "MAX_OVERRATE=0", "DEFAULT_DISCOUNT=0",
                           "DEFAULT_NZOK_DISCOUNT=0", "CUSTOM_CARDS_DISCOUNT=0"}};
    TNamedRows ProducerNames{"PRODUCER", {"ID", "NAME", "IS_ACTIVE='T'"}};

    int NextID(const QString& Table) { return ++FLastIDs[Table]; } // of tables that the run has emptied
    void UsedID(const QString& Table, int ID) { FLastIDs[Table] = std::max(FLastIDs[Table], ID); }

    // The measures of an article, the pack first. A middle
    // measure that doesn't divide the pack evenly is left out.
    TArticleMeasures MakeMeasures(int PackNameID, int UnitNameID, int Units, int MiddleNameID = -1,
                                  int MiddleFactor = 0);
    void WriteMeasures(int ArticleID, const TArticleMeasures& Measures);

    // Copies an article that the fund also knows under another code. Answers the ID of the copy.
    int CopyUnderFundCode(int ArticleID, const QString& Code);

    int OpeningSupplierID(); // who has supplied all that was there before the program

private:
    QHash<QString, int> FLastIDs;
    TInserter FMeasures{"MEASURE", {"ID", "ARTICLE_ID", "MEASURE_NAME_ID", "FACTOR", "IS_ATOMIC"}};
    int FOpeningSupplierID = 0;
};

// Brings lots into the pharmacy, in as many deliveries as they need.
class TOpeningDeliveries {
public:
    TOpeningDeliveries(TImported& Imported, TDeliveryKind Kind, int UserID, const QDateTime& Date,
                       const QString& Remark);

    int Add(const TOpeningLot& Lot, int Left); // the lot's ID; Left is what is still there of it

private:
    void Begin();

    TImported& FImported;
    const TDeliveryKind FKind;
    const int FUserID;
    const QDateTime FDate;
    const QString FRemark;
    TInserter FDeliveries, FParcels, FLots;
    std::map<std::tuple<int, QString, QDate>, int> FParcelIDs;
    int FDeliveryID = 0, FLines = 0;
};
