#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

class TCustomer;

// How a kind of sale finds its customer. Each answers whether the customer is another one now.
struct TPersonRules {
    std::function<bool(const QString& Typed)> Find;    // loads the customer by what was typed or scanned
    std::function<bool(const QString& Typed)> Unknown; // called when nobody was found
    std::function<bool(int& ID)> Select;               // shows the list behind F1
};

// The customer or patient of a sale: found by name or card, chosen from the list, edited or added. The field
// asks for his consent where that is missing; what follows for discounts is the editor's business.
class TPatientField : public TFormPart {
    Q_OBJECT

public:
    CONTROL(TTypedField, edCustomerName, 100);
    ACTION(acSelectCustomer, "Избор F1", "F1");
    ACTION(acEditCustomer, "Редакция", "Ctrl+Shift+F6");
    ACTION(acAddCustomer, "Нов", "");

    TPatientField(TCustomer& Customer, TPersonRules Rules);

    std::function<void()> OnChanged;        // the user has changed the customer
    std::function<void()> OnChosen = [] {}; // comes behind OnChanged when he was chosen from the list

    void Load(int ID); // sets the customer without telling OnChanged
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

// Asks whether to edit a customer whose consent is missing. False, without a question, when it is there.
bool WantsToRecordConsent(const TCustomer& Customer);
