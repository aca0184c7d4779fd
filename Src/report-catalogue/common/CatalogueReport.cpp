#include "Src/report-catalogue/common/CatalogueReport.h"

#include "Src/report-catalogue/parameters/ReportChoices.h"
#include "Src/settings/AppGeneralOptions.h"

void TCatalogueReport::AddValues(const TParams& Values)
{
    for (const auto& Each : Values)
        Report.UserVariables.push_back({Each.first, [Value = Each.second] { return Value; }});
}

void TCatalogueReport::AddCompany()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    AddValues({{"TavorName", G.NAME()},
               {"UpravitelName", G.MOL()},
               {"TavorAddress", G.ADDRESS()},
               {"TavorTel", G.TEL()},
               {"RZOKCode", G.PHARMACY_NO()}});
}

void TCatalogueReport::AddPharmacy()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    AddValues({{"TavorName", G.PHARMACY_NAME()},
               {"UpravitelName", G.MANAGER_NAME()},
               {"TavorAddress", G.PHARMACY_ADDRESS()},
               {"TavorTel", G.TEL()},
               {"RZOKCode", G.PHARMACY_NO()}});
}

void TCatalogueReport::AddChoices(const TReportChoices& Chosen)
{
    QStringList Lines{Chosen.Period, Chosen.Filters};
    Lines.removeAll(QString());
    const auto Choices = [this, Lines] {
        TDataSet* Rows = Report.MainDataSet();
        if (Rows && !Rows->IsOpen())
            Rows->Open();
        return (Rows && Rows->IsEmpty() ? Lines + QStringList{"Няма данни за този избор."} : Lines)
            .join('\n');
    };
    Report.UserVariables.push_back({"Choices", Choices});
    const TAppGeneralOptions& G = *GeneralOptions;
    AddValues({{"Period", Chosen.Period},
               {"Filters", Chosen.Filters},
               {"StartDate", Chosen.StartDate},
               {"EndDate", Chosen.EndDate},
               {"CompanyName", G.NAME()},
               {"CompanyMOL", G.MOL()},
               {"CompanyAddress", G.ADDRESS()},
               {"PharmacyName", G.PHARMACY_NAME()},
               {"PharmacyNo", G.PHARMACY_NO()},
               {"PharmacyAddress", G.PHARMACY_ADDRESS()},
               {"ProfitMethod", G.PROFIT_METHOD()}});
    AddPharmacy();
}
