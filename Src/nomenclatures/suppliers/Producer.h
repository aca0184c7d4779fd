#pragma once

#include "Src/nomenclatures/records/NomenklatureObject.h"

// A maker of articles. The overrates are the pharmacy's
// own, by price group. With 0 the general options decide.
class TProducer : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(QString, ProdName)
    PUBLISHED(bool, isActive, true)
    PUBLISHED(QString, Address)
    PUBLISHED(QString, Tel)
    PUBLISHED(QString, TaxNo)
    PUBLISHED(QString, Bulstat)
    PUBLISHED(QString, BankName)
    PUBLISHED(QString, BankAccount)
    PUBLISHED(QString, BankCode)
    PUBLISHED(QString, IbanBankCode)
    PUBLISHED(QString, IbanBankAccount)
    PUBLISHED(QString, IbanVatAccount)
    PUBLISHED(QString, VatID)
    PUBLISHED(QString, Email)
    PUBLISHED_HERE(double, ProducerOverrate)
    PUBLISHED_HERE(double, ProducerOverrateB)
    PUBLISHED_HERE(double, ProducerOverrateC)

public:
    Q_INVOKABLE TProducer() {}
    QString Validate() override;
    QString DisplayName() const override { return ProdName(); }
    void Insert(); // stores a new producer without asking the user

protected:
    const TRecordTable& Table() const override;
    void Remove() override;
    TCentralRecord CentralRecord() const override;
};
