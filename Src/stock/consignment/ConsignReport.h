#pragma once

#include <QDate>
#include <QObject>

// Consignment goods are paid as they are sold. A report tells their supplier what was sold in a period, at
// buy prices, and marks those lines of sales, so that no later report counts them again. What customers bring
// back of reported sales comes off the next report.
class TConsignReport : public QObject {
public:
    explicit TConsignReport(int SupplierID) : SupplierID(SupplierID) {}

    const int SupplierID;
    int ID = -1;
    QDate BeginDate, EndDate; // both days count

    void SuggestPeriod(); // from the oldest sale that no report has counted up to today
    void Load(int ID);
    bool Save(); // stores a new report; false when there is nothing to report
    void Print();
};
