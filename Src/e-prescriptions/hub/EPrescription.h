#pragma once

#include <QDate>
#include <QList>
#include <QString>

#include <optional>

// The fund's prescriptions that come from the e-prescription hub, as JSON. The hub is told nothing back: what
// was dispensed is written into the message, which is stored with the sale.

struct TEDoctor {
    QString UIN;
    QString PracticeNo;
    QString Name;
    QString Phone;
    QString Specialty; // the fund's code
};

struct TEPatient {
    QString EGN;
    QString AlternativeNo; // for a patient without an EGN
    QString FirstName, MiddleName, LastName;
    QString Address;
    QString Gender;
    QDate BirthDate;
    std::optional<bool> IsPregnant, IsBreastFeeding; // none where the message doesn't say

    // Set for somebody insured abroad.
    QString PersonalIDNo, CertificateNo, CertificateType, CountryCode;
    QDate ValidFrom, ValidTo, IssueDate;
};

struct TEPrescriptionRow {
    QString NhifCode;
    QString MKB;
    double Quantity = 0; // packs, or tablets and the like
    bool IsQuantityByForm = false;
    int Days = 0;

    int GetPrescribedAtomicQuantity(int ArticleID) const;
};

class TEPrescription {
public:
    static TEPrescription FromRawData(const QString& RawData); // raises for a text that is no prescription

    QString RawData;
    QString Barcode;
    QDate Date;
    QString AmbSheetNo, PrescriptionNo; // the numbers that the doctor has given
    QString BookletNo;
    TEDoctor Doctor;
    TEPatient Patient;
    QList<TEPrescriptionRow> Rows;
};

// Asks for a prescription's barcode and fetches it; nothing when the user gave up.
std::optional<TEPrescription> SelectHubEPrescription();

// What is written into the message when its prescription is stored.
struct THubDispensing {
    struct TLine {
        int ArticleID;
        QString NhifCode;
        int Prescribed; // both in atomic units
        int Given;
    };
    QList<TLine> Lines;
    QDateTime SaleDate;
    QString PharmacistUIN;
    QString PharmacistName;
};

// Asks about lines that differ from the message. When the user stops there, the answer is false and RawData
// stays as it was.
bool UpdateEPrescriptionRawData(QString& RawData, const THubDispensing& Dispensing);

// The fund's group of the article with that code, which says what protocol a prescription needs; 1 for none.
int GetNZOKGroupOfCode(const QString& NhifCode);
