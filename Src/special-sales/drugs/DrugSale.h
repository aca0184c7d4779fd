#pragma once

#include "Src/counter/document/SaleDocument.h"
#include "Src/special-sales/drugs/DrugSaleItem.h"
#include "Src/special-sales/drugs/Opiates.h"

// The field that the user has to correct when a form is not in order.
struct TFaultyField {
    QString Property;
    int Line = -1; // counted from 0; -1 for the head of the form
};

// A sale of controlled drugs against a green or a yellow form: a free sale of up to three medicines to a
// known patient, with a number of its own in the pharmacy's special register. It is stored, cancelled and
// invoiced like any other (Src/counter/saving).
//
//     TDrugSale Sale;
//     Sale.Customer.LoadByCode(EGN, true);
//     Sale.Item(0).SetArticle(ArticleID);
//     Sale.Item(0).ChangeQuantity(20);
//     if (!Sale.FindFault())
//         SaveSaleDocument(Sale);
class TDrugSale : public TSaleDocument {
    Q_OBJECT
    PUBLISHED(int, DrugSaleTypeID, GreenForm)
    PUBLISHED(QDate, PrescriptionDate)
    PUBLISHED(QString, FormNo)
    PUBLISHED(int, SaleDocNo, -1) // the number in the special register; 0 once the sale is taken back
    PUBLISHED(QString, DispenserUIN)

public:
    static constexpr int ItemsCount = 3;

    TDrugSale();
    explicit TDrugSale(int ID); // loads a stored sale

    // The filled places come first.
    TDrugSaleItem& Item(int Index) const { return *FItems.at(Index); }
    QList<TSaleLine*> Lines() const override;
    void DeleteItem(int Index); // the lines below move up

    void ChangeDiscountMethod(TDiscountMethod Method) override;
    Currency GetTotalPrice() const override;
    Currency GetTotalPriceNoVAT() const override;
    Currency WithSaleDiscount(Currency Amount) const override;

    // The numbers of the register go on for ever, or begin anew each year, as the pharmacy is set.
    bool IsSaleDocNoUsed() const;
    void AssignNextSaleDocNo();

    // Checks the rules for special forms. When it answers a fault, the user has been told of it, or has
    // chosen to correct it.
    std::optional<TFaultyField> FindFault() const;

    TSaleTraits Traits() const override { return {.IsDrugSale = true}; }
    void StoreOwnHeader(bool IsNew) override;
    bool Redistribute(TSaleLine& Line) override;

    TReceiptSource Receipt() const override;
    void PrintInvoice();
    void PrintPrescriptionForm();

private:
    void Load(int ID);
    void LoadAgain(int SaleID) override;
    void NumberForNewYear() override { AssignNextSaleDocNo(); }

    QString FindHeadFault() const; // the faulty property; empty when there is none
    QString FindLineFault(int Index) const;
    bool StaysForRecentPurchases(int Index) const;

    std::array<std::unique_ptr<TDrugSaleItem>, ItemsCount> FItems;
    int FStoredDocNo = -1;
};

// A condition on DRUG_SALE DS: the patient has still something of that sale. A sale that was cancelled or
// returned as a whole frees its number and its form.
extern const QString DrugSaleStands;
