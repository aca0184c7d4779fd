#pragma once

#include "Platform/values/PublishedKind.h"
#include "Src/documents/DiscountMethod.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

// A supplier of goods. His sticker, two letters, stands on packs and can be typed in place of the name.
class TSupplier : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED_WITH_RULE(QString, Sticker)
    PUBLISHED(QString, Name)
    PUBLISHED_KIND(TDiscountMethod, DiscountMethod)
    PUBLISHED(QString, Address)
    PUBLISHED(QString, Tel)
    PUBLISHED_WITH_RULE(QString, TaxNo)
    PUBLISHED_WITH_RULE(QString, Bulstat)
    PUBLISHED(QString, BankName)
    PUBLISHED(QString, BankAccount)
    PUBLISHED(QString, BranchNo)
    PUBLISHED(QString, BankAddress)
    PUBLISHED(QString, BankCode)
    PUBLISHED_HERE(bool, IsTaxRegistered, true)
    PUBLISHED_HERE(int, PharmacyCode, -1) // the supplier's code of this pharmacy; -1 when there is none
    PUBLISHED(QString, IbanBankCode)
    PUBLISHED(QString, IbanBankAccount)
    PUBLISHED(QString, IbanVatAccount)
    PUBLISHED(QString, VatID)
    PUBLISHED(QString, Email)
    PUBLISHED_HERE(bool, IsNZOKSupplier)
    PUBLISHED_HERE(double, SupplierOverrate)
    PUBLISHED_HERE(bool, IsSpecial) // the supplier's goods are used for prescriptions in a way of their own

    // For the reports to the drug agency.
    PUBLISHED_HERE(QString, SespaPostCode)
    PUBLISHED_HERE(QString, SespaLicence)
    PUBLISHED_HERE(QString, SespaLicenceDrugs)
    PUBLISHED_HERE(bool, SespaDoNoReportDeliveries)

public:
    Q_INVOKABLE TSupplier() {}
    void SetDiscountMethod(TDiscountMethod Method) { Publish(FDiscountMethod, Method); }
    void SetSticker(const QString& Value) { Publish(FSticker, Value.trimmed()); }
    void SetTaxNo(const QString& Value) { Publish(FTaxNo, Value.trimmed()); }
    void SetBulstat(const QString& Value) { Publish(FBulstat, Value.trimmed()); }

    void LoadFromDataSet(const TDataSet& Row) override;
    QString Validate() override;
    QString DisplayName() const override { return Name(); }
    void Insert(bool NoCentralRequest = false, bool KeepID = false); // IDs below 0 are reserved

    void WriteToStream(TDVWriter& Writer) const override;
    void ReadFromStream(TDVReader& Reader) override;

protected:
    const TRecordTable& Table() const override;
    void Store() override;
    void Remove() override;
    void StoreOwnDecisions() override; // stores the drug agency's data
    TCentralRecord CentralRecord() const override;
    bool AreNamePropertiesIdentical(const TNomenklatureObject& Other) const override;

private:
    bool FIsOtherFirm = false; // another firm than the one that has sent the deliveries until now
};

// Finds a supplier by his ID, or by a sticker of at most two letters. Null when there is none.
std::unique_ptr<TSupplier> FindSupplierByText(const QString& Text);
