#pragma once

#include "Src/nzok-prescriptions/model/FundArithmetic.h"
#include "Src/nzok-prescriptions/model/RpDelivery.h"

class TPrescription;

// What a recalculation may do about prices that the fund doesn't allow.
struct TRecalculation {
    int ItemIndex = -1;        // the line being edited: it takes the fund's price anew, and only it is asked
    bool ForceReload = false;  // every line takes the fund's price anew
    bool WarnOnly = false;     // no price is changed
    bool AskRaisePrice = true; // else a sale price below the fund's lowers that one without a question
};

// By what a line passes the sum that the fund pays for one stoma in thirty days.
struct TOstomyExcess {
    QString MKB1, MKB2;
    Currency Limit;
    Currency Used; // by the patient's other lines
    QDate First, Last;
    bool InCents; // the share of a pack

    QVariantList Values() const; // for the question
};
extern const char OstomyQuestion[]; // shall it be lowered?

// One of the three lines of a prescription: a diagnosis, an article, the quantity that was prescribed and the
// one that is given, and how its price falls to the fund and the patient. Quantities are atomic units, unit
// prices those of a pack. The amounts follow the rest when the prescription is recalculated.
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
    void InitFromArticle();         // which has just been loaded, with the fund's data of the sale's date
    bool SetArticle(int ArticleID); // loads it so first; false when there is none
    void LoadFromQuery(TDataSet& Row);
    bool IsPumpConsumable() const; // of an insulin pump
    QString ShelfName() const;

    // Quantities.
    void SetPrescribedQuantity(const int& Quantity);
    void SetGivenQuantity(const int& Quantity); // at most the prescribed one
    QString PrescribedPackQuantity() const { return PackQuantityText(PrescribedQuantity()); }
    int AvailableQuantity() const { return FAvailableQuantity; } // for the fund, when it was last read
    void ReloadAvailableQuantity();
    QString AvailablePackQuantity() const;
    QString FreeStoreNote() const; // what the store for free sale has of it; empty for nothing
    bool IsPackOnly() const;       // it can't be given in parts of a pack

    // The lot parts.
    QList<TRpDelivery*> Deliveries() const;
    QList<TLotPart*> Parts() const override;
    TRpDelivery* FindDeliveryByDeliveryItem(int LotID) const;
    TRpDelivery& AddDelivery(const TLot& Lot);
    void TakeFromLots(const QList<TLot>& Lots, bool WithStickers); // what is Taken of them, and nothing else
    bool HasNewDeliveries() const;
    bool HasNonNZOKDeliveries() const;
    QString StickersStr() const;

    // Distribution. Each leaves in GivenQuantity what the lots gave. The dialog offers the prescribed
    // quantity and answers whether it was confirmed; the others spread the given one.
    bool ExecuteQuantityDistribution();
    bool AutoDistributeQuantity(bool UseGeneralStore, bool Transfer); // false when nothing was found
    bool AutoDistributeQuantityFromLot(bool UseGeneralStore, bool Transfer, int LotID);
    bool RedistributeGivenQuantity();     // as the dialog would; false when the quantity changed
    void ConvertGeneralStoreDeliveries(); // moves what it takes from other stores into the fund's

    // Money.
    void SetUnitSalePrice(const Currency& Price); // in cents
    void SetDiscount(const double& Percent);      // 0 to 100, and not below the standard of its card
    void AddDiscount(double Percent);             // the prescription's additional one
    void TakeDiscountOff(double Percent);         // as much of it as the lowest price had let through
    void SetPatientPrice(Currency Amount);        // sets the discount that gives it
    void SetPatientPriceFromBuyPrice();
    void SetDefaultUnitSalePrice(); // unless it has one
    void SetCard(const TCardTerms& Terms) override;
    void Recalculate(const TRecalculation& How = {});
    std::optional<TOstomyExcess> AboveOstomyAllowance() const;
    void LowerTo(const TOstomyExcess& Excess);
    void CheckOstomyReimbursementLimit(); // asks, and lowers it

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
    // A change of a line is one of its prescription.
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
    double FOwnDiscount = 0; // before AddDiscount
    TFundShares FShares;
};
