#pragma once

#include "Library/Controls/KeyedItems.h"
#include "Platform/db/Routines.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"

#include <QDateTime>

// What a report can ask for without a control of its own.
enum TReportInput {
    riMonth,          // a period; at first this whole month
    riMonthToDate,    // at first from the 1st to today
    riToday,          // at first only today
    riHalfMonth,      // at first this half of the month; << and >> turn to the next
    riLastHalfMonth,  // the same, but at first the half that was chosen last
    riWholeHalfMonth, // a half of the month that only << and >> change
    riTimes,
    riDealer,
    riArticle,
    riArticleByNZOKCode,
    riArticles,
    riArticlesByNZOKCode,
    riNZOKCodeRange,
    riCustomer,
    riPatient,
    riDoctor,
    riGroup,
    riGroups,
    riSupplier,
    riSuppliers,
    riProducer,
    riProducers,
    riShelf,
    riSaleOrDeliveryType,
    riDeliveryType,
    riSaleType,
    riStoreType,
    riIzpisvaneType,
    riReasonNZOK,
    riInvProtocols,
    riPromotions,
    riGroupByArticleGroup,
    riSalableOnly,
    riExcludeDelsAfterInv,
    riFixedBonusAmountNZOK,
    riSort,
    riOwn, // where the dialog's own PARAMETERs stand; without it they come last
};

struct TOrderField {
    QString OrderBy; // behind ORDER BY
    QString Caption;
};
using TOrderFields = std::vector<TOrderField>;

// The answers to those inputs. One that was not asked for says "all". Dates, times, ArticleID, CustomerID
// and DoctorID that are set before the dialog opens are what it begins with.
struct TReportChoices {
    static constexpr int All = -1;
    static constexpr int AllGroups = TArticleConditions::AllGroups;
    enum EStore { BothStores, FreeSaleOnly, NZOKOnly }; // the keys of the four inputs "Тип:"

    QDate StartDate, EndDate; // both belong to the period
    QTime StartTime{0, 0}, EndTime{23, 59, 59, 999};

    int DealerID = All, DoctorID = All, ArticleID = All, CustomerID = All, GroupID = AllGroups,
        SupplierID = All, ProducerID = All, ShelfID = All, ReasonID = All;
    QString DealerName, ArticleName, CustomerName, GroupName, SupplierName, ProducerName, ShelfName,
        ReasonName;

    // Empty for all. A single choice of an article, a group or a supplier stands here, too.
    QList<int> ArticleIDs, GroupIDs, SupplierIDs, ProducerIDs, InvProtocolIDs;
    QStringList ArticleList; // "code=name" for each of ArticleIDs
    QString InvProtocolNumbers;

    struct TRangeEnd {
        QString NZOKCode;
        int ArticleID = All;
        QString Name = {}, CyrName = {};
    };
    TRangeEnd StartArticle{"AA000"}, EndArticle{"ZZ000"};

    int SaleOrDeliveryType = BothStores, DeliveryTypeKey = BothStores, SaleTypeKey = BothStores,
        StoreTypeKey = BothStores;
    int IzpisvaneTypeKey = 0; // all; 1 a plain protocol, 2 waste, 3 samples, 4 shortage

    bool GroupByArticleGroup = false, SalableOnly = false, ExcludeDelsAfterInv = false,
         UseFixedBonusAmountNZOK = false, ShowNormalPromotions = false, ShowRepeatablePromotions = false;

    int SortIndex = 0;
    QString SortExpression;

    // The period for "X >= :FROM AND X < :UNTIL".
    QDateTime From() const { return {StartDate, StartTime}; }
    QDateTime Until() const { return QDateTime(EndDate, EndTime).addMSecs(1); }
    TParams Moments() const { return {{"SINCE", From()}, {"UNTIL", Until()}}; }
    TParams Days() const { return {{"START_DATE", StartDate}, {"END_DATE", EndDate}}; }

    // The printout shows them: "от 01.03.2026 до 31.03.2026 г.", "Група стоки: Козметика"
    QString Period;
    QString Filters;
};

// "Всички", and then the IDs and NAMEs of a query.
TKeyItems AllOr(const QString& Sql, int AllKey = 0);

// " AND A.GROUP_ID IN (3, 7)", and nothing where all are meant.
QString Only(const QString& Column, const QList<int>& IDs);
QString Only(const QString& Column, int ID);

QString JoinIDs(const QList<int>& IDs);   // "3,7"
QList<int> SplitIDs(const QString& Text); // what is no number is passed over
