#pragma once

#include "Platform/forms/Layout.h"
#include "Platform/settings/Settings.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

#include <QCheckBox>
#include <QScrollArea>

#include <memory>

class TRptCommonParamDialog;

// One input in the open dialog of a report. Its widgets belong to the window.
class TReportInputControl {
public:
    virtual ~TReportInputControl() = default;

    TLayoutRows Rows;
    QWidget* Main = nullptr; // takes the focus when the input is refused

    virtual void Begin(const TReportChoices& Preset) {} // called after Restore
    virtual void Read(TReportChoices& Choices) const = 0;
    virtual QString Chosen() const { return {}; } // the filter in words; empty for "all"
    virtual bool IsAnswered() const { return !Chosen().isEmpty(); }

    virtual void Restore(const TSettings& R) {}
    virtual void Store(TSettings& R) const {}

protected:
    template <typename TWidget, typename... TArguments>
    static TWidget* New(const QString& Name, const TArguments&... Arguments)
    {
        auto* Widget = new TWidget(Arguments...);
        Widget->setObjectName(Name);
        return Widget;
    }
};

// Each makes the inputs of its kind, and gives nothing for the others.
using TNewInput = std::unique_ptr<TReportInputControl>;
TNewInput NewPeriodInput(TReportInput Type);
TNewInput NewChoiceInput(TReportInput Type, const TOrderFields& SortFields);
TNewInput NewLookupInput(TReportInput Type, const TRptCommonParamDialog& Dialog);

// What a ticked box tells the program to do, as the paper tells its reader: "Включвай сторнираните позиции"
// is "със сторнираните позиции". Empty for one that isn't ticked, and for groups, which the reader sees.
QString TickedInWords(const QCheckBox& Box);

// A box as large as what it holds; beyond a height it scrolls.
class TGrowingBox : public QScrollArea {
public:
    TGrowingBox(QWidget* Content, int MaxHeight);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;

private:
    const int FMaxHeight;
};
