#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/customers/record/SaleReceiver.h"
#include "Src/documents/FundBlank.h"
#include "Src/nzok-prescriptions/model/PrescriptionItem.h"

#include <array>
#include <bitset>

inline constexpr int NoProtocol = 1; // a value of ProtocolTypeID

// A sale on a prescription of the health fund: a patient, a doctor, and the
// three lines of the blank, the filled ones first. It knows its arithmetic
// and how it is stored; the rules tell whether the fund would accept it.
//
//     TPrescription Prescription;
//     Prescription.Customer.Load(PatientID);
//     Prescription.Doctor.Load(DoctorID);
//     TPrescriptionItem& Line = Prescription.GetItem(0);
//     Line.SetArticle(ArticleID);
//     Line.SetPrescribedQuantity(30);
//     Line.SetGivenQuantity(30);
//     Line.AutoDistributeQuantity(false, false);
//     Line.SetDefaultUnitSalePrice();
//     Prescription.Recalculate();
//     Prescription.Save();
class TPrescription : public TSaleDocument {
    Q_OBJECT
    PUBLISHED_KIND(TFundBlank, PrescriptionTypeID, fbWhite)
    PUBLISHED(int, PrescriptionNo) // counted within the year of the sale
    PUBLISHED(QDate, PrescriptionDate)
    PUBLISHED(int, PrescriptionPeriod) // how many days it is valid
    PUBLISHED(QString, FormNo)         // of a yellow or green blank
    PUBLISHED(int, PartID)             // 1 to 3 for a part of a chronic prescription, otherwise 0
    PUBLISHED(QDate, DispDatePrevPart)
    PUBLISHED(int, SIndex) // above 0 for an official prescription
    Q_PROPERTY(bool SIndexVis READ SIndexVis WRITE SetSIndexVis)
    PUBLISHED(QString, AmbSheetNo)
    PUBLISHED(QString, AmbSheetPrescrNo)
    PUBLISHED(bool, IsSpecialPrescription) // the goods come from special suppliers

    PUBLISHED(int, ProtocolTypeID)
    PUBLISHED(QString, ProtocolNo)
    PUBLISHED(QDate, ProtocolDate)

    PUBLISHED_WITH_RULE(int, PatientBookletID, -1)
    Q_PROPERTY(QString PatientBookletNoVisual READ PatientBookletNo WRITE SetPatientBookletNoVisual)
    PUBLISHED(QString, BlankRecipientEGN)

    PUBLISHED(bool, IsChecked)
    PUBLISHED(QString, PharmacistUIN)
    PUBLISHED(QString, Remark)
    PUBLISHED(QString, EPrescriptionBarcode)
    PUBLISHED(QString, EPrescriptionRawData)

    PUBLISHED_WITH_RULE(double, AdditionalDiscountAdded) // on every line; 0 takes the discount off again

public:
    static constexpr int LineCount = 3;
    using TChosenLines = std::bitset<LineCount>;

    TPrescription();

    TPatientProtocol PatientProtocol;
    TSaleReceiver Receiver;
    bool IsHeaderPreset = false; // patient, doctor and diagnoses came with the prescription, and stay

    void Clear(); // begins a new prescription, without patient and doctor
    void SetPrescriptionTypeID(TFundBlank Blank) { Publish(FPrescriptionTypeID, Blank); }
    bool SIndexVis() const { return SIndex() > 0; }
    void SetSIndexVis(bool On) { SetSIndex(On ? 1 : 0); }
    bool NamesPreviousPart() const
    {
        return SIndex() > 0 || (PrescriptionTypeID() == fbChronic && PartID() > 1);
    }
    QString PharmacistName() const;
    bool UsesPreviousFundPrices() const; // the sale is from before the half-month of the fund's last update

    // Lines. The three objects live as long as the prescription. Deleting one changes their order.
    TPrescriptionItem& GetItem(int Index) const { return *FItems.at(Index); }
    QList<TPrescriptionItem*> Items() const; // lines with an article
    QList<TSaleLine*> Lines() const override;
    TPrescriptionItem* FindItemByArticle(int ArticleID) const;
    bool DeleteItem(int Index); // false, after telling the user, when the article can't be moved now

    bool HasItemWithMKB(const QString& MKB) const;
    QStringList GetNonNZOKDeliveryItemsList() const; // answers lines with code, tab and name

    // Protocol:
    bool HasProtocol() const { return ProtocolTypeID() != NoProtocol; }
    QString PatientProtocolEndDateAsStr() const;
    bool IsPrescriptionDateBetweenPatientProtocolDates() const;

    // Number and period:
    std::optional<QDateTime> PrescriptionNoUsedOn() const; // when another sale of the year got it
    bool PrescriptionNoExists() const { return PrescriptionNoUsedOn().has_value(); }
    void AssignNextPrescriptionNo();
    int GetDefaultPrescriptionPeriod() const;
    void ApplyDefaultPrescriptionPeriod();

    // Patient's booklet. A number that the patient hasn't had before is stored at once.
    const QString& PatientBookletNo() const { return FPatientBookletNo; } // has seven digits
    void SetPatientBookletID(const int& ID);
    void SetPatientBookletNoVisual(const QString& Number); // also gives the patient this booklet
    void UpdatePatientBookletID();                         // takes the patient's booklet
    void ChangePatientBookletID();                         // stores it as the patient's present booklet

    // Money, as of the last recalculation:
    void ChangeDiscountMethod(TDiscountMethod Method) override;
    void SetAdditionalDiscountAdded(const double& Percent);
    void Recalculate(const TRecalculation& How = {});
    Currency PatientTotal() const { return FPatientTotal; }
    Currency PatientTotalNoVAT() const { return FPatientTotalNoVAT; }
    Currency ReimbursationTotal() const { return FReimbursationTotal; }
    Currency GetSelectedItemsPatientTotal(TChosenLines Chosen) const;
    Currency GetTotalPrice() const override { return PatientTotal(); }
    Currency GetTotalPriceNoVAT() const override;
    Currency WithSaleDiscount(Currency Amount) const override;
    // What the fund pays for these diagnoses on the patient's
    // other prescriptions between two days, both included.
    Currency GetPatientReimbursementForDiagnoses(const QString& MKB1, const QString& MKB2, QDate First,
                                                 QDate Last) const;

    // Sums at buy prices. Recalculate renews them when the workstation shows them.
    void CalcBuyPriceTotals();
    Currency PatientBuyPriceTotal() const { return FPatientBuyPriceTotal; }
    Currency ReimbBuyPriceTotal() const { return FReimbBuyPriceTotal; }
    void ShowBuyPriceTotals(QWidget* Owner = nullptr); // with the patient's other ones of the day

    // Database. A stored prescription is taken back with CancelSaleDocument or DeleteSaleDocument.
    void Load(int ID);
    void Save(const std::function<void()>& AlsoStore = {}); // like SaveSaleDocument
    TSaleTraits Traits() const override { return {.SaleType = stFundSale}; }
    void StoreOwnHeader(bool IsNew) override;
    bool Redistribute(TSaleLine& Line) override;

    // Papers of a stored prescription:
    TReceiptSource Receipt() const override { return ReceiptOf(TChosenLines().set()); }
    bool PrintChosenLines(TChosenLines Chosen); // prints a receipt for these lines; true when it came out
    void PrintInvoice();
    static bool PrintPrescriptionReceiptByID(int SaleID);

signals:
    void BuyPriceTotalsChanged();

private:
    int GetOrCreatePatientBookletID(const QString& Number) const;
    int LookupPatientBooklet(const QString& Number) const;
    void LoadPatientBooklet(int ID);

    void LimitDiscountToMinimumPrices();

    void LoadAgain(int SaleID) override { Load(SaleID); }
    void NumberForNewYear() override { AssignNextPrescriptionNo(); }
    void LoadHeader();
    void LoadItems();
    void StorePrescriptionRow(bool IsNew);
    TReceiptSource ReceiptOf(TChosenLines Chosen) const;

    std::array<std::unique_ptr<TPrescriptionItem>, LineCount> FItems;
    int FStoredNo = 0;
    QString FPatientBookletNo;
    Currency FPatientTotal, FPatientTotalNoVAT, FReimbursationTotal;
    Currency FPatientBuyPriceTotal, FReimbBuyPriceTotal;
};

std::unique_ptr<TPrescription> LoadPrescription(int SaleID);

double BuyPriceTotalFactor(); // the workstation multiplies the patient's part at buy prices by this

// Whether the second or third part of a chronic prescription may be given on that day already.
bool IsPartDispenseDateValid(int PartID, int SIndex, QDate PrescriptionDate, QDate SaleDate);

// Cancels a stored prescription and writes its void log. Does nothing and answers false when the prescription
// has no unique number.
bool VoidN18PrescriptionById(int SaleID);
