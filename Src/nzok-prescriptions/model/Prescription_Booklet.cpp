#include "Src/nzok-prescriptions/model/Prescription.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"

static QString PaddedBookletNo(const QString& Number)
{
    return Number.isEmpty() ? Number : Number.rightJustified(7, '0');
}

void TPrescription::SetPatientBookletID(const int& ID)
{
    const QVariant Number =
        GetQueryValue("SELECT COALESCE(BOOKLET_NO, '') FROM PATIENT_BOOKLET WHERE ID = :ID", {{"ID", ID}});
    Publish(FPatientBookletID, Number.isNull() ? -1 : ID);
    Publish(FPatientBookletNo, Number.toString());
}

void TPrescription::SetPatientBookletNoVisual(const QString& Number)
{
    const QString Padded = PaddedBookletNo(Number);
    if (Padded == PatientBookletNo())
        return;
    Publish(FPatientBookletID, GetOrCreatePatientBookletID(Padded));
    Publish(FPatientBookletNo, Padded);
    Customer.SetBookLetNo(Padded);
}

void TPrescription::UpdatePatientBookletID()
{
    FPatientBookletNo = PaddedBookletNo(Customer.BookLetNo());
    FPatientBookletID = GetOrCreatePatientBookletID(FPatientBookletNo);
}

void TPrescription::ChangePatientBookletID()
{
    ChangeDatabase({lkSales}, [this] {
        ExecSQL("EXECUTE PROCEDURE SP_CHANGE_PAT_BOOKLET_ID(:PATIENT, :BOOKLET)",
                {{"PATIENT", Customer.ID()}, {"BOOKLET", PatientBookletID()}});
    });
}

// Loads the booklet without writing anything: one that has no row yet gets it when the prescription is saved.
void TPrescription::LoadPatientBooklet(int ID)
{
    SetPatientBookletID(ID);
    if (PatientBookletID() >= 0)
        return;
    FPatientBookletNo = PaddedBookletNo(Customer.BookLetNo());
    FPatientBookletID = LookupPatientBooklet(FPatientBookletNo);
}

int TPrescription::LookupPatientBooklet(const QString& Number) const
{
    const QVariant ID =
        GetQueryValue(R"(SELECT ID
                         FROM PATIENT_BOOKLET
                         WHERE PATIENT_ID = :PATIENT AND COALESCE(BOOKLET_NO, '') = :NUMBER)",
                      {{"PATIENT", Customer.ID()}, {"NUMBER", Number.isNull() ? "" : Number}});
    return ID.isNull() ? -1 : ID.toInt();
}

int TPrescription::GetOrCreatePatientBookletID(const QString& Number) const
{
    if (Customer.PID() < 0)
        return -1;
    int ID = LookupPatientBooklet(Number);
    if (ID >= 0)
        return ID;
    ChangeDatabase({lkPatientBooklets}, [&] {
        ID = LookupPatientBooklet(Number); // another workstation may have been quicker
        if (ID >= 0)
            return;
        ID = NextID("PATIENT_BOOKLET_ID");
        ExecSQL("INSERT INTO PATIENT_BOOKLET (ID, PATIENT_ID, BOOKLET_NO) VALUES (:ID, :PATIENT, :NUMBER)",
                {{"ID", ID}, {"PATIENT", Customer.ID()}, {"NUMBER", Number}});
    });
    return ID;
}
