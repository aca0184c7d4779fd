#include "Src/data-import/Imported.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

TInserter::TInserter(const QString& Table, const QStringList& Columns)
{
    QStringList Names, Values;
    for (const QString& Column : Columns) {
        Names += Column.section('=', 0, 0);
        Values += Column.contains('=') ? Column.section('=', 1) : ':' + Column;
    }
    FSql = QString("INSERT INTO %1 (%2) VALUES (%3)").arg(Table, Names.join(", "), Values.join(", "));
}

void TInserter::Add(const std::vector<QVariant>& Values)
{
    if (!FStatement)
        FStatement = std::make_unique<TStatement>(DM->MainTransaction, FSql);
    for (size_t At = 0; At < Values.size(); ++At)
        FStatement->Bind(static_cast<int>(At), Values[At]);
    FStatement->Execute();
}

int TNamedRows::IDOf(const QString& Name)
{
    if (const int ID = FIDs.value(Name.toUpper()))
        return ID;
    const int ID = FLast + 1;
    Keep(ID, Name);
    FNew.push_back({ID, Name});
    return ID;
}

void TNamedRows::Keep(int ID, const QString& Name)
{
    if (!FIDs.contains(Name.toUpper()))
        FIDs.insert(Name.toUpper(), ID);
    FLast = std::max(FLast, ID);
}

void TNamedRows::WriteNew()
{
    for (const auto& [ID, Name] : std::exchange(FNew, {}))
        FInsert.Add({ID, Name});
}

TArticleMeasures TImported::MakeMeasures(int PackNameID, int UnitNameID, int Units, int MiddleNameID,
                                         int MiddleFactor)
{
    const auto Make = [this](int NameID, int Factor, bool IsAtomic) {
        return TArticleMeasure{NextID("MEASURE"), NameID, Factor, IsAtomic};
    };
    if (Units < 2)
        return {Make(PackNameID, 1, true)};
    TArticleMeasures Measures{Make(PackNameID, 1, false)};
    if (MiddleFactor > 1 && MiddleFactor < Units && Units % MiddleFactor == 0)
        Measures.push_back(Make(MiddleNameID, MiddleFactor, false));
    Measures.push_back(Make(UnitNameID, Units, true));
    return Measures;
}

void TImported::WriteMeasures(int ArticleID, const TArticleMeasures& Measures)
{
    for (const TArticleMeasure& Measure : Measures)
        FMeasures.Add({Measure.ID, ArticleID, Measure.MeasureNameID, Measure.Factor, Measure.IsAtomic});
}

int TImported::CopyUnderFundCode(int ArticleID, const QString& Code)
{
    const TGoods Source = Goods.value(ArticleID);
    const int ID = NextID("ARTICLE");
    ExecSQL(R"(
        INSERT INTO ARTICLE (ID, GROUP_ID, PRODUCER_ID, NAME, CYR_NAME, VAT, DRUG_TYPE_ID, SHELF_ID, WITH_PRESCRIPTION_ONLY,
                             IS_MEDICINE, MIN_RESERVE, MAX_RESERVE, IS_SALABLE, IS_INVENTORISED, PRINT_BARCODE,
                             IS_MINISTRY_PRICE, MAX_OVERRATE, DEFAULT_DISCOUNT, DO_NOT_USE_CLIENT_CARD_DISCOUNT)
        SELECT :ID, GROUP_ID, PRODUCER_ID, NAME, CYR_NAME, VAT, DRUG_TYPE_ID, SHELF_ID, WITH_PRESCRIPTION_ONLY,
               IS_MEDICINE, MIN_RESERVE, MAX_RESERVE, 'T', 'F', 'F', 'F', 0, 0, 'F'
        FROM ARTICLE
        WHERE ID = :SOURCE)",
            {{"ID", ID}, {"SOURCE", ArticleID}});
    ExecSQL(R"(
        INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, QUANTITY_PER_PACK, MAX_PRICE, REINBURSEMENT, MAX_PATIENT_PRICE,
                                  MIN_RESERVE_NZOK, PRESCRIPTION_TYPE_ID, NZOK_GROUP, PRODUCT_GROUP_ID, NZOK_SHELF_ID,
                                  IS_ACTIVE, IS_FREE, IS_DIVISIBLE, IS_FULLY_PAID)
        SELECT :ID, :CODE, COALESCE(N.QUANTITY_PER_PACK, CAST(:UNITS AS INTEGER)), COALESCE(N.MAX_PRICE, 0),
               COALESCE(N.REINBURSEMENT, 0), COALESCE(N.MAX_PATIENT_PRICE, 0), COALESCE(N.MIN_RESERVE_NZOK, 0), 1, 1, 1, 1,
               'T', 'F', 'T', 'F'
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
        WHERE A.ID = :SOURCE)",
            {{"ID", ID}, {"CODE", Code}, {"UNITS", Source.Units()}, {"SOURCE", ArticleID}});
    TGoods Copy = Source;
    for (TArticleMeasure& Measure : Copy.Measures)
        Measure.ID = NextID("MEASURE");
    WriteMeasures(ID, Copy.Measures);
    Goods.insert(ID, Copy);
    FundCodes.insert(Code, ID);
    return ID;
}

int TImported::OpeningSupplierID()
{
    if (FOpeningSupplierID == 0) // the other program may have had such a supplier, too
        FOpeningSupplierID = GetQueryValue("SELECT MIN(ID) FROM SUPPLIER WHERE STICKER = '00'").toInt();
    if (FOpeningSupplierID == 0) {
        FOpeningSupplierID = NextID("SUPPLIER");
        ExecSQL(R"(
            INSERT INTO SUPPLIER (ID, NAME, STICKER, IS_TAX_REGISTERED, DISCOUNT_METHOD, IS_NZOK_SUPPLIER)
            VALUES (:ID, 'НАЧАЛНО ЗАВЕЖДАНЕ', '00', 'T', 0, 'T'))",
                {{"ID", FOpeningSupplierID}});
        // The other program has reported these goods to the drug agency already.
        ExecSQL("UPDATE OR INSERT INTO SESPA_SUPPLIER (ID, DO_NOT_REPORT_DELIVERIES) VALUES (:ID, 'T')",
                {{"ID", FOpeningSupplierID}});
    }
    return FOpeningSupplierID;
}

TOpeningDeliveries::TOpeningDeliveries(TImported& Imported, TDeliveryKind Kind, int UserID,
                                       const QDateTime& Date, const QString& Remark)
    : FImported(Imported),
      FKind(Kind),
      FUserID(UserID),
      FDate(Date),
      FRemark(Remark),
      FDeliveries("DELIVERY",
                  {"ID", "DEL_TYPE_ID", "DOCUMENT_NO", "DEL_DATE", "PAYMENT_DATE", "SUPPLIER_ID", "REMARK",
                   "USER_ID", "IS_TAXED='T'", "IS_REBATE='F'", "SUPPLIER_DISCOUNT=0", "TOTAL_BUY_PRICE=0",
                   "TOTAL_BUY_PRICE_VAT=0", "REBATE_AMOUNT=0", "DEL_PAYMENT_TYPE_ID=1"}),
      FParcels("PARCEL", {"ID", "ARTICLE_ID", "PARCEL_NO", "EXPIRY_DATE", "IS_BLOCKED='F'"}),
      FLots("DELIVERY_ITEM",
            {"ID", "DELIVERY_ID", "PARCEL_ID", "ARTICLEID", "SHELF_ID", "MEASURE_ID", "QUANTITY",
             "QUANTITY_LEFT", "BUY_PRICE", "SUPPLIER_UNIT_PRICE", "SALE_PRICE", "VAT", "STICKER",
             "SUPPLIER_DISCOUNT=0", "OVERRATE=0", "REBATE=0", "IS_NOT_FOR_SALE='F'"})
{}

void TOpeningDeliveries::Begin()
{
    FDeliveryID = FImported.NextID("DELIVERY");
    FLines = 0;
    const int No = FImported.NextID(FKind == dkNZOK ? "DOCUMENT_NO of the fund" : "DOCUMENT_NO");
    FDeliveries.Add({FDeliveryID, StoreID(FKind), No, FDate, QDate::currentDate(),
                     FImported.OpeningSupplierID(), FRemark, FUserID});
}

int TOpeningDeliveries::Add(const TOpeningLot& Lot, int Left)
{
    constexpr int MostLines = 500;
    if (FDeliveryID == 0 || FLines == MostLines)
        Begin();
    ++FLines;

    int& ParcelID = FParcelIDs[{Lot.ArticleID, Lot.ParcelNo, Lot.ExpiryDate}];
    if (ParcelID == 0) {
        ParcelID = FImported.NextID("PARCEL");
        const auto OrNull = [](const auto& Value, bool Is) { return Is ? QVariant(Value) : QVariant(); };
        FParcels.Add({ParcelID, Lot.ArticleID, OrNull(Lot.ParcelNo, !Lot.ParcelNo.isEmpty()),
                      OrNull(Lot.ExpiryDate, Lot.ExpiryDate.isValid())});
    }
    const TImported::TGoods Goods = FImported.Goods.value(Lot.ArticleID);
    const int ID = FImported.NextID("DELIVERY_ITEM");
    FLots.Add({ID, FDeliveryID, ParcelID, Lot.ArticleID, FKind == dkNZOK ? 1 : Goods.ShelfID,
               Goods.Measures.empty() ? -1 : Goods.Measures.front().ID, Lot.Quantity, Left, Lot.BuyPrice,
               Lot.BuyPrice / (1 + Lot.VAT / 100), Lot.SalePrice, Lot.VAT, Lot.Sticker});
    return ID;
}
