#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/fiscal/documents/MixedPayments.h"
#include "Src/sale/model/SaleItem.h"
#include "Src/sale/model/SaleTransfer.h"

// A free sale: at the counter, wholesale, or to a veteran. The editor fills the working line and adds it;
// lists, receipts and credit notes load a stored sale by its ID.
//
//     TSale Sale;
//     Sale.Customer.Load(1);
//     Sale.EditItem().SetArticle(ArticleID);
//     Sale.EditItem().SetQuantityVisual("2");
//     Sale.EditItem().DistributeQuantity();
//     Sale.AddEditItemToItems();
//     Sale.Save();
class TSale : public TSaleDocument {
    Q_OBJECT
    PUBLISHED(QString, InvoiceRemark)
    PUBLISHED_WITH_RULE(double, AdditionalDiscountAdded) // on every lot part; 0 takes the discount off again
    UNTRACKED(bool, IsAdditionalDiscountAdded)

    // The paper prescription that the sale follows.
    PUBLISHED(int, PrescriptionNo)
    PUBLISHED(QDate, PrescriptionDate)
    PUBLISHED(double, PatientAge)
    PUBLISHED(QString, Remark)
    PUBLISHED(QString, PharmacistUIN)

    PUBLISHED(bool, IsVeteranSale)
    PUBLISHED(QString, AmbSheetNo)
    PUBLISHED(QString, AmbSheetPrescrNo)
    PUBLISHED(QString, PatientBookletNo)
    PUBLISHED(int, SIndex) // above 0 for an official prescription
    PUBLISHED(QDateTime, SIndexPrevDate)
    Q_PROPERTY(bool SIndexVis READ SIndexVis WRITE SetSIndexVis)

    // For the drug agency, when the goods go abroad.
    PUBLISHED(QString, SespaCountryCode)
    PUBLISHED(QDateTime, SespaExportPlannedDate)

    UNTRACKED(int, LoyaltyEventID, -1)
    UNTRACKED(Currency, LoyaltyDiscountSum) // the sum that was paid with points
    UNTRACKED(double, LoyaltyPointsGenerated)
    UNTRACKED(int, LoyaltyDiscountSumEventID, -1)
    UNTRACKED(QString, LoyaltySaleRemark)
    UNTRACKED(int, PartnerOrderID, -1)

public:
    TSale();

    TObjectList<TSaleItem> Items; // the rows of the lines' grid, the newest first
    TSaleMixedPaymentsInfo MixedPaymentsInfo;
    bool ApplyPriceRules = true; // when off, a stored sale keeps its prices whatever the settings say today

    bool SIndexVis() const { return SIndex() > 0; }
    void SetSIndexVis(bool On) { SetSIndex(On ? 1 : 0); }
    void Clear(); // begins a new sale; the working line, the customer and the doctor stay

    // Lines.
    TSaleItem& EditItem() const { return *FEditItem; } // the same object for the life of the sale
    TSaleItem* AddEditItemToItems();                   // answers the new first line; null for a quantity of 0
    void DeleteItem(int Index);                        // the line's packs go when the sale is saved
    // Answers why it can't be sold, or nothing.
    QString AddItemFromTransfer(const TDocumentToSaleTransferItemInfo& Entry);
    TSaleItem& AddIssuedBatchPart(int ArticleID, int MeasureID, QDate ExpiryDate, const QString& ParcelNo,
                                  int Quantity); // for a sale that is only printed
    TSaleItem* FindItemByArticleID(int ArticleID) const;
    TDeliverySale* FindDeliverySale(int DeliveryItemID) const;
    QList<TSaleLine*> Lines() const override;
    QList<TSaleItem*> LinesWithWorkingOne() const;

    // Money:
    void SetDiscount(const double& Percent) override; // as it is typed: with two decimals
    using TSaleDocument::SetDiscountAsIs;             // for a discount that is reckoned from a sum
    void ChangeDiscountMethod(TDiscountMethod Method) override; // also changes the working line
    void SetAdditionalDiscountAdded(const double& Percent);
    Currency GetTotalPrice() const override;
    Currency GetTotalPriceWith(const TSaleItem& Next) const;   // Next takes the place of its article's line
    Currency WithSaleDiscount(Currency Amount) const override; // for a veteran the result is cut, not rounded
    Currency GetItemsTotal() const;                            // before the discount of the sale
    Currency GetTotalPriceNoDiscount() const;
    Currency GetTotalPriceNoDiscountWith(const TSaleItem& Next) const;
    Currency GetTotalPriceNoVAT() const override;

    // Prescriptions are numbered within the year, veterans' apart from the others.
    void AssignNextPrescriptionNo();
    std::optional<QDateTime> PrescriptionNoUsedOn() const; // when another sale has used the number

    // Database:
    void Load(int ID, bool WithPriceRules = false);
    void Save(const std::function<void()>& AlsoStore = {}); // like SaveSaleDocument
    void InsertLoyaltySale() const; // this and the next: call them inside a change of the database
    void InsertPartnerSale() const;
    TSaleTraits Traits() const override { return {.AddsWalkInCustomer = true}; }
    void StoreOwnHeader(bool IsNew) override;
    bool Redistribute(TSaleLine& Line) override;
    void ReduceTotal(Currency Sum); // gives the whole sale a discount of this sum

    // Recovery file:
    void WriteToStream(TDVWriter& Writer) const;
    void ReadFromStream(TDVReader& Reader);

    // Paper.
    TReceiptSource Receipt() const override;
    void PrintInvoice(); // prints a stored sale, which gets its number first when it has none
    void PrintOnScreen(bool IsProforma);
    void PrintPackingList();
    static bool PrintTicket(int SaleID); // prints the receipt of a stored sale; true when it came out

private:
    void LoadAgain(int SaleID) override;
    void NumberForNewYear() override;
    void TakeOffPoints();
    void LoadItems();
    void LoadMixedPayments();
    void StorePrescription();
    void StoreMixedPayments(bool IsNew);
    static void PassRecord(auto& Stream, auto& Sale);

    std::unique_ptr<TSaleItem> FEditItem;
};

// Cancels a stored sale and writes its void log. Does nothing
// and answers false when the sale has no unique number.
bool VoidN18SaleById(int SaleID);
