// Loading and storing an article.

#include "Library/streams/DVReader.h"
#include "Library/streams/DVWriter.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/database/Rivals.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"

const char SelectArticles[] =
    R"(
    SELECT A.*, N.*, I.*, R.*, N.ID AS NZOK_ROW, I.ID AS INFO_ROW, R.ID AS REGISTER_ROW,
           A.RDB$RECORD_VERSION AS ROW_VERSION
    FROM ARTICLE A
    LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
    LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
    LEFT JOIN ARTICLE_IAL_INFO R ON R.ID = A.ID )";

namespace {

const TRecordTable Fund{"ARTICLE_NZOK",
                        {"ID",
                         "NZOK_CODE",
                         "NZOK_GROUP",
                         "REINBURSEMENT",
                         "REINBURSEMENT_OLD",
                         "MAX_PRICE",
                         "MAX_PRICE_OLD",
                         "MAX_PATIENT_PRICE",
                         "QUANTITY_PER_PACK",
                         "PRESCRIPTION_TYPE_ID",
                         "PRODUCT_GROUP_ID",
                         "MEDICAL_ARTICLE_TYPE_ID",
                         "IS_ACTIVE",
                         "IS_FREE",
                         "IS_FULLY_PAID",
                         "IS_DIVISIBLE",
                         "IS_STANDALONE",
                         "IS_CONTROLLED_DOSE",
                         "IS_CONTRACT_DISCOUNTED",
                         "MIN_AGE",
                         "MAX_AGE",
                         "HAS_STICKER",
                         "NZOK_SHELF_ID",
                         "DEFAULT_DISCOUNT_NZOK",
                         "PRESCRIPTION_PERIOD",
                         "DAY_DOSE_ALLOWED",
                         "MIN_RESERVE_NZOK",
                         "MAX_RESERVE_NZOK",
                         "MIN_RESERVE_NZOK_MEASURE_ID"}};

const TRecordTable Info{"ARTICLE_INFO",
                        {"ID", "ADDITIONAL_INFO", "SHOW_INFO_DIRECT_SALE=SHOW_ADDITIONAL_INFO_IN_DIRECT_SALE",
                         "SHOW_INFO_SALE_NZOK=SHOW_ADDITIONAL_INFO_IN_SALE_NZOK", "EMVS_PRODUCT",
                         "BLOCK_ORDERS_AND_DELS"}};

const TRecordTable Register{"ARTICLE_IAL_INFO",
                            {"ID", "IAL_NAME", "IAL_INN", "IAL_PRU", "NSCRLP_CODE", "NSCRLP_MAX_PRICE",
                             "NSCRLP_IS_PRIL1", "NSCRLP_IS_PRIL2", "NSCRLP_IS_PRIL3", "NSCRLP_IS_PRIL4"}};

} // namespace

const TRecordTable& TArticle::Table() const
{
    static const TRecordTable Result{"ARTICLE",
                                     {"ID",
                                      "NAME=ANAME",
                                      "CYR_NAME",
                                      "BARCODE1",
                                      "BARCODE2",
                                      "GROUP_ID",
                                      "PRODUCER_ID",
                                      "DESCRIPTION",
                                      "VAT",
                                      "IS_MEDICINE",
                                      "DRUG_TYPE_ID",
                                      "WITH_PRESCRIPTION_ONLY",
                                      "GENERICA",
                                      "ACTIVE_QUANTITY",
                                      "ATC_CODE",
                                      "BASE_PRICE",
                                      "IS_MINISTRY_PRICE",
                                      "DIRECT_SALE_MAX_PRICE",
                                      "MAX_OVERRATE",
                                      "DEFAULT_DISCOUNT",
                                      "DEFAULT_DIRECT_SALE_PRICE",
                                      "DEFAULT_NZOK_SALE_PRICE",
                                      "DO_NOT_USE_CLIENT_CARD_DISCOUNT",
                                      "IS_SALABLE",
                                      "SHELF_ID",
                                      "PRINT_BARCODE",
                                      "SALE_DEFAULT_MEASURE_ID",
                                      "AUTO_DELIVERY_MEASURE_ID",
                                      "MIN_RESERVE",
                                      "MAX_RESERVE",
                                      "MIN_RESERVE_MEASURE_ID",
                                      "EXPORT_TO_SERVICES"}};
    return Result;
}

int TArticle::TextLength(const QString& Property) const
{
    return std::max({Table().TextLength(Property), Fund.TextLength(Property), Info.TextLength(Property),
                     Register.TextLength(Property)});
}

bool TArticle::Load(int ID)
{
    const auto Row = OpenQuery(SelectArticles + QString("WHERE A.ID = :ID"), {{"ID", ID}});
    if (Row->IsEmpty())
        return false;
    LoadFromDataSet(*Row);
    return true;
}

void TArticle::LoadFromDataSet(const TDataSet& Row)
{
    if (!IsNew() || IsModified()) // an empty article, as at every scan, has nothing to clear
        Clear();
    TNomenklatureObject::LoadFromDataSet(Row);
    const auto Has = [&Row](const char* Column) { return !Row.Value(Row.Row(), Column).isNull(); };
    if (Has("NZOK_ROW"))
        Fund.LoadFromDataSet(*this, Row);
    if (Has("INFO_ROW"))
        Info.LoadFromDataSet(*this, Row);
    if (Has("REGISTER_ROW"))
        Register.LoadFromDataSet(*this, Row);
    FLastSalePrice = Row.Value(Row.Row(), "LAST_DELIVERY_ITEM_SALE_PRICE").value<Currency>();
    LoadOwned();
    OwnedIsStored();
    SetModified(false);
}

bool TArticle::FindByText(const QString& Text, const TArticleConditions& Of)
{
    return Load(FindArticleIDByText(Text, Of));
}

bool TArticle::LoadForNHIFDate(int ID, QDate Date)
{
    if (!Load(ID))
        return false;
    // The discount, the shelf and the reserves are always the present ones: they are the pharmacy's own. So
    // is the pack, once it has changed with the fund's: quantities of earlier days have changed with it.
    const QString Sql = R"(
        SELECT AN.ID, AN.DEFAULT_DISCOUNT_NZOK, AN.NZOK_SHELF_ID, AN.MIN_RESERVE_NZOK, AN.MAX_RESERVE_NZOK, AN.MIN_RESERVE_NZOK_MEASURE_ID,
               FN_IS_LISTED(AN.ID, :DAY) IS_ACTIVE, H.NHIF_PERIOD_ID, H.NZOK_CODE, H.NZOK_GROUP, H.REINBURSEMENT,
               H.REINBURSEMENT_OLD, H.MAX_PRICE, H.MAX_PRICE_OLD, H.MAX_PATIENT_PRICE,
               IIF(EXISTS (SELECT 1 FROM MEASURE WHERE ARTICLE_ID = AN.ID AND IS_ATOMIC = 'T' AND FACTOR = AN.QUANTITY_PER_PACK),
                   AN.QUANTITY_PER_PACK, H.QUANTITY_PER_PACK) QUANTITY_PER_PACK,
               H.PRESCRIPTION_TYPE_ID, H.PRODUCT_GROUP_ID, H.MEDICAL_ARTICLE_TYPE_ID, H.IS_FREE, H.IS_FULLY_PAID, H.IS_DIVISIBLE,
               H.IS_STANDALONE, H.IS_CONTROLLED_DOSE, H.IS_CONTRACT_DISCOUNTED, H.MIN_AGE, H.MAX_AGE, H.HAS_STICKER,
               H.PRESCRIPTION_PERIOD, H.DAY_DOSE_ALLOWED
        FROM ARTICLE_NZOK AN
        JOIN NHIF_ART_NZOK_HIST H ON %1
        WHERE AN.ID = :ID)";
    const auto Then = OpenQuery(Sql.arg(InFundListOf(":DAY")), {{"ID", ID}, {"DAY", Date}});
    if (!Then->IsEmpty()) {
        Fund.LoadFromDataSet(*this, *Then);
        FPeriodID = (*Then)["NHIF_PERIOD_ID"].AsInteger();
        SetModified(false);
    }
    return true;
}

void TArticle::LoadOwned()
{
    FMeasures = LoadArticleMeasures(ID());
    const auto Blocked =
        OpenQuery("SELECT MEASURE_NAME_ID FROM BLOCKED_DSALE_MEASURE WHERE ARTICLE_ID = :ID", {{"ID", ID()}});
    for (; !Blocked->IsEof(); Blocked->Next())
        FBlocked.insert(Blocked->Field(0).AsInteger());
    const auto Suppliers = OpenQuery(R"(
        SELECT S.SUPPLIER_ID, M.MEASURE_NAME_ID
        FROM SUPPLIER_AUTO_DEL_MEASURE S
        INNER JOIN MEASURE M ON M.ID = S.MEASURE_ID
        WHERE S.ARTICLE_ID = :ID)",
                                     {{"ID", ID()}});
    for (; !Suppliers->IsEof(); Suppliers->Next())
        FSupplierMeasures.insert(Suppliers->Field(0).AsInteger(), Suppliers->Field(1).AsInteger());
    Promotions.Load(ID());
    RepeatablePromotions.Load(ID());
}

void TArticle::Save(bool AskUser)
{
    if (LeavesToServer(AskUser)) {
        FMeasuresChanged = false;
        return;
    }
    // New measures and shelves change documents that have the article.
    const bool ChangesDocuments = !IsNew() && (FMeasuresChanged || FMoveLots || FMoveNZOKLots);
    StoreUnder(ChangesDocuments ? std::vector{lkSales, lkStock, lkIssueDocuments, lkArticles}
                                : std::vector{lkArticles});
    FMeasuresChanged = FMoveLots = FMoveNZOKLots = false;
    OwnedIsStored();
    Promotions.Saved();
    if (FSubstitudes)
        FSubstitudes->Saved();
}

void TArticle::OwnedIsStored()
{
    FStored = {FBlocked, FSupplierMeasures, HasNZOKData(), FMeasures};
    FWeeklyChanged = false;
}

// Stores the fund's data where it was changed here. A list of the fund may have given the article its data
// meanwhile, or taken it away.
void TArticle::StoreFundData()
{
    if (!HasNZOKData() && FStored.HasNZOKData)
        Fund.Delete(ID());
    else if (HasNZOKData() && FPeriodID < 0 &&
             Fund.IsChanged(*this)) // data of another period is never stored
        Fund.StoreRow(*this);
}

void TArticle::Store()
{
    if (IsNew()) { // it may be a copy of another article
        FStored = {};
        FWeeklyChanged = true;
    }
    TNomenklatureObject::Store();
    StoreFundData();
    Info.StoreRow(*this);
    Register.StoreRow(*this);
    if (FMeasuresChanged)
        StoreMeasures();
    if (FSubstitudes)
        FSubstitudes->Save(ID());
    Promotions.Save(ID());
    if (FWeeklyChanged)
        RepeatablePromotions.Save(ID());
    StoreSupplierMeasures();
    StoreOwnDecisions();
    if (FMoveLots)
        MoveLots("1, 3", SHELF_ID());
    if (FMoveNZOKLots)
        MoveLots("2", NZOK_SHELF_ID());
}

void TArticle::MoveLots(const char* DeliveryTypes, int ShelfID)
{
    ExecSQL(QString(R"(
        UPDATE DELIVERY_ITEM
        SET SHELF_ID = :SHELF
        WHERE ARTICLEID = :ID AND DELIVERY_ID IN (SELECT ID FROM DELIVERY WHERE DEL_TYPE_ID IN (%1)))")
                .arg(DeliveryTypes),
            {{"SHELF", ShelfID}, {"ID", ID()}});
}

// Stores the measures. Lots and documents hold quantities in the atomic measure, so these are converted when
// a pack gets more or fewer units.
void TArticle::StoreMeasures()
{
    const TArticleMeasures Stored = LoadArticleMeasures(ID());
    Settle(FMeasures, FStored.Measures, Stored, "мерките на " + CYR_NAME());
    const TArticleMeasure* OldAtomic = FindAtomicMeasure(Stored);
    if (OldAtomic && OldAtomic->Factor != AtomicMeasureFactor() &&
        !IsTrue(ExecStoredProc("SP_CHANGE_ATOMIC_FACTOR", {{"ARTICLE_ID", ID()},
                                                           {"OLD_FACTOR", OldAtomic->Factor},
                                                           {"NEW_FACTOR", AtomicMeasureFactor()}})
                    .value("ARES")
                    .toString()))
        throw EError(
            QString("Има количества от стоката, които не могат да бъдат изразени в новата най-малка мярка "
                    "(%1 в опаковка вместо %2). Мерките не са променени.")
                .arg(AtomicMeasureFactor())
                .arg(OldAtomic->Factor));

    for (const TArticleMeasure& Measure : Stored)
        if (IndexOfMeasure(FMeasures, Measure.ID) < 0) {
            const TParams Replacement{{"ID", Measure.ID}, {"PACK", PackMeasureID()}};
            ExecSQL(R"(
                UPDATE DELIVERY_ITEM
                SET MEASURE_ID = :PACK
                WHERE ARTICLEID = (SELECT ARTICLE_ID FROM MEASURE WHERE ID = :ID) AND MEASURE_ID = :ID)",
                    Replacement);
            ExecSQL(R"(
                UPDATE SALE_ITEM
                SET MEASURE_ID = :PACK
                WHERE ARTICLE_ID = (SELECT ARTICLE_ID FROM MEASURE WHERE ID = :ID) AND MEASURE_ID = :ID)",
                    Replacement);
            ExecSQL("DELETE FROM MEASURE WHERE ID = :ID", {{"ID", Measure.ID}});
        }
    for (const TArticleMeasure& Measure : FMeasures)
        ExecSQL(
            R"(
            UPDATE OR INSERT INTO MEASURE (ID, ARTICLE_ID, FACTOR, IS_ATOMIC, MEASURE_NAME_ID)
            VALUES (:ID, :ARTICLE_ID, :FACTOR, :IS_ATOMIC, :MEASURE_NAME_ID))",
            {{"ID", Measure.ID},
             {"ARTICLE_ID", ID()},
             {"FACTOR", Measure.Factor},
             {"IS_ATOMIC", Measure.IsAtomic},
             {"MEASURE_NAME_ID", Measure.MeasureNameID}});
}

void TArticle::StoreOwnDecisions()
{
    for (const int MeasureNameID : FStored.Blocked + FBlocked) {
        if (FStored.Blocked.contains(MeasureNameID) == FBlocked.contains(MeasureNameID))
            continue;
        const TParams Measure{{"ID", ID()}, {"MEASURE_NAME_ID", MeasureNameID}};
        ExecSQL(
            "DELETE FROM BLOCKED_DSALE_MEASURE WHERE ARTICLE_ID = :ID AND MEASURE_NAME_ID = :MEASURE_NAME_ID",
            Measure);
        if (FBlocked.contains(MeasureNameID))
            ExecSQL(R"(
                INSERT INTO BLOCKED_DSALE_MEASURE (ID, ARTICLE_ID, MEASURE_NAME_ID)
                VALUES (GEN_ID(BLOCKED_DSALE_MEASURE_ID, 1), :ID, :MEASURE_NAME_ID))",
                    Measure);
    }
}

void TArticle::StoreSupplierMeasures()
{
    for (const int SupplierID :
         QSet<int>(FStored.SupplierMeasures.keyBegin(), FStored.SupplierMeasures.keyEnd()) +
             QSet<int>(FSupplierMeasures.keyBegin(), FSupplierMeasures.keyEnd())) {
        const int MeasureNameID = FSupplierMeasures.value(SupplierID, -1);
        if (!FMeasuresChanged && MeasureNameID == FStored.SupplierMeasures.value(SupplierID, -1))
            continue;
        const TParams Own{{"ID", ID()}, {"SUPPLIER_ID", SupplierID}};
        ExecSQL("DELETE FROM SUPPLIER_AUTO_DEL_MEASURE WHERE ARTICLE_ID = :ID AND SUPPLIER_ID = :SUPPLIER_ID",
                Own);
        ExecSQL(R"(
            INSERT INTO SUPPLIER_AUTO_DEL_MEASURE (ID, MEASURE_ID, ARTICLE_ID, SUPPLIER_ID)
            SELECT GEN_ID(SUPPLIER_AUTO_DEL_MEASURE_ID, 1), ID, ARTICLE_ID,
                CAST(:SUPPLIER_ID AS INTEGER)
            FROM MEASURE
            WHERE ARTICLE_ID = :ID AND MEASURE_NAME_ID = :MEASURE_NAME_ID)",
                Own + TParams{{"MEASURE_NAME_ID", MeasureNameID}});
    }
}

void TArticle::Remove()
{
    for (const char* Document : {"PARCEL", "SALE_ITEM", "DELIVERY_ORDER_ITEM", "DENIAL"})
        if (QueryHasRows(QString("SELECT FIRST 1 ID FROM %1 WHERE ARTICLE_ID = :ID").arg(Document),
                         {{"ID", ID()}}))
            throw EError(
                "Стоката участва в документи и не може да бъде изтрита. Може да я направите неактивна.");
    for (const char* Owned : {"BLOCKED_DSALE_MEASURE", "SUPPLIER_AUTO_DEL_MEASURE", "SUBSTITUDE_ARTICLE",
                              "ARTICLE_PREF_SUPPLIER"})
        ExecSQL(QString("DELETE FROM %1 WHERE ARTICLE_ID = :ID").arg(Owned), {{"ID", ID()}});
    ExecSQL("DELETE FROM SUBSTITUDE_ARTICLE WHERE SUBSTITUDE_ARTICLE_ID = :ID", {{"ID", ID()}});
    TNomenklatureObject::Remove();
}

void TArticle::WriteToStream(TDVWriter& Writer) const
{
    TNomenklatureObject::WriteToStream(Writer);
    for (const TRecordTable* Part : {&Fund, &Info, &Register})
        Part->WriteToStream(*this, Writer);
    Writer.WriteInteger(static_cast<int>(FMeasures.size()));
    for (const TArticleMeasure& Measure : FMeasures) {
        Writer.WriteInteger(Measure.ID);
        Writer.WriteInteger(Measure.MeasureNameID);
        Writer.WriteString(Measure.Name);
        Writer.WriteString(Measure.ShortName);
        Writer.WriteInteger(Measure.Factor);
        Writer.WriteBoolean(Measure.IsAtomic);
    }
}

void TArticle::ReadFromStream(TDVReader& Reader)
{
    Clear();
    TNomenklatureObject::ReadFromStream(Reader);
    for (const TRecordTable* Part : {&Fund, &Info, &Register})
        Part->ReadFromStream(*this, Reader);
    for (int Left = Reader.ReadInteger(); Left > 0; --Left) {
        TArticleMeasure Measure;
        Measure.ID = Reader.ReadInteger();
        Measure.MeasureNameID = Reader.ReadInteger();
        Measure.Name = Reader.ReadString();
        Measure.ShortName = Reader.ReadString();
        Measure.Factor = Reader.ReadInteger();
        Measure.IsAtomic = Reader.ReadBoolean();
        FMeasures.push_back(Measure);
    }
    SetModified(false);
}
