#include "Src/e-prescriptions/dispensing/Pharmacist.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/texts/Texts.h"
#include "Src/core/codes/Identifiers.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"

namespace {

class TPharmacistDataDialog : public TDVDialog {
public:
    PARAMETER(QString, UIN, "УИН на фармацевта:");
    PARAMETER(QString, ChamberNo, "Номер на регионалната колегия:");

    TPharmacistDataDialog() : TDVDialog("Данни за фармацевта (НЗИС)") {}

private:
    void CheckForm() override
    {
        if (!IsValidDispenserUIN(UIN.Entered().trimmed())) {
            UIN.Control()->setFocus();
            throw EError("Въведете УИН от десет цифри.");
        }
        if (const QString No = ChamberNo.Entered().trimmed();
            No.isEmpty() || No.size() > 10 || !IsDigitsOnly(No)) {
            ChamberNo.Control()->setFocus();
            throw EError("Въведете с цифри номера на регионалната фармацевтична колегия.");
        }
    }
};

QHash<int, QString> ToldUINs; // of users without one in their record, until the program ends

TNHISPharmacist LoadPharmacist(QString UIN)
{
    if (UIN.trimmed().isEmpty())
        UIN = GetUserUIN(GetCurrentUserID());
    if (UIN.trimmed().isEmpty())
        UIN = ToldUINs.value(GetCurrentUserID());
    UIN = TrimTruncate(UIN, 20);
    return {
        UIN, GetUserNameByUIN(UIN, GetCurrentUserID()),
        GetQueryValue("SELECT CHAMBER_NO FROM NHIS_PHARMACIST WHERE UIN = :UIN", {{"UIN", UIN}}).toString()};
}

TNHISPharmacist AskForPharmacist(const TNHISPharmacist& Known)
{
    TPharmacistDataDialog Dialog;
    Dialog.UIN = Known.UIN;
    Dialog.ChamberNo = Known.ChamberNo;
    if (!Dialog.Execute())
        throw EAbort();
    ChangeDatabase({lkBarcodes}, [&] {
        ExecSQL("UPDATE OR INSERT INTO NHIS_PHARMACIST (UIN, CHAMBER_NO) VALUES (:UIN, :CHAMBER)",
                {{"UIN", Dialog.UIN().trimmed()}, {"CHAMBER", Dialog.ChamberNo().trimmed()}});
    });
    if (QString& Told = ToldUINs[GetCurrentUserID()]; Known.UIN == Told) // he was asked for his own number
        Told = Dialog.UIN().trimmed();
    return LoadPharmacist(Dialog.UIN);
}

} // namespace

TNHISPharmacist EnsureNHISPharmacistData(const QString& UIN)
{
    const TNHISPharmacist Known = LoadPharmacist(UIN);
    return Known.ChamberNo.isEmpty() ? AskForPharmacist(Known) : Known;
}

void EditNHISPharmacistData()
{
    AskForPharmacist(LoadPharmacist({}));
}
