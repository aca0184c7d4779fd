#include "Src/stock/consignment/ConsignReversionForms.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Src/stock/consignment/ConsignReversion.h"
#include "Src/stock/Stock.h"

#include <QRegularExpressionValidator>
#include <QScopeGuard>

TConsignReversionParamDialogForm::TConsignReversionParamDialogForm() : TTVNForm("Връщане от консигнация")
{
    edDelivery->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]{0,10}"), this));
    edDelivery->setToolTip("Въведете номерът на документа или номерът на фактурата на продажбата");
    edDelivery->OnValueChanged = [this](const QVariant&, const QVariant&) { FindDelivery(); };
    edRemark->setMaxLength(200);
    edRemark->setToolTip("Забележка към кредитното известие");
    Lay({
        {"Номер:", new QLabel(QString::number(NextInvCorNo(TConsignReversion::DocumentTypeID)))},
        {"Дата:", new QLabel(FormatDateTime("dd.mm.yyyy", N18Date()))},
        {"Доставка:", edDelivery, acSelectDelivery},
        {"Забележка:", edRemark},
        {acConfirm, acCancel},
    });
}

bool TConsignReversionParamDialogForm::Execute(TConsignReversion& Return)
{
    if (ShowModal() != mrOk)
        return false;
    Return.Remark = edRemark->text().trimmed();
    Return.LoadFromDelivery(FDeliveryID);
    return true;
}

void TConsignReversionParamDialogForm::FindDelivery()
{
    if (edDelivery->text() == std::exchange(FFoundBy, edDelivery->text()))
        return;
    FDeliveryID = -1;
    if (FFoundBy.isEmpty())
        return;
    const qint64 No = FFoundBy.toLongLong();
    const QVariant ID = GetQueryValue(R"(SELECT FIRST 1 ID
                                         FROM DELIVERY
                                         WHERE DEL_TYPE_ID = 3
                                           AND (DOCUMENT_NO = CAST(:NO AS BIGINT)
                                                OR TRIM(LEADING '0' FROM INVOICE_NO) = :DIGITS)
                                         ORDER BY ID)",
                                      {{"NO", No}, {"DIGITS", QString::number(No)}});
    if (ID.isNull()) {
        FFoundBy.clear();
        edDelivery->clear();
        throw EError(
            Format("Не е намерена доставка с номер на документ %u или номер на фактура %10.10u", {No, No}));
    }
    FDeliveryID = ID.toInt();
}

void TConsignReversionParamDialogForm::acSelectDeliveryExecute()
{
    const TPickedRow Delivery =
        ExecuteDocumentLookup({.Caption = "Вземания на консигнация",
                               .Key = "ConsignDeliverySelect",
                               .Sql = R"(SELECT D.ID, D.DOCUMENT_NO, D.DEL_DATE, D.INVOICE_NO,
                                                IIF(D.INVOICE_NO IS NULL, NULL, D.INVOICE_DATE) INVOICE_DATE, S.NAME
                                         FROM DELIVERY D
                                         JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                                         WHERE D.DEL_TYPE_ID = 3
                                         ORDER BY D.DOCUMENT_NO DESC)",
                               .Columns = {{"DOCUMENT_NO", "Номер", 9},
                                           {"DEL_DATE", "Дата", 18},
                                           {"NAME", "Доставчик", 32},
                                           {"INVOICE_NO", "Фактура|номер", 12},
                                           {"INVOICE_DATE", "Фактура|дата", 11}},
                               .Current = FDeliveryID},
                              this);
    if (!Delivery)
        return;
    FDeliveryID = Delivery["ID"].toInt();
    FFoundBy = Delivery["DOCUMENT_NO"].toString();
    edDelivery->setText(FFoundBy);
}

void TConsignReversionParamDialogForm::acConfirmExecute()
{
    FindDelivery();
    if (FDeliveryID < 0) {
        edDelivery->setFocus();
        throw EError("Не е избрана доставка.");
    }
    CloseWith(mrOk);
}

TConsignReversionEditForm::TConsignReversionEditForm(TConsignReversion& Return)
    : TTVNForm("Връщане от консигнация"), FReturn(Return)
{
    dgrItems->Change("DELTA_QUANTITY_STRING", Coloured(QToolTip::palette().color(QPalette::ToolTipBase)));
    dgrItems->setTabKeyNavigation(false);
    ShowObjects(*dgrItems, Return.Lines);
    DownOnEnter(*dgrItems);
    acCancelWholeInvoice->setToolTip("Анулирай цялата фактура и върни количествата в склада");
    acScreen->setVisible(!Return.IsNew());
    acScreen->OnUpdate = [this] { acScreen->setEnabled(!FReturn.IsNew() && !FReturn.IsModified()); };
    FormStore.Keep({dgrItems});
    Lay({{dgrItems}, {acCancelWholeInvoice, acScreen, acFinish, acCancel}});
    resize(QSize(64, 28) * fontMetrics().height());
}

void TConsignReversionEditForm::DoAfterShow()
{
    dgrItems->setFocus();
    dgrItems->SetCurrentField("DELTA_QUANTITY_STRING");
}

bool TConsignReversionEditForm::CloseQuery(int& Result)
{
    if (Result != mrOk)
        dgrItems->DataSet()->CheckBrowse(); // takes over what was typed last
    return Result == mrOk || !FReturn.IsModified() ||
           ConfirmWithCare("Въведените количества не са записани и ще се загубят.\r\n"
                           "Да се затвори ли връщането без тях?");
}

void TConsignReversionEditForm::acCancelWholeInvoiceExecute()
{
    dgrItems->DataSet()->CheckBrowse();
    FReturn.ReturnAll();
    FReturn.Lines.Refresh();
}

void TConsignReversionEditForm::acScreenExecute()
{
    FReturn.Print();
}

void TConsignReversionEditForm::acFinishExecute()
{
    dgrItems->DataSet()->CheckBrowse();
    const auto ShowStock = qScopeGuard([this] { FReturn.Lines.Refresh(); });
    FReturn.Save();
    CloseWith(mrOk);
}

void ReturnConsignmentGoods()
{
    const auto Chosen = SelectDocumentNo({
        .Caption = "Връщане от консигнация",
        .Key = "ConsignReversionSelect",
        .Sql = R"(SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, S.NAME, C.REMARK
                  FROM INV_COR C
                  LEFT JOIN DELIVERY D ON D.ID = C.DELIVERY_ID
                  LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                  WHERE C.DOCUMENT_TYPE_ID = 5
                  ORDER BY C.DOCUMENT_NO)",
        .Columns = {{"DOCUMENT_NO", "Номер", 9},
                    {"DOCUMENT_DATE", "Дата", 18},
                    {"NAME", "Доставчик", 30},
                    {"REMARK", "Забележка", 30}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return;
    TConsignReversion Return;
    if (!Chosen->IsNew)
        Return.Load(Chosen->No);
    else if (!TConsignReversionParamDialogForm().Execute(Return))
        return;
    TConsignReversionEditForm(Return).ShowModal();
    if (Chosen->IsNew && !Return.IsNew())
        Return.Print();
}
