#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Platform/db/Routines.h"

class TDataSet;

// Under which operators of a device sales and stornos are
// printed. A code is a number, on Eltrade devices a name.
class TN18Operators : public TFreeFormObject {
    Q_OBJECT
    PUBLISHED(QString, SaleOperatorID)
    PUBLISHED(QString, SaleOperatorPassword)
    PUBLISHED(QString, SaleCorOperatorID)
    PUBLISHED(QString, SaleCorOperatorPassword)

protected:
    TDialogControls WithOperators(TDialogControls Controls) const;
    void ReadOperators(TDataSet& Row);
    TParams OperatorParams() const; // named like their columns; the passwords scrambled
};

// A registered device. Only its operators can be changed; it is never deleted.
class TN18FiscalDevice : public TN18Operators {
    Q_OBJECT
    PUBLISHED(QString, SerialNumber)
    PUBLISHED(QString, FMNumber)
    PUBLISHED(int, SaleNo, 1)

public:
    TN18FiscalDevice() { SetDialogFormCaption("Данни за фиск. устройство"); }

    std::unique_ptr<TFreeFormObject> New() const override { return std::make_unique<TN18FiscalDevice>(); }
    TDialogControls GetDialogControls() const override;
    TDialogActions GetDialogActions() override;
    void Load(int ID) override;
    void Save() override;

private:
    void TakeFactoryOperators();
};

// The operators of one user on one device; what is empty stays the device's.
class TN18FDUserSettings : public TN18Operators {
    Q_OBJECT
    PUBLISHED(int, UserID, -1)
    PUBLISHED(int, FiscalDeviceID, -1)
    PUBLISHED(QString, UserName)
    PUBLISHED(QString, FiscalDeviceName)

public:
    TN18FDUserSettings() { SetDialogFormCaption("Потр. настройки за ФУ"); }

    std::unique_ptr<TFreeFormObject> New() const override { return std::make_unique<TN18FDUserSettings>(); }
    TDialogControls GetDialogControls() const override;
    void LoadForUserAndDevice(int User, int Device);
    void Save() override;
};

bool EditN18FDUserSettings(int UserID, int DeviceID, QWidget* Owner = nullptr);
