#pragma once

#include <QDate>
#include <QList>
#include <QObject>

// Whether somebody's health insurance is paid, as the revenue agency tells it.

// The question. As the context of the report, it spares the report its dialog.
struct TZdravnoosiguritelenStatusData : QObject {
    QString EGN; // or a foreigner's number
    QString PracticeNo;
};

struct TInsuranceStatus {
    struct TMonth {
        int Year;
        int Month;
    };

    bool HasInsurance = false;
    QString Name;
    QString StatusMessage;
    QString Message; // of the check itself
    QString StatusCheckDate, CalcDate, PrintDate;
    QList<TMonth> InvalidMonths;
};

inline const QString InsuranceStatusReport = "Справка здравноосигурителен статус";

// Raises when the agency can't be reached or refuses.
TInsuranceStatus CheckNRAHealthInsurance(const TZdravnoosiguritelenStatusData& Question);
