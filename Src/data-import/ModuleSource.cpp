// The files that the other program's own export module writes. Groups, producers and measures have no numbers
// there, only names.
#include "Src/data-import/Sources.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/suppliers/Supplier.h"

namespace {

// A record that can't be stored is left out and listed; the others are taken over.
TRowTarget::TKeep OneByOne(const TRowTarget::TKeep& Keep)
{
    return [Keep](TRow& Row) {
        try {
            ChangeDatabase({}, [&] { Keep(Row); });
        } catch (const EAbort&) {
            throw;
        } catch (const ELocked&) {
            throw;
        } catch (const EError& Error) {
            throw ERowFault(Error.Message());
        }
    };
}

TRowFile ModuleSuppliers(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Row["ID"].toInt();
        if (ID < 1 || Imported.Suppliers.contains(ID))
            throw ERowFault(Format("Номер на доставчик %d е зает или невалиден.", {ID}));
        Imported.Suppliers.insert(ID);
        Imported.UsedID("SUPPLIER", ID);
        Row["IsNZOKSupplier"] = !Row["Sticker"].toString().isEmpty();
        return true;
    };
    return {"suppliers",
            "Импорт доставчици",
            {{"ID", "ID", vkInteger},
             {"Name", "Name", vkText, 100},
             {"Address", "Address", vkText, 200},
             {"Bulstat", "Bulstat", vkText, 10},
             {"Tel", "Tel", vkText, 20},
             {"Sticker", "Sticker", vkText, 2},
             {"", "IsNZOKSupplier"},
             {"TaxNo", "TaxNo", vkText, 10},
             {"Bank", "BankName", vkText, 100}},
            OneByOne([](TRow& Row) {
                TSupplier Supplier;
                Row.CopyTo(Supplier);
                Supplier.Insert(true, true);
            }),
            Rule};
}

TRowFile ModulePatients()
{
    return {"patients",
            "Импорт пациенти",
            {{"Name", "Name", vkText, 100},
             {"Address", "Address", vkText, 200},
             {"EGN", "PatientEGN", vkText, 10},
             {"Tel", "Tel", vkText, 20}},
            OneByOne([](TRow& Row) {
                TCustomer Customer;
                Row.CopyTo(Customer);
                Customer.Insert();
                LogGDPREvent(ImportingUser, Customer.ID(), gaCreated);
            })};
}

TRowFile ModuleDoctors()
{
    return {"doctors",
            "Импорт доктори",
            {{"Name", "Name", vkText, 100},
             {"Address", "Address", vkText, 200},
             {"EGN", "EGN", vkText, 10},
             {"Tel", "Tel", vkText, 20},
             {"PracticeNo", "PracticeNo", vkText, 10},
             {"UIN", "UIN", vkText, 20}},
            OneByOne([](TRow& Row) {
                TDoctor Doctor;
                Row.CopyTo(Doctor);
                Doctor.Save(false);
            })};
}

// The smallest unit is the one that the pharmacy sells. Only the fund's articles may have a smaller one.
TArticleMeasures MeasuresOf(TImported& Imported, const TRow& Row)
{
    const auto NameOf = [&](const char* Column) {
        return Imported.MeasureNames.IDOf(Row[Column].toString());
    };
    const int Middle = Row["Measure2Factor"].toInt();
    const int MiddleName = Middle > 1 ? NameOf("Measure2Name") : -1;
    if (Row["NZOK_CODE"].toString().isEmpty())
        return Imported.MakeMeasures(NameOf("PackMeasureName"), MiddleName, Middle);
    const int Units = Row["QUANTITY_PER_PACK"].toInt();
    const bool HasUnit = !Row["NZOKAtomicMeasureName"].toString().isEmpty();
    if (Units < 2)
        return Imported.MakeMeasures(NameOf(HasUnit ? "NZOKAtomicMeasureName" : "PackMeasureName"), -1, 1);
    return Imported.MakeMeasures(NameOf("PackMeasureName"), NameOf("NZOKAtomicMeasureName"), Units,
                                 MiddleName, Middle);
}

const char InsertArticle[] = R"(
    INSERT INTO ARTICLE (ID, GROUP_ID, PRODUCER_ID, NAME, CYR_NAME, BARCODE1, DRUG_TYPE_ID, GENERICA, ATC_CODE, VAT, SHELF_ID,
                         IS_SALABLE, IS_MEDICINE, WITH_PRESCRIPTION_ONLY, IS_INVENTORISED, PRINT_BARCODE, IS_MINISTRY_PRICE,
                         MAX_OVERRATE, DEFAULT_DISCOUNT, DO_NOT_USE_CLIENT_CARD_DISCOUNT, MIN_RESERVE, MAX_RESERVE)
    VALUES (:ID, :GROUP_ID, :PRODUCER_ID, :NAME, :CYR_NAME, :BARCODE1, :DRUG_TYPE_ID, :GENERICA, :ATC_CODE, 20, 1,
            'T', 'F', 'F', 'F', 'F', 'F', 0, 0, 'F', 0, 0))",
           InsertFundArticle[] = R"(
    INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, QUANTITY_PER_PACK, MAX_PRICE, REINBURSEMENT, MAX_PATIENT_PRICE, IS_FULLY_PAID,
                              IS_DIVISIBLE, NZOK_GROUP, PRESCRIPTION_TYPE_ID, PRODUCT_GROUP_ID, NZOK_SHELF_ID, IS_ACTIVE, IS_FREE,
                              HAS_STICKER, IS_STANDALONE, IS_CONTROLLED_DOSE, IS_CONTRACT_DISCOUNTED)
    VALUES (:ID, :NZOK_CODE, :QUANTITY_PER_PACK, :MAX_PRICE, :REINBURSEMENT, :MAX_PATIENT_PRICE, :IS_FULLY_PAID,
            :IS_DIVISIBLE, 1, 1, 1, 1, 'T', 'F', 'F', 'F', 'F', 'F'))";

TRowFile ModuleArticles(TImported& Imported)
{
    const auto Rule = [&Imported](TRow& Row) {
        const int ID = Row["ID"].toInt();
        if (ID < 1 || Imported.Goods.contains(ID))
            throw ERowFault(Format("Номер на стока %d е зает или невалиден.", {ID}));
        if (Row["NAME"].toString().isEmpty())
            Row["NAME"] = Row["CYR_NAME"];
        const QString Barcode = Row["BARCODE1"].toString();
        if (Barcode.isEmpty() || Imported.Barcodes.contains(Barcode))
            Row["BARCODE1"] = QVariant();
        Imported.Barcodes.insert(Barcode);
        const QString Code = Row["NZOK_CODE"].toString();
        if (Imported.FundCodes.contains(Code))
            Row["NZOK_CODE"] = QString(); // the code belongs to the first article that has it
        else if (!Code.isEmpty())
            Imported.FundCodes.insert(Code, ID);
        Row["GROUP_ID"] = Imported.GroupNames.IDOf(Row["GroupName"].toString());
        Row["PRODUCER_ID"] = Imported.ProducerNames.IDOf(Row["ProducerName"].toString());
        Imported.UsedID("ARTICLE", ID);
        Imported.Goods.insert(ID, {MeasuresOf(Imported, Row)});
        return true;
    };
    const TRowTarget Keep([&Imported](const TRowFile& File) {
        const auto Article = ByStatements({InsertArticle}).Begin(File),
                   OfFund = ByStatements({InsertFundArticle}).Begin(File);
        const auto Store = OneByOne([&Imported, Article, OfFund](TRow& Row) {
            Article(Row);
            if (!Row["NZOK_CODE"].toString().isEmpty())
                OfFund(Row);
            const int ID = Row["ID"].toInt();
            Imported.WriteMeasures(ID, Imported.Goods.value(ID).Measures);
        });
        return [&Imported, Store](TRow& Row) {
            // These names stay even if the article is refused, since others use them, too.
            Imported.GroupNames.WriteNew();
            Imported.ProducerNames.WriteNew();
            Imported.MeasureNames.WriteNew();
            try {
                Store(Row);
            } catch (const ERowFault&) {
                Imported.Goods.remove(Row["ID"].toInt());
                throw;
            }
        };
    });
    return {"articles",
            "Импорт стоки",
            {{"ArticleID", "ID", vkInteger},
             {"ArticleCyrName", "CYR_NAME", vkText, 100},
             {"ArticleLatName", "NAME", vkText, 100},
             {"ArticleBarcode1", "BARCODE1", vkTrimmed, 20},
             {"ArticleNZOKCode", "NZOK_CODE", vkTrimmed, 5},
             {"ATCCode", "ATC_CODE", vkText, 100},
             {"Measure2Factor", "", vkInteger},
             {"Measure2Name", "", vkText, 100},
             {"NZOKAtomicMeasureName", "", vkTrimmed, 100},
             {"QuantityPerPack", "QUANTITY_PER_PACK", vkInteger, 0, 1},
             {"PackMeasureName", "", vkText, 100},
             {"ProducerName", "", vkText, 100},
             {"GroupName", "", vkText, 100},
             {"DrugType", "DRUG_TYPE_ID", vkInteger},
             {"NZOKMaxPrice", "MAX_PRICE", vkMoney, 0, Currency()},
             {"NZOKReimbPrice", "REINBURSEMENT", vkMoney, 0, Currency()},
             {"NZOKPatientMaxPrice", "MAX_PATIENT_PRICE", vkMoney, 0, Currency()},
             {"IsFullyPaid", "IS_FULLY_PAID", vkFlag},
             {"IsDivisible", "IS_DIVISIBLE", vkFlag},
             {"Generica", "GENERICA", vkText, 100},
             {"", "GROUP_ID"},
             {"", "PRODUCER_ID"}},
            Keep,
            Rule};
}

// One file has the stock of both stores.
TRowFile ModuleStock(TImported& Imported)
{
    constexpr int FreeSale = 1;
    struct TStores {
        std::optional<TOpeningDeliveries> Free, Fund;
    };
    const auto Stores = std::make_shared<TStores>();
    const auto Rule = [&Imported](TRow& Row) {
        const int ArticleID = Row["ArticleID"].toInt(), Measure = Row["Measure2Factor"].toInt();
        if (!Imported.Goods.contains(ArticleID))
            throw ERowFault(Format("Няма стока с номер %d.", {ArticleID}));
        if (Measure < 1)
            throw ERowFault("Липсва мярката, в която е количеството.");
        const QDate Expiry = QDate::fromString(Row["ExpiryDate"].toString(), "d.M.yyyy");
        if (!Expiry.isValid())
            throw ERowFault("Срокът на годност не е дата.");
        Row["ExpiryDate"] = Expiry.year() < 1900 ? QVariant() : Expiry; // the module's way to write none
        const int Units = Imported.Goods.value(ArticleID).Units();
        Row["QUANTITY"] = Units / Measure * Row["QuantityLeftMeasure2"].toInt();
        RefuseNegativeStock(ArticleID, Row["QUANTITY"].toInt());
        return true;
    };
    const auto Keep = [&Imported, Stores](TRow& Row) {
        const bool IsFree = Row["DelTypeID"].toInt() == FreeSale;
        std::optional<TOpeningDeliveries>& Deliveries = IsFree ? Stores->Free : Stores->Fund;
        if (!Deliveries)
            Deliveries.emplace(Imported, IsFree ? dkFreeSale : dkNZOK, GetCurrentUserID(), N18Now(),
                               QString());
        const QString Sticker = Row["SupplierSticker"].toString();
        const int Quantity = Row["QUANTITY"].toInt();
        Deliveries->Add({.ArticleID = Row["ArticleID"].toInt(),
                         .Quantity = Quantity,
                         .BuyPrice = Row["DeliveryItemBuyPrice"].value<Currency>(),
                         .SalePrice = Row["DeliveryItemSalePrice"].value<Currency>(),
                         .VAT = Row["DeliveryItemVAT"].toDouble(),
                         .ParcelNo = Row["ParcelNo"].toString(),
                         .Sticker = Sticker.isEmpty() ? "LA" : Sticker,
                         .ExpiryDate = Row["ExpiryDate"].toDate()},
                        Quantity);
    };
    return {"avlqnts",
            "Импорт наличности",
            {{"DelTypeID", "", vkInteger, 0, 0},
             {"ArticleID", "", vkInteger, 0, 0},
             {"QuantityLeftMeasure2", "", vkInteger, 0, 0},
             {"Measure2Factor", "", vkInteger, 0, 0},
             {"DeliveryItemVAT", "", vkNumber},
             {"DeliveryItemBuyPrice", "", vkMoney},
             {"DeliveryItemSalePrice", "", vkMoney},
             {"ParcelNo", "", vkTrimmed, 20},
             {"ExpiryDate", "", vkTrimmed, 10},
             {"SupplierSticker", "", vkTrimmed, 2},
             {"", "QUANTITY"}},
            Keep,
            Rule};
}

} // namespace

std::vector<TImportedFile> ModuleFiles(TImported& Imported)
{
    return {{ModuleSuppliers(Imported)},
            {ModulePatients()},
            {ModuleDoctors()},
            {ModuleArticles(Imported)},
            {ModuleStock(Imported)}};
}
