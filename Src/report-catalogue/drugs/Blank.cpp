#include "Src/report-catalogue/drugs/DrugReports.h"

#include "Src/report-catalogue/common/BlankPeople.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/special-sales/drugs/DrugSale.h"

namespace {

// What the pharmacy adds to a special form. That has three fixed places, so there are values and no rows.
class TSaleDrugBlanksReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        const auto& Sale = Document<TDrugSale>();
        Currency Gross;
        for (int Index = 0; Index < TDrugSale::ItemsCount; ++Index) {
            const TDrugSaleItem& Line = Sale.Item(Index);
            const QString No = QString::number(Index + 1);
            AddValues({{"UNIT_SALE_PRICE_ITEM" + No, Line.UnitSalePrice()},
                       {"PRICE" + No, Line.GetTotalPrice()},
                       {"PATIENTNODISCOUNT" + No, Line.PriceNoDiscount()},
                       {"QUANTITY" + No, Line.Quantity()},
                       {"ArticleName" + No, Line.Article.ANAME()},
                       {"ArticleCyrName" + No, Line.Article.CYR_NAME()}});
            Gross += Line.PriceNoDiscount();
        }
        AddPharmacy();
        AddValues(BlankPeople(Sale));
        AddValues({{"PRESCRIPTION_NO", Sale.SaleDocNo()},
                   {"PHARMACY_NO", GeneralOptions->PHARMACY_NO()},
                   {"TOTAL", Sale.GetTotalPrice()},
                   {"SALE_DATE", Sale.SaleDate()},
                   {"PATIENTTOTALNODISCOUNT", Gross},
                   {"PrescriptionDate", Sale.PrescriptionDate()},
                   {"DrugSaleTypeID", Sale.DrugSaleTypeID()},
                   {"FormNo", Sale.FormNo()},
                   {"PatientEGN", Sale.Customer.PatientEGN()},
                   {"DispenserUIN", Sale.DispenserUIN()}});
    }
};

} // namespace

void RegisterDrugBlank()
{
    RegisterReportDataClassNoParams<TSaleDrugBlanksReportData>("Бланки за рец. опиати");
}
