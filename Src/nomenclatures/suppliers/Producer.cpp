#include "Src/nomenclatures/suppliers/Producer.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

const TRecordTable& TProducer::Table() const
{
    static const TRecordTable Result{
        "PRODUCER",
        {"ID", "NAME=ProdName", "IS_ACTIVE=isActive", "ADDRESS=Address", "TEL=Tel", "TAX_NO=TaxNo",
         "BULSTAT=Bulstat", "BANK_NAME=BankName", "BANK_ACCOUNT=BankAccount", "BANK_CODE=BankCode",
         "IBAN_BANK_CODE=IbanBankCode", "IBAN_BANK_ACCOUNT=IbanBankAccount",
         "IBAN_VAT_ACCOUNT=IbanVatAccount", "VAT_ID=VatID", "EMAIL=Email"},
        {"PRODUCER_OVERRATE=ProducerOverrate", "PRODUCER_OVERRATE_B=ProducerOverrateB",
         "PRODUCER_OVERRATE_C=ProducerOverrateC"}};
    return Result;
}

QString TProducer::Validate()
{
    if (ProdName().trimmed().isEmpty())
        return Refuse("ProdName", "Въведете наименование на производителя.");
    if (NameExists())
        return Refuse("ProdName", "Вече има производител с това наименование.");
    return {};
}

void TProducer::Insert()
{
    SetID(-1);
    if (SendUpdateRequest(uaAdd, false))
        return;
    StoreUnder();
}

void TProducer::Remove()
{
    if (QueryHasRows("SELECT FIRST 1 ID FROM ARTICLE WHERE PRODUCER_ID = :ID", {{"ID", ID()}}))
        throw EError("Има стоки на този производител. Може да го направите неактивен.");
    TNomenklatureObject::Remove();
}

TCentralRecord TProducer::CentralRecord() const
{
    return {
        4, "производител",
        QString(
            "Вече е създадена заявка за добавяне на производител \"%1\", но не е обработена все още!\rАко го "
            "добавите отново ще се получи дублиране в централната номенклатура!")
            .arg(ProdName()),
        QString("Вече съществува производител с наименование \"%1\" в базата данни!\rАко го добавите отново "
                "ще се "
                "получи дублиране в централната номенклатура!")
            .arg(ProdName())};
}
