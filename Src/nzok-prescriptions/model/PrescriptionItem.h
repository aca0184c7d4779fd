#pragma once

#include "Src/nzok-prescriptions/model/FundArithmetic.h"
#include "Src/nzok-prescriptions/model/RpDelivery.h"

class TPrescription;

// How a recalculation deals with prices that the fund doesn't allow.
struct TRecalculation {
    // The line that is being edited: only this one takes the fund's price anew and asks questions.
    int ItemIndex = -1;
    bool ForceReload = false;  // every line takes the fund's price anew
    bool WarnOnly = false;     // no price is changed
    bool AskRaisePrice = true; // asks when a sale price is below the fund's; otherwise the fund's is lowered
};

// The amount by which a line exceeds what the fund pays for one stoma in thirty days.
struct TOstomyExcess {
    QString MKB1, MKB2;
    Currency Limit;
    Currency Used; // paid for the patient's other lines
    QDate First, Last;
    bool InCents; // the share of a pack is counted in cents

    QVariantList Values() const; // the values in the question
};
extern const char OstomyQuestion[]; // asks whether to lower the fund's share

// One of the three lines of a prescription: a diagnosis, an article, the quantity that was prescribed and the
// one that is given, and how its price is divided between the fund and the patient. Quantities are atomic
// units, unit prices those of a pack. The amounts follow the rest when the prescription is recalculated.
class TPrescriptionItem : public TSaleLine {
    Q_OBJECT
    PUBLISHED(QString, MKB)
    PUBLISHED(QString, DiseaseName)
    PUBLISHED(int, ItemPeriod) // days
    PUBLISHED(int, TreatmentDuration)

    PUBLISHED_WITH_RULE(int, PrescribedQuantity)
    PUBLISHED_WITH_RULE(int, GivenQuantity)

    PUBLISHED_WITH_RULE(Currency, UnitSalePrice)
    PUBLISHED(Currency, UnitReimbursationPrice)
    PUBLISHED_WITH_RULE(double, Discount)
    PUBLISHED(double, VAT, 20)
    Q_PROPERTY(Currency PatientPrice READ PatientPrice WRITE SetPatientPrice)

public:
    explicit TPrescriptionItem(TPrescription& Prescription) : Prescription(Prescription) {}

    TPrescription& Prescription;

    int Index() const; // 0 to 2
    void Clear(bool ClearMKB);
    // Takes over the data of the article, which must be loaded for the day of the sale.
    void InitFromArticle();
    // Loads the article for that day and takes it over; false when there is none.
    bool SetArticle(int ArticleID);
    void LoadFromQuery(TDataSet& Row);
    bool IsPumpConsumable() const; // belongs to an insulin pump
    QString ShelfName() const;

    // Quantities:
    void SetPrescribedQuantity(const int& Quantity);
    void SetGivenQuantity(const int& Quantity); // at most the prescribed one
    QString PrescribedPackQuantity() const { return PackQuantityText(PrescribedQuantity()); }
    int AvailableQuantity() const { return FAvailableQuantity; } // in the fund's store, as it was last read
    void ReloadAvailableQuantity();
    QString AvailablePackQuantity() const;
    QString FreeStoreNote() const; // the stock for free sale; empty when there is none
    bool IsPackOnly() const;       // the article can't be given in parts of a pack
    int QuantityToGive() const;    // the prescribed one, without a part of a pack that can't be given

    // Lot parts:
    QList<TRpDelivery*> Deliveries() const;
    QList<TLotPart*> Parts() const override;
    TRpDelivery* FindDeliveryByDeliveryItem(int LotID) const;
    TRpDelivery& AddDelivery(const TLot& Lot);
    void TakeFromLots(const QList<TLot>& Lots, bool WithStickers); // takes exactly the lots' Taken quantities
    bool HasNewDeliveries() const;
    bool HasNonNZOKDeliveries() const;
    QString StickersStr() const;

    // Distribution. All of these set GivenQuantity to what the lots gave. ExecuteQuantityDistribution offers
    // the prescribed quantity in a dialog, and answers whether the user has confirmed it. The others
    // distribute the given quantity.
    bool ExecuteQuantityDistribution();
    bool AutoDistributeQuantity(bool UseGeneralStore, bool Transfer); // false when nothing was found
    bool AutoDistributeQuantityFromLot(bool UseGeneralStore, bool Transfer, int LotID);
    bool RedistributeGivenQuantity();     // distributes as the dialog would; false when the quantity changed
    void ConvertGeneralStoreDeliveries(); // moves goods that the line takes from other stores to the fund's

    // Money:
    void SetUnitSalePrice(const Currency& Price); // in cents
    void SetDiscount(const double& Percent);      // 0 to 100, at least the card's standard
    void AddDiscount(double Percent);      // adds the prescription's additional discount
    void TakeDiscountOff(double Percent);  // takes off as much of it as the lowest price had let through
    void SetPatientPrice(Currency Amount); // sets the discount with which the patient pays this
    void SetPatientPriceFromBuyPrice();
    void SetDefaultUnitSalePrice(); // does nothing when the line has a price
    void SetCard(const TCardTerms& Terms) override;
    void Recalculate(const TRecalculation& How = {});
    std::optional<TOstomyExcess> AboveOstomyAllowance() const;
    void LowerTo(const TOstomyExcess& Excess);
    void CheckOstomyReimbursementLimit(); // asks whether to lower the fund's share, and does so

    TFundPrices Prices() const;
    Currency ReimbursationPrice() const { return FShares.Reimbursation; }
    Currency PatientPrice() const { return FShares.Patient; }
    Currency PatientPriceNoDiscount() const { return FShares.PatientNoDiscount; }
    Currency PatientPriceNoVAT() const;
    Currency PatientPriceForBlank() const { return std::max(PatientPrice(), Currency()); }
    Currency PatientPriceNoDiscountForBlank() const { return std::max(PatientPriceNoDiscount(), Currency()); }
    Currency TotalPriceVisible() const { return PatientPrice() + ReimbursationPrice(); }
    Currency UnitSalePriceWithPosDiscount() const;
    Currency TotalPfizerDiscountSum() const { return Card.USPDiscountSum * GivenQuantity() / AtomicFactor(); }
    double TotalCardDiscountPercent() const override;
    Currency GetTotalPrice() const override { return PatientPrice(); }
    QList<TVoidLine> VoidLines() const override;

private:
    // Sets a value. A change of a line is also a change of its prescription.
    template <typename T>
    void Publish(T& Field, const T& Value)
    {
        if (Field != Value)
            MarkModified();
        TSaleLine::Publish(Field, Value);
    }
    void MarkModified();

    QString PackQuantityText(int Quantity) const;

    double DefaultDiscount() const;
    bool IsCardAtFundPrice(TCardTerms Terms) const;
    void SetPriceBeforeCard(Currency Price);
    void RaisePriceTo(Currency Price);
    Currency ArticleReimbursement() const;
    void KeepPriceAboveReimbursement(const TRecalculation& How);
    void KeepPriceBelowMaximum();
    bool IsBelowMinimumMargin() const;
    void LimitDiscountToMinimumMargin();

    std::vector<std::unique_ptr<TRpDelivery>> FDeliveries;
    int FAvailableQuantity = 0;
    double FOwnDiscount = 0; // the discount without the additional one
    TFundShares FShares;
};
