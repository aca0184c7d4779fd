#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/stock/StockReports.h"
#include "Src/report-catalogue/stock/StockRows.h"

namespace {

// What the three lists of the stock ask alike; each shows the inputs that it heeds.
struct TAvailabilityDialog : TRptCommonParamDialog {
    enum { ConsignmentOnly = 3, DrugsOnly, OwnFreeSaleOnly };
    PARAMETER(int, QntUnder, "Нал. под минимум:", 0, "опаковки");
    PARAMETER(QDate, ToDate, "Към дата:", N18Date());
    PARAMETER(int, Type, "Тип:", BothStores,
              {{"Всички", BothStores},
               {"Само за свободна продажба", FreeSaleOnly},
               {"Само за здравна каса", NZOKOnly},
               {"Само за консигнация", ConsignmentOnly},
               {"Само опиатите", DrugsOnly},
               {"Само своб. продажба без консигнация", OwnFreeSaleOnly}});

    TAvailabilityDialog()
        : TRptCommonParamDialog({riOwn, riGroups, riShelf, riSupplier, riSort, riSalableOnly})
    {
        Caption = "Стокова наличност";
        SettingsName = "Availability";
        SortFields = {{"ARTICLE_ID", "По номер на стока"},
                      {"ARTICLE_CYR_NAME", "По наименование на стока"},
                      {"SHELF_NAME, ARTICLE_CYR_NAME", "По наименование на рафт"},
                      {"SUMA_POKUPNI_CENI_BEZ_DDS DESC", "По стойност на стока"},
                      {"PACKS DESC", "По наличност на стоката в опаковки"},
                      {"ANZOK_NZOK_CODE", "По НЗОК код"},
                      {"ARTICLE_GROUP_ID, ARTICLE_CYR_NAME", "По код на група"}};
    }

    QString OfArticles() const
    {
        return Only("ARTICLE_GROUP_ID", GroupIDs) + OnlySalable(SalableOnly) +
               (Type == DrugsOnly ? " AND ARTICLE_IS_DRUG = 'T'" : "");
    }

    QString OfDeliveries() const
    {
        return Type == DrugsOnly         ? QString()
               : Type == OwnFreeSaleOnly ? " AND DELIVERY_TYPE_ID = 1"
                                         : OnlyStore("DELIVERY_TYPE_ID", Type);
    }

    // Blocked are the lots of a blocked parcel and those held back.
    TStockChoice Choice(bool OnlyBlocked) const
    {
        TStockChoice Chosen;
        Chosen.Lots.OfArticles = OfArticles() + Only("ARTICLE_PRODUCER_ID", ProducerIDs);
        Chosen.Lots.OfDeliveries = OfDeliveries() + Only("SUPPLIER_ID", SupplierID);
        if (OnlyBlocked)
            Chosen.Lots.OfLots =
                " AND (L.IS_NOT_FOR_SALE = 'T' OR (SELECT IS_BLOCKED FROM PARCEL WHERE ID = L.PARCEL_ID) = 'T')";
        Chosen.ShelfID = ShelfID;
        Chosen.PacksUnder = QntUnder;
        Chosen.OrderBy = SortExpression;
        return Chosen;
    }

    QString GroupNames() const
    {
        if (GroupIDs.isEmpty())
            return "Всички";
        const QString Sql =
            "SELECT NAME FROM ARTICLE_GROUP WHERE TRUE" + Only("ID", GroupIDs) + " ORDER BY NAME";
        return FillStringsFromQuery(Sql, "NAME").join(", ");
    }

    TParams Values() const
    {
        return SalableValues(SalableOnly) + TParams{{"QntUnder", std::max(0, QntUnder())},
                                                    {"ToDate", ToDate()},
                                                    {"GroupNames", GroupNames()},
                                                    {"DeliveryType", Type()},
                                                    {"SupplierID", std::max(0, SupplierID)},
                                                    {"SupplierName", SupplierName},
                                                    {"ShelfID", std::max(0, ShelfID)},
                                                    {"ShelfName", ShelfName}};
    }
};

struct TStockByLotsDialog : TAvailabilityDialog {
    TStockByLotsDialog()
    {
        SortFields[0].OrderBy += ", PARCEL_PARCEL_NO";
        SortFields[1].OrderBy += ", PARCEL_PARCEL_NO";
        SortFields[2] = {"PARCEL_PARCEL_NO", "По номер на партида"};
        SortFields[3] = {"DELIVERY_INVOICE_NO, ARTICLE_CYR_NAME", "По номер на фактура"};
        SortFields[4].Caption = "По наличност от партида в опаковки";
    }

    void CheckForm() override
    {
        TAvailabilityDialog::CheckForm();
        if (ToDate.Entered() < N18Date() &&
            !Confirm(
                "Избрали сте ЗАДНА ДАТА в справката за стокова наличност!\n"
                "Тя се изчислява от всички движения след тази дата. Обикновено това отнема няколко секунди, а за "
                "дата преди години - повече.\n"
                "Тази справка е предвидена да се стартира към дата само със счетоводни цели, за да се "
                "визуализира стойността на ДДС-то на наличната стока към момента на регистрация по ДДС на "
                "аптеката.\n"
                "За всички останали случаи може да се ползва справка \"Оборотна ведомост\", която също "
                "показва наличностите на всички стоки към начална и крайна дата, но е много по-бърза. Също "
                "за една определена стока ползвайте справка \"Картон на Стока\".\n\n"
                "Сигурни ли сте, че желаете да стартирате справката към дата?"))
            throw EAbort();
    }
};

class TNalichnostiWTavorataReportData : public TAskingReport<TStockByLotsDialog> {
    void Prepare(const TStockByLotsDialog& P) override
    {
        const bool Blocked = TempData->ReportName == "Стокова наличност по партиди (блок. позиции)";
        TStockChoice Choice = P.Choice(Blocked);
        Choice.Lots.WithParcels = true;
        const QDate Day = P.ToDate() < N18Date() ? P.ToDate() : QDate();
        AddRows("DBNalichnostiWTavorata", StockByLots(Transaction(), Day, Choice));
        AddValues(P.Values());
        AddValues({{"ShowOnlyBlockedPositions", FlagText(Blocked)}});
    }
};

struct TStockByArticlesDialog : TAvailabilityDialog {
    TStockByArticlesDialog()
    {
        ToDate.Visible = false;
        InputParams.insert(InputParams.begin() + 2, riProducers);
    }
};

class TNalichnostiPoStokiReportData : public TAskingReport<TStockByArticlesDialog> {
    void Prepare(const TStockByArticlesDialog& P) override
    {
        const bool Blocked = TempData->ReportName == "Стокова наличност по стоки (блок. позиции)";
        AddRows("DBNalichnostiPoStoki", StockByArticles(Transaction(), P.Choice(Blocked)));
        AddValues(P.Values());
        AddValues({{"DeliveryTypeID", P.Type()}, {"ShowOnlyBlockedPositions", FlagText(Blocked)}});
    }
};

struct TSoldOutDialog : TAvailabilityDialog {
    PARAMETER(QDate, DeliveriesAfter, "Доставки след:", N18Date().addDays(1 - N18Date().day()));

    TSoldOutDialog()
    {
        Caption = "Стоки с нулева наличност";
        SettingsName = "SoldOut";
        QntUnder.Visible = ToDate.Visible = false;
        Type.Items.resize(DrugsOnly);
        InputParams = {riOwn, riGroups, riShelf, riSort, riSalableOnly};
        SortFields.erase(SortFields.begin() + 3, SortFields.begin() + 5); // without quantities
    }
};

class TNulevaNalichnostReportData : public TAskingReport<TSoldOutDialog> {
    void Prepare(const TSoldOutDialog& P) override
    {
        AddQuery("DBNulevaNalichnost",
                 QString("SELECT SP.*") + AndStoreName + "FROM SP_SPR_NUL_NALICH_PO_STOKI SP WHERE TRUE" +
                     P.OfArticles() + P.OfDeliveries() + Only("SP.SHELF_ID", P.ShelfID) +
                     " AND DELIVERY_DEL_DATE > :DEL_DATE ORDER BY " + P.SortExpression,
                 {{"DEL_DATE", P.DeliveriesAfter()}});
        AddValues(P.Values());
    }
};

} // namespace

void RegisterAvailabilityReports()
{
    RegisterAskingReport<TNalichnostiWTavorataReportData>("Стокова наличност");
    RegisterAskingReport<TNalichnostiPoStokiReportData>("Стокова наличност по стоки");
    RegisterAskingReport<TNulevaNalichnostReportData>("Стоки с нулева наличност");
}
