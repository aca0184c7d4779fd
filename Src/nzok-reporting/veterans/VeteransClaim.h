#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"

// The people whom a report is about. The numbers are those of ACC_DOCUMENT.DOC_TYPE_ID.
enum EVeterans { vtVeterans = 1, vtInvalidsAndSufferers = 2 };

// What the state pays, through the health fund, for the medicines that veterans got on some whole days. The
// invoice, the specifications and the workbook all read it, so they agree with each other and with the
// receipts. Goods that are brought back count below 0 on the day of their return.
//
//     const TVeteransClaim Claim(Transaction, vtVeterans, First, Last);
//     const Currency Owed = Claim.Sum().State;
class TVeteransClaim {
public:
    TVeteransClaim(TTransaction& Transaction, EVeterans Whose, QDate First, QDate Last,
                   TFundClaim::EStorno Storno = TFundClaim::Claimed);

    // A medicine of a prescription, with all its lots.
    struct TLine {
        int ArticleID = -1, PackUnits = 1, Prescribed = 0, Given = 0;
        int UnitsThen = 0; // of a pack in the fund's list of that day, where the pharmacy counts as it does
        QString NZOKCode, ArticleName, MKB;
        Currency PackPrice;    // the patient's and the state's part for a pack
        Currency Total, State; // of the whole line
        double WithVAT = 1;    // the price is divided by this to get it without VAT
    };

    struct TPrescription {
        int SaleID = -1, No = 0, PatientID = -1;
        int Category = 0; // 1 veteran, 2 war invalid, 3 person who suffered in a war
        bool IsOfficial = false;
        QDate SaleDate, PrescriptionDate, CertificateDate, ResolutionDate;
        QString DoctorUIN, PracticeNo, PatientEGN, PatientName, CertificateNo;
        QString ResolutionNo; // the decision of the medical board
        double DisabilityPercent = 0, StatePercent = 0;
        std::vector<TLine> Lines; // never empty

        Currency Total() const, State() const;
        int Band() const { return DisabilityPercent < 50 ? 1 : 2; } // of a war invalid's disability
    };
    const std::vector<TPrescription>& Prescriptions() const { return FPrescriptions; }

    struct TSum {
        Currency State;
        // The second is made of lines that are rounded to three decimals.
        Currency StateNoVAT, StateNoVATInMills;
        int Prescriptions = 0, Patients = 0;
    };
    using TWhich = std::function<bool(const TPrescription&)>;
    TSum Sum(const TWhich& Which = {}) const;

    // A row for each medicine (IS_DETAIL 1), and after them one for the prescription (IS_DETAIL 2) with its
    // sum and the totals of all.
    std::unique_ptr<TDataSet> Rows() const;

    // The rows for the form of before April 2013: what each patient got in a half-month.
    std::unique_ptr<TDataSet> RowsByPatients() const;

private:
    std::vector<TPrescription> FPrescriptions; // in the order of their numbers
};
