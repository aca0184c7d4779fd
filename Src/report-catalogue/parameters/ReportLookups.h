#pragma once

#include "Src/report-catalogue/parameters/ReportChoices.h"
#include "Src/shared-ui/choosing/LookupField.h"

// What the dialogs of reports find by a typed text, or let the user choose from a list.

struct TReportArticles {
    bool ByNZOKCode = false; // only the fund's, known by its code
    QList<int> GroupIDs = {};
    int ProducerID = TReportChoices::All;
    bool IncludeNotSalable = false;
    EDrugs ListedDrugs = EDrugs::All; // narrows the list only: any other article can be typed

    TLookupField::TFound Load(int ID) const;
    TLookupField::TFound Find(const QString& Typed) const;
    TLookupField::TFound Pick(int CurrentID) const;
};

TLookupField::TFound LoadReportCustomer(int ID);
TLookupField::TFound FindCustomerByText(const QString& Typed); // as at the counter, or by booklet
TLookupField::TFound LookupCustomer(int CurrentID, bool ExcludeDefault);

TLookupField::TFound LoadReportDoctor(int ID);
TLookupField::TFound FindReportDoctor(const QString& Typed); // by UIN, number or name
TLookupField::TFound LookupDoctor(int CurrentID);
