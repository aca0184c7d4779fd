#pragma once

#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"

// What the reports on purchases ask alike: of which suppliers, for which store, and paid in which way.
struct TDateSupplierParamDialog : TRptCommonParamDialog {
    PARAMETER(int, PaymentTypeID, "Нач. на плащ:", 0,
              AllOr("SELECT ID, NAME FROM N_DEL_PAYMENT_TYPE ORDER BY ID"));

    TDateSupplierParamDialog()
        : TRptCommonParamDialog({riMonthToDate, riSuppliers, riSaleOrDeliveryType, riSort, riOwn})
    {}

    // The query must name its rows SP, with a SUPPLIER_ID, a DELIVERY_TYPE_ID and a DEL_PAYMENT_TYPE_ID.
    QString Where() const
    {
        return " WHERE TRUE" + Only("SP.SUPPLIER_ID", SupplierIDs) +
               OnlyStore("SP.DELIVERY_TYPE_ID", SaleOrDeliveryType) +
               Only("SP.DEL_PAYMENT_TYPE_ID", PaymentTypeID > 0 ? PaymentTypeID() : All);
    }

    TParams Values() const
    {
        const auto Chosen = std::ranges::find(PaymentTypeID.Items, PaymentTypeID(), &TKeyItem::Key);
        return {{"PaymentTypeID", PaymentTypeID()}, {"PaymentTypeName", Chosen->Text}};
    }
};
