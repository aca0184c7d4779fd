#pragma once

#include "Src/reports/ReportData.h"

struct TReportChoices;

// The base of the catalogue's reports. One says which rows and values its layouts get, and nothing else:
//
//     class TDostavkaReportData : public TCatalogueReport {
//         void DataModuleCreate() override
//         {
//             const auto& Delivery = Document<TDelivery>();
//             AddQuery("Lines", "SELECT ... WHERE DELIVERY_ID = :ID", {{"ID", Delivery.ID()}});
//             AddCompany();
//             AddValues({{"Comment", Delivery.REMARK()}});
//         }
//     };
class TCatalogueReport : public TDVReportData {
protected:
    // What the caller prints. Raises when he gave nothing, or something else.
    template <typename T>
    T& Document() const
    {
        auto* Typed = dynamic_cast<T*>(Context);
        if (!Typed)
            throw ENoDocument();
        return *Typed;
    }

    void AddValues(const TParams& Values);

    // Who issues the paper, as TavorName, UpravitelName, TavorAddress, TavorTel and RZOKCode: the firm with
    // the one who answers for it, or the pharmacy with its manager.
    void AddCompany();
    void AddPharmacy();

    // What the user chose, in words: Period, Filters, and Choices, which has both.
    // With them StartDate, EndDate, ProfitMethod, the names of
    // the firm and the pharmacy, and the values of AddPharmacy.
    void AddChoices(const TReportChoices& Chosen);
};

// Layouts compare a flag with 'T'.
inline QString FlagText(bool Is)
{
    return Is ? "T" : "F";
}
