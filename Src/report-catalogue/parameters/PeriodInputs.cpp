#include "Library/Controls/DVObjectControls.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/parameters/ReportInputControl.h"

#include <QPushButton>

namespace {

class TPeriodInput : public TReportInputControl {
public:
    explicit TPeriodInput(TReportInput Type) : FType(Type)
    {
        Rows = {{"От дата:", dpStartDate}, {"До дата:", dpEndDate}};
        Main = dpStartDate;
        if (Type >= riHalfMonth) {
            Rows[0].push_back(TurnButton("btnPreviousPeriod", "<<", -13));
            Rows[1].push_back(TurnButton("btnNextPeriod", ">>", 17));
        }
        for (TDVObjectDateTimePicker* Picker : {dpStartDate, dpEndDate}) {
            Picker->EnterAsTab = false;
            Picker->setEnabled(Type != riWholeHalfMonth);
        }
    }

    void Begin(const TReportChoices& Preset) override
    {
        const QDate Today = N18Date(), First = Today.addDays(1 - Today.day());
        if (Preset.StartDate.isValid() && Preset.EndDate.isValid())
            Show(Preset.StartDate, Preset.EndDate);
        else if (FType == riMonth)
            Show(First, First.addMonths(1).addDays(-1));
        else if (FType == riMonthToDate || FType == riToday)
            Show(FType == riToday ? Today : First, Today);
        else
            ShowHalfMonth(FLast);
    }

    void Read(TReportChoices& Choices) const override
    {
        Choices.StartDate = dpStartDate->Value().date();
        Choices.EndDate = dpEndDate->Value().date();
    }

    bool IsAnswered() const override
    {
        return dpStartDate->Value().isValid() && dpEndDate->Value().isValid();
    }

    void Restore(const TSettings& R) override
    {
        if (FType == riLastHalfMonth)
            FLast = R.Read("StartDate", FLast);
    }

    void Store(TSettings& R) const override
    {
        if (FType == riLastHalfMonth)
            R.Write("StartDate", dpStartDate->date());
    }

private:
    void Show(QDate First, QDate Last)
    {
        dpStartDate->SetValue(First.startOfDay());
        dpEndDate->SetValue(Last.startOfDay());
    }

    void ShowHalfMonth(QDate Day)
    {
        QDate First, Last;
        GetHalfMonthPeriod(Day, First, Last);
        Show(First, Last);
    }

    // Turns to the half of a month that holds the day so far from the start of the chosen half.
    QWidget* TurnButton(const QString& Name, const QString& Caption, int Days)
    {
        auto* Button = New<QPushButton>(Name, Caption);
        Button->setAutoDefault(false);
        QObject::connect(Button, &QPushButton::clicked, Button, [this, Days] {
            QDate First, Last;
            GetHalfMonthPeriod(dpStartDate->date(), First, Last);
            ShowHalfMonth(First.addDays(Days));
        });
        return Button;
    }

    const TReportInput FType;
    QDate FLast = N18Date(); // a day of the half-month to begin with
    TDVObjectDateTimePicker* const dpStartDate = New<TDVObjectDateTimePicker>("dpStartDate");
    TDVObjectDateTimePicker* const dpEndDate = New<TDVObjectDateTimePicker>("dpEndDate", TSince(dpStartDate));
};

class TTimesInput : public TReportInputControl {
public:
    TTimesInput()
    {
        Rows = {{"Начален час:", tpStartHour}, {"Краен час:", tpEndHour}};
        Main = tpStartHour;
        tpStartHour->EnterAsTab = tpEndHour->EnterAsTab = false;
    }

    void Begin(const TReportChoices& Preset) override
    {
        tpStartHour->setTime(Preset.StartTime);
        tpEndHour->setTime(Preset.EndTime);
    }

    // The whole last second belongs to the period.
    void Read(TReportChoices& Choices) const override
    {
        const QTime Start = tpStartHour->time(), End = tpEndHour->time();
        Choices.StartTime = Start.addMSecs(-Start.msec());
        Choices.EndTime = End.addMSecs(999 - End.msec());
    }

    bool IsAnswered() const override { return true; }

private:
    TDVObjectDateTimePicker* const tpStartHour =
        New<TDVObjectDateTimePicker>("tpStartHour", QString(), QString("HH:mm:ss"));
    TDVObjectDateTimePicker* const tpEndHour =
        New<TDVObjectDateTimePicker>("tpEndHour", QString(), QString("HH:mm:ss"));
};

} // namespace

TNewInput NewPeriodInput(TReportInput Type)
{
    if (Type == riTimes)
        return std::make_unique<TTimesInput>();
    return Type <= riWholeHalfMonth ? std::make_unique<TPeriodInput>(Type) : nullptr;
}
