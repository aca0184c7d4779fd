#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/nomenclatures/suppliers/Producer.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TProducerEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "ProdName");
    CONTROL(TDVObjectCheckBox, cbIsActive, "Активен", "isActive");
    CONTROL(TDVObjectEdit, edAddress, "Address");
    CONTROL(TDVObjectEdit, edTel, "Tel");
    CONTROL(TDVObjectEdit, edEmail, "Email");
    CONTROL(TDVObjectEdit, edBulstat, "Bulstat");
    CONTROL(TDVObjectEdit, edVatID, "VatID");
    CONTROL(TDVObjectEdit, edBankName, "BankName");
    CONTROL(TDVObjectEdit, edIbanBankCode, "IbanBankCode");
    CONTROL(TDVObjectEdit, edIbanBankAccount, "IbanBankAccount");
    CONTROL(TDVObjectEdit, edIbanVatAccount, "IbanVatAccount");
    CONTROL(TDVObjectEdit, edOverrate, "ProducerOverrate", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edOverrateB, "ProducerOverrateB", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edOverrateC, "ProducerOverrateC", "0.00", NotNegative);

public:
    explicit TProducerEditForm(TProducer& Producer, QWidget* Owner = nullptr)
        : TRecordEditForm("Производител", Producer, Owner)
    {
        Edit(Producer);
        LayRecord({
            {"Наименование:", edName},
            {cbIsActive},
            {"Адрес:", edAddress},
            {"Телефон:", edTel, "E-mail:", edEmail},
            {"ЕИК :", edBulstat, "ИН по ДДС :", edVatID},
            {Group("Банка", {{"Банка:", edBankName, "BIC:", edIbanBankCode},
                             {"IBAN:", edIbanBankAccount},
                             {"IBAN по ДДС:", edIbanVatAccount}})},
            {Group("Надценки по ценови групи",
                   {{"А:", edOverrate, "%   Б:", edOverrateB, "%   В:", edOverrateC, "%"}})},
        });
    }
};

class TProducersNomForm : public TRecordsForm<TProducer, TProducerEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrProducers,
            {
                {"ID", "Код", 7},
                {"NAME", "Наименование", 40, Count("0 производители|1 производител")},
                {"IS_ACTIVE", "Активен", 8, CheckBox()},
                {"PRODUCER_OVERRATE", "Надценка %|А", 9, "0.00"},
                {"PRODUCER_OVERRATE_B", "Надценка %|Б", 9, "0.00"},
                {"PRODUCER_OVERRATE_C", "Надценка %|В", 9, "0.00"},
            });

public:
    explicit TProducersNomForm(QWidget* Owner = nullptr) : TRecordsForm("Производители", Owner)
    {
        List(dgrProducers, "SELECT * FROM PRODUCER WHERE ID > 0", "NAME");
    }

protected:
    void PrintRows() override
    {
        PreviewList("Производители", TNomenclatureReportContext::Producers, ServedGrid());
    }
};
