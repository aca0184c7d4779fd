#pragma once

#include "Src/reports/ReportData.h"

#include <QDate>

class TGrid;

// What a list window hands over when it prints its rows:
//
//     TNomenclatureReportContext List(TNomenclatureReportContext::Doctors, ServedGrid());
//     PreviewReport("Списък на лекарите", &List);
class TNomenclatureReportContext : public QObject {
    Q_OBJECT

public:
    enum EKind {
        Articles, // read by the report itself
        ArticlesOrvel,
        Groups,
        Measures,
        Parcels,
        Shelves,
        Suppliers,
        Producers,
        Customers,
        Doctors,
        Sales,
        OtherSales,
        Expenses
    };
    explicit TNomenclatureReportContext(int Kind, TDataSet* DataSet = nullptr) : Kind(Kind), DataSet(DataSet)
    {}
    TNomenclatureReportContext(int Kind, const TGrid& Grid); // with what its filter says

    int Kind;
    TDataSet* DataSet; // printed as it stands
    bool NZOKOnly = false;
    QString Caption, Filter;
    QDate StartDate, EndDate;
};

// The lists of nomenclatures, sales and expenses.
class TNomenclatureReportData : public TDVReportData {
    Q_OBJECT

public:
    void DataModuleCreate() override;

private:
    void PrepareArticles(bool NZOKOnly);
};
