#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Src/partners/agency/AgencySettings.h"

// The days of a report to the drug agency, as the user enters them. F1 gives those of the very first one.
class TSespaReportPeriod : public TFreeForm<TSespaReportPeriod> {
    Q_OBJECT
    PUBLISHED(QDate, FromDate, QDate::currentDate())
    PUBLISHED(QDate, ToDate, QDate::currentDate())

public:
    TSespaReportPeriod() { SetDialogFormCaption("УКАЗВАНЕ НА ПЕРИОД"); }

    TDialogControls GetDialogControls() const override
    {
        return {{"FromDate", "Начална дата на отчет :"}, {"ToDate", "Крайна дата на отчет (вкл.) :"}};
    }
    TDialogActions GetDialogActions() override
    {
        return {
            {"acGetInitialReportPeriod", "Начален", "F1", [this] { Set(GetSespaInitialReportPeriod()); }}};
    }
    void Validate() override
    {
        if (!FromDate().isValid() || !ToDate().isValid())
            throw EInvalidProperty(FromDate().isValid() ? "ToDate" : "FromDate",
                                   "Въведете начална и крайна дата!");
        if (FromDate() > ToDate())
            throw EInvalidProperty("FromDate", "Началната дата е по-късна от крайната!");
    }

    void Set(const TSespaPeriod& Period)
    {
        SetFromDate(Period.First);
        SetToDate(Period.Last);
    }
    TSespaPeriod Period() const { return {FromDate(), ToDate()}; }
};
