#pragma once

#include "Src/orders/dividing/SupplierChoice.h"
#include "Src/orders/window/OrderForm.h"

#include <QCheckBox>

// An order of our articles divided among suppliers: what each of them asks stands beside the lines, each line
// has one who gets it, and everyone's share is sent in the way in which he takes it.
class TDividedOrder : public QObject, public TOrderAddOn {
public:
    explicit TDividedOrder(TOrderForm& Window);

    void Opened() override;
    void LinesAdded(const std::vector<TOrderLine*>& Lines) override { Compare(Lines, true); }
    void ColourCell(TGridCell& Cell, const TOrderLine& Line) override;
    bool OpenCell(const QString& Column) override;
    bool DoubleClick(const QString& Column) override;
    void FillSendMenu(QMenu& Menu) override;

private:
    std::vector<TOrderLine*> AllLines() const;
    void Compare(const std::vector<TOrderLine*>& Lines, bool ChoosesAnew);
    void ShowSuppliers(); // a group of columns for each
    void EditSuppliers();
    void RefreshPrices();
    void SelectSupplierOfLine();
    void LinkCode(bool ByName);
    void ShowPromotions();
    void UpdateCatalogues();

    // Sent is what was written to a file or handed over. Only that goes from the order, when the user wants
    // it.
    struct TSent {
        std::vector<TOrderLine*> Lines = {};
        QString FileName = {};
    };
    std::vector<TOrderLine*> ShareOf(int SupplierID, TDeliveryKind Store) const;
    TSent SendTo(const TOrderSupplier& Supplier, TDeliveryKind Store, bool IsQuiet);
    TSent OrderFrom(const TOrderSupplier& Supplier, TDeliveryKind Store, bool IsQuiet);
    TSent HandOver(const TOrderSupplier& Supplier, TDeliveryKind Store, bool IsQuiet);
    TSent WriteShare(const TOrderSupplier& Supplier, TDeliveryKind Store,
                     const std::vector<TOrderLine*>& Lines, bool IsQuiet);
    void DropSent(const TSent& Sent, int SupplierID, TDeliveryKind Store);
    void SendToAll();
    void SendUnassigned();

    TOrderForm& FWindow;
    const bool FComparesStores;
    TOrderSuppliers FSuppliers;
    QString FLastOfChosen; // the column behind which those of the suppliers stand
    QStringList FShownColumns;
    QCheckBox* const cbxRemoveItemsAfterSending;
    QCheckBox* const cbxCreateNewOrderAfterRemoving;
};
