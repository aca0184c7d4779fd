#pragma once

#include "Library/freeform/FreeFormObject.h"

// Who took the medicines of a prescription: the patient himself, or somebody with a name and an identifier.
// Its ID is that of the sale, which sets it before saving.
class TSaleReceiver : public TFreeForm<TSaleReceiver> {
    Q_OBJECT
    PUBLISHED(bool, IsSameAsCustomer, true)
    PUBLISHED(QString, Identifier)
    PUBLISHED(int, IdentifierType, 1) // 1 is the EGN; the others are the health information system's
    PUBLISHED(QString, FirstName)
    PUBLISHED(QString, LastName)

public:
    TSaleReceiver() { SetDialogFormCaption("Данни за получател"); }

    TDialogControls GetDialogControls() const override;
    void Load(int ID) override; // the patient, where the sale has no receiver
    void Save() override;       // inside the sale's unit of work; stays modified
    bool CanDelete(int) override { return true; }
    void Delete(int ID) override;
};
