#include "Src/e-prescriptions/dispensing/People.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/record/Customer.h"
#include "Src/e-prescriptions/hub/EPrescription.h"
#include "Src/e-prescriptions/messages/NHISCodes.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"
#include "Src/e-prescriptions/messages/NHISXml.h"
#include "Src/nomenclatures/doctors/Doctor.h"

namespace {

// The first person with these keys, or -1. Keys that are all empty find nobody.
int FirstPersonID(const QString& Sql, const TParams& Keys)
{
    const bool HasKey = std::ranges::any_of(Keys, [](const auto& Key) { return Key.second != QString(); });
    const QVariant ID = HasKey ? GetQueryValue(Sql, Keys) : QVariant();
    return ID.isNull() ? -1 : ID.toInt();
}

int FindForeigner(const QString& Condition, const TParams& Keys)
{
    return FirstPersonID(QString(R"(SELECT FIRST 1 P.ID
                                    FROM PATIENT P
                                    JOIN PATIENT_EU_INFO PEI ON PEI.ID = P.ID
                                    WHERE P.EGN = '%1' AND %2)")
                             .arg(ForeignPatientEGN, Condition),
                         Keys);
}

// Adds a person under a lock, so that two workstations with the same prescription add only one.
int FindOrAdd(const std::function<int()>& Find, TNomenklatureObject& New)
{
    int ID = Find();
    if (ID < 0)
        ChangeDatabase({lkArticles}, [&] {
            if ((ID = Find()) >= 0)
                return;
            New.Save(false);
            ID = New.ID();
        });
    return ID;
}

// Of a subject of the health system or a patient of the hub.
TPatientMaternityType MaternityOf(const auto& Person)
{
    return Person.IsPregnant == true        ? pmtPregnant
           : Person.IsBreastFeeding == true ? pmtSucklingMother
                                            : pmtNone;
}

// Notes what the prescription says of a known woman's pregnancy, which may be later than her card. What it
// doesn't deny stays as it is.
int WithMaternity(int ID, const auto& Person)
{
    const int Known =
        GetQueryValue("SELECT MATERNITY_TYPE_ID FROM PATIENT WHERE ID = :ID", {{"ID", ID}}).toInt();
    const int Told = MaternityOf(Person);
    const bool IsOver = (Known == pmtPregnant ? Person.IsPregnant : Person.IsBreastFeeding) == false;
    if (Told != Known && (Told != pmtNone || IsOver))
        ChangeDatabase({lkArticles}, [&] {
            ExecSQL("UPDATE PATIENT SET MATERNITY_TYPE_ID = :TYPE WHERE ID = :ID",
                    {{"TYPE", Told}, {"ID", ID}});
        });
    return ID;
}

void Describe(TCustomer& Customer, const QString& Gender, TPatientMaternityType Maternity, QDate Born)
{
    Customer.SetMaternityTypeID(Maternity);
    Customer.SetSex(Gender.compare("Male", Qt::CaseInsensitive) == 0 ? 0 : 1);
    Customer.SetDateOfBirth(Born);
}

void NameForeigner(TCustomer& Customer, const QString& PersonalIDNo, const QString& First,
                   const QString& Middle, const QString& Last)
{
    Customer.SetPersonalIDNo(TrimTruncate(PersonalIDNo, 20));
    Customer.SetFirstName(TrimTruncate(First, 100));
    Customer.SetMiddleName(TrimTruncate(Middle, 100));
    Customer.SetLastName(TrimTruncate(Last, 100));
}

} // namespace

int FindDoctorByUINAndPractice(const QString& UIN, const QString& PracticeNo)
{
    return FirstPersonID(
        "SELECT FIRST 1 ID FROM DOCTOR WHERE UIN = :UIN AND COALESCE(PRACTICE_NO, '') = :PRACTICE",
        {{"UIN", TrimTruncate(UIN, 20)}, {"PRACTICE", TrimTruncate(PracticeNo, 10)}});
}

int FindPatientByEGN(const QString& EGN)
{
    return FirstPersonID("SELECT FIRST 1 ID FROM PATIENT WHERE EGN = :EGN", {{"EGN", TrimTruncate(EGN, 10)}});
}

int FindForeignPatientByPersonalIDNo(const QString& No)
{
    return FindForeigner("PEI.PERSONAL_ID_NO = :NO", {{"NO", TrimTruncate(No, 20)}});
}

int FindPatientByPersonalIDNo(const QString& No)
{
    return FirstPersonID("SELECT FIRST 1 ID FROM PATIENT_EU_INFO WHERE PERSONAL_ID_NO = :NO",
                         {{"NO", TrimTruncate(No, 20)}});
}

int FindForeignPatientByNames(const QString& First, const QString& Middle, const QString& Last)
{
    return FindForeigner(R"(PEI.FIRST_NAME = :GIVEN AND COALESCE(PEI.MIDDLE_NAME, '') = :MIDDLE
                            AND PEI.LAST_NAME = :FAMILY AND COALESCE(PEI.PERSONAL_ID_NO, '') = '')",
                         {{"GIVEN", TrimTruncate(First, 100)},
                          {"MIDDLE", TrimTruncate(Middle, 100)},
                          {"FAMILY", TrimTruncate(Last, 100)}});
}

int FindOrCreateDoctorFromHub(const TEDoctor& Named)
{
    if (Named.UIN.trimmed().isEmpty())
        return -1;
    TDoctor Doctor;
    Doctor.SetName(TrimTruncate(Named.Name, 100));
    Doctor.SetTel(TrimTruncate(Named.Phone, 20));
    Doctor.SetPracticeNo(TrimTruncate(Named.PracticeNo, 10));
    Doctor.SetSpecialtyID(Named.Specialty.trimmed().toInt());
    Doctor.SetUIN(TrimTruncate(Named.UIN, 20));
    return FindOrAdd([&] { return FindDoctorByUINAndPractice(Named.UIN, Named.PracticeNo); }, Doctor);
}

int FindOrCreateDoctorFromNHIS(const TNHISPrescription& Prescription)
{
    const TNHISRequester& Doctor = Prescription.Requester;
    return FindOrCreateDoctorFromHub(
        {.UIN = Doctor.UIN,
         .PracticeNo = Doctor.PracticeNo,
         .Name = Doctor.Name,
         .Phone = Doctor.Phone,
         .Specialty = TranslateNHISCode(nnSpecialties, Doctor.Qualification, 3)});
}

int FindOrCreatePatientFromNHIS(const TNHISPrescription& Prescription)
{
    const TNHISSubject& Subject = Prescription.Subject;
    if (Subject.Identifier.isEmpty() && Subject.Name.isEmpty())
        return -1;
    TCustomer Customer;
    Describe(Customer, TranslateNHISCode(nnGenders, Subject.Gender, 1), MaternityOf(Subject),
             Subject.BirthDate);
    Customer.SetName(TrimTruncate(Subject.Name, 100));
    Customer.SetAddress(TrimTruncate(Subject.Address, 200));
    if (Subject.IdentifierType == 1 || Subject.IdentifierType == 2) {
        Customer.SetPatientEGN(TrimTruncate(Subject.Identifier, 10));
        return WithMaternity(FindOrAdd([&] { return FindPatientByEGN(Subject.Identifier); }, Customer),
                             Subject);
    }

    Customer.SetPatientEGN(ForeignPatientEGN);
    NameForeigner(Customer, Subject.Identifier, Subject.FirstName, Subject.MiddleName, Subject.LastName);
    const auto Find = [&] {
        const int ID = FindPatientByPersonalIDNo(Subject.Identifier);
        return ID >= 0 ? ID
                       : FindForeignPatientByNames(Subject.FirstName, Subject.MiddleName, Subject.LastName);
    };
    const int ID = FindOrAdd(Find, Customer);
    // A patient found by his names is known by his number from now on, and no namesake is taken for him.
    if (!Customer.PersonalIDNo().isEmpty() && FindPatientByPersonalIDNo(Subject.Identifier) < 0)
        ChangeDatabase({lkArticles}, [&] {
            ExecSQL("UPDATE PATIENT_EU_INFO SET PERSONAL_ID_NO = :NO WHERE ID = :ID",
                    {{"NO", Customer.PersonalIDNo()}, {"ID", ID}});
        });
    return WithMaternity(ID, Subject);
}

int FindOrCreatePatientFromHub(const TEPatient& Patient)
{
    const QString EGN =
        TrimTruncate(Patient.EGN.trimmed().isEmpty() ? Patient.AlternativeNo : Patient.EGN, 10);
    const QString Name =
        QStringList{Patient.FirstName, Patient.MiddleName, Patient.LastName}.join(' ').simplified();
    if (EGN.isEmpty() && Name.isEmpty())
        return -1;
    TCustomer Customer;
    Describe(Customer, Patient.Gender, MaternityOf(Patient), Patient.BirthDate);
    Customer.SetPatientEGN(EGN);
    Customer.SetName(TrimTruncate(Name, 100));
    Customer.SetAddress(TrimTruncate(Patient.Address, 200));

    // With any of these the fund's reports count him as insured abroad.
    if (EGN == ForeignPatientEGN || !(Patient.PersonalIDNo + Patient.CertificateNo).trimmed().isEmpty()) {
        NameForeigner(Customer, Patient.PersonalIDNo, Patient.FirstName, Patient.MiddleName,
                      Patient.LastName);
        Customer.SetCertificateNumber(TrimTruncate(Patient.CertificateNo, 20));
        Customer.SetCertificateType(TrimTruncate(Patient.CertificateType, 20));
        Customer.SetCountryCode(TrimTruncate(Patient.CountryCode, 2));
        Customer.SetValidFromDate(Patient.ValidFrom);
        Customer.SetValidToDate(Patient.ValidTo);
        Customer.SetIssueDate(Patient.IssueDate);
    }
    const auto Find = [&] {
        return EGN == ForeignPatientEGN ? FindForeignPatientByPersonalIDNo(Patient.PersonalIDNo)
                                        : FindPatientByEGN(EGN);
    };
    return WithMaternity(FindOrAdd(Find, Customer), Patient);
}
