#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

class TCustomer;

// How a kind of sale comes by its customer. Each answers whether the customer is another one now.
struct TPersonRules {
    std::function<bool(const QString& Typed)> Find;    // loads him by what was typed or scanned
    std::function<bool(const QString& Typed)> Unknown; // nobody was found
    std::function<bool(int& ID)> Select;               // the list behind F1
};

// The customer or patient of a sale: found by name or card, chosen from the list, edited or added. It asks
// for his consent where that is missing; what follows for discounts is the editor's business.
class TPatientField : public TFormPart {
    Q_OBJECT

public:
    CONTROL(TTypedField, edCustomerName, 100);
    ACTION(acSelectCustomer, "Избор F1", "F1");
    ACTION(acEditCustomer, "Редакция", "Ctrl+Shift+F6");
    ACTION(acAddCustomer, "Нов", "");

    TPatientField(TCustomer& Customer, TPersonRules Rules);

    std::function<void()> OnChanged; // by the user

    void Load(int ID); // in place of the user; OnChanged isn't told
    void Refresh();

private:
    void Typed(const QString& Text);
    void Changed();
    void CheckGDPRConsent();
    bool Edit();
    void acSelectCustomerExecute();
    void acEditCustomerExecute();
    void acAddCustomerExecute();

    TCustomer& FCustomer;
    const TPersonRules FRules;
};

// Asks whether to edit a customer whose consent is missing. False, without a question, when it isn't.
bool WantsToRecordConsent(const TCustomer& Customer);
