#include "Src/deliveries/corrections/DeliveryCorrectionParamsDlg.h"

#include "Library/dialogs/DVDialog.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

class TSespaDeliveryCorrectionInfo : public TDVDialog {
public:
    PARAMETER(int, SespaInvCorTypeID, "Тип :", 0,
              FillKeyedListsFromQuery(
                  "SELECT ID, NAME FROM N_SESPA_INV_COR_TYPE WHERE DOCUMENT_TYPE IN (0, 3) ORDER BY ID", "ID",
                  "NAME"));

    TSespaDeliveryCorrectionInfo() : TDVDialog("Данни СЕСПА") {}
};

} // namespace

TDeliveryCorrectionInvoiceParamsDlgForm::TDeliveryCorrectionInvoiceParamsDlgForm(
    TDeliveryCorrectionInvoice& Correction, QWidget* Owner)
    : TTVNForm(Correction.Kind() == dkNZOK ? "Кор. фактура - НЗОК" : "Кор. фактура - Свободна", Owner),
      FCorrection(Correction)
{
    Edit(Correction);
    Lay({
        {"Номер:", edDocumentNo},
        {"Дата:", dtpDate},
        {"Доставка No:", edDeliveryNo},
        {"Забележка:", memRemark},
        {"Фактура No:", edInvoiceNo},
        {"Фактура дата:", dtpInvoiceDate},
        {acSespa, acOk, acCancel},
    });
    FormStore.StoredProps = sfpLeft | sfpTop;
    edDocumentNo->setEnabled(false);
    edInvoiceNo->setMaxLength(20);
    edDeliveryNo->Find = [this](const QString& Typed) { return FindDelivery("DOCUMENT_NO", Typed.toInt()); };
    edDeliveryNo->Pick = [this](int CurrentNo) { return PickDelivery(CurrentNo); };
    edDeliveryNo->Show(FindDelivery("ID", Correction.DELIVERY_ID()));
    edDeliveryNo->setEnabled(Correction.IsNew());
    if (Correction.IsNew()) {
        edDeliveryNo->setFocus();
        edDeliveryNo->edCode->selectAll();
    }
}

TLookupField::TFound TDeliveryCorrectionInvoiceParamsDlgForm::FindDelivery(const char* Column,
                                                                           int Value) const
{
    const QVariantList Row = GetQueryValue(QString(R"(SELECT D.DOCUMENT_NO, S.NAME FROM DELIVERY D
                                                      LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                                                      WHERE D.DEL_TYPE_ID = :TYPE AND D.%1 = :VALUE)")
                                               .arg(Column),
                                           {{"TYPE", StoreID(FCorrection.Kind())}, {"VALUE", Value}})
                                 .toList();
    return Row.isEmpty() ? TLookupField::TFound() : TLookupField::TRecord{Row[0].toInt(), Row[1].toString()};
}

TLookupField::TFound TDeliveryCorrectionInvoiceParamsDlgForm::PickDelivery(int CurrentNo)
{
    const TPickedRow Row = ExecuteDocumentLookup(
        {
            .Caption = "Доставки",
            .Key = "Delivery",
            .Sql = R"(SELECT D.DOCUMENT_NO, D.INVOICE_NO, S.NAME, D.TOTAL_BUY_PRICE
                      FROM DELIVERY D
                      LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                      WHERE D.DEL_TYPE_ID = :TYPE
                      ORDER BY D.DOCUMENT_NO DESC)",
            .Params = {{"TYPE", StoreID(FCorrection.Kind())}},
            .Columns = {{"DOCUMENT_NO", "Номер", 8},
                        {"INVOICE_NO", "Фактура No.", 14},
                        {"NAME", "Доставчик", 36},
                        {"TOTAL_BUY_PRICE", "Сума", 11, "0.00"}},
            .Current = CurrentNo,
            .KeyField = "DOCUMENT_NO",
        },
        this);
    return Row ? FindDelivery("DOCUMENT_NO", Row["DOCUMENT_NO"].toInt()) : std::nullopt;
}

void TDeliveryCorrectionInvoiceParamsDlgForm::acSespaExecute()
{
    TSespaDeliveryCorrectionInfo Info;
    Info.SespaInvCorTypeID = FCorrection.SespaInvCorTypeID();
    if (Info.Execute())
        FCorrection.SetSespaInvCorTypeID(Info.SespaInvCorTypeID);
}

void TDeliveryCorrectionInvoiceParamsDlgForm::acOkExecute()
{
    const int No = edDeliveryNo->Demand("Изберете доставка!").No;
    FCorrection.SetDELIVERY_ID(
        GetQueryValue("SELECT ID FROM DELIVERY WHERE DEL_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
                      {{"TYPE", StoreID(FCorrection.Kind())}, {"NO", No}})
            .toInt());
    FCorrection.SetREMARK(FCorrection.REMARK().left(200));
    CloseWith(mrOk);
}
