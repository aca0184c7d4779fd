#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"

#include "Library/dialogs/DVDialog.h"
#include "Src/customers/Customers.h"
#include "Src/sale/editor/FreeSaleCustomer.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/special-sales/wholesale/DetailedSale.h"
#include "Src/special-sales/wholesale/WholeSaleFinishDialog.h"

namespace {

class TLotRowsGrid : public TSaleLinesGrid {
public:
    explicit TLotRowsGrid(TSale& Sale)
        : TSaleLinesGrid(Sale,
                         {
                             {"ARTICLE_ID", "Код", 5},
                             {"ARTICLE_NAME", "Наименование", 30, Optional(false)},
                             {"QUANTITY_VISUAL", "Кол.", 5, Aligned(Qt::AlignCenter)},
                             {"MEASURE_NAME", "Мярка", 8},
                             {"PARCEL_NO", "Партида", 8},
                             {"EXPIRY_DATE", "Срок на годност", 9},
                             {"UNIT_SALE_PRICE", "Ед. цена с ДДС", 7, "0.00"},
                             {"DISCOUNT", "ТО %", 5, "0.##"},
                             {"SALE_PRICE_WITH_POS_TO", "Ед. цена с ДДС след ТО", 10, "0.00"},
                             {"TOTAL_PRICE", "Обща стойност", 8, "0.00"},
                         }),
          FRows(Sale)
    {
        ovSaleItems.SetDataView(&FRows);
    }

    void DeleteCurrent() override
    {
        const int LotID = ovSaleItems.Value(ovSaleItems.Row(), "DELIVERY_ITEM_ID").toInt();
        TDeliverySale& Part = *FSale.FindDeliverySale(LotID);
        LogN18Void(FSale.N18Document, FSale.UserID(), {Part.VoidLine()});
        FRows.DeleteRow(Part);
    }

private:
    TDetailedSale FRows;
};

// Asks what the drug agency wants to know about goods that leave the country.
class TSespaSaleDialog : public TDVDialog {
public:
    PARAMETER(QString, CountryCode, "Код страна износ");
    PARAMETER(QDate, ExportPlannedDate, "Дата на планиран износ");

    TSespaSaleDialog() : TDVDialog("Данни СЕСПА") { ExportPlannedDate.LooksAhead = true; }

protected:
    void InitForm() override
    {
        TDVDialog::InitForm();
        qobject_cast<QLineEdit*>(CountryCode.Control())->setMaxLength(20);
    }
};

} // namespace

TWholeSaleEditDlgForm::TWholeSaleEditDlgForm(QWidget* Owner)
    : TSaleEditorForm(
          {.Kind = ESaleKind::Wholesale,
           .Caption = "Продажба",
           .RecoveryFileName = RetailRecoveryFileName, // an interrupted sale goes on in the retail window
           .Customer = [](TCustomer& Buyer) { return FreeSaleCustomer(Buyer, EUnknownName::NewCustomer); },
           .CustomerBrings = TreatVeteranAsCustomer,
           .IsFreeDateChange = [](QDate From, QDate To) { return To >= From; },
           .LinesGrid = [](TSale& Sale) { return new TLotRowsGrid(Sale); },
           .FirstCustomer = [](int& ID) { return SelectWholesaleClient(ID); },
           .AsksPaymentType = false},
          Owner)
{
    setObjectName("WholeSaleEditDlgForm");
    mnuPrint.addAction(acPrintPackingList);
    acSespaData->setToolTip("Страна и дата на износа (Ctrl+Shift+S)");
    Offer(EOfferPlace::Buttons, acSespaData);
}

bool TWholeSaleEditDlgForm::ExecuteAndFinish()
{
    if (!Execute())
        return false;
    TWholeSaleFinishDialog(FSale).ShowModal();
    return true;
}

void TWholeSaleEditDlgForm::acSespaDataExecute()
{
    const QDateTime Planned = FSale.SespaExportPlannedDate();
    TSespaSaleDialog Export;
    Export.CountryCode = FSale.SespaCountryCode();
    Export.ExportPlannedDate = (Planned.isValid() ? Planned : FSale.SaleDate()).date();
    if (!Export.Execute())
        return;
    FSale.SetSespaCountryCode(Export.CountryCode().trimmed());
    FSale.SetSespaExportPlannedDate({Export.ExportPlannedDate, Planned.time()});
}
