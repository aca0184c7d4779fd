#include "Src/nzok-prescriptions/rules/PatientHistory.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/nzok-prescriptions/rules/FundRule.h"

TPatientHistory::TPatientHistory(const TPrescription& Prescription)
    : ChecksPeriod(GetNZOKChecksPeriod()), FPrescription(Prescription)
{
    GetHalfMonthPeriod(Prescription.SaleDate().date(), HalfMonthStart, HalfMonthEnd);
}

const TDispensings& TPatientHistory::Rows() const
{
    if (FRows)
        return *FRows;
    const int Reach = std::max(ChecksPeriod, GeneralOptions->SulfanylUreaProductsCheckPeriod());
    const auto Query =
        OpenQuery(R"(
        SELECT S.ID, S.SALE_DATE, P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, P.PRESCRIPTION_TYPE_ID,
               A.ID, AN.NZOK_CODE, A.ATC_CODE, A.CYR_NAME, PRI.MKB, SI.GIVEN_QUANTITY
        FROM SALE S
        LEFT JOIN N18_SALE NS ON NS.ID = S.ID
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN PRESCRIPTION_ITEM PRI ON PRI.ID = SI.ID
        JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        WHERE S.CUSTOMER_ID = :PATIENT AND S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE
          AND NS.IS_STORNED IS DISTINCT FROM 'T'
        ORDER BY S.SALE_DATE, P.PRESCRIPTION_NO, SI.ID)",
                  {{"PATIENT", FPrescription.Customer.ID()},
                   {"FROM_DATE", std::min(HalfMonthStart, FPrescription.SaleDate().date().addDays(-Reach))},
                   {"TO_DATE", HalfMonthEnd.addDays(1)}});
    TDispensings Rows;
    for (TDataSet& Row = *Query; !Row.IsEof(); Row.Next())
        Rows.append({.SaleID = Row.Field(0).AsInteger(),
                     .SaleDate = Row.Field(1).Value().toDateTime(),
                     .PrescriptionNo = Row.Field(2).AsInteger(),
                     .PrescriptionDate = Row.Field(3).Value().toDate(),
                     .PrescriptionTypeID = TFundBlank(Row.Field(4).AsInteger()),
                     .ArticleID = Row.Field(5).AsInteger(),
                     .NZOKCode = Row.Field(6).AsString(),
                     .ATCCode = Row.Field(7).AsString(),
                     .Name = Row.Field(8).AsString(),
                     .MKB = Row.Field(9).AsString(),
                     .Quantity = Row.Field(10).AsInteger()});
    return FRows.emplace(std::move(Rows));
}

TDispensings TPatientHistory::Between(QDate First, QDate Last, const TTest& Test) const
{
    TDispensings Found;
    for (const TDispensed& Row : Rows())
        if (Row.SaleID != FPrescription.ID() && Row.SaleDate.date() >= First && Row.SaleDate.date() <= Last &&
            Test(Row))
            Found << Row;
    return Found;
}

TDispensings TPatientHistory::InLast(int Days, const TTest& Test) const
{
    const QDate Day = FPrescription.SaleDate().date();
    return Between(Day.addDays(-Days), Day, Test);
}

int TotalQuantity(const TDispensings& Rows)
{
    int Total = 0;
    for (const TDispensed& Row : Rows)
        Total += Row.Quantity;
    return Total;
}

QString PrescriptionText(int PrescriptionNo, QDate PrescriptionDate, QDate SaleDate)
{
    return Format("RpNo.: %d\tRp.Дата: %s\tДата на изп.: %s",
                  {PrescriptionNo, DayText(PrescriptionDate), DayText(SaleDate)});
}

QStringList PrescriptionTexts(const TDispensings& Rows)
{
    QStringList Texts;
    for (const TDispensed& Row : Rows)
        Texts << PrescriptionText(Row.PrescriptionNo, Row.PrescriptionDate, Row.SaleDate.date());
    Texts.removeDuplicates();
    return Texts;
}
