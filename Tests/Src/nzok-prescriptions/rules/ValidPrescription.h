#pragma once

#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-prescriptions/rules/FundRules.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"

#include <QAbstractButton>
#include <QLabel>
#include <QScopedValueRollback>

// What the rules have said about a prescription.
struct TVerdict {
    bool IsValid = false;
    QString Field;
    int Line = -1;
    QStringList Said;
};

// A prescription that breaks no rule of the fund. The sample's patient, who has no earlier ones, gets a pack
// of CF110 for I10 and one of CF141 for E78.0. The functions change it, or add what happened before it.
class TValidPrescriptionTest : public TOwnMedicinesTest {
public:
    using TOwnMedicinesTest::Change;
    using TOwnMedicinesTest::General;
    using TEdit = std::function<void(TPrescription& Earlier)>;
    static constexpr int Woman = 25, ManWithProtocol = 26, WithPartA = 27, WithoutBooklet = 28;

    TValidPrescriptionTest()
    {
        Begin(Rp, 1);
        Add("CF110", "I10");
        Add("CF141", "E78.0");
    }

    TPrescription Rp;
    const QDate Today = N18Date();

    TPrescriptionItem& Line(int Index) { return Rp.GetItem(Index); }
    TArticle& Article(int Index) { return Line(Index).Article; }

    TPrescriptionItem& Add(const QString& Code, const QString& MKB) { return AddPack(Rp, Code, MKB); }
    TPrescriptionItem& Only(const QString& Code, const QString& MKB)
    {
        while (!Rp.Items().isEmpty())
            Rp.DeleteItem(0);
        return Add(Code, MKB);
    }
    void Units(int Index, int Count) { Give(Line(Index), Count); }

    // Changes the diagnosis of a line to one for which the fund pays.
    void Diagnose(int Index, const QString& MKB)
    {
        Line(Index).SetMKB(MKB);
        Change(
            "INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) SELECT MAX(ID) + 1, :CODE, :MKB FROM DRUG_DISEASE",
            {{"CODE", Article(Index).NZOK_CODE()}, {"MKB", MKB}});
    }
    void Recode(int Index, const QString& Code)
    {
        Article(Index).SetNZOK_CODE(Code);
        Diagnose(Index, Line(Index).MKB());
    }

    void Written(int DaysAgo, int ValidFor = 90)
    {
        Rp.SetPrescriptionDate(Today.addDays(-DaysAgo));
        Rp.SetPrescriptionPeriod(ValidFor);
    }
    void LongAgo(QDate Written, QDate Sold)
    {
        GenerateNHIFPeriod({2000, 1, 1}, {2000, 1, 15});
        Rp.SetPrescriptionDate(Written);
        Rp.SetSaleDate(QDateTime(Sold, QTime(12, 0)));
    }
    void Chronic(int Part, int WrittenDaysAgo, std::optional<int> PreviousPartDaysAgo = {})
    {
        Rp.SetPrescriptionTypeID(fbChronic);
        Rp.SetPartID(Part);
        Written(WrittenDaysAgo);
        Rp.SetDispDatePrevPart(PreviousPartDaysAgo ? Today.addDays(-*PreviousPartDaysAgo) : QDate());
    }
    // Makes it part B of a prescription in parts. Part A was sold on this day.
    void PartB()
    {
        Rp.Customer.Load(WithPartA);
        const QDate Written = GetQueryValue(R"(SELECT MAX(P.PRESCRIPTION_DATE)
                                               FROM SALE S
                                               JOIN PRESCRIPTION P ON P.ID = S.ID
                                               WHERE S.CUSTOMER_ID = :PATIENT)",
                                            {{"PATIENT", WithPartA}})
                                  .toDate();
        const int DaysAgo = int(Written.daysTo(Today));
        Chronic(2, DaysAgo, DaysAgo);
    }
    void Yellow()
    {
        Only("NF120", "Z51.5");
        Rp.SetPrescriptionTypeID(fbYellow);
        Rp.SetFormNo("0004711");
    }
    // Adds a protocol from forty days ago for six packs, of which the patient has had one.
    void UnderProtocol()
    {
        Rp.Customer.Load(ManWithProtocol);
        Rp.PatientProtocol.FindByNumber(ManWithProtocol, "4417", true);
        Rp.SetProtocolTypeID(2);
        Rp.SetProtocolNo("4417");
        Rp.SetProtocolDate(Rp.PatientProtocol.BeginDate());
        Only("NF110", "F20.0");
    }

    // Stores an earlier prescription of the same patient, with a pack of each code. Answers its ID.
    int Had(int DaysAgo, const QStringList& Codes, const QString& MKB, const TEdit& Edit = {})
    {
        TPrescription Earlier;
        Earlier.SetSaleDate(Today.addDays(-DaysAgo).startOfDay());
        Earlier.SetPrescriptionDate(Today.addDays(-DaysAgo));
        Begin(Earlier, 2);
        Earlier.Customer.Load(Rp.Customer.ID());
        for (const QString& Code : Codes)
            AddPack(Earlier, Code, MKB);
        if (Edit)
            Edit(Earlier);
        Earlier.Save();
        return Earlier.ID();
    }
    static void Cancelled(int SaleID)
    {
        Change("UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ID, 'T')", {{"ID", SaleID}});
    }
    static void SetATC(const QString& Code, const QString& ATC)
    {
        Change("UPDATE ARTICLE SET ATC_CODE = :ATC WHERE ID = :ID", {{"ATC", ATC}, {"ID", IDOf(Code)}});
    }
    static void SetFund(const QString& Code, const QString& Assignments)
    {
        for (const QString Table : {"NHIF_ART_NZOK_HIST", "ARTICLE_NZOK"})
            Change("UPDATE " + Table + " SET " + Assignments + " WHERE NZOK_CODE = :CODE", {{"CODE", Code}});
    }

    // Runs the rules. Presses this button in every message, or Esc, and cancels all other windows.
    TVerdict Answering(const QString& Button)
    {
        TVerdict Verdict;
        const QScopedValueRollback<decltype(TForm::BeforeModal)> Answer(TForm::BeforeModal, [&](TForm& Form) {
            if (auto* GiveUp = Form.findChild<TAction*>("acCancel"))
                return GiveUp->Execute(), true;
            Verdict.Said << QString();
            for (const QLabel* Label : Form.findChildren<QLabel*>())
                Verdict.Said.last() += Label->text();
            if (Button == "Esc")
                return Form.CloseWith(mrCancel), true;
            auto* Wanted = Form.findChild<QAbstractButton*>(Button);
            (Wanted ? Wanted : Find<QAbstractButton>(Form, "OK"))->click();
            return true;
        });
        Verdict.IsValid = Validate(Rp, Verdict.Field, Verdict.Line);
        return Verdict;
    }

private:
    static int IDOf(const QString& Code)
    {
        return GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", Code}}).toInt();
    }
    static void Begin(TPrescription& Prescription, int DoctorID)
    {
        Prescription.Customer.Load(Woman);
        Prescription.Doctor.Load(DoctorID);
        Prescription.AssignNextPrescriptionNo();
        Prescription.SetAmbSheetNo("770001");
        Prescription.SetAmbSheetPrescrNo("1");
    }
    static TPrescriptionItem& AddPack(TPrescription& Prescription, const QString& Code, const QString& MKB)
    {
        const QVariant Pack =
            GetQueryValue("SELECT QUANTITY_PER_PACK FROM ARTICLE_NZOK WHERE ID = :ID", {{"ID", IDOf(Code)}});
        return Prescribe(Prescription, IDOf(Code), Pack.toInt(), 0, MKB);
    }
};
