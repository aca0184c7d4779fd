#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/suppliers/Supplier.h"

class TSuppliersNomDetailForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "Name");
    CONTROL(TDVObjectEdit, edSticker, "Sticker");
    CONTROL(TDVObjectEdit, edAddress, "Address");
    CONTROL(TDVObjectEdit, edTel, "Tel");
    CONTROL(TDVObjectEdit, edEmail, "Email");
    CONTROL(TDVObjectEdit, edBulstat, "Bulstat");
    CONTROL(TDVObjectCheckBox, chbIsTaxRegistered, "Регистриран по ДДС", "IsTaxRegistered");
    CONTROL(TDVObjectEdit, edVatID, "VatID");
    CONTROL(TDVObjectEdit, edPharmacyCode, "PharmacyCode", "0;' ';' '");
    CONTROL(TDVObjectEdit, edSupplierOverrate, "SupplierOverrate", "0.00", NotNegative);
    CONTROL(TDVObjectCheckBox, cbIsNZOKSupplier, "Доставчикът е активен по здравна каса", "IsNZOKSupplier");
    CONTROL(TDVObjectCheckBox, cbIsSpecial, "Участва в специален режим на изписване", "IsSpecial");
    CONTROL(TDVObjectRadioGroup, rgDiscountType, " Метод за изчисл. на търговска отстъпка при доставките ",
            "DiscountMethod",
            {"Търговски  -  ТО сума = Цена / (1+ТО)", "Математически  -  ТО сума = Цена * (1-ТО)"});

    CONTROL(TDVObjectEdit, edBank, "BankName");
    CONTROL(TDVObjectEdit, edBankAccount, "BankAccount");
    CONTROL(TDVObjectEdit, edBranchNo, "BranchNo");
    CONTROL(TDVObjectEdit, edBankAddress, "BankAddress");
    CONTROL(TDVObjectEdit, edBankCode, "BankCode");

    CONTROL(TDVObjectEdit, edIbanBankCode, "IbanBankCode");
    CONTROL(TDVObjectEdit, edIbanBankAccount, "IbanBankAccount");
    CONTROL(TDVObjectEdit, edIbanVatAccount, "IbanVatAccount");

public:
    ACTION(acOrders, "&Заявки", "");
    ACTION(acSespa, "&СЕСПА", "");

    explicit TSuppliersNomDetailForm(TSupplier& Supplier, QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void acOrdersExecute();
    void acSespaExecute();

    TSupplier& FSupplier;
};

// Edits how the pharmacy orders from a supplier over his own service. The ordering services set this.
extern std::function<void(int SupplierID)> EditSupplierOrderSettings;
extern std::function<void(int SupplierID)> OpenSupplierCatalogue; // shows what the supplier offers there
