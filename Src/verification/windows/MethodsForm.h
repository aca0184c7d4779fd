#pragma once

#include "Src/verification/windows/PacksInHandForm.h"

// The pharmacist's window for packs in hand, with buttons large enough for a touch screen.
class TEMVSMethodsForm : public TPacksInHandForm {
    Q_OBJECT
    ACTION(acBulkType, "", "F6");
    ACTION(acBulkDecommissionType, "", "F7");

public:
    TEMVSMethodsForm();

protected:
    TProductState AskDecommissionState() override;
    EBulkType BulkType() const override { return FBulkType; }
    TProductState BulkDecommissionState() const override
    {
        return DecommissionTypes()[FDecommissionType].State;
    }

private:
    void acBulkTypeExecute();
    void acBulkDecommissionTypeExecute();

    static int AskDecommissionType(const QString& Caption);
    void ShowBulkType();

    EBulkType FBulkType = Verify;
    int FDecommissionType = 0;
    QWidget* FDecommissionButton = nullptr;
};
