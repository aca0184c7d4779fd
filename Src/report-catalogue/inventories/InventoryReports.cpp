#include "Src/report-catalogue/inventories/InventoryReports.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/documents/FiscalWords.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/ReportClasses.h"
#include "Src/stock/consignment/ConsignReport.h"
#include "Src/stock/consignment/ConsignReversion.h"
#include "Src/stock/old-protocols/ProtocolInfo.h"

namespace {

QString PrintedRemark(const QString& Table, int ID)
{
    return MaskFiscalWords(
        GetQueryValue("SELECT REMARK FROM " + Table + " WHERE ID = :ID", {{"ID", ID}}).toString());
}

class TInventorizationReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Protocol = Document<TInvOldProtocolInfo>();
        const TParams ID{{"ID", Protocol.ID}};
        AddQuery("DBInvCorData", R"(SELECT C.*, U.NAME USER_NAME
                                    FROM INV_COR C
                                    LEFT JOIN APP_USER U ON U.ID = C.USER_ID
                                    WHERE C.ID = :ID)",
                 ID);
        AddQuery("DBInventorization",
                 Protocol.IsFull
                     ? "SELECT * FROM SP_SPR_INVENTORY_FULL_INFO(:ID) ORDER BY ARTICLE_CYR_NAME"
                     : "SELECT * FROM SP_SPR_INVENTORIZATION(:ID, NULL, NULL, 'F') ORDER BY ARTICLE_CYR_NAME",
                 ID);
        AddCompany();
        AddValues({{"Comment", PrintedRemark("INV_COR", Protocol.ID)}});
    }
};

class TSalePriceCorrectionReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const int ID = Document<TSalePriceProtocolInfo>().ID;
        AddQuery("DBSalePriceCorrectionData",
                 R"(SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, C.REMARK, U.NAME USER_NAME
                    FROM SALE_PRICE_COR C
                    LEFT JOIN APP_USER U ON U.ID = C.USER_ID
                    WHERE C.ID = :ID)",
                 {{"ID", ID}});
        AddQuery("DBSalePriceCorrection",
                 R"(SELECT I.QUANTITY_LEFT, I.OLD_SALE_PRICE, I.NEW_SALE_PRICE, A.ID ARTICLE_ID,
                           A.CYR_NAME ARTICLE_CYR_NAME, N.SHORT_NAME MEASURE_SHORT_NAME, D.DEL_TYPE_ID,
                           P.PARCEL_NO PARCEL_PARCEL_NO, T.NAME DEL_TYPE_NAME, M.FACTOR ATOMIC_MEASURE_FACTOR,
                           I.QUANTITY_LEFT * 1E0 / M.FACTOR PACKS,
                           CAST((I.NEW_SALE_PRICE - I.OLD_SALE_PRICE) * I.QUANTITY_LEFT / M.FACTOR AS NUMERIC(18,2)) DELTA
                    FROM SALE_PRICE_COR_ITEM I
                    LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                    LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
                    LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
                    LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
                    LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
                    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                    LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
                    WHERE I.SALE_PRICE_COR_ID = :ID
                    ORDER BY A.CYR_NAME, I.ID)",
                 {{"ID", ID}});
        AddCompany();
        AddValues({{"Comment", PrintedRemark("SALE_PRICE_COR", ID)}});
    }
};

class TConsignReversionReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const int ID = Document<TConsignReversion>().ID;
        AddQuery(
            "DBConsignReversion",
            R"(SELECT C.*, U.NAME USER_NAME, T.NAME TYPE_NAME, D.DOCUMENT_NO DELIVERY_DOCUMENT_NO, D.DEL_DATE,
                      S.NAME SUPPLIER_NAME, S.ADDRESS, S.BULSTAT
               FROM INV_COR C
               LEFT JOIN APP_USER U ON U.ID = C.USER_ID
               LEFT JOIN N_INV_COR_TYPE T ON T.ID = C.DOCUMENT_TYPE_ID
               LEFT JOIN DELIVERY D ON D.ID = C.DELIVERY_ID
               LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
               WHERE C.ID = :ID)",
            {{"ID", ID}});
        AddQuery("DBConsignReversionDetail",
                 R"(SELECT A.ID ARTICLE_ID, A.CYR_NAME ARTICLE_NAME, P.PARCEL_NO, N.NAME MEASURE_NAME,
                           N.SHORT_NAME SHORT_MEASURE_NAME,
                           M.FACTOR * 1E0 * L.QUANTITY / MA.FACTOR SUM_QUANTITY,
                           CAST(L.BUY_PRICE * L.QUANTITY / MA.FACTOR AS NUMERIC(18,2)) SUM_BUY_PRICE,
                           M.FACTOR * -1E0 * I.QUANTITY / MA.FACTOR GIVEN_QUANTITY,
                           CAST(-L.BUY_PRICE * I.QUANTITY / MA.FACTOR AS NUMERIC(18,2)) SUM_GIVEN_BUY_PRICE,
                           M.FACTOR * 1E0 * (I.OLD_QUANTITY_LEFT + I.QUANTITY) / MA.FACTOR QUANTITY_LEFT,
                           CAST(L.BUY_PRICE * (I.OLD_QUANTITY_LEFT + I.QUANTITY) / MA.FACTOR AS NUMERIC(18,2))
                               SUM_LEFT_BUY_PRICE
                    FROM INV_COR_ITEM I
                    LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
                    LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
                    LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
                    LEFT JOIN MEASURE MA ON MA.ARTICLE_ID = A.ID AND MA.IS_ATOMIC = 'T'
                    LEFT JOIN MEASURE M ON M.ID = IIF(L.MEASURE_ID > 0, L.MEASURE_ID, MA.ID)
                    LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
                    WHERE I.INV_COR_ID = :ID
                    ORDER BY L.ID)",
                 {{"ID", ID}});
        AddCompany();
        AddValues({{"Comment", PrintedRemark("INV_COR", ID)}});
    }
};

class TConsignReportReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Sold = Document<TConsignReport>();
        AddQuery(
            "DBConsignReport",
            "SELECT * FROM SP_SPR_CONSIGN_REPORT(:START_DATE, :END_DATE, :SUPPLIER, :ID) ORDER BY DELIVERY_ITEM_ID",
            {{"START_DATE", Sold.BeginDate},
             {"END_DATE", Sold.EndDate},
             {"SUPPLIER", Sold.SupplierID},
             {"ID", Sold.ID}});
        AddCompany();
        AddValues({{"Start_Date", Sold.BeginDate},
                   {"End_Date", Sold.EndDate},
                   {"SUPPLIER_ID", Sold.SupplierID},
                   {"SUPPLIER_NAME", GetSupplierName(Sold.SupplierID)}});
    }
};

} // namespace

void RegisterInventoryReports()
{
    RegisterReportDataClassNoParams<TInventorizationReportData>("Инвентаризация");
    RegisterReportDataClassNoParams<TSalePriceCorrectionReportData>("Протокол за промяна на продажни цени");
    RegisterReportDataClassNoParams<TConsignReversionReportData>("Връщане от консигнация");
    RegisterReportDataClassNoParams<TConsignReportReportData>("Отчет по консигнация");
}
