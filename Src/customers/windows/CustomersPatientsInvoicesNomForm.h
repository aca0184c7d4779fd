#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/ListForm.h"

// The list of all real customers, or of one group of them. Every change that is made here is noted in the log
// of personal data.
class TCustomersPatientsInvoicesNomForm : public TListForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbGroup);
    CONTROL(TGrid, dgrCustomers,
            {
                {"ID", "Код", 7, SortedBy("C.ID")},
                {"NAME", "Име", 26, Count("0 клиенти|1 клиент"), SortedBy("C.NAME"),
                 FoundFirst(EWords::Names)},
                {"EGN", "ЕГН", 11},
                {"TEL", "Телефон", 12},
                {"BARCODE", "Карта", 11},
                {"DISCOUNT", "Отстъпка %|Карта", 6, "0.00"},
                {"DISCOUNT_NZOK", "Отстъпка %|НЗОК", 6, "0.00"},
                {"GROUP_NAME", "Група", 16},
                {"BULSTAT", "ЕИК", 10},
                {"GDPR_AGREEMENT", "Съгласие", 8, CheckBox()},
                {"ADDRESS", "Адрес", 30, Hidden()},
                {"COMPANY_NAME", "Фирма", 30, Hidden()},
                {"BOOKLET_NO", "Рец. книжка", 11, Hidden()},
                {"IS_VETERAN", "Ветеран", 8, CheckBox(), Hidden()},
            });
    ACTION(acGroups, "&Групи", "");
    ACTION(acGDPRWizard, "GDPR съ&ветник", "");

public:
    explicit TCustomersPatientsInvoicesNomForm(QWidget* Owner = nullptr);

private:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;
    void PrintRows() override;
    void OfferGroups();
    void ShowChosenGroup();
    void acGroupsExecute();
    void acGDPRWizardExecute();
};
