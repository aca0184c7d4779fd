#pragma once

#include "Src/documents/FundBlank.h"

#include <QDateTime>
#include <QStringList>

#include <functional>
#include <optional>

class TPrescription;

// A medicine that the patient got on a stored prescription.
struct TDispensed {
    int SaleID = -1;
    QDateTime SaleDate;
    int PrescriptionNo = 0;
    QDate PrescriptionDate;
    TFundBlank PrescriptionTypeID = fbWhite;
    int ArticleID = -1;
    QString NZOKCode, ATCCode, Name;
    QString MKB;
    int Quantity = 0;
};
using TDispensings = QList<TDispensed>;

// What the patient of a prescription got in the weeks around it, oldest first and without cancelled sales.
// The history is read once, when a rule first needs it, and only as far back as the rules look.
class TPatientHistory {
public:
    using TTest = std::function<bool(const TDispensed& Row)>;

    explicit TPatientHistory(const TPrescription& Prescription);

    QDate HalfMonthStart, HalfMonthEnd; // of the half-month in which the sale is
    int ChecksPeriod;                   // most rules look back this many days

    // These answer what the patient got on other prescriptions: between two days, both included, or in a
    // number of days up to that of the sale.
    TDispensings Between(QDate First, QDate Last, const TTest& Test) const;
    TDispensings InLast(int Days, const TTest& Test) const;
    TDispensings Lately(const TTest& Test) const { return InLast(ChecksPeriod, Test); }
    TDispensings InHalfMonth(const TTest& Test) const { return Between(HalfMonthStart, HalfMonthEnd, Test); }

private:
    const TDispensings& Rows() const;

    const TPrescription& FPrescription;
    mutable std::optional<TDispensings> FRows;
};

int TotalQuantity(const TDispensings& Rows);

// The name of a stored prescription in messages, and the names of those in some rows, each once.
QString PrescriptionText(int PrescriptionNo, QDate PrescriptionDate, QDate SaleDate);
QStringList PrescriptionTexts(const TDispensings& Rows);
