#pragma once

#include <QDate>
#include <QString>

#include <functional>
#include <optional>

class QObject;
class TAction;
class TForm;
class TEPrescription;
struct TNHISPrescription;

// Electronic prescriptions, and what the state's services are asked about a doctor or a patient.

void ConnectEPrescriptions(); // once, when the program starts

// The way to the national health information system.
void ShowEPrescriptionLookup();
bool ShowEPrescriptionOfSale(int SaleID); // there, to sell more of it; false for one on paper
TForm* NewNHISNomenclaturesForm();
void ShowNHISLogs();
void AnnulSaleDispensation(int SaleID);    // asks first
void OfferToAnnulDispensation(int SaleID); // after a sale was taken back; silent where there is none

bool SellEPrescriptionFromHub(); // true when a prescription was stored

// The editors that sell a prescription when it was found.
struct TEPrescriptionEditors {
    std::function<void(const TNHISPrescription&)> Retail;
    std::function<void(const TNHISPrescription&)> Fund;
    std::function<bool(const TEPrescription&)> Hub;
};
extern TEPrescriptionEditors EPrescriptionEditors;

struct TPrescriber {
    QString UIN;
    QString PracticeNo;
    QString Specialty; // TDoctor::SpecialtyVis
    QDate Date;        // on which the prescription was issued
};

struct TPatientToCheck {
    QString Identifier; // an EGN or a foreigner's number; for somebody insured abroad his PersonalIDNo
    QDate Date;         // on which the prescription was issued
    QString Name = {};
    bool IsInsuredAbroad = false;
};

// The fund's checks as actions of a window, which gives them a button and a key where NhifServicesActive is
// on. When Ask answers nothing, nothing is checked. The user goes on working; the answer is shown when it
// comes, and a second press gives the waiting up. Answered is called after the diagnoses were shown, or
// couldn't be had.
TAction* NewPrescriberCheck(QObject* Owner, const std::function<std::optional<TPrescriber>()>& Ask);
TAction* NewDiagnosesCheck(QObject* Owner, const std::function<std::optional<TPatientToCheck>()>& Ask,
                           const std::function<void()>& Answered = {});
// Checks the prescriber before a prescription is stored, and waits for the answer. False when the fund has
// refused him, or could not be asked, and the user chose to stay in the prescription.
bool ConfirmPrescriber(const TPrescriber& Prescriber);

void ShowInsuranceStatusReport(const QString& PersonalNumber); // asks for the number when it is empty
void ShowNRAHealthStatusCheckSettings();
