#include "Src/shared-ui/choosing/DateSelectDialogForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/windows/DateDialogs.h"

#include <QKeyEvent>

#include <algorithm>

TDateSelectDialogForm::TDateSelectDialogForm(const QString& Caption, const std::vector<TDate>& Dates)
    : TTVNForm(Caption), FDates(Dates)
{
    TLayoutRow Row;
    for (const TDate& Date : Dates) {
        auto* Picker = TakeControl(Date.Name, new TDVObjectDateTimePicker);
        Picker->setDate(Date.Date);
        Picker->YearsAhead = Date.YearsAhead;
        Picker->PeriodStart = FPickers.empty() ? nullptr : FPickers.front();
        FPickers.push_back(Picker);
        Row.push_back(Date.Label);
        Row.push_back(Picker);
    }
    Lay({Row, {acConfirm, acCancel}});
    FPickers.front()->setFocus();
}

bool TDateSelectDialogForm::Execute()
{
    if (ShowModal() != mrOk)
        return false;
    for (size_t At = 0; At < FDates.size(); ++At)
        FDates[At].Date = FPickers[At]->date();
    return true;
}

bool TDateSelectDialogForm::KeyPreview(QKeyEvent& Key)
{
    const auto Picker = std::find(FPickers.begin(), FPickers.end(), focusWidget());
    if (!IsEnter(Key) || Picker == FPickers.end())
        return false;
    if (*Picker == FPickers.back())
        acConfirm->Execute();
    else
        Picker[1]->setFocus();
    return true;
}

bool SelectDate(const QString& Caption, const QString& Label, QDate& Date, int YearsAhead)
{
    return TDateSelectDialogForm(Caption.isEmpty() ? "Изберете дата" : Caption,
                                 {{"dtpDocDate", Label.isEmpty() ? "Дата :" : Label, Date, YearsAhead}})
        .Execute();
}

bool SelectDatePeriod(QDate& Start, QDate& End, const QString& Caption)
{
    return TDateSelectDialogForm(Caption,
                                 {{"dtpStartDate", "От дата :", Start}, {"dtpEndDate", "До дата :", End}})
        .Execute();
}
