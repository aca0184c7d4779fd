#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVExpiryDateEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Platform/reports/ReportFiles.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Tests/Folders.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QCheckBox>
#include <QDir>
#include <QRegularExpression>

#include <gmock/gmock-matchers.h>

// Runs a stored report with its stored layout. Answers the printed text, with one blank between words and
// without the time of printing. The pages are kept in build/printed, to be looked at.
inline std::string Printed(const QString& Name, QObject* Context = nullptr)
{
    InstallReports();
    RegisterReportCatalogue();
    std::optional<TReportController> Own; // for tests without a main window
    TReportController& Controller = ReportController ? *ReportController : Own.emplace(nullptr);
    const QVariantList Stored =
        GetQueryValue("SELECT DATACLASS, TEMPLATE FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Name}})
            .toList();
    Controller.Context = Context;
    const auto Data = Controller.CreateReportDataModule(Stored.value(0).toString(), Name);
    const QString Layout = QString::fromUtf8(Stored.value(1).toByteArray());
    QDir().mkpath(BuildPath("printed"));
    const auto Pages = Data->Report.MakePages(Layout);
    SavePdf(*Pages, BuildPath("printed") + '/' + Name + ".pdf");
    EXPECT_EQ(Pages->Missing().join(' '), "") << qPrintable(Name);
    return MatrixText(*Data->Report.MakePages(Layout, true))
        .simplified()
        .remove(QRegularExpression("Отпечатано на \\S+ \\S+"))
        .toStdString();
}

// Confirms the next dialog with these values in its controls.
inline void Choose(TAnswers& Answers, const QVariantMap& Values)
{
    Answers.Do([Values](TForm& Form) {
        for (const auto& [Name, Value] : Values.asKeyValueRange()) {
            QWidget* Control = Find<QWidget>(Form, Name);
            if (auto* Combo = dynamic_cast<TDVObjectComboBox*>(Control))
                Combo->SetKeyValue(Value.toInt()), emit Combo->currentIndexChanged(Combo->currentIndex());
            else if (auto* Picker = dynamic_cast<TDVObjectDateTimePicker*>(Control))
                Picker->SetValue(Value.toDateTime());
            else if (auto* Month = dynamic_cast<TDVExpiryDateEdit*>(Control))
                Month->SetValue(Value);
            else if (auto* Box = dynamic_cast<QCheckBox*>(Control))
                Box->setChecked(Value.toBool());
            else if (Name.startsWith("ed") && dynamic_cast<TDVEdit&>(*Control).OnValueChanged)
                dynamic_cast<TDVEdit&>(*Control).OnValueChanged({}, Value.toString());
            else
                dynamic_cast<TDVEdit&>(*Control).SetValue(Value);
        }
        Find<TAction>(Form, "acConfirm")->Execute();
    });
}
