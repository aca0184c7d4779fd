#pragma once

#include "Library/freeform/FreeFormObject.h"

// A till, with the number under which the fiscal device knows it. One that has sold can't be deleted.
class TN18WorkStation : public TFreeForm<TN18WorkStation> {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(int, WorkStationNumber)
    PUBLISHED(bool, IsActive, true)

public:
    TN18WorkStation(); // proposes the next number

    TDialogControls GetDialogControls() const override;
    void Validate() override;
    void Load(int ID) override;
    void Save() override;
    bool CanDelete(int ID) override;
    void Delete(int ID) override;
};

// What a user is employed as. Deleting only makes it inactive, and only while nobody holds it.
class TN18EmployeePosition : public TFreeForm<TN18EmployeePosition> {
    Q_OBJECT
    PUBLISHED(QString, Name)
    PUBLISHED(bool, IsActive, true)

public:
    TN18EmployeePosition() { SetDialogFormCaption("Данни за длъжност"); }

    TDialogControls GetDialogControls() const override;
    void Validate() override;
    void Load(int ID) override;
    void Save() override;
    bool CanDelete(int ID) override;
    void Delete(int ID) override;
};
