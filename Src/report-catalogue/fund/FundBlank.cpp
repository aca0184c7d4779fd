#include "Src/report-catalogue/fund/FundReports.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/report-catalogue/common/BlankPeople.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/ReportClasses.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// All quantities follow a pack that the fund changes. The blank has the units of its own day, like the report.
int GivenThen(const TPrescriptionItem& Line)
{
    const TArticle& Article = Line.Article;
    const int Now = Article.AtomicMeasureFactor();
    const int Then = GetQueryValue(R"(
        SELECT FIRST 1 QUANTITY_PER_PACK
        FROM NHIF_ART_NZOK_HIST
        WHERE NHIF_PERIOD_ID = :PERIOD AND NZOK_CODE = :CODE)",
                                   {{"PERIOD", Article.NHIF_PERIOD_ID()}, {"CODE", Article.NZOK_CODE()}})
                         .toInt();
    return Then > 0 && Article.QUANTITY_PER_PACK() == Now ? int(qint64(Line.GivenQuantity()) * Then / Now)
                                                          : Line.GivenQuantity();
}

// What the pharmacy adds to the fund's blank. The blank has three fixed places for lines, so there are values
// and no rows. The caller's texts, where he gives any, are the indexes of the lines for those places; -1
// leaves one empty.
class TBlanksReportData : public TCatalogueReport {
    void DataModuleCreate() override
    {
        TPrescription Unfilled; // a template is designed without one
        TPrescription& Rp = Context ? Document<TPrescription>() : Unfilled;
        const TPrescriptionItem Empty(Rp);
        Currency Gross;
        for (int Place = 0; Place < TPrescription::LineCount; ++Place) {
            const int Index = DataStrings ? DataStrings->value(Place, "-1").toInt() : Place;
            const TPrescriptionItem& Line = Index < 0 ? Empty : Rp.GetItem(Index);
            AddLine(Line, QString::number(Place + 1));
            Gross += Line.PatientPriceNoDiscountForBlank();
        }
        AddPharmacy();
        AddQuery("CompanyData", "SELECT * FROM COMPANY_DATA");
        AddValues(BlankPeople(Rp));
        AddValues({{"PRESCRIPTION_NO", Rp.PrescriptionNo()},
                   {"PHARMACY_NO", GeneralOptions->PHARMACY_NO()},
                   {"PATIENT_TOTAL", Rp.PatientTotal()},
                   {"REMBURSATION_TOTAL", Rp.ReimbursationTotal()},
                   {"PATIENTTOTALNODISCOUNT", Gross},
                   {"BLANK_RECIPIENT_EGN", Rp.BlankRecipientEGN()},
                   {"SALE_DATE", Rp.SaleDate()},
                   {"PrescriptionDate", Rp.PrescriptionDate()},
                   {"PrescriptionPeriod", Rp.PrescriptionPeriod()},
                   {"PharmacistUIN", Rp.PharmacistUIN()},
                   {"PharmacistName", Rp.PharmacistName()}});
        for (const char* Property : {"ProtocolTypeID", "ProtocolNo", "ProtocolDate", "PartID", "AmbSheetNo",
                                     "AmbSheetPrescrNo", "DispDatePrevPart"})
            AddValues({{QString("Prescription") + Property, Rp.property(Property)}});
    }

    void AddLine(const TPrescriptionItem& Line, const QString& No)
    {
        AddValues({{"UNIT_SALE_PRICE_ITEM" + No, Line.UnitSalePrice()},
                   {"USPriceWithPosTOItem" + No, Line.UnitSalePriceWithPosDiscount()},
                   {"PATIENT_PRICE_ITEM" + No, Line.PatientPriceForBlank()},
                   {"PATIENTNODISCOUNT" + No, Line.PatientPriceNoDiscountForBlank()},
                   {"REIMBURSATION_PRICE_ITEM" + No, Line.ReimbursationPrice()},
                   {"GIVEN_QUANTITY_ITEM" + No, GivenThen(Line)},
                   {"ArticleNZOKCode" + No, Line.Article.NZOK_CODE()},
                   {"ArticleName" + No, Line.Article.ANAME()},
                   {"ArticleCyrName" + No, Line.Article.CYR_NAME()},
                   {"ArticleMKB" + No, Line.MKB()}});
    }
};

} // namespace

void RegisterFundBlank()
{
    RegisterReportDataClassNoParams<TBlanksReportData>("Бланки");
}
