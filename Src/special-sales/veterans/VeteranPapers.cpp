#include "Src/special-sales/veterans/VeteranPapers.h"

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/texts/Texts.h"
#include "Platform/forms/FocusMoves.h"
#include "Platform/forms/Guard.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/sale/editor/FreeSaleCustomer.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/special-sales/veterans/Entitlement.h"

namespace {

bool AddUnknownPatient(TCustomer& Patient, const QString& Digits)
{
    if (!Confirm("Непознат пациент!\r\n\r\nЖелаете ли да го добавите като нов?"))
        return false;
    TCustomer Added; // a separate object, so that the sale's patient stays when the user gives up
    if (IsInternalEAN13(Digits))
        Added.SetBarcodeBook(Digits);
    else
        Added.SetPatientEGN(Digits.left(10));
    if (!Added.EditPatientData())
        return false;
    LogGDPREvent(GetCurrentUserID(), Added.ID(), gaCreated);
    return Patient.Load(Added.ID());
}

void Narrow(QLineEdit& Field, int Length)
{
    Field.setMaxLength(Length);
    Field.setFixedWidth(Field.fontMetrics().horizontalAdvance('0') * 14);
}

class TPatientsPapers : public TFormPart {
    CONTROL(TDVObjectEdit, edPatientBookletNo, "PatientBookletNo");
    CONTROL(TDVObjectEdit, edVetCertificateNo, "VetCertificateNo");
    CONTROL(TDVObjectDateTimePicker, dtpVetCertificateDate, "VetCertificateDate");

public:
    explicit TPatientsPapers(TSale& Sale)
    {
        edPatientBookletNo->SetDataObject(&Sale);
        BindControls(*this, &Sale.Customer);
        Narrow(*edPatientBookletNo, 7);
        Narrow(*edVetCertificateNo, 7);
        Lay({{"No.Rp.книжка:", edPatientBookletNo},
             {"No. удост.документ:", edVetCertificateNo, "Дата удост.:", dtpVetCertificateDate}});
        OnFocusMoved(*this, [this, &Patient = Sale.Customer](QWidget*, QWidget* To) {
            if (To == dtpVetCertificateDate) // for some it is the day until which the certificate is valid
                Guarded([&] {
                    dtpVetCertificateDate->LooksAhead = TEntitlement(Patient).HasCertificateThatExpires();
                });
        });
    }
};

class TPrescriptionsPapers : public TFormPart {
    CONTROL(TDVObjectEdit, edAmbSheetNo, "AmbSheetNo");
    CONTROL(TDVObjectEdit, edAmbSheetPrescrNo, "AmbSheetPrescrNo");
    CONTROL(TDVObjectCheckBox, cbSIndex, "Служебна (S)", "SIndexVis");

public:
    explicit TPrescriptionsPapers(TSale& Sale)
    {
        BindControls(*this, &Sale);
        Narrow(*edAmbSheetNo, 10);
        Narrow(*edAmbSheetPrescrNo, 10);
        Lay({{"No. амб. лист:", edAmbSheetNo, "Лекар Rp.No:", edAmbSheetPrescrNo, cbSIndex}});
    }
};

} // namespace

TPersonRules VeteranPatient(TCustomer& Patient)
{
    const TPersonRules AsCustomer = FreeSaleCustomer(Patient, EUnknownName::NewCustomer, true);
    return {
        .Find =
            [&Patient, AsCustomer](const QString& Typed) { // also finds him by the barcode of his booklet
                return AsCustomer.Find(Typed) || (IsDigitsOnly(Typed) && Patient.LoadByCode(Typed, true));
            },
        .Unknown =
            [&Patient, AsCustomer](const QString& Typed) {
                CheckMayAddCustomer();
                if (IsDigitsOnly(Typed))
                    return AddUnknownPatient(Patient, Typed);
                return (Patient.ID() == DefaultCustomerID ||
                        Confirm(Format(
                            "Не е открит клиент с име \"%s\".\r\n\r\nЖелаете ли да го добавите като нов на мястото на %s?",
                            {Typed, Patient.Name()}))) &&
                       AsCustomer.Unknown(Typed);
            },
        .Select = AsCustomer.Select,
    };
}

QWidget* NewPatientsPapers(TSale& Sale)
{
    return new TPatientsPapers(Sale);
}

QWidget* NewPrescriptionsPapers(TSale& Sale)
{
    return new TPrescriptionsPapers(Sale);
}
