#pragma once

#include "Library/dialogs/DVDialog.h"
#include "Src/core/users/Session.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/layouts/ReportDesigner.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"
#include "Src/reports/Reports.h"
#include "Tests/Support/Pharmacy.h"

// The dialog of a report that asks for a group and prints its articles.
class TGroupGoodsDialog : public TDVDialog {
public:
    PARAMETER(int, GroupID, "Група:", 1);
    TGroupGoodsDialog() : TDVDialog("Стоки от група") {}
};

class TGroupGoodsTempData : public TDVReportTempData {
public:
    static inline int Living = 0;
    TGroupGoodsTempData() { ++Living; }
    ~TGroupGoodsTempData() override { --Living; }

    int GroupID = 0;
    void Create() override
    {
        TGroupGoodsDialog Dialog;
        Ask(Dialog);
        GroupID = Dialog.GroupID;
    }
};

class TGroupGoodsReportData : public TDVReportData {
    Q_OBJECT

public:
    void DataModuleCreate() override
    {
        AddQuery("Goods", "SELECT * FROM ARTICLE WHERE GROUP_ID = :GROUP_ID ORDER BY CYR_NAME",
                 {{"GROUP_ID", Parameters<TGroupGoodsTempData>().GroupID}});
    }
};

// The sample pharmacy's reports and a report of the tests' own, as the manager sees them.
class Reports : public TPharmacyTest {
protected:
    enum { Manager = 11, Stefan = 14 };

    Reports()
    {
        InstallReports();
        if (!IsReportDataClassRegistered("Стоки от група"))
            RegisterReportDataClass<TGroupGoodsReportData, TGroupGoodsTempData>("Стоки от група");
        SetCurrentUser(Manager);
        Change(R"(INSERT INTO REPORT (ID, SORT_NO, MENU_ITEM_NAME, DATACLASS, REPORT_NAME, IS_STATIC,
                    TEMPLATE)
                  VALUES (1000, 50, 'Стоки от група', 'Стоки от група', 'Стоки от група', 'F',
                    :TEMPLATE))",
               {{"TEMPLATE", QByteArray("list Goods\n CYR_NAME \"Име\"\n")}});
        Controller.emplace(nullptr);
    }

    std::optional<TReportController> Controller;
};
