#include "Src/add-ons/EPrescriptionAddOn.h"

#include "Platform/forms/Form.h"
#include "Src/add-ons/EPrescriptionFilling.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Dispensation.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/e-prescriptions/windows/SubstitutionDialog.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/partners/cards/CardProgramme.h"
#include "Src/sale/Sale.h"
#include "Src/shared-ui/messages/CustomMessages.h"

namespace {

void OfferPreview(TSaleHost& Host, const std::function<void()>& Show)
{
    // Ctrl+F11 enters a customer's card where the pharmacy
    // takes cards, and is never free in the fund's editor.
    const bool IsFree = Host.Kind() == ESaleKind::Retail && !HasContract(cpPfizer);
    const QString Key = IsFree ? "Ctrl+F11" : "Shift+F11";
    auto* Preview = new TAction("acPreviewNHISEPrescription", "Е-рецепта", Key, Show, &Host.Window());
    Preview->setToolTip("Преглед на е-рецептата (" + Key + ")");
    Host.Offer(EOfferPlace::Buttons, Preview);
}

TDispensedLine AsDispensed(const TSaleLine& Line)
{
    TDispensedLine Dispensed{Line.Article.ID(), Line.DistributedQuantity()};
    if (Line.IsSubstitution())
        Dispensed.Substitution = {Line.SubstitutedSequenceID(), Line.SubstitutionType(),
                                  Line.SubstitutionReason()};
    return Dispensed;
}

class TNHISAddOn : public TSaleAddOn {
public:
    TNHISAddOn(TSaleHost& Host, const TNHISPrescription& Prescription)
        : FHost(Host), FDispensation(Prescription)
    {
        OfferPreview(Host,
                     [this] { ShowNHISPrescriptionPreview(FDispensation.Prescription(), Sale().ID()); });
        Host.Offer(EOfferPlace::KeyOnly, new TAction(
                                             "acTestNHISDispense", "Пробно отпускане", "Ctrl+Shift+Alt+F11",
                                             [this] { Test(); }, &Host.Window()));

        auto* Substitution = new TAction(
            "acSubstitution", "Заместване", "Ctrl+F12", [this] { Substitute(); }, &Host.Window());
        Substitution->OnUpdate = [this, Substitution] {
            const TSaleLine* Line = FHost.CurrentLine();
            Substitution->setEnabled(FHost.IsEditable() && Line && Line->HasArticle());
        };
        Host.Offer(EOfferPlace::LinesMenu, Substitution);
    }

    void Shown() override
    {
        FillSale(FHost, FDispensation);
        for (const TDispensedLine& Line : FDispensation.LinesToSell())
            if (Line.Substitution)
                SetSubstitution(Line);
        FHost.Refresh();
    }

    bool BeforeSave() override
    {
        FGoesUnregistered = false;
        try {
            NameReceiver();
            FDispensation.Register(Sale().ReserveID(), DispensedLines(), Pharmacist());
            return true;
        } catch (const EAbort&) {
            return false;
        } catch (const EError& Error) {
            FGoesUnregistered = !ConfirmStaying(
                "Възникнаха следните грешки при регистрирането на отпускането по е-рецепта в НЗИС: \r\n" +
                Error.Message() + "\r\nЖелаете ли да останете в рецептата и да коригирате данните?");
            return FGoesUnregistered;
        }
    }

    // During the save a lot may have run short, so that a line sells less than was registered.
    void Store() override
    {
        if (!FGoesUnregistered && !FDispensation.IsRegisteredAs(DispensedLines()))
            throw EError("Количествата вече не са тези, които са регистрирани в НЗИС.\r\n"
                         "Проверете ги и потвърдете продажбата отново.");
        FDispensation.Store(Sale().ID());
    }

    bool AfterSave() override
    {
        if (FGoesUnregistered && FDispensation.IsRegistered())
            ShowWarning("В НЗИС може да е останало по-ранно отпускане, различно от продаденото.\r\n"
                        "Потърсете е-рецептата отново, за да проверите.");
        if (FGoesUnregistered || std::exchange(FToldNRN, FDispensation.NRN()) == FDispensation.NRN())
            return true;
        if (FDispensation.NRN().isEmpty())
            ShowWarning("НЗИС е приел отпускането, но отговорът с номера му не е получен.");
        else
            ShowCustomMessageOK("Успешна регистрация на отпускане на е-рецепта в НЗИС.\r\nНРН предписване: " +
                                FDispensation.Prescription().NRN +
                                "\r\nНРН отпускане: " + FDispensation.NRN());
        return true;
    }

    // For a stored sale AnnulTakenBack has asked the user already.
    void Discarded() override
    {
        if (Sale().IsNew())
            FDispensation.Discard();
    }

private:
    TSaleDocument& Sale() const { return FHost.Document(); }

    QList<TDispensedLine> DispensedLines() const
    {
        QList<TDispensedLine> Lines;
        for (const TSaleLine* Line : Sale().Lines())
            Lines += AsDispensed(*Line);
        return Lines;
    }

    TNHISPharmacist Pharmacist()
    {
        const TNHISPharmacist Pharmacist =
            EnsureNHISPharmacistData(Sale().property(PharmacistProperty).toString());
        Sale().setProperty(PharmacistProperty, Pharmacist.UIN);
        return Pharmacist;
    }

    void NameReceiver()
    {
        FDispensation.Receiver.reset();
        if (const auto* Blank = dynamic_cast<TPrescription*>(&Sale());
            Blank && !Blank->Receiver.IsSameAsCustomer()) {
            const TSaleReceiver& Who = Blank->Receiver;
            FDispensation.Receiver = {Who.IdentifierType(), Who.Identifier().trimmed(),
                                      Who.FirstName().trimmed(), Who.LastName().trimmed()};
        }
    }

    void Test()
    {
        NameReceiver();
        ShowNHISMessageDetails(FDispensation.Test(DispensedLines(), Pharmacist()));
    }

    void Substitute()
    {
        QStringList Served;
        for (const TDispensedLine& Each : DispensedLines())
            if (const TNHISMedication* Medication = FDispensation.MedicationOf(Each))
                Served += Medication->SequenceID;
        TDispensedLine Line = AsDispensed(*FHost.CurrentLine());
        if (ExecuteNHISSubstitutionDialog(FDispensation.Prescription(), Line.ArticleID, Served,
                                          Line.Substitution))
            SetSubstitution(Line);
    }

    // Marks the sale's line of the article, and the copy of it that is being changed.
    void SetSubstitution(const TDispensedLine& Dispensed)
    {
        const TNHISSubstitution Substitution =
            Dispensed.Substitution.value_or(TNHISSubstitution{"0", "G", {}});
        const TNHISMedication* Replaced =
            Dispensed.Substitution ? FDispensation.MedicationOf(Dispensed) : nullptr;
        for (TSaleLine* Line : Sale().Lines() + QList{FHost.WorkingLine()}) {
            if (!Line || Line->Article.ID() != Dispensed.ArticleID)
                continue;
            Line->SetIsSubstitution(Dispensed.Substitution.has_value());
            Line->SetSubstitutedArticleID(Replaced ? Replaced->ArticleID : -1);
            Line->SetSubstitutedSequenceID(Substitution.SequenceID);
            Line->SetSubstitutionType(Substitution.Type);
            Line->SetSubstitutionReason(Substitution.Reason);
        }
        Sale().SetModified(true);
    }

    TSaleHost& FHost;
    TNHISDispensation FDispensation;
    std::optional<QString> FToldNRN;
    bool FGoesUnregistered = false; // the registration has failed, and the user sells nevertheless
};

// Only shows the prescription: a stored sale registers nothing.
class TStoredNHISAddOn : public TSaleAddOn {
public:
    TStoredNHISAddOn(TSaleHost& Host, const TNHISPrescription& Prescription)
    {
        OfferPreview(Host, [Prescription, SaleID = Host.Document().ID()] {
            ShowNHISPrescriptionPreview(Prescription, SaleID);
        });
    }
};

class THubAddOn : public TSaleAddOn {
public:
    THubAddOn(TSaleHost& Host, TPrescription& Blank, const TEPrescription* New)
        : FHost(Host), FBlank(Blank), FNew(New)
    {}

    void Shown() override
    {
        if (!FNew)
            return;
        FillSale(FHost, *FNew);
        FHost.Refresh();
    }

    bool BeforeSave() override
    {
        THubDispensing Dispensing{{}, FBlank.SaleDate(), FBlank.PharmacistUIN(), FBlank.PharmacistName()};
        for (const TPrescriptionItem* Line : FBlank.Items())
            Dispensing.Lines.append({Line->Article.ID(), Line->Article.NZOK_CODE(),
                                     Line->PrescribedQuantity(), Line->GivenQuantity()});
        QString RawData = FBlank.EPrescriptionRawData();
        if (!UpdateEPrescriptionRawData(RawData, Dispensing))
            return false;
        FBlank.SetEPrescriptionRawData(RawData);
        return true;
    }

private:
    TSaleHost& FHost;
    TPrescription& FBlank;
    const TEPrescription* const FNew; // null for a stored prescription
};

} // namespace

std::unique_ptr<TSaleAddOn> MakeEPrescriptionAddOn(TSaleHost& Host)
{
    if (Host.Kind() == ESaleKind::TextMode)
        return nullptr;
    if (const auto* Source = dynamic_cast<const TNHISSource*>(Host.Source()))
        return std::make_unique<TNHISAddOn>(Host, Source->Prescription);

    TSaleDocument& Sale = Host.Document();
    const auto* Hub = dynamic_cast<const THubSource*>(Host.Source());
    if (auto* Blank = dynamic_cast<TPrescription*>(&Sale);
        Blank && (Hub || !Blank->EPrescriptionRawData().isEmpty()))
        return std::make_unique<THubAddOn>(Host, *Blank, Hub ? &Hub->Prescription : nullptr);

    if (!Sale.IsNew())
        if (const std::optional<TNHISPrescription> Stored = LoadNHISPrescriptionOfSale(Sale.ID()))
            return std::make_unique<TStoredNHISAddOn>(Host, *Stored);
    return nullptr;
}

void AnnulTakenBack(const TTakenBack& What)
{
    AfterCommit([ID = What.SaleID] { Guarded([ID] { OfferToAnnulDispensation(ID); }); });
}

void ConnectEPrescriptionSales()
{
    EPrescriptionEditors.Retail = [](const TNHISPrescription& Prescription) {
        OpenDirectSaleEditorFor(std::make_unique<TNHISSource>(Prescription));
    };
    EPrescriptionEditors.Fund = [](const TNHISPrescription& Prescription) {
        OpenNZOKSaleEditorFor(std::make_unique<TNHISSource>(Prescription));
    };
    EPrescriptionEditors.Hub = [](const TEPrescription& Prescription) {
        return OpenNZOKSaleEditorFor(std::make_unique<THubSource>(Prescription));
    };
    SalesListHooks.AnnulDispense = AnnulSaleDispensation;
}
