#pragma once

#include "Src/e-prescriptions/messages/NHISXml.h"

#include <optional>

// The layout of every message that goes to the health system, and of the small answers; that of a
// prescription is in NHISPrescription.cpp. They follow its public description where there is one, and have
// never met the real service: this is the place to correct them.

struct TNHISPharmacist {
    QString UIN;
    QString Name;
    QString ChamberNo;
};

// Who takes the medicines for the patient.
struct TNHISReceiver {
    int IdentifierType = 1; // a key of NHIS_CL004
    QString Identifier;
    QString FirstName, LastName;
};

// What is given for one medicine of a prescription, in that medicine's quantities.
struct TDispensedItem {
    QString Group;
    QString SequenceID;
    QString Code; // both codes are those of what is given
    QString NhifCode;
    double Quantity = 0;
    bool IsQuantityByForm = false;
    QString SubstitutionType; // empty when the prescribed medicine itself is given
    QString SubstitutionReason;

    bool operator==(const TDispensedItem&) const = default;
};

struct TCertifiedDiagnosis {
    QString MKB;
    QString ValidFrom;
    QString ValidTo;
    QString SerialNo; // of the booklet
};

struct TNHISCode {
    QString Key;
    QString Name;
    QString EnglishName;
    QString FundCode;
};

constexpr int SearchByNRN = 0; // in place of a type of identifier

TNHISXml BuildNHISSearch(int IdentifierType, const QString& Identifier, const QString& SenderID);

TNHISXml BuildNHISDispensationXml(const QString& NRN, const QList<TDispensedItem>& Items,
                                  const TNHISPharmacist& Pharmacist,
                                  const std::optional<TNHISReceiver>& Receiver,
                                  const QString& Lrn = {}); // of the request; without it a new number is made
QString ReadDispensationLrn(const TNHISXml& Dispensation);
QList<TDispensedItem> ReadDispensedItems(const TNHISXml& Dispensation);
QString ReadDispensationNRN(const TNHISXml& Answer); // empty unless it is a success

TNHISXml BuildNHISAnnulment(const QString& PrescriptionNRN, const QString& DispensationNRN,
                            const QString& Reason, const TNHISPharmacist& Pharmacist);

TNHISXml BuildNHISBookletRequest(int IdentifierType, const QString& Identifier, const QString& SenderID);
QList<TCertifiedDiagnosis> ReadBookletDiagnoses(const TNHISXml& Answer);

TNHISXml BuildNHISNomenclatureRequest(const QString& Name, const QString& SenderID);
QList<TNHISCode> ReadNHISNomenclature(const TNHISXml& Answer);

// The type of the message that answers this one with success: P004 for P003.
QString AnswerTypeOf(const QString& MessageType);
