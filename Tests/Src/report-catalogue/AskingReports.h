#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/reports/ReportClasses.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/SettingsFolder.h"

#include <QDateTimeEdit>
#include <QLabel>

// Base of tests that run all reports of the menu and answer their questions.
struct TAskingReportsTest : TOwnGoodsTest {
    TSettingsFolder Remembered; // without the choices that other tests have made

    // Enters the required person or article, from a prescription of the sample.
    static void NameWhatIsRequired(TForm& Form)
    {
        const QVariantList Sold = GetQueryValue(R"(
            SELECT FIRST 1 I.ARTICLE_ID, S.CUSTOMER_ID, P.DOCTOR_ID
            FROM PRESCRIPTION P
            JOIN SALE S ON S.ID = P.ID
            JOIN SALE_ITEM I ON I.SALE_ID = S.ID)")
                                      .toList();
        const QStringList Edits{"edArticle", "edCustomer", "edDoctor"};
        for (const QLabel* Label : Form.findChildren<QLabel*>())
            for (int At = 0; At < Edits.size() && Label->styleSheet().contains("red"); ++At)
                if (auto* Edit = Label->buddy()->findChild<TDVEdit*>(Edits[At]))
                    Edit->OnValueChanged({}, Sold.value(At).toString());
    }

    // All reports of the menu except for those whose code is missing.
    static std::vector<TReport> Asking(const TReportController& Controller)
    {
        // The first asks the revenue agency and shows nothing of the pharmacy. The second is a form of 2009.
        const QStringList Others{"Справка здравноосигурителен статус", "Отчет по НЗОК"};
        std::vector<TReport> Reports;
        for (int At = 0; At < Controller.ReportCount(); ++At)
            if (const TReport Report = Controller.GetReport(At);
                !Report.IsStatic && !Others.contains(Report.ReportName) &&
                IsReportDataClassRegistered(Report.DataClass))
                Reports.push_back(Report);
        EXPECT_GT(Reports.size(), 50u);
        return Reports;
    }
};
