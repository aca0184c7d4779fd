#pragma once

#include <QDate>
#include <QList>
#include <QString>

class TNHISXml;

// A medicine on an electronic prescription. Its quantities count packs, or tablets and the like where it is
// prescribed by form.
struct TNHISMedication {
    QString Group; // names the part, where a prescription is dispensed in several
    QString SequenceID;
    QString Code; // the national code
    QString NhifCode;
    QString MKB;
    QString Name;
    QString Dosage;
    double Quantity = 0;
    double Remaining = 0;
    int Days = 0; // of the therapy
    bool IsQuantityByForm = false;
    bool IsSubstitutionAllowed = false;

    // What this pharmacy knows of it.
    int ArticleID = -1;
    bool IsSelected = false; // to be dispensed now

    QString QuantityText(double Number) const; // "2 оп.", "14 бр."
    // These convert between the medicine's quantities and
    // the atomic units of the article that is given for it.
    int ToAtomic(double Number, int GivenArticleID) const;
    double FromAtomic(int Atomic, int GivenArticleID) const;
};

struct TNHISSubject {
    int IdentifierType = 0; // a key of NHIS_CL004
    QString Identifier;
    QString FirstName, MiddleName, LastName;
    QString Name; // all three names
    QString Address;
    QString Gender;
    QDate BirthDate;
    std::optional<bool> IsPregnant, IsBreastFeeding; // none where the message doesn't say
};

struct TNHISRequester {
    QString UIN;
    QString PracticeNo;
    QString Name;
    QString Phone;
    QString Qualification;
};

// An electronic prescription as the health system told it.
struct TNHISPrescription {
    enum EStatus { Active = 1, PartlyDispensed, Dispensed, Refused, Cancelled, Expired = 7 };

    QString NRN;
    QString Category;
    int Status = 0;
    QDate AuthoredOn;
    QString BasedOn; // the national number of the examination
    QString BookletNo;
    QString ProtocolNo;
    QDate ProtocolDate;
    TNHISSubject Subject;
    TNHISRequester Requester;
    QList<TNHISMedication> Medications;
    QString Xml; // the whole answer that it came in

    bool IsWhite() const { return Category == "T1"; }
    bool IsOfFund() const { return Category == "T2" || Category == "T3"; }
    bool IsOpen() const { return Status == Active || Status == PartlyDispensed; }
    QString CategoryName() const;
    QString StatusName() const;
    const TNHISMedication* FindMedication(const QString& Group, const QString& SequenceID) const;

    // Finds the pharmacy's articles for the medicines, and selects what is left to dispense: only the first
    // part of a medicine that repeats.
    void MapMedicationsToArticles();
};

// The prescriptions in the answer to a search, with their articles.
QList<TNHISPrescription> ReadNHISPrescriptions(const TNHISXml& Answer);
// One prescription of a stored answer; raises when it isn't there.
TNHISPrescription ReadNHISPrescription(const QString& Xml, const QString& NRN);

int FindArticleIDByNHISCode(const QString& Code); // the one with the most stock; -1 when there is none
