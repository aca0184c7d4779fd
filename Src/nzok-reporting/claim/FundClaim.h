#pragma once

#include "Platform/values/Currency.h"
#include "Src/documents/FundBlank.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"
#include "Src/verification/packs/SalePackList.h"

#include <QDateTime>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class TDataSet;
class TTransaction;

enum class EPatients { All, WithEGN, Foreign };

// Sums over a part of the claim. Amounts without VAT keep four decimals: round them where they are shown.
struct TClaimSums {
    int Prescriptions = 0;
    Currency Paid, Fund; // Paid is the patient's share and the fund's together
    Currency PaidNoVAT, FundNoVAT;
    Currency Free, FreeNoVAT; // worth of medicines for which the fund pays the suppliers
    int FullyPaid = 0;        // prescriptions for which the pharmacy gets a fee
    Currency Fees;

    TClaimSums& operator+=(const TClaimSums& Other);
    bool operator==(const TClaimSums&) const = default;
};

// What the pharmacy claims from the health fund for some whole days: its prescriptions in the order of their
// numbers. The report's file, the specifications, the invoice and the lists of medicines all read it, so they
// agree. Unconfirmed and unchecked prescriptions and those that were brought back are not claimed.
//
//     const TFundClaim Claim(Transaction, First, Last);
//     const TClaimSums Devices = Claim.Sums(TFundClaim::Of(2, EPatients::All));
//
// Everything is read by the constructor, on any connection and thread.
class TFundClaim {
public:
    // Lines that the fund has refused after a report are storned.
    // Claimed and OnlyStorned together make WithStorned.
    enum EStorno { Claimed, WithStorned, OnlyStorned };

    // AsReported is for the papers of a half-month whose report the fund has:
    // they take only the lines in that report. What was entered later belongs
    // into a new one, and what the fund had refused before was never paid.
    enum EScope { Whole, AsReported };

    TFundClaim(TTransaction& Transaction, QDate First, QDate Last, EStorno Storno = Claimed,
               EScope Scope = Whole);

    // What the fund's list for the half-month of the sale says of a code; what the present list says when
    // that one lacks the code.
    struct TTerms {
        Currency Fund, MaxPrice, MaxPatientPrice; // for a pack as the pharmacy counts
        // Units in a pack as the fund counts; -1 when the period's list lacks the code.
        int FundPackUnits = -1;
        int ProductGroup = pgMedicines;
        bool IsFree = false;                      // the fund pays the supplier
        bool IsFullyPaid = false;
        bool IsListed = true; // false when the code had left the list
    };

    // What one lot has given.
    struct TLot {
        int ID = -1, Units = 0, SupplierID = -1, DeliveryNo = 0, DeliveryTypeID = 0;
        QString Sticker, BatchNo;
        QDate DeliveryDate;
    };

    // A medicine of a prescription, with all its lots.
    struct TLine {
        int FirstItemID = -1; // the lowest ID of the line's SALE_ITEMs
        int ArticleID = -1, PackUnits = 1, Prescribed = 0, Given = 0, Days = 0;
        int FundPackUnits = 0; // of the fund's newest list; Terms have those of the sale's day
        // All documents follow a pack that the fund changes with a new list.
        // Answers their units as the list of the sale's day counts them.
        int AsThen(int Units) const;
        int PeriodID = 0;      // of the fund's list that has the code; 0 when it is the present one
        QString NZOKCode, MKB, ArticleName;
        Currency UnitPrice, UnitFund; // of a pack, before discounts
        Currency Paid, Fund;          // of the whole line, as the receipt has it
        Currency FreeValue;           // 0 when the fund doesn't pay the supplier
        double WithVAT = 1;           // the price is divided by this to get it without VAT
        bool IsStorned = false;
        TTerms Terms;
        std::vector<TLot> Lots;
        QList<TSoldPack> Packs;

        Currency PaidNoVAT() const { return Paid / WithVAT; }
        Currency FundNoVAT() const { return Fund / WithVAT; }
        Currency FreeValueNoVAT() const { return FreeValue / WithVAT; }
    };

    // A patient from another country of the EU, and his insurance there.
    struct TEUPatient {
        QString CountryCode, CountryIDNo, CertificateType, CertificateNumber, PersonalIDNo;
        QString FirstName, MiddleName, LastName, Sex;
        QDate IssueDate, ValidFrom, ValidTo, BirthDate;
    };

    struct TPrescription {
        int SaleID = -1, No = 0, TypeID = 0;
        TFundBlank Blank() const { return TFundBlank(TypeID); }
        // The part of a prescription in parts; SIndex is above 0 for an official one.
        int PartID = 0, SIndex = 0;
        int ProtocolType = 0; // 1 when there is no protocol
        int PaymentTypeID = 0;
        QDateTime SaleDate;
        QDate PrescriptionDate, ProtocolDate, PreviousPartDate;
        QString ProtocolNo, AmbSheetNo, AmbSheetPrescrNo, BookletNo;
        QString PrescriptionNRN, DispensationNRN; // national numbers; empty for a prescription on paper

        int PatientID = -1, MaternityType = 0;
        QString PatientEGN; // ten zeros when there is none, as for foreigners
        std::optional<TEUPatient> EUPatient;
        int DoctorID = -1;
        QString DoctorUIN, DoctorSpecialty, PracticeNo;

        std::vector<TLine> Lines; // never empty
        bool IsFullyStorned = false;
        // The line that earns the prescription's fee: the first one with a fully paid medicine. There is one
        // fee for each prescription, and it stays until all lines are storned.
        std::optional<TLine> FeeLine;
        Currency Fee;

        bool IsFree() const;
        bool IsForeign() const { return PatientEGN == "0000000000"; }
    };
    const std::vector<TPrescription>& Prescriptions() const { return FPrescriptions; }

    // Chooses the lines that count. Part 1 has medicines and foods, part 2 medical devices, part 0 both.
    using TWhich = std::function<bool(const TPrescription&, const TLine&)>;
    static TWhich Of(int SpecPart, EPatients Patients);

    TClaimSums Sums(const TWhich& Which = {}) const;
    static TClaimSums SumsOf(const TPrescription& Prescription, const TWhich& Which = {});

    // The rows of the specifications, for layouts. The rows of a prescription's medicines (IS_DETAIL 1) come
    // before the prescription's own, which has the sums of the chosen lines. ByArticles gives the rows for
    // the form of 2016.
    std::unique_ptr<TDataSet> SpecificationRows(const TWhich& Which) const;
    std::unique_ptr<TDataSet> ByArticles(const TWhich& Which) const;

private:
    struct TReading;

    std::vector<TPrescription> FPrescriptions;
    QHash<std::pair<int, QString>, QString> FTradeNames; // by period and code
};
