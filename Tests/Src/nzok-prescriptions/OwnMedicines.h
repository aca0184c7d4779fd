#pragma once

#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Tests/Support/OwnStock.h"

// A pharmacy where each test makes its own medicines of the fund and their lots. So no rule about the
// sample's medicines matters, and no earlier sales.
class TOwnMedicinesTest : public TOwnStockTest {
protected:
    TOwnMedicinesTest()
    {
        General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
        TCustomer Patient;
        Patient.SetName("Пациент Без История");
        Patient.SetPatientEGN("8001010008");
        Patient.SetBookLetNo("1234567");
        Patient.Insert();
    }

    // A medicine that can be divided, and that the fund pays for the diagnosis I10.
    static int NewMedicine(const char* MaxPrice, const char* FundPrice, int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NextID("ARTICLE_ID");
        const QString Code = QString("Z%1").arg(ID % 10000, 4, 10, QChar('0'));
        InsertArticle(ID, "Лекарство " + Code, UnitsInPack, VAT);
        Change(
            R"(INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, MAX_PRICE, REINBURSEMENT, REINBURSEMENT_OLD, QUANTITY_PER_PACK,
                                            PRODUCT_GROUP_ID, IS_ACTIVE, IS_DIVISIBLE)
                  VALUES (:ID, :CODE, :MAX_PRICE, :FUND_PRICE, :FUND_PRICE, :UNITS, 1, 'T', 'T'))",
            {{"ID", ID},
             {"CODE", Code},
             {"MAX_PRICE", Leva(MaxPrice)},
             {"FUND_PRICE", Leva(FundPrice)},
             {"UNITS", UnitsInPack}});
        Change("INSERT INTO DRUG_DISEASE (ID, NZOK_CODE, MKB) VALUES (:ID + 900000, :CODE, 'I10')",
               {{"ID", ID}, {"CODE", Code}});
        return ID;
    }

    // The same with one lot of a hundred packs.
    static int StockedMedicine(const char* MaxPrice, const char* FundPrice, int UnitsInPack = 1,
                               double VAT = 20)
    {
        const int ID = NewMedicine(MaxPrice, FundPrice, UnitsInPack, VAT);
        NewLot(ID, {.Units = 100 * UnitsInPack});
        return ID;
    }

    static void SetFundData(int ArticleID, const QString& Assignments)
    {
        Change("UPDATE ARTICLE_NZOK SET " + Assignments + " WHERE ID = :ID", {{"ID", ArticleID}});
    }

    // A prescription for a patient who has had none before,
    // from the sample's first doctor, with the next number.
    static std::unique_ptr<TPrescription> NewPrescription()
    {
        auto Prescription = std::make_unique<TPrescription>();
        Prescription->Customer.Load(GetQueryValue("SELECT ID FROM PATIENT WHERE EGN = '8001010008'").toInt());
        Prescription->Doctor.Load(GetQueryValue("SELECT MIN(ID) FROM DOCTOR WHERE ID > 0").toInt());
        Prescription->UpdatePatientBookletID();
        Prescription->AssignNextPrescriptionNo();
        return Prescription;
    }

    // Enters a medicine on the next free line, at its highest price.
    static TPrescriptionItem& Prescribe(TPrescription& Prescription, int ArticleID, int Units,
                                        double Discount = 0, const QString& MKB = "I10")
    {
        TPrescriptionItem& Line = Prescription.GetItem(int(Prescription.Items().size()));
        Line.SetMKB(MKB);
        Line.SetArticle(ArticleID);
        Line.SetItemPeriod(30);
        Line.SetDiscount(Discount);
        Give(Line, Units);
        return Line;
    }

    static void Give(TPrescriptionItem& Line, int Units)
    {
        Line.SetPrescribedQuantity(Units);
        Line.SetGivenQuantity(Units);
        Line.AutoDistributeQuantity(false, false);
        Line.SetDefaultUnitSalePrice();
        Line.Prescription.Recalculate({.ItemIndex = Line.Index()});
    }

    // Lots and the quantities taken from them.
    using TTaken = QList<std::pair<int, int>>;
    static TTaken TakenBy(const TSaleLine& Line)
    {
        TTaken Result;
        for (const TLotPart* Part : Line.Parts())
            Result.append({Part->DeliveryItemID, Part->GivenQuantity()});
        return Result;
    }
};
