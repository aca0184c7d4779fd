#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/stock/StockReports.h"

namespace {

struct TExpiryDialog : TRptCommonParamDialog {
    PARAMETER(QDate, ExpiryDate, "Към дата:", N18Date());
    PARAMETER(int, MinDays, "с оставащ срок на годност, по-кратък от", 0, "дни");

    TExpiryDialog()
        : TRptCommonParamDialog({riOwn, riGroups, riSaleOrDeliveryType, riProducer, riSort, riSalableOnly})
    {
        SettingsName = "Expiry";
        NotRemembered = {"MinDays"};
        ExpiryDate.IsMonth = true;
        SortFields = {{"ARTICLE_NAME", "По наименование на стоката"},
                      {"PARCEL_NO", "По партида"},
                      {"PARCEL_EXPIRY_DATE", "По срок на годност"},
                      {"SALE_PRICE DESC", "По ед. цена"}};
        MinDays.OnChanged = [this] {
            GetForm()->setWindowTitle(MinDays.Entered() ? "Справка за изтичащ срок на годност" : Caption);
        };
    }

    void CheckForm() override
    {
        TRptCommonParamDialog::CheckForm();
        if (!ExpiryDate.Entered().isValid()) {
            ExpiryDate.Control()->setFocus();
            throw EError("Въведете месец и година, например 06.27.");
        }
    }
};

class TSrokNaGodnostReportData : public TAskingReport<TExpiryDialog> {
    void Prepare(const TExpiryDialog& P) override
    {
        AddQuery("DBSrokNaGodnost",
                 QString("SELECT SP.*") + AndStoreName +
                     "FROM SP_SPR_SROK_NA_GODNOST(:AEXPIRY_DATE, :AMIN_DAYS, :PRODUCER_ID) SP WHERE TRUE" +
                     Only("ARTICLE_GROUP_ID", P.GroupIDs) +
                     OnlyStore("DELIVERY_TYPE_ID", P.SaleOrDeliveryType) + OnlySalable(P.SalableOnly) +
                     " ORDER BY " + P.SortExpression,
                 {{"AEXPIRY_DATE", P.ExpiryDate()},
                  {"AMIN_DAYS", P.MinDays()},
                  {"PRODUCER_ID", P.ProducerID == P.All ? QVariant() : P.ProducerID}});
        AddCompany();
        AddValues({{"KymData", P.ExpiryDate()}, {"MinPeriod", P.MinDays()}});
    }
};

struct TSvryhnali4nostiParamDialog : TRptCommonParamDialog {
    PARAMETER(int, Days, "Продажбите за последните:", 0, "дни");

    TSvryhnali4nostiParamDialog()
        : TRptCommonParamDialog({riSaleOrDeliveryType, riOwn, riGroup, Forgotten(riShelf), riSort})
    {
        Caption = "Свръхналичности";
        SettingsName = "Surplus";
        SortFields = {{"ARTICLE_CYR_NAME", "По наименование на стоката"},
                      {"QUANTITY_EXTRA", "По свръхналично количество"},
                      {"SUM_PRICE_EXTRA", "По стойност на свръхналичното количество"},
                      {"GIVEN_QUANTITY", "По брой продадено количество"}};
    }
};

class TSvryhnali4nostiReportData : public TAskingReport<TSvryhnali4nostiParamDialog> {
    void Prepare(const TSvryhnali4nostiParamDialog& P) override
    {
        const QDate Since = N18Date().addDays(-P.Days());
        AddQuery("DBSvryhnali4nosti",
                 R"(SELECT ARTICLE_ID, ARTICLE_NAME, ARTICLE_CYR_NAME, NZOK_CODE, GROUP_ID, SHELF, SHELF_ID,
                           QUANTITY_LEFT SUM_QUANTITY_LEFT, GIVEN_QUANTITY SUM_GIVEN_QUANTITY,
                           QUANTITY_EXTRA SUM_QUANTITY_EXTRA, SUM_DELIVERY_PRICE, SUM_SALE_PRICE,
                           SUM_PRICE_EXTRA SUM_EXTRA_PRICE
                    FROM SP_SPR_SVRYHNALI4NOSTI(:ADATE, :ADEL_TYPE_ID, :GROUP_ID)
                    WHERE TRUE)" +
                     Only("SHELF_ID", P.ShelfID) + " ORDER BY " + P.SortExpression,
                 {{"ADATE", Since},
                  {"ADEL_TYPE_ID", P.SaleOrDeliveryType},
                  {"GROUP_ID", P.GroupIDs.isEmpty() ? QVariant() : P.GroupID}});
        AddCompany();
        AddValues({{"Date", Since}, {"Days", P.Days()}});
    }
};

struct TReserveDialog : TRptCommonParamDialog {
    PARAMETER(int, Store, "Тип:", FreeSaleOnly,
              {{"Само за свободна продажба", FreeSaleOnly}, {"Само за здравна каса", NZOKOnly}});
    PARAMETER(bool, WithDeliveriesOnly, "Само доставяни стоки", true);

    TReserveDialog() : TRptCommonParamDialog({riGroup, riOwn, riSort})
    {
        SettingsName = "Reserve";
        SortFields = {{"ARTICLE_CYR_NAME", "Наименование на стоката"},
                      {"ARTICLE_NZOK_CODE", "Код по НЗОК"},
                      {"QUANTITY_MIN_RESERVE DESC", "Минимален запас"},
                      {"QUANTITY_MAX_RESERVE DESC", "Максимален запас"},
                      {"MIN_RESERVE_ORDER_QUANTITY DESC", "Поръчано кол. за мин. запас"},
                      {"MAX_RESERVE_ORDER_QUANTITY DESC", "Поръчано кол. за макс. запас"}};
    }
};

class TStokiSMinMaxZapasReportData : public TAskingReport<TReserveDialog> {
    void Prepare(const TReserveDialog& P) override
    {
        AddQuery("DBStokiSMinMaxZapasReportData",
                 R"(SELECT SP.*, A.GENERICA ARTICLE_GENERICA, A.IS_DRUG ARTICLE_IS_DRUG,
                           A.ACTIVE_QUANTITY ARTICLE_ACTIVE_QUANTITY, G.NAME ARTICLE_GROUP_NAME
                    FROM SP_SPR_MIN_MAX_RESERVE(:STORE, :WITH_DELIVERIES_ONLY) SP
                    LEFT JOIN ARTICLE A ON A.ID = SP.ARTICLE_ID
                    LEFT JOIN ARTICLE_GROUP G ON G.ID = SP.ARTICLE_GROUP_ID
                    WHERE TRUE)" +
                     Only("ARTICLE_GROUP_ID", P.GroupIDs) + " ORDER BY " + P.SortExpression,
                 {{"STORE", P.Store()}, {"WITH_DELIVERIES_ONLY", FlagText(P.WithDeliveriesOnly)}});
        AddValues({{"DeliveryTypeID", P.Store()},
                   {"ArticleGroupID", P.GroupID},
                   {"ArticlesWithDeliveriesOnly", P.WithDeliveriesOnly()},
                   {"ArticleGroupName", P.GroupIDs.isEmpty() ? QString() : P.GroupName}});
    }
};

struct TFirstArticleDeliveryParamDialog : TRptCommonParamDialog {
    PARAMETER(QDate, AfterDate, "След дата:", N18Date().addDays(1 - N18Date().day()));

    TFirstArticleDeliveryParamDialog() : TRptCommonParamDialog({riOwn, riDeliveryType, riSort, riSalableOnly})
    {
        SettingsName = "FirstDelivery";
        SortFields = {{"ARTICLE_ID", "По код на стока"},
                      {"ARTICLE_NZOK_CODE", "По код по НЗОК"},
                      {"ARTICLE_CYR_NAME", "По наименование"},
                      {"DELIVERY_DATE", "По дата на доставката"},
                      {"DELIVERY_TYPE_ID", "По тип на доставката"},
                      {"QUANTITY_LEFT", "По налично количество"}};
    }
};

class TFirstArticleDeliveryReportData : public TAskingReport<TFirstArticleDeliveryParamDialog> {
    void Prepare(const TFirstArticleDeliveryParamDialog& P) override
    {
        AddQuery("DBFirstArticleDelivery",
                 QString("SELECT SP.*") + AndStoreName +
                     "FROM SP_SPR_FIRST_ARTICLE_DELIVERY(:AFTER_DATE, :STORE, 'F') SP WHERE TRUE" +
                     OnlySalable(P.SalableOnly) + " ORDER BY " + P.SortExpression,
                 {{"AFTER_DATE", P.AfterDate()}, {"STORE", P.DeliveryTypeKey}});
        AddCompany();
        AddValues(SalableValues(P.SalableOnly));
        AddValues({{"AfterDateTime", P.AfterDate()},
                   {"DeliveryTypeStr",
                    QStringList{"Всички", "Свободни продажби", "Здравна каса"}[P.DeliveryTypeKey]}});
    }
};

} // namespace

void RegisterStockWarnings()
{
    RegisterAskingReport<TSrokNaGodnostReportData>("Справка за изтекъл срок на годност");
    RegisterAskingReport<TSvryhnali4nostiReportData>("Справка за свръхналичности според продажбите");
    RegisterAskingReport<TStokiSMinMaxZapasReportData>("Справка за минимален и максимален запас");
    RegisterAskingReport<TFirstArticleDeliveryReportData>("Стоки с първа доставка след дата");
}
