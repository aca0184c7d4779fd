#include "Src/orders/services/OrderStatusForm.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/supplier-files/AutomaticDelivery.h"
#include "Src/deliveries/supplier-files/DeliveryFile.h"
#include "Src/orders/services/OrderingService.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/Today.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QDir>

TWSOrderStatusForm::TWSOrderStatusForm(int SupplierID, QWidget* Owner)
    : TGridForm("Проверка на статуси на изпратени заявки", Owner),
      FOrders({{"ID", TFieldType::Integer},
               {"DOCUMENT_DATE", TFieldType::DateTime},
               {"DELIVERY_TYPE_ID", TFieldType::Integer},
               {"DELIVERY_TYPE_NAME", TFieldType::String},
               {"SUPPLIER_DOC_NO", TFieldType::String},
               {"SUPPLIER_DOC_DATE", TFieldType::Date},
               {"DISCOUNT_AMOUNT", TFieldType::Currency},
               {"NET_AMOUNT_NO_VAT", TFieldType::Currency},
               {"VAT_AMOUNT", TFieldType::Currency},
               {"NET_AMOUNT", TFieldType::Currency},
               {"HAS_DELIVERY_DOCUMENT", TFieldType::String, 1}})
{
    for (const auto Suppliers = OpenQuery(R"(SELECT S.ID, S.NAME || IIF(S.STICKER = 'LA', ' (WS)', '') NAME
                                             FROM WS_ORDER_SETTINGS W
                                             JOIN SUPPLIER S ON S.ID = W.SUPPLIER_ID
                                             WHERE W.IS_ACTIVE_FOR_ORDERS = 'T' AND COALESCE(S.STICKER, '') <> 'SA'
                                             ORDER BY S.NAME DESC)");
         !Suppliers->IsEof(); Suppliers->Next())
        cbxSupplier->addItem((*Suppliers)["NAME"].AsString(), (*Suppliers)["ID"].AsInteger());
    if (SupplierID > 0)
        cbxSupplier->setCurrentIndex(cbxSupplier->findData(SupplierID));
    ShowToday({dtpFrom, dtpTo});
    Lay({{"Доставчик :", cbxSupplier, "От дата :", dtpFrom, "До дата :", dtpTo, acRefresh},
         {dgrOrders},
         {acAutoDelivery, acClose}});
    FOrders.Open();
    dgrOrders->SetDataSet(&FOrders);
    dgrOrders->OnCell = [](TGridCell& Cell) {
        if (Cell["SUPPLIER_DOC_NO"].isNull())
            Cell.Background = QColor(255, 255, 215);
    };
    dgrOrders->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrOrders->addAction(acAutoDelivery);
    ServeGrid(dgrOrders);
    EnableWhen({acAutoDelivery}, [this] {
        return !FOrders.IsEmpty() && !FOrders.Current()["SUPPLIER_DOC_NO"].toString().isEmpty();
    });
    connect(cbxSupplier, &QComboBox::activated, this, [this] { FOrders.Clear(); });
    FitToColumns();
    FormStore.RestorePlacement();
    if (SupplierID > 0)
        dtpFrom->setFocus();
}

void TWSOrderStatusForm::FetchDeliveryNotes() const
{
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(SupplierID());
    std::vector<TDeliveryNote> Notes;
    {
        TServiceWait Wait("Получаване на данни за доставки...");
        TOrderingServiceClient Service(Settings, DialectOf(SupplierID()));
        Service.OnWaiting = [&] { Wait.Pulse(); };
        Notes = Service.DeliveryNotes(dtpFrom->Value().date(), dtpTo->Value().date());
    }
    QStringList Failures;
    for (const TDeliveryNote& Note : Notes)
        try {
            AttachDeliveryNote(SupplierID(), Note);
        } catch (const EError& Error) {
            if (IsLostConnection(Error))
                throw;
            Failures += "Фактура " + Note.InvoiceNo + ": " + Error.Message();
        }
    if (!Failures.isEmpty())
        ShowWarning("Следните доставки не бяха записани:\r\n\r\n" + Failures.join("\r\n"));
}

void TWSOrderStatusForm::List()
{
    FOrders.Clear();
    for (const auto Rows = OpenQuery(R"(SELECT O.*, T.NAME DELIVERY_TYPE_NAME,
                                 IIF(EXISTS(SELECT 1 FROM DELIVERY D
                                            WHERE D.SUPPLIER_ID = O.SUPPLIER_ID AND D.INVOICE_NO = O.SUPPLIER_DOC_NO), 'T', 'F')
                                     HAS_DELIVERY_DOCUMENT
                          FROM WS_ORDER O
                          JOIN N_DELIVERY_TYPE T ON T.ID = O.DELIVERY_TYPE_ID
                          WHERE O.SUPPLIER_ID = :SUPPLIER AND O.DOCUMENT_DATE >= :FROM_DATE AND O.DOCUMENT_DATE < :TO_DATE
                          ORDER BY O.ID)",
                                     {{"SUPPLIER", SupplierID()},
                                      {"FROM_DATE", dtpFrom->Value().date().startOfDay()},
                                      {"TO_DATE", dtpTo->Value().date().addDays(1).startOfDay()}});
         !Rows->IsEof(); Rows->Next())
        FOrders.AppendRow(*Rows, Rows->Row());
    FOrders.First();
    if (!FOrders.IsEmpty())
        dgrOrders->setFocus();
}

void TWSOrderStatusForm::acRefreshExecute()
{
    if (SupplierID() < 1)
        throw EError("Изберете доставчик.");
    FetchDeliveryNotes();
    List();
}

void TWSOrderStatusForm::acAutoDeliveryExecute()
{
    const QStringList Lines = ReadDeliveryLines(FOrders.Current()["ID"].toInt());
    if (Lines.isEmpty())
        return;
    const QString InvoiceNo = FOrders.Current()["SUPPLIER_DOC_NO"].toString().trimmed();
    const QString SafeNo = SafeFileName(InvoiceNo);
    const QString Name = (SafeNo.isEmpty() ? "1" : SafeNo) +
                         (FOrders.Current()["DELIVERY_TYPE_ID"].toInt() == StoreID(dkNZOK) ? ".K$$" : ".S$$");
    const QString Path = QDir(SupplierOrdersFolder(SupplierID())).filePath(Name);
    WriteFile(Path, [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines.join("\r\n") + "\r\n")); });
    auto File = DescribeDeliveryFile(Path);
    if (!File)
        throw EError(InvalidDeliveryFile);
    File->InvoiceNo = InvoiceNo;
    File->InvoiceDate = FOrders.Current()["SUPPLIER_DOC_DATE"].toDate();
    if (ImportDeliveryFile(*File, SupplierID()))
        acRefreshExecute();
}
