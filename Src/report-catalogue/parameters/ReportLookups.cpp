#include "Src/report-catalogue/parameters/ReportLookups.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

using TFound = TLookupField::TFound;

namespace {

TArticleConditions ConditionsOf(const TReportArticles& Articles)
{
    return {.NZOKOnly = Articles.ByNZOKCode,
            .ActiveNZOKData = !Articles.IncludeNotSalable,
            .IncludeNotSalable = Articles.IncludeNotSalable,
            .Groups = Articles.GroupIDs};
}

QString ArticlesSql(const TReportArticles& Articles, EDrugs Drugs = EDrugs::All)
{
    TArticleConditions Of = ConditionsOf(Articles);
    Of.Drugs = Drugs;
    return "SELECT A.ID, A.CYR_NAME NAME, AN.NZOK_CODE " + Of.From() + "WHERE " + Of.Where() +
           Only("A.PRODUCER_ID", Articles.ProducerID);
}

} // namespace

TFound TReportArticles::Load(int ID) const
{
    const QVariantList Row = GetQueryValue(ArticlesSql(*this) + " AND A.ID = :ID", {{"ID", ID}}).toList();
    if (Row.isEmpty())
        return {};
    return TLookupField::TRecord{ID, Row[1].toString().trimmed(), ByNZOKCode ? Row[2].toString() : QString()};
}

TFound TReportArticles::Find(const QString& Typed) const
{
    return Load(FindArticleIDByText(Typed, ConditionsOf(*this)));
}

TFound TReportArticles::Pick(int CurrentID) const
{
    const TPickedRow Article = ExecuteDocumentLookup({
        .Caption = "Стоки",
        .Key = "ArticleSelect",
        .Sql = ArticlesSql(*this, ListedDrugs) + " ORDER BY A.ID",
        .Columns = {{"ID", "Код", 8, SortedBy("A.ID")},
                    {"NAME", "Наименование", 50, SortedBy("A.CYR_NAME")},
                    {"NZOK_CODE", "НЗОК код", 10, SortedBy("AN.NZOK_CODE")}},
        .Current = CurrentID,
    });
    return Article ? Load(Article["ID"].toInt()) : TFound();
}

TFound LoadReportCustomer(int ID)
{
    const QVariant Name = GetQueryValue("SELECT NAME FROM CUSTOMER WHERE ID = :ID", {{"ID", ID}});
    return Name.isNull() ? TFound() : TLookupField::TRecord{ID, Name.toString()};
}

TFound FindCustomerByText(const QString& Typed)
{
    TCustomer Customer;
    const bool IsFound =
        !Typed.isEmpty() && (Customer.LoadByIDEGNBarcodeOrName(Typed) || Customer.LoadByCode(Typed, false));
    return IsFound ? LoadReportCustomer(Customer.ID()) : TFound();
}

TFound LookupCustomer(int CurrentID, bool ExcludeDefault)
{
    return SelectClient(CurrentID, ExcludeDefault) ? LoadReportCustomer(CurrentID) : TFound();
}

TFound LoadReportDoctor(int ID)
{
    const QVariant Name = GetQueryValue("SELECT NAME FROM DOCTOR WHERE ID = :ID", {{"ID", ID}});
    return Name.isNull() ? TFound() : TLookupField::TRecord{ID, Name.toString()};
}

TFound FindReportDoctor(const QString& Typed)
{
    TLookupField::TRecord Doctor{};
    return !Typed.isEmpty() && FindDoctorByText(Typed, Doctor.No, Doctor.Name) ? Doctor : TFound();
}

TFound LookupDoctor(int CurrentID)
{
    const std::optional<TPickedDoctor> Doctor = SelectDoctor(CurrentID);
    return Doctor ? TLookupField::TRecord{Doctor->ID, Doctor->Name} : TFound();
}
