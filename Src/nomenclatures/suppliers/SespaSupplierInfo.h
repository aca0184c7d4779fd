#pragma once

#include "Library/freeform/FreeFormObject.h"

class TSupplier;

// What the drug agency wants to know about a supplier. The user may look him up among its wholesalers.
class TSespaSupplierInfo : public TFreeForm<TSespaSupplierInfo> {
    Q_OBJECT
    PUBLISHED(QString, PostCode)
    PUBLISHED(QString, Licence)
    PUBLISHED(QString, LicenceDrugs)
    PUBLISHED(bool, DoNotReportDeliveries)

    // These are found with the others, or entered to search by them.
    PUBLISHED(QString, WholesalerName)
    PUBLISHED(QString, WarehouseAddress)
    PUBLISHED(QString, EIK)

public:
    TSespaSupplierInfo() { SetDialogFormCaption("Данни СЕСПА"); }

    TDialogControls GetDialogControls() const override;
    TDialogActions GetDialogActions() override;
};

bool EditSespaSupplierInfo(TSupplier& Supplier, QWidget* Owner = nullptr);

// Searches the agency's list of wholesalers. The part of the program that reports to the agency sets this.
inline std::function<void(TSespaSupplierInfo& Info)> SearchSespaWholesaler;
