#pragma once

#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"
#include "Src/reports/ReportClasses.h"

// A report that begins with a dialog:
//
//     class TShelfLifeReport : public TAskingReport<TShelfLifeDialog> {
//         void Prepare(const TShelfLifeDialog& P) override
//         {
//             AddQuery("Lots",
//                      "SELECT ... WHERE P.EXPIRY_DATE >= :FROM AND P.EXPIRY_DATE < :UNTIL" +
//                          Only("A.GROUP_ID", P.GroupIDs) + " ORDER BY " + P.SortExpression,
//                      {{"FROM", P.From()}, {"UNTIL", P.Until()}});
//         }
//     };
//
//     RegisterAskingReport<TShelfLifeReport>("Справка за изтекъл срок на годност");
//
// Its layout has the line  subtitle "{Choices}"  under the title: the period and the chosen filters. It also
// gets Period, Filters, StartDate, EndDate and the values of AddPharmacy.
template <typename TDialog>
class TAskingReport : public TCatalogueReport {
public:
    // The dialog has the report's name for a caption, unless it gives itself one. A dialog with a method
    // Preset(QObject* Context) is told what the caller stands on, or nullptr, before it opens.
    struct TParameters : TDVReportTempData {
        TDialog Dialog;

        void Create() override
        {
            if (!std::exchange(FIsPreset, true)) {
                if (Dialog.Caption.isEmpty())
                    Dialog.Caption = ReportName;
                if constexpr (requires { Dialog.Preset(Context); })
                    Dialog.Preset(Context);
            }
            Ask(Dialog);
        }

    private:
        bool FIsPreset = false;
    };

protected:
    virtual void Prepare(const TDialog& P) = 0;

private:
    void DataModuleCreate() final
    {
        const TDialog& Dialog = Parameters<TParameters>().Dialog;
        Prepare(Dialog); // its values come first, and win over those below
        AddChoices(Dialog);
    }
};

template <typename TReport>
void RegisterAskingReport(const QString& DataClass)
{
    RegisterReportDataClass<TReport, typename TReport::TParameters>(DataClass);
}
