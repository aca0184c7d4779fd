#pragma once

#include "Platform/values/Currency.h"

#include <QHash>
#include <QObject>
#include <QTimer>

#include <optional>

// What the customer at the counter has paid in all his documents together: sales, prescriptions, controlled
// drugs. Where the workstation is set so, the next customer starts from nothing, and so does everybody three
// minutes after the last sale; otherwise the user clears the sums.
class TSalesTotalInfo : public QObject {
    Q_OBJECT

public:
    explicit TSalesTotalInfo(QObject* Owner = nullptr);
    ~TSalesTotalInfo() override;

    void AddSaleAmount(int CustomerID, bool IsPrescription, bool IsDrugSale, Currency Amount,
                       int SaleID = -1);
    // Takes off what the customer got back for a sale, if the sums hold that sale; without an amount, all
    // that is left of it.
    void TakeOff(int SaleID, std::optional<Currency> Amount = {});
    void Clear(); // forgets the customer, too
    void ClearAll();
    int CustomerID() const { return FCustomerID; } // -1 for none
    QString CustomerName() const { return FCustomerName; }
    Currency Direct() const { return FDirect; }
    Currency Prescription() const { return FPrescription; }
    Currency DrugSale() const { return FDrugSale; }
    Currency Sum() const { return FDirect + FPrescription + FDrugSale; }

    QTimer TimerLastSalesTotalInfo;

signals:
    void Changed();

private:
    void Set(Currency& Part, Currency Value);

    int FCustomerID = -1;
    QString FCustomerName;
    Currency FDirect, FPrescription, FDrugSale;
    struct TAdded {
        Currency* Part;
        Currency Amount;
    };
    QHash<int, TAdded> FSales; // by ID
};

// Made by the program's start; every kind of sale adds to it.
extern TSalesTotalInfo* SalesTotalInfo;
