#pragma once

#include <QDate>
#include <QList>
#include <QString>

class TNHISXml;

// A medicine on an electronic prescription. Its quantities count packs, or tablets and the like where it is
// prescribed by form.
struct TNHISMedication {
    QString Group; // the part of a prescription that is dispensed in several
    QString SequenceID;
    QString Code; // national
    QString NhifCode;
    QString MKB;
    QString Name;
    QString Dosage;
    double Quantity = 0;
    double Remaining = 0;
    int Days = 0; // of the therapy
    bool IsQuantityByForm = false;
    bool IsSubstitutionAllowed = false;

    // In this pharmacy.
    int ArticleID = -1;
    bool IsSelected = false; // to be dispensed now

    QString QuantityText(double Number) const; // "2 оп.", "14 бр."
    // Between its quantities and the atomic units of the article that is given for it.
    int ToAtomic(double Number, int GivenArticleID) const;
    double FromAtomic(int Atomic, int GivenArticleID) const;
};

struct TNHISSubject {
    int IdentifierType = 0; // a key of NHIS_CL004
    QString Identifier;
    QString FirstName, MiddleName, LastName;
    QString Name; // all three
    QString Address;
    QString Gender;
    QDate BirthDate;
    bool IsPregnant = false;
    bool IsBreastFeeding = false;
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

    // Finds the pharmacy's articles, and selects what is left: of a medicine that repeats, its first part.
    void MapMedicationsToArticles();
};

// Those of an answer to a search, with their articles.
QList<TNHISPrescription> ReadNHISPrescriptions(const TNHISXml& Answer);
// One of a stored answer; raises when it isn't there.
TNHISPrescription ReadNHISPrescription(const QString& Xml, const QString& NRN);

int FindArticleIDByNHISCode(const QString& Code); // of several the one with most stock; -1 for none
