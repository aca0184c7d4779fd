#pragma once

#include "Library/freeform/FreeFormObject.h"

// The person who took the medicines of a prescription: the patient himself, or somebody else with a name and
// an identifier. Its ID is that of the sale, which sets it before saving.
class TSaleReceiver : public TFreeForm<TSaleReceiver> {
    Q_OBJECT
    PUBLISHED(bool, IsSameAsCustomer, true)
    PUBLISHED(QString, Identifier)
    // 1 for the EGN; the other numbers are those of the health information system.
    PUBLISHED(int, IdentifierType, 1)
    PUBLISHED(QString, FirstName)
    PUBLISHED(QString, LastName)

public:
    TSaleReceiver() { SetDialogFormCaption("Данни за получател"); }

    TDialogControls GetDialogControls() const override;
    void Load(int ID) override; // gives the patient when the sale has no other receiver
    void Save() override;       // call it inside the sale's unit of work; the object stays modified
    bool CanDelete(int) override { return true; }
    void Delete(int ID) override;
};
