#include "Src/customers/record/CustomerLookups.h"

#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/lookups/LookupID.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const TGridColumn ClientCode{"ID", "Код", 8, SortedBy("C.ID")};
const TGridColumn ClientName{"NAME", "Име", 36, FoundFirst(EWords::Names)};
const TGridColumn ClientEGN{"EGN", "ЕГН", 12};
const TGridColumn ClientCard{"BARCODE", "Баркод", 14};
const TGridColumn ClientBulstat{"BULSTAT", "ЕИК", 12};
const TGridColumn ClientTel{"TEL", "Телефон", 14};

// What differs between the lists of customers.
struct TClientList {
    QString Key;
    TGridColumns Columns;
    bool MayHideCards = false; // can hide card numbers, where the pharmacy wants cards to be scanned
    QString Filtered = "UPPER(C.NAME) STARTING WITH CAST(:FILTER AS VARCHAR(200))";
};

TDocumentLookup LookupOfClients(bool ExcludeDefault, const QString& Filter, const TClientList& List)
{
    QStringList Conditions{"C.ID + 0 > :ABOVE"};
    if (List.MayHideCards && GeneralOptions->HideBarcodeCustomersInF1DirectSale())
        Conditions += "COALESCE(C.BARCODE, '') = ''";
    if (!Filter.isEmpty())
        Conditions += List.Filtered;
    const QString Sql = R"(
        SELECT C.ID, C.NAME, C.BARCODE, I.BULSTAT, P.EGN, P.TEL, P.BOOKLET_NO, CA.VETERAN_BOOKLET_NO
        FROM CUSTOMER C
        LEFT JOIN INVOICE I ON I.ID = C.ID
        LEFT JOIN PATIENT P ON P.ID = C.ID
        LEFT JOIN CUSTOMER_ADD CA ON CA.ID = C.ID
        WHERE %1
        ORDER BY C.NAME)";
    return {
        .Caption = "Клиенти/фактури",
        .Key = List.Key,
        .Sql = Sql.arg(Conditions.join(" AND ")),
        .Params = {{"ABOVE", ExcludeDefault ? DefaultCustomerID : 0}, {"FILTER", Filter.left(200).toUpper()}},
        .Columns = List.Columns,
    };
}

bool SelectFromClients(int& ID, bool ExcludeDefault, const QString& Filter, const TClientList& List)
{
    return SelectIDFromLookup(ID, LookupOfClients(ExcludeDefault, Filter, List));
}

} // namespace

TDocumentLookup ClientLookup(bool ExcludeDefault)
{
    return LookupOfClients(
        ExcludeDefault, {},
        {"ClientSelect", {ClientCode, ClientName, ClientEGN, ClientCard, ClientBulstat, ClientTel}, true});
}

bool SelectClient(int& ID, bool ExcludeDefault)
{
    return SelectIDFromLookup(ID, ClientLookup(ExcludeDefault));
}

bool SelectClientByEGN(int& ID, bool ExcludeDefault, const QString& Filter)
{
    return SelectFromClients(ID, ExcludeDefault, Filter,
                             {"ClientByEGNSelect",
                              {ClientName, ClientEGN, ClientCard, ClientBulstat, ClientTel},
                              false,
                              "P.EGN STARTING WITH CAST(:FILTER AS VARCHAR(200))"});
}

bool SelectClientWithVeteranBooklet(int& ID, bool ExcludeDefault, const QString& Filter)
{
    const TGridColumn Booklet{"VETERAN_BOOKLET_NO", "Номер рец.книжка - ветеран", 16};
    return SelectFromClients(
        ID, ExcludeDefault, Filter,
        {"ClientVeteranSelect",
         {ClientCode, ClientName, ClientEGN, ClientCard, ClientBulstat, ClientTel, Booklet},
         true});
}

bool SelectNamesake(int& ID, const QString& Column, const QString& Value)
{
    return SelectFromClients(ID, false, Value,
                             {"NamesakeSelect",
                              {ClientName, ClientEGN, ClientCode, ClientCard, ClientBulstat, ClientTel},
                              false,
                              Column + " = CAST(:FILTER AS VARCHAR(200))"});
}

bool SelectWholesaleClient(int& ID, bool ExcludeDefault)
{
    return SelectFromClients(ID, ExcludeDefault, {},
                             {"ClientRUDSelect", {ClientCode, ClientName, ClientBulstat, ClientCard}, true});
}

bool SelectPatientBooklet(int PatientID, int& BookletID)
{
    return SelectIDFromLookup(
        BookletID,
        {
            .Caption = "Рецептурни книжки",
            .Key = "PatientBookletSelect",
            .Sql =
                "SELECT ID, BOOKLET_NO FROM PATIENT_BOOKLET WHERE PATIENT_ID = :PATIENT ORDER BY BOOKLET_NO",
            .Params = {{"PATIENT", PatientID}},
            .Columns = {{"BOOKLET_NO", "Номер на рецептурна книжка", 30}},
        });
}
