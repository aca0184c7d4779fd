#pragma once

#include "Src/orders/dividing/SupplierChoice.h"
#include "Src/orders/window/OrderForm.h"

#include <QCheckBox>

// An order of our articles that is divided among suppliers. Each one's prices stand beside the lines, each
// line has a supplier who gets it, and each share is sent in the way in which the supplier takes it.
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
    void ShowSuppliers(); // makes a group of columns for each
    void EditSuppliers();
    void RefreshPrices();
    void SelectSupplierOfLine();
    void LinkCode(bool ByName);
    void ShowPromotions();
    void UpdateCatalogues();

    // What was written to a file or handed over. Only these
    // lines leave the order, and only when the user wants that.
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
    QString FLastOfChosen; // the columns of the suppliers follow this one
    QStringList FShownColumns;
    QCheckBox* const cbxRemoveItemsAfterSending;
    QCheckBox* const cbxCreateNewOrderAfterRemoving;
};
