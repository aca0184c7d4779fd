#include "Src/report-catalogue/common/BlankPeople.h"

#include "Src/counter/document/SaleDocument.h"

TParams BlankPeople(const TSaleDocument& Sale)
{
    TParams Values{{"DoctorSpecialtyName", Sale.Doctor.SpecialtyVis()},
                   {"Customer.MaternityTypeID", Sale.Customer.MaternityTypeID()}};
    for (const char* Property : {"Name", "Tel", "UIN", "EGN", "PracticeNo", "SpecialtyID", "SpecialtyVis"})
        Values.emplaceBack(QString("Doctor") + Property, Sale.Doctor.property(Property));
    for (const char* Property :
         {"Name", "Address", "BookLetNo", "CountryCode", "CountryIDNo", "CertificateType", "IssueDate",
          "ValidFromDate", "ValidToDate", "CertificateNumber", "PersonalIDNo", "FirstName", "MiddleName",
          "LastName", "DateOfBirth", "Sex"})
        Values.emplaceBack(QString("Customer") + Property, Sale.Customer.property(Property));
    return Values;
}
