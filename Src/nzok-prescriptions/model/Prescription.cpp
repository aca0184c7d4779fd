#include "Src/nzok-prescriptions/model/Prescription.h"

#include "Platform/values/Format.h"
#include "Src/core/codes/Identifiers.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/settings/AppGeneralOptions.h"

TPrescription::TPrescription()
{
    for (auto& Item : FItems)
        Item = std::make_unique<TPrescriptionItem>(*this);
    Clear();
}

void TPrescription::Clear()
{
    for (const auto& Item : FItems) {
        Item->Clear(true);
        Item->SetModified(false);
    }
    ClearDocument();
    Customer.Clear();
    Doctor.Clear();
    PatientProtocol.Clear();
    Receiver.Clear();
    SetDiscount(GeneralOptions->PRESCR_STANDARD_DISCOUNT().ToDouble());

    FPrescriptionTypeID = fbWhite;
    FProtocolTypeID = NoProtocol;
    FPrescriptionNo = FPatientBookletID = -1;
    FPrescriptionDate = FProtocolDate = FDispDatePrevPart = N18Date();
    FPrescriptionPeriod = GetDefaultPrescriptionPeriod();
    FPartID = FSIndex = 0;
    FAdditionalDiscountAdded = 0;
    for (QString* Text : {&FFormNo, &FAmbSheetNo, &FAmbSheetPrescrNo, &FProtocolNo, &FPatientBookletNo,
                          &FBlankRecipientEGN, &FRemark, &FEPrescriptionBarcode, &FEPrescriptionRawData})
        Text->clear();
    FIsSpecialPrescription = IsHeaderPreset = false;
    const TAppAdvancedOptions& Options = *AppOptions->AdvancedOptions();
    FIsChecked = !Options.UseUncheckedPrescriptionsMode() || Options.UseCheckedDefaultStateInUncheckedMode();
    FPharmacistUIN = GetPharmacistUIN(UserID());
    FPatientTotal = FPatientTotalNoVAT = FReimbursationTotal = FPatientBuyPriceTotal = FReimbBuyPriceTotal =
        0;
    SetModified(false);
}

QString TPrescription::PharmacistName() const
{
    return GetUserNameByUIN(PharmacistUIN(), UserID());
}

bool TPrescription::UsesPreviousFundPrices() const
{
    const QDate Updated = GeneralOptions->NZOKLastUpdateDrugs().date();
    if (!Updated.isValid())
        return false;
    QDate First, Last;
    GetHalfMonthPeriod(Updated, First, Last);
    return SaleDate().date() < First;
}

QList<TPrescriptionItem*> TPrescription::Items() const
{
    QList<TPrescriptionItem*> Filled;
    for (const auto& Item : FItems)
        if (Item->HasArticle())
            Filled.append(Item.get());
    return Filled;
}

QList<TSaleLine*> TPrescription::Lines() const
{
    const QList<TPrescriptionItem*> Filled = Items();
    return {Filled.begin(), Filled.end()};
}

TPrescriptionItem* TPrescription::FindItemByArticle(int ArticleID) const
{
    for (TPrescriptionItem* Item : Items())
        if (Item->Article.ID() == ArticleID)
            return Item;
    return nullptr;
}

bool TPrescription::DeleteItem(int Index)
{
    TPrescriptionItem& Item = GetItem(Index);
    if (Item.HasArticle() && !MayMoveForFund(Item.Article.ID()))
        return false;
    Item.Clear(true);
    std::rotate(FItems.begin() + Index, FItems.begin() + Index + 1, FItems.end());
    Recalculate();
    return true;
}

bool TPrescription::HasItemWithMKB(const QString& MKB) const
{
    return std::ranges::any_of(Items(), [&MKB](const TPrescriptionItem* Item) {
        return Item->MKB().compare(MKB, Qt::CaseInsensitive) == 0;
    });
}

QStringList TPrescription::GetNonNZOKDeliveryItemsList() const
{
    QStringList Articles;
    for (const TPrescriptionItem* Item : Items())
        if (Item->HasNonNZOKDeliveries())
            Articles.append(Item->Article.NZOK_CODE() + '\t' + Item->Article.CYR_NAME());
    return Articles;
}

QString TPrescription::PatientProtocolEndDateAsStr() const
{
    const bool IsKnown = !PatientProtocol.IsNew() && PatientProtocol.EndDate().isValid();
    return IsKnown ? FormatDateTime("dd.mm.yyyy", PatientProtocol.EndDate()) : QString();
}

bool TPrescription::IsPrescriptionDateBetweenPatientProtocolDates() const
{
    return PatientProtocol.IsNew() ||
           (PrescriptionDate() >= PatientProtocol.BeginDate() &&
            PrescriptionDate() <= PatientProtocol.EndDate().addDays(30 * SIndex()));
}

int TPrescription::GetDefaultPrescriptionPeriod() const
{
    return PrescriptionTypeID() == fbYellow || PrescriptionTypeID() == fbGreen
               ? GeneralOptions->DrugPrescriptionPeriod()
               : GeneralOptions->NZOKPrescriptionPeriod();
}

void TPrescription::ApplyDefaultPrescriptionPeriod()
{
    if (PrescriptionTypeID() != fbChronic)
        SetPrescriptionPeriod(GetDefaultPrescriptionPeriod());
    else if (PartID() == 1)
        SetPrescriptionPeriod(GeneralOptions->NZOKPrescriptionPeriod5APartA());
    else if (PartID() == 2)
        SetPrescriptionPeriod(GeneralOptions->NZOKPrescriptionPeriod5APartB());
    else if (PartID() == 3)
        SetPrescriptionPeriod(GeneralOptions->NZOKPrescriptionPeriod5APartC());
}

bool IsPartDispenseDateValid(int PartID, int SIndex, QDate PrescriptionDate, QDate SaleDate)
{
    const TAppGeneralOptions& Options = *GeneralOptions;
    const int Begins =
        PartID == 2 ? Options.NZOKPrescriptionPeriod5APartA() - Options.ChronicPrescrPartBStartPeriodDiff()
                    : Options.NZOKPrescriptionPeriod5APartB() - Options.ChronicPrescrPartCStartPeriodDiff();
    return PrescriptionDate.daysTo(SaleDate) >= Begins + 30 * SIndex + 15;
}
