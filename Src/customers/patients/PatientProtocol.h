#pragma once

#include "Platform/values/Published.h"

#include <QDate>

class QWidget;
class TDataSet;

// The fund's approval of a therapy for one patient: a number, a period, and the most that may be given.
class TPatientProtocol : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, PatientID, -1)
    PUBLISHED(QString, ProtocolNo)
    PUBLISHED(QDate, BeginDate)
    Q_PROPERTY(int ProtocolPeriodInDays READ ProtocolPeriodInDays WRITE SetProtocolPeriodInDays)
    Q_PROPERTY(double ProtocolPeriodInMonths READ ProtocolPeriodInMonths WRITE SetProtocolPeriodInMonths)
    PUBLISHED(QDate, EndDate)
    PUBLISHED(int, AllowedQuantity) // packs, or smallest units where the pharmacy counts so; 0 for no limit

public:
    TPatientProtocol(); // begins today, and has the pharmacy's usual period
    void Clear() { Assign(TPatientProtocol()); }
    void Assign(const TPatientProtocol& Other);
    bool IsNew() const { return ID() == -1; }

    // A month has thirty days. Setting a period above 0 moves the end.
    int ProtocolPeriodInDays() const { return int(qAbs(BeginDate().daysTo(EndDate()))); }
    double ProtocolPeriodInMonths() const;
    void SetProtocolPeriodInDays(int Days);
    void SetProtocolPeriodInMonths(double Months);

    void LoadFromDataSet(const TDataSet& Row);
    bool LoadByID(int ID); // false, with nothing changed, when there is no such protocol
    // Finds the patient's protocol with that number. When there are several, the user chooses, or it takes
    // the first one with TakeFirst. Cleared when none is found.
    bool FindByNumber(int PatientID, const QString& ProtocolNo, bool TakeFirst);
    bool SelectForPatient(int PatientID);

    // Tells the user what is wrong. Property is then the field to which he shall go, if there is one.
    bool Validate(QString& Property) const;
    void Save(); // a unit of work, or joins the one that runs

    static QString QuantityCaption();
};

void DeletePatientProtocol(int ID);
bool EditPatientProtocol(QWidget* Owner, TPatientProtocol& Protocol); // doesn't save the protocol
