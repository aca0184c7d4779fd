#pragma once

#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Tests/Support/OpenPharmacy.h"

inline Currency Leva(const char* Text)
{
    return Currency::FromString(Text);
}

// A pharmacy where each test makes the fund's medicines and lots that it gives out, so that no rule and no
// history of the sample has a say.
class TOwnMedicinesTest : public TOpenPharmacyTest {
protected:
    TOwnMedicinesTest()
    {
        General.SetIS_TAX_REGISTERED(true);
        General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
        TCustomer Patient;
        Patient.SetName("Пациент Без История");
        Patient.SetPatientEGN("8001010008");
        Patient.SetBookLetNo("1234567");
        Patient.Insert();
    }

    struct TLotOf {
        int Units = 0;
        int DeliveryType = 2;
        Currency SupplierPrice = 1; // with no VAT on it; also its buy price
        Currency SalePrice = 10;
        QString Sticker = "AA";
    };

    // Divisible, and paid for with the diagnosis I10.
    static int NewMedicine(const char* MaxPrice, const char* FundPrice, int UnitsInPack = 1, double VAT = 20)
    {
        const int ID = NextID("ARTICLE_ID");
        const QString Code = QString("Z%1").arg(ID % 10000, 4, 10, QChar('0'));
        Change(R"(INSERT INTO ARTICLE (ID, NAME, CYR_NAME, GROUP_ID, VAT, IS_SALABLE, SHELF_ID)
                  VALUES (:ID, :NAME, :NAME, 1, :VAT, 'T', 1))",
               {{"ID", ID}, {"NAME", "Лекарство " + Code}, {"VAT", VAT}});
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
        for (const int Factor : QSet{1, UnitsInPack})
            Change(R"(INSERT INTO MEASURE (ID, ARTICLE_ID, FACTOR, IS_ATOMIC, MEASURE_NAME_ID)
                      VALUES (NEXT VALUE FOR MEASURE_ID, :ID, :FACTOR, :ATOMIC, :NAME))",
                   {{"ID", ID},
                    {"FACTOR", Factor},
                    {"ATOMIC", Factor == UnitsInPack},
                    {"NAME", Factor == 1 ? 1 : 2}});
        return ID;
    }

    // Delivered after those made before it, and expiring before them.
    static int NewLot(int ArticleID, const TLotOf& Lot)
    {
        const int ID = NextID("DELIVERY_ITEM_ID");
        const int Parcel = NextID("PARCEL_ID");
        Change(R"(INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE)
                  VALUES (:PARCEL, :ARTICLE, 'П' || CAST(:ID AS INTEGER), CURRENT_DATE + 3000 - CAST(:ID AS INTEGER)))",
               {{"PARCEL", Parcel}, {"ARTICLE", ArticleID}, {"ID", ID}});
        Change(R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, SHELF_ID, QUANTITY, QUANTITY_LEFT,
                                             SUPPLIER_UNIT_PRICE, VAT, BUY_PRICE, SALE_PRICE, STICKER)
                  VALUES (:ID, (SELECT MIN(ID) FROM DELIVERY WHERE DEL_TYPE_ID = :STORE), :PARCEL, 1, :UNITS, :UNITS,
                          :BUY, 0, :BUY, :PRICE, :STICKER))",
               {{"ID", ID},
                {"STORE", Lot.DeliveryType},
                {"PARCEL", Parcel},
                {"UNITS", Lot.Units},
                {"BUY", Lot.SupplierPrice},
                {"PRICE", Lot.SalePrice},
                {"STICKER", Lot.Sticker}});
        return ID;
    }

    // With one lot of a hundred packs.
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

    // Of a patient who has had none, from the sample's first doctor, with the next number.
    static std::unique_ptr<TPrescription> NewPrescription()
    {
        auto Prescription = std::make_unique<TPrescription>();
        Prescription->Customer.Load(GetQueryValue("SELECT ID FROM PATIENT WHERE EGN = '8001010008'").toInt());
        Prescription->Doctor.Load(GetQueryValue("SELECT MIN(ID) FROM DOCTOR WHERE ID > 0").toInt());
        Prescription->UpdatePatientBookletID();
        Prescription->AssignNextPrescriptionNo();
        return Prescription;
    }

    // In the next free line, at the article's highest price.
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

    // Lot and quantity.
    using TTaken = QList<std::pair<int, int>>;
    static TTaken TakenBy(const TSaleLine& Line)
    {
        TTaken Result;
        for (const TLotPart* Part : Line.Parts())
            Result.append({Part->DeliveryItemID, Part->GivenQuantity()});
        return Result;
    }

    int Left(int LotID)
    {
        return There(QString("SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = %1").arg(LotID)).toInt();
    }
    int RowsOf(const QString& From) { return There("SELECT COUNT(*) FROM " + From).toInt(); }
};
