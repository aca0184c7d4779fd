#include "Src/deliveries/corrections/DeliveryCorrectionEdit.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Platform/grid/GridCell.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/corrections/DeliveryCorrectionParamsDlg.h"
#include "Src/deliveries/editor/DeliveryLines.h"
#include "Src/deliveries/Printouts.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <QScreen>
#include <QToolTip>

TDeliveryCorrectionEdit::TDeliveryCorrectionEdit(TDeliveryCorrectionInvoice& Correction, QWidget* Owner)
    : TGridForm(Format("Корекционна фактура към доставка No: %d - %s",
                       {GetQueryValue("SELECT DOCUMENT_NO FROM DELIVERY WHERE ID = :ID",
                                      {{"ID", Correction.DELIVERY_ID()}})
                            .toInt(),
                        Correction.Kind() == dkNZOK ? "НЗОК" : "Свободна"}),
                Owner),
      FCorrection(Correction),
      FIsStored(!Correction.IsNew())
{
    Lay({
        {"Номер:", lblDocumentNo},
        {"Дата:", lblDate},
        {"Количество със знак минус връща стока на доставчика. Цена със знак минус намалява покупната."},
        {dgrDeliveryItems},
        {acSetToZero, acSetToZeroQuantity, acOK, acCancel},
    });
    lblDocumentNo->setText(QString::number(Correction.DOCUMENT_NO()));
    lblDate->setText(FormatDateTime("dd.mm.yyyy", Correction.DOCUMENT_DATE()));
    for (const char* Price : {"BUY_PRICE", "DELTA_PRICE", "TOTAL_DELTA_PRICE"})
        dgrDeliveryItems->Change(Price, BuyPriceMask());
    for (const char* Typed : {"CORRECTED_QUANTITY_VISUAL", "DELTA_PRICE"})
        dgrDeliveryItems->Change(Typed, Coloured(QToolTip::palette().color(QPalette::ToolTipBase)));
    dgrDeliveryItems->OnCell = [](TGridCell& Cell) {
        if (Cell.Is("CORRECTED_QUANTITY_VISUAL") && Cell["QUANTITY_LEFT"] != Cell["CORRECTED_QUANTITY"])
            Cell.Background = QColor(210, 255, 210);
    };

    Correction.LoadLots();
    dgrDeliveryItems->SetDataSet(&FView);
    FView.Open(Correction.Lots);
    FView.BeforePost = [this] {
        FHasChanges = true;
        const QString Faults = CurrentObject(FCorrection.Lots, FView)->Settle(FCorrection.Kind());
        FIsTaken = Faults.isEmpty();
        if (!FIsTaken)
            ShowError(Faults);
    };
    ServeGrid(dgrDeliveryItems);
    DownOnEnter(*dgrDeliveryItems, [this] { return std::exchange(FIsTaken, true); });
    FitToColumns();
    resize(qMin(screen()->availableSize().width() - 8, fontMetrics().height() * 80),
           height()); // the names need room
    AddShortcutsAction(*this);
    dgrDeliveryItems->SetCurrentField("CORRECTED_QUANTITY_VISUAL");
    dgrDeliveryItems->setFocus();
}

bool TDeliveryCorrectionEdit::Execute()
{
    if (!FCorrection.MayCorrectPrices()) {
        ShowWarning("Вече съществува стойностна корекция към конкретната складова разписка!\r\n"
                    "Можете да отразите само количествена!");
        dgrDeliveryItems->Change("DELTA_PRICE", Editable(false), Coloured({}));
        acSetToZero->SetSuspended(true);
    }
    ShowModal();
    return FIsStored;
}

bool TDeliveryCorrectionEdit::CloseQuery(int& Result)
{
    if (Result != mrOk)
        FView.CheckBrowse(); // takes over what was typed last
    return Result == mrOk || !FHasChanges ||
           ConfirmWithCare("Въведените количества и цени не са записани и ще се загубят.\r\n"
                           "Да се затвори ли корекцията без тях?");
}

void TDeliveryCorrectionEdit::ChangeAllRows(const QString& Question,
                                            const std::function<bool(TCorrectedLot&)>& Type)
{
    FView.CheckBrowse();
    if (!Confirm(Question + "\r\nСигурни ли сте, че желаете операцията да бъде извършена?"))
        return;
    FHasChanges = true;
    QStringList Faults;
    for (TCorrectedLot& Lot : FCorrection.Lots)
        if (const QString Fault = Type(Lot) ? Lot.Settle(FCorrection.Kind()) : QString(); !Fault.isEmpty())
            Faults += Lot.ARTICLE_NAME + ": " + Fault;
    RefreshInPlace(FView);
    if (!Faults.isEmpty())
        ShowError(Faults.join("\r\n"));
}

void TDeliveryCorrectionEdit::acSetToZeroExecute()
{
    ChangeAllRows("Анулирането на стойност на складовата разписка означава, че на всички позиции ще бъде \r\n"
                  "указана анулираща кредитна стойност.",
                  [](TCorrectedLot& Lot) {
                      if (!Lot.CorrectsQuantity())
                          Lot.TypedDeltaPrice = -Lot.BUY_PRICE;
                      return !Lot.CorrectsQuantity();
                  });
}

void TDeliveryCorrectionEdit::acSetToZeroQuantityExecute()
{
    ChangeAllRows(
        "Анулирането на количеството на складовата разписка означава, че на всички позиции ще бъде \r\n"
        "указано анулиращо кредитно количество.",
        [](TCorrectedLot& Lot) {
            if (!Lot.CorrectsPrice())
                Lot.TypedQuantity = Lot.Text(Lot.OLD_CORRECTED_QUANTITY - Lot.QUANTITY_LEFT);
            return !Lot.CorrectsPrice();
        });
}

void TDeliveryCorrectionEdit::acOKExecute()
{
    // Takes over what was typed last. When that is refused, the user shall see the row before he confirms it.
    FIsTaken = true;
    FView.CheckBrowse();
    if (!FIsTaken)
        return;
    if (FCorrection.Lots.CorrectQuantities() && FCorrection.Lots.CorrectPrices())
        throw EError("В един документ не можете да коригирате едновременно количество и цена!\r\n"
                     "Нулирайте едното и го въведете с втори документ.");
    try {
        FIsStored = FCorrection.Save();
    } catch (const EWrongDay& Wrong) {
        ShowError(Wrong.Message());
        if (TDeliveryCorrectionInvoiceParamsDlgForm(FCorrection).ShowModal() != mrOk)
            return;
        lblDate->setText(FormatDateTime("dd.mm.yyyy", FCorrection.DOCUMENT_DATE()));
        FIsStored = FCorrection.Save();
    }
    CloseWith(mrOk);
}

void CorrectDelivery(TDeliveryKind Kind)
{
    TDeliveryCorrectionInvoice Correction(Kind);
    const auto Chosen = SelectDocumentNo({
        .Caption = Kind == dkNZOK ? "Корекционна складова разписка НЗОК" : "Корекционна складова разписка",
        .Key = "DeliveryCorrectionSelect",
        .Sql = R"(SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, D.DOCUMENT_NO DELIVERY_NO,
                         D.INVOICE_NO DELIVERY_INVOICE_NO, S.NAME, C.INVOICE_NO
                  FROM INV_COR C
                  LEFT JOIN DELIVERY D ON D.ID = C.DELIVERY_ID
                  LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                  WHERE C.DOCUMENT_TYPE_ID = :TYPE
                  ORDER BY C.DOCUMENT_NO DESC)",
        .Params = {{"TYPE", Correction.DOCUMENT_TYPE_ID()}},
        .Columns = {{"DOCUMENT_NO", "Номер", 8, SortedBy("C.DOCUMENT_NO")},
                    {"DOCUMENT_DATE", "Дата", 11, "dd.mm.yyyy"},
                    {"DELIVERY_NO", "Доставка", 9},
                    {"DELIVERY_INVOICE_NO", "Към фактура", 12},
                    {"NAME", "Доставчик", 34},
                    {"INVOICE_NO", "Фактура", 12, SortedBy("C.INVOICE_NO")}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return;
    Correction.LoadByDocumentNo(Chosen->No);
    if (TDeliveryCorrectionInvoiceParamsDlgForm(Correction).ShowModal() != mrOk)
        return;
    Correction.SaveHeader();
    if (!TDeliveryCorrectionEdit(Correction).Execute())
        return;
    TDeliveryCorrectionPrintout Printout;
    Printout.ID = Correction.ID();
    Printout.InvoiceNo = Correction.INVOICE_NO();
    Printout.InvoiceDate = Correction.INVOICE_DATE();
    Printout.Remark = Correction.REMARK();
    PreviewReport("Корекционна складова разписка", &Printout);
}
