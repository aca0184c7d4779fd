#include "Src/counter/saving/SaleSaving.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"

#include <QScopedValueRollback>

class PrescriptionSaving : public TOwnMedicinesTest {
protected:
    static QString Stored(const TPrescription& Prescription, const QString& Columns)
    {
        QStringList Values;
        for (const QVariant& Value :
             GetQueryValue("SELECT " + Columns + ", 0 FROM PRESCRIPTION WHERE ID = :ID",
                           {{"ID", Prescription.ID()}})
                 .toList())
            Values += Value.isNull() ? "-" : Value.toString();
        return Values.first(Values.size() - 1).join(' ');
    }
    std::unique_ptr<TPrescription> SoldOn(const QDateTime& Moment, int Number)
    {
        auto Other = NewPrescription();
        Other->SetSaleDate(Moment);
        Other->SetPrescriptionNo(Number);
        Prescribe(*Other, Medicine, 1);
        Other->Save();
        return Other;
    }
    void GiveProtocol()
    {
        Rp->SetProtocolTypeID(2);
        Rp->SetProtocolNo("77");
        Rp->PatientProtocol.SetPatientID(Rp->Customer.ID());
        Rp->PatientProtocol.SetProtocolNo("77");
        Rp->PatientProtocol.Save();
    }

    const int Medicine = NewMedicine("10", "4", 10);
    const int A = NewLot(Medicine, {.Units = 20}), B = NewLot(Medicine, {.Units = 30});
    const std::unique_ptr<TPrescription> Rp = NewPrescription();
};

TEST_F(PrescriptionSaving, WhatIsLoadedIsWhatWasSaved)
{
    General.SetHasPfizerContractNew(true);
    const QDate Today = N18Date();
    const QVariantMap Head{{"PrescriptionTypeID", 6},
                           {"PartID", 2},
                           {"PrescriptionDate", Today.addDays(-30)},
                           {"PrescriptionPeriod", 45},
                           {"DispDatePrevPart", Today.addDays(-29)},
                           {"ProtocolDate", Today.addDays(-40)},
                           {"SIndex", 1},
                           {"AmbSheetNo", "123"},
                           {"AmbSheetPrescrNo", "2"},
                           {"BlankRecipientEGN", "7501020018"},
                           {"PatientBookletNoVisual", "7654321"},
                           {"IsChecked", false},
                           {"PharmacistUIN", "0400001234"},
                           {"Remark", "Забележка"},
                           {"EPrescriptionBarcode", "E-1"},
                           {"EPrescriptionRawData", "<рецепта/>"},
                           {"PfizerCustomerCard", "555"},
                           {"Discount", 2.5}};
    for (const auto& [Name, Value] : Head.asKeyValueRange())
        ASSERT_TRUE(Rp->setProperty(qPrintable(Name), Value));
    GiveProtocol();
    Rp->Receiver.SetIsSameAsCustomer(false);
    Rp->Receiver.SetFirstName("Иван");
    TPrescriptionItem& First = Prescribe(*Rp, Medicine, 30, 10, " e11.9");
    First.SetPrescribedQuantity(35);
    First.SetIsSubstitution(true);
    TPrescriptionItem& Second = Prescribe(*Rp, StockedMedicine("20", "5"), 2);
    Second.SetCard({cpPfizer, "P1", 20, 1, 3});
    Rp->Recalculate();
    Rp->Save();
    const auto HasChangedLines = [](const TPrescription& Of) {
        return std::ranges::any_of(Of.Items(), &TPrescriptionItem::IsModified);
    };
    EXPECT_FALSE(Rp->IsNew() || Rp->IsModified() || HasChangedLines(*Rp));

    const auto Loaded = LoadPrescription(Rp->ID());
    EXPECT_FALSE(Loaded->IsModified() || HasChangedLines(*Loaded));
    for (const auto& [Name, Value] : Head.asKeyValueRange())
        EXPECT_EQ(Loaded->property(qPrintable(Name)), Value) << qPrintable(Name);
    EXPECT_EQ(std::tuple(Loaded->Doctor.ID(), Loaded->PatientProtocol.ID(), Loaded->Receiver.FirstName()),
              std::tuple(Rp->Doctor.ID(), Rp->PatientProtocol.ID(), "Иван"));
    const TPrescriptionItem& Line = Loaded->GetItem(0);
    EXPECT_EQ(TakenBy(Line), (TTaken{{A, 20}, {B, 10}}));
    EXPECT_EQ(
        std::tuple(Line.MKB(), Line.PrescribedPackQuantity(), Line.GivenQuantity(), Line.IsSubstitution()),
        std::tuple("E11.9", "3/5", 30, true));
    EXPECT_EQ(std::pair(Loaded->GetItem(1).TotalPfizerDiscountSum(), Loaded->GetItem(1).Discount()),
              std::pair(Currency(2), 20.0));
    EXPECT_EQ(std::pair(Loaded->PatientTotal(), Loaded->ReimbursationTotal()),
              std::pair(Leva("37.64"), Currency(22)));

    Loaded->SetProtocolTypeID(NoProtocol);
    Loaded->SetEPrescriptionRawData({});
    Loaded->Save();
    const QString ID = QString::number(Rp->ID());
    EXPECT_EQ(RowsOf("PRESCRIPTION_PROTOCOL WHERE PRESCRIPTION_ID = " + ID) +
                  RowsOf("E_PRESCRIPTION WHERE ID = " + ID),
              0);
}

TEST_F(PrescriptionSaving, TheSamplesPrescriptionsOpenWithoutAMessage)
{
    const QStringList IDs = FillStringsFromQuery("SELECT ID FROM PRESCRIPTION", "ID");
    ASSERT_FALSE(IDs.isEmpty());
    for (const QString& ID : IDs)
        EXPECT_FALSE(LoadPrescription(ID.toInt())->Items().isEmpty()) << qPrintable(ID);
}

TEST_F(PrescriptionSaving, OnlyWhatBelongsToItsBlankIsStored)
{
    const struct {
        QDate Day;
        int Type, Protocol;
        const char* ProtocolFormPeriodPart;
    } Cases[] = {{{2020, 1, 1}, 1, 1, "- - 20 0"},
                 {{2020, 1, 1}, 6, 2, "77 - 20 2"},
                 {{2020, 1, 1}, 2, 1, "- 9 - 0"},
                 {{2009, 5, 31}, 3, 1, "77 - 20 0"},
                 {{2009, 5, 31}, 1, 2, "- - 20 0"}};
    for (const auto& Case : Cases) {
        const auto Each = NewPrescription();
        Each->SetSaleDate(Case.Day.startOfDay());
        Each->SetPrescriptionTypeIDNumber(Case.Type);
        Each->SetProtocolTypeID(Case.Protocol);
        Each->SetProtocolNo("77");
        Each->SetFormNo("9");
        Each->SetPrescriptionPeriod(20);
        Each->SetPartID(2);
        Prescribe(*Each, Medicine, 1);
        Each->Save();
        EXPECT_EQ(Stored(*Each, "PROTOCOL_NO, FORM_NO, PRESCRIPTION_PERIOD, PART_ID"),
                  Case.ProtocolFormPeriodPart);
        EXPECT_EQ(LoadPrescription(Each->ID())->PrescriptionPeriod(), Case.Type == 2 ? 7 : 20);
    }
}

TEST_F(PrescriptionSaving, AChangedPrescriptionTakesAndReturnsTheDifference)
{
    const int Dropped = NewMedicine("5", "1"), DroppedLot = NewLot(Dropped, {.Units = 4});
    const int Added = NewMedicine("5", "1"), AddedLot = NewLot(Added, {.Units = 4});
    Prescribe(*Rp, Dropped, 3);
    Prescribe(*Rp, Medicine, 50);
    Rp->Save();

    const auto Changed = LoadPrescription(Rp->ID());
    EXPECT_TRUE(Changed->DeleteItem(0));
    EXPECT_EQ(std::tuple(Changed->GetItem(0).Article.ID(), Changed->PatientTotal(), Changed->IsModified()),
              std::tuple(Medicine, 30, true));
    Give(Changed->GetItem(0), 25); // the prescription's own goods count as available
    Changed->GetItem(0).SetItemPeriod(12);
    Prescribe(*Changed, Added, 1);
    Changed->Save();
    EXPECT_EQ((QList{Left(A), Left(B), Left(DroppedLot), Left(AddedLot)}), (QList{0, 25, 4, 3}));
    const auto Again = LoadPrescription(Rp->ID());
    EXPECT_EQ(std::pair(Again->GetItem(0).ItemPeriod(), Again->PatientTotal()), std::pair(12, Currency(19)));

    CancelSaleDocument(*Again);
    EXPECT_EQ((QList{Left(A), Left(B), Left(AddedLot)}), (QList{20, 30, 4}));
}

TEST_F(PrescriptionSaving, NumbersCountWithinTheYearAndNeverRepeat)
{
    const QDateTime NewYear = QDate(2019, 1, 1).startOfDay();
    SoldOn(NewYear, 40);
    Rp->SetSaleDate(NewYear.addSecs(-1));
    Rp->AssignNextPrescriptionNo();
    EXPECT_EQ(Rp->PrescriptionNo(), 1);

    const auto Twin = SoldOn(NewYear.addDays(9), 40);
    EXPECT_EQ(Stored(*Twin, "PRESCRIPTION_NO"), "41");
    Twin->Save();
    EXPECT_EQ(Twin->PrescriptionNo(), 41) << "its own number is not taken";
    Twin->SetPrescriptionNo(40);
    EXPECT_EQ(Twin->PrescriptionNoUsedOn(), NewYear);
    Twin->Save();
    EXPECT_EQ(Stored(*Twin, "PRESCRIPTION_NO"), "41");

    Twin->SetPrescriptionNo(50);
    EXPECT_THROW(Twin->Save([] { throw EAbort(); }), EAbort);
    Twin->Save();
    EXPECT_EQ(Stored(*Twin, "PRESCRIPTION_NO"), "50") << "as it was typed before the first try failed";
}

TEST_F(PrescriptionSaving, WhatAnotherWorkstationHasCompletedStays)
{
    Prescribe(*Rp, Medicine, 1);
    Rp->Save();
    const auto Completed = LoadPrescription(Rp->ID()), Late = LoadPrescription(Rp->ID());
    Completed->Doctor.Load(2);
    for (const char* Sheet : {"1", "2"}) { // the window that has saved it can save it again
        Completed->SetAmbSheetNo(Sheet);
        Completed->Save();
    }
    Late->SetAmbSheetNo("3");
    EXPECT_REFUSAL(Late->Save(), "Продажбата е променена от друго работно");
    EXPECT_EQ(Stored(*Rp, "AMB_SHEET_NO, DOCTOR_ID"), "2 2");
}

TEST_F(PrescriptionSaving, ABookletHasOneRowAndCanBecomeThePatientsOwn)
{
    const QString OfPatient = QString("ID = %1").arg(Rp->Customer.ID());
    Rp->SetPatientBookletNoVisual("12345");
    const int Booklet = Rp->PatientBookletID();
    for (const char* Other : {"", "9", ""})
        Rp->SetPatientBookletNoVisual(Other);
    Rp->SetPatientBookletNoVisual("0012345");
    EXPECT_EQ(Rp->PatientBookletID(), Booklet);
    EXPECT_EQ(RowsOf("PATIENT_BOOKLET WHERE PATIENT_" + OfPatient), 4) << "with the one that he had";
    Rp->ChangePatientBookletID();
    EXPECT_EQ(There("SELECT BOOKLET_NO FROM PATIENT WHERE " + OfPatient), "0012345");
}

TEST_F(PrescriptionSaving, PartsOfAChronicOneHaveTheirDays)
{
    const QDate Written(2026, 1, 1);
    for (const auto& [Part, SIndex, FirstDay] : {std::tuple{2, 0, 25}, {3, 0, 50}, {2, 1, 55}}) {
        EXPECT_FALSE(IsPartDispenseDateValid(Part, SIndex, Written, Written.addDays(FirstDay - 1)));
        EXPECT_TRUE(IsPartDispenseDateValid(Part, SIndex, Written, Written.addDays(FirstDay)));
    }
    for (const auto& [Type, Part, Days] :
         {std::tuple{6, 3, 75}, {6, 0, 75}, {5, 0, 7}, {6, 2, 45}, {1, 2, 15}}) {
        Rp->SetPrescriptionTypeIDNumber(Type);
        Rp->SetPartID(Part);
        Rp->ApplyDefaultPrescriptionPeriod();
        EXPECT_EQ(Rp->PrescriptionPeriod(), Days);
    }
}

// The other workstation sells from both lots while a new patient and a new doctor are entered here.
class PrescriptionsAtTwoTills : public PrescriptionSaving {
protected:
    PrescriptionsAtTwoTills()
    {
        GiveProtocol();
        Rp->Customer.Clear();
        Rp->Customer.SetName("Нова Пациентка");
        Rp->Customer.SetPatientEGN("7501020018");
        Rp->SetPatientBookletNoVisual("4242");
        Rp->Doctor.Clear();
        Rp->Doctor.SetName("Нов Лекар");
        Rp->Doctor.SetUIN("0400009999");
        Prescribe(*Rp, Medicine, 20);

        const auto Quicker = NewPrescription();
        Prescribe(*Quicker, Medicine, 40);
        Quicker->Save();
        Answers.Click("OK"); // says that the lot has too little
    }

    static bool AcceptProposal(TPrescriptionItem& Line, int Quantity)
    {
        TNZOKDistribution Distribution(Line, Quantity);
        return Distribution.Distribute() && Distribution.ApplyToLine(false) > 0;
    }

    QList<int> NewRows()
    {
        return {RowsOf("CUSTOMER WHERE NAME = 'Нова Пациентка'"), RowsOf("DOCTOR WHERE NAME = 'Нов Лекар'"),
                RowsOf("PATIENT_BOOKLET WHERE BOOKLET_NO = '0004242'"),
                RowsOf(QString("PRESCRIPTION_PROTOCOL WHERE PATIENT_PROTOCOL_ID = %1")
                           .arg(Rp->PatientProtocol.ID()))};
    }

    const int Number = Rp->PrescriptionNo();
};

TEST_F(PrescriptionsAtTwoTills, TheLaterOneIsDistributedAnewAndStoredWhole)
{
    const QScopedValueRollback Dialog(ExecuteDistributionDialog, {AcceptProposal});
    Answers.Click("OK"); // the patient was told another sum
    EXPECT_THROW(Rp->Save(), EAbort);
    Rp->Save();
    EXPECT_EQ(NewRows(), (QList{1, 1, 1, 1}));
    EXPECT_EQ(Rp->PatientTotal(), 6) << "for the one pack that was left";
    const auto Loaded = LoadPrescription(Rp->ID());
    EXPECT_EQ(TakenBy(Loaded->GetItem(0)), (TTaken{{B, 10}}));
    EXPECT_EQ(std::tuple(Loaded->PrescriptionNo(), Loaded->Doctor.Name(), Loaded->PatientBookletID()),
              std::tuple(Number + 1, "Нов Лекар",
                         There("SELECT ID FROM PATIENT_BOOKLET WHERE BOOKLET_NO = '0004242'").toInt()));
}

TEST_F(PrescriptionsAtTwoTills, WhatTheOtherStoreMakesUpIsMovedIntoTheFundsFirst)
{
    General.SetUseGeneralStoreForNZOK(true);
    const int Free = NewLot(Medicine, {.Units = 10, .DeliveryType = 1});
    const QScopedValueRollback Dialog(ExecuteDistributionDialog, {AcceptProposal});
    Rp->Save();
    const auto Loaded = LoadPrescription(Rp->ID());
    EXPECT_EQ(
        std::tuple(Loaded->GetItem(0).GivenQuantity(), Left(Free), Loaded->GetItem(0).HasNonNZOKDeliveries()),
        std::tuple(20, 0, false));
}

TEST_F(PrescriptionsAtTwoTills, GivingUpLeavesNothing)
{
    const QScopedValueRollback Dialog(ExecuteDistributionDialog,
                                      {[](TPrescriptionItem&, int) { return false; }});
    EXPECT_THROW(Rp->Save(), EAbort);
    EXPECT_EQ(NewRows(), (QList{0, 0, 0, 0}));
    EXPECT_EQ((QList{Left(B), Rp->ID(), Rp->Customer.ID(), Rp->PatientBookletID(), Rp->PrescriptionNo()}),
              (QList{10, -1, -1, -1, Number}));
}
