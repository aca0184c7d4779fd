// Past sales, so that reports and registers reach back beyond the program's first day. A row is a line of a
// sale. Rows with the same document number that follow each other are one sale.
#include "Src/core/database/DataModule.h"
#include "Src/data-import/Sources.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/record/Customer.h"

namespace {

enum EPastSales { psFund, psFree, psDrugs };

constexpr int NobodysPrescriptions = 0; // the customer of prescriptions without a known patient

// Where each of the three files has the values that all of them have.
struct TPlaces {
    const char *Day, *Time, *DocumentNo, *Article, *Quantity, *Price, *Customer, *EGN;
};

std::vector<TRowValue> LineValues(const TPlaces& At)
{
    return {{At.Day, "DAY", vkDate},
            {At.Time, "TIME", vkTime, 0, QTime(0, 0)},
            {At.DocumentNo, "DOCUMENT_NO", vkInteger},
            {At.Article, "ARTICLE", vkInteger},
            {At.Quantity, "QUANTITY", vkInteger},
            {At.Price, "PRICE", vkMoney, 0, Currency()},
            {At.Customer, "CUSTOMER"},
            {At.EGN, "EGN", vkTrimmed, 10}};
}

const std::vector<TRowValue> FundValues{
    {"1", "PRESCRIPTION_NO", vkInteger},
    {"4", "KIND", vkInteger},
    {"5", "PART"},
    {"6", "DAY_OF_PART_BEFORE", vkDate},
    {"7", "PROTOCOL_TYPE", vkInteger},
    {"10", "PRESCRIPTION_DATE", vkDate},
    {"13", "UIN", vkTrimmed, 20},
    {"14", "SPECIALTY"},
    {"15", "PRACTICE_NO", vkTrimmed, 10},
    {"16", "PROTOCOL_NO", vkTrimmed, 10},
    {"17", "PROTOCOL_DATE", vkDate},
    {"18", "AMB_SHEET_NO", vkTrimmed, 10},
    {"19", "AMB_SHEET_PRESCR_NO", vkText, 10},
    {"20", "BOOKLET_NO", vkTrimmed, 7},
    {"22", "NZOK_CODE", vkTrimmed, 5},
    {"23", "MKB", vkTrimmed, 10},
    {"25", "PERIOD", vkInteger},
    {"28", "FUND_PRICE", vkMoney, 0, Currency()},
    {"32", "FORM_NO", vkText, 20},
};

const std::vector<TRowValue> DrugValues{
    {"1", "REGISTER_NO", vkInteger},
    {"4", "KIND", vkInteger},
    {"5", "PRESCRIPTION_DATE", vkDate},
    {"7", "UIN", vkTrimmed, 20},
    {"8", "PRACTICE_NO", vkTrimmed, 10},
    {"13", "FORM_NO", vkText, 20},
    {"", "SPECIALTY"},
};

QVariant FilledOrNull(const QVariant& Text)
{
    return Text.toString().isEmpty() ? QVariant() : Text;
}

class TPastSales {
public:
    TPastSales(TImported& Imported, EPastSales Kind)
        : FImported(Imported),
          FKind(Kind),
          FLots(Imported, Kind == psFund ? dkNZOK : dkFreeSale, ImportingUser, QDate(2000, 1, 1).startOfDay(),
                "Автоматично доставени - импорт MSC"),
          FSales("SALE", {"ID", "SALE_TYPE_ID", "CUSTOMER_ID", "SALE_DATE", "PAYMENT_DATE", "DOCUMENT_NO",
                          "USER_ID", "IS_TICKET_PRINTED='F'", "IS_TAXED='T'", "DISCOUNT=0",
                          "DISCOUNT_METHOD=1", "PAYMENT_TYPE_ID=1"}),
          FLines("SALE_ITEM", {"ID", "SALE_ID", "DELIVERY_ITEM_ID", "ARTICLE_ID", "MEASURE_ID",
                               "GIVEN_QUANTITY", "UNIT_SALE_PRICE", "VAT", "DISCOUNT=0", "IS_STORNED='F'"}),
          FPrescriptions("PRESCRIPTION",
                         {"ID", "DOCTOR_ID", "PRESCRIPTION_TYPE_ID", "PRESCRIPTION_DATE", "PRESCRIPTION_NO",
                          "PROTOCOL_NO", "PROTOCOL_DATE", "PROTOCOL_TYPE_ID", "FORM_NO",
                          "PRESCRIPTION_PERIOD", "AMB_SHEET_NO", "AMB_SHEET_PRESCR_NO", "PART_ID",
                          "DISP_DATE_PREV_PART", "PATIENT_BOOKLET_ID"}),
          FMedicines("PRESCRIPTION_ITEM",
                     {"ID", "PRESCRIBED_QUANTITY", "MKB", "UNIT_REIMBURSATION_PRICE", "PERIOD"}),
          FDrugSales("DRUG_SALE",
                     {"ID", "DOCTOR_ID", "DRUG_TYPE_ID", "PRESCRIPTION_DATE", "FORM_NO", "SALE_DOC_NO"}),
          FDoctors("DOCTOR", {"ID", "NAME", "UIN", "PRACTICE_NO", "SPECIALTY_ID"}),
          FBooklets("PATIENT_BOOKLET", {"ID", "PATIENT_ID", "BOOKLET_NO"})
    {}

    void Keep(TRow& Row)
    {
        if (const int No = Row["DOCUMENT_NO"].toInt(); No != FDocumentNo) {
            FDocumentNo = No;
            BeginSale(Row);
        }
        KeepLine(Row);
    }

    // The lots were made for these sales alone, so each has come in with just what was sold of it.
    void Finish()
    {
        TStatement Lot(DM->MainTransaction, "UPDATE DELIVERY_ITEM SET QUANTITY = :QUANTITY WHERE ID = :ID");
        for (const auto& [Key, Sold] : FSold) {
            Lot.Bind("QUANTITY", Sold.Quantity);
            Lot.Bind("ID", Sold.LotID);
            Lot.Execute();
        }
    }

private:
    void BeginSale(const TRow& Row)
    {
        FSaleID = FImported.NextID("SALE");
        const int CustomerID = CustomerOf(Row);
        FSales.Add({FSaleID, FKind == psFund ? 2 : 1, CustomerID,
                    QDateTime(Row["DAY"].toDate(), Row["TIME"].toTime()), Row["DAY"], *FDocumentNo,
                    ImportingUser});
        if (FKind == psFund)
            KeepPrescription(Row, CustomerID);
        else if (FKind == psDrugs)
            FDrugSales.Add({FSaleID, DoctorOf(Row), Row["KIND"].toInt() == 1 ? 2 : 1,
                            Row["PRESCRIPTION_DATE"], Row["FORM_NO"], Row["REGISTER_NO"]});
    }

    // Finds the customer by his number in the other program, or else by his EGN.
    int CustomerOf(const TRow& Row) const
    {
        bool IsNumber = false;
        const int No = Row["CUSTOMER"].toString().toInt(&IsNumber);
        const auto Known = [this](int ID, int None) { return FImported.Customers.contains(ID) ? ID : None; };
        const int Nobody = FKind == psFree ? DefaultCustomerID : NobodysPrescriptions;
        if (FKind == psFund && No > 0)
            return Known(FImported.Foreigners.value(No, -1), Nobody);
        if (FKind == psFree ? No == 0 : FKind == psDrugs && (!IsNumber || No == -1))
            return Nobody;
        if (FKind == psDrugs && No == 0)
            return DefaultCustomerID;
        const int ByEGN = FImported.Patients.value(Row["EGN"].toString(), Nobody);
        return FKind == psFund ? ByEGN : Known(FImported.LastOldCustomer + No, ByEGN);
    }

    int DoctorOf(const TRow& Row)
    {
        const QString UIN = Row["UIN"].toString();
        int& ID = FImported.Doctors[{UIN, Row["PRACTICE_NO"].toString()}];
        if (ID == 0) {
            ID = FImported.NextID("DOCTOR");
            FDoctors.Add({ID, FImported.DoctorNames.value(UIN, "Авт. създаден лекар"), UIN,
                          Row["PRACTICE_NO"], Row["SPECIALTY"].toString().toInt()});
        }
        return ID;
    }

    int BookletOf(const TRow& Row, int CustomerID)
    {
        const QString No = Row["BOOKLET_NO"].toString();
        if (No.isEmpty() || CustomerID == NobodysPrescriptions)
            return -1;
        constexpr int Digits = 7;
        const QString Padded = No.rightJustified(Digits, '0');
        int& ID = FBookletIDs[{CustomerID, Padded}];
        if (ID == 0) {
            ID = FImported.NextID("PATIENT_BOOKLET");
            FBooklets.Add({ID, CustomerID, Padded});
        }
        return ID;
    }

    void KeepPrescription(const TRow& Row, int CustomerID)
    {
        constexpr int Chronic = 6;
        static const QHash<int, int> Types{{1, 1}, {2, Chronic}, {3, 5}, {4, 2}};
        static const QHash<QString, int> Parts{{"A", 1}, {"B", 2}, {"C", 3}};
        const int Type = Types.value(Row["KIND"].toInt(), 1);
        const int Part = Type == Chronic ? Parts.value(Row["PART"].toString().trimmed().toUpper()) : 0;
        const QVariant ProtocolNo = FilledOrNull(Row["PROTOCOL_NO"]);
        FPrescriptions.Add({FSaleID, DoctorOf(Row), Type, Row["PRESCRIPTION_DATE"], Row["PRESCRIPTION_NO"],
                            ProtocolNo, ProtocolNo.isNull() ? QVariant() : Row["PROTOCOL_DATE"],
                            Row["PROTOCOL_TYPE"], FilledOrNull(Row["FORM_NO"]),
                            Part == 2   ? 45
                            : Part == 3 ? 75
                                        : 15,
                            Row["AMB_SHEET_NO"], Row["AMB_SHEET_PRESCR_NO"], Part,
                            Part > 0 ? Row["DAY_OF_PART_BEFORE"] : QVariant(), BookletOf(Row, CustomerID)});
    }

    void KeepLine(const TRow& Row)
    {
        int ArticleID = Row["ARTICLE"].toInt();
        if (const QString Code = FKind == psFund ? Row["NZOK_CODE"].toString() : QString(); !Code.isEmpty()) {
            const int OfCode = FImported.FundCodes.value(Code);
            ArticleID = OfCode > 0 ? OfCode : FImported.CopyUnderFundCode(ArticleID, Code);
        }
        // Goods that came back have a quantity below 0. In the fund's file the sign means nothing.
        const int Written = Row["QUANTITY"].toInt(), Quantity = FKind == psFund ? std::abs(Written) : Written;
        const Currency Price = Row["PRICE"].value<Currency>();
        TSold& Sold = FSold[{ArticleID, Price}];
        if (Sold.LotID == 0)
            Sold.LotID = FLots.Add({.ArticleID = ArticleID, .SalePrice = Price}, 0);
        Sold.Quantity += Quantity;

        const TImported::TGoods& Goods = *FImported.Goods.find(ArticleID);
        const int LineID = FImported.NextID("SALE_ITEM");
        FLines.Add(
            {LineID, FSaleID, Sold.LotID, ArticleID, Goods.Measures.back().ID, Quantity, Price, Goods.VAT});
        if (FKind == psFund)
            FMedicines.Add({LineID, Quantity, Row["MKB"], Row["FUND_PRICE"], Row["PERIOD"]});
    }

    struct TSold {
        int LotID = 0, Quantity = 0;
    };

    TImported& FImported;
    const EPastSales FKind;
    TOpeningDeliveries FLots;
    TInserter FSales, FLines, FPrescriptions, FMedicines, FDrugSales, FDoctors, FBooklets;
    std::map<std::pair<int, Currency>, TSold> FSold; // by article and price
    std::map<std::pair<int, QString>, int> FBookletIDs;
    std::optional<int> FDocumentNo;
    int FSaleID = 0;
};

TImportedFile PastSales(TImported& Imported, EPastSales Kind, const char* Name, const char* Label,
                        int MinEntries, const TPlaces& Places, const std::vector<TRowValue>& More)
{
    std::vector<TRowValue> Values = LineValues(Places);
    Values.insert(Values.end(), More.begin(), More.end());
    const auto Sales = std::make_shared<std::unique_ptr<TPastSales>>();
    const auto Rule = [&Imported, Kind](TRow& Row) {
        if (!Row["DAY"].toDate().isValid())
            throw ERowFault("Липсва дата на продажбата.");
        const int ArticleID = Row["ARTICLE"].toInt();
        if (!Imported.Goods.contains(ArticleID) &&
            !(Kind == psFund && Imported.FundCodes.contains(Row["NZOK_CODE"].toString())))
            throw ERowFault(Format("Няма стока с номер %d.", {ArticleID}));
        return true;
    };
    const auto Keep = [&Imported, Kind, Sales](TRow& Row) {
        if (!*Sales)
            *Sales = std::make_unique<TPastSales>(Imported, Kind);
        (*Sales)->Keep(Row);
    };
    return {{Name, Label, std::move(Values), Keep, Rule, MinEntries}, [Sales] {
                if (*Sales)
                    (*Sales)->Finish();
            }};
}

} // namespace

std::vector<TImportedFile> SalesFiles(TImported& Imported)
{
    return {PastSales(Imported, psFund, "Sell_Nhif", "Рецепти НЗОК", 36,
                      {"0", "3", "35", "33", "24", "27", "12", "11"}, FundValues),
            PastSales(Imported, psFree, "Sell_Free", "Своб. продажби", 11,
                      {"0", "2", "10", "8", "4", "5", "9", "3"}, {}),
            PastSales(Imported, psDrugs, "Sell_Drug", "Своб. опиати", 17,
                      {"0", "3", "16", "14", "9", "10", "15", "6"}, DrugValues)};
}
