#include "Src/stock/old-protocols/OldProtocolForms.h"

#include "Platform/settings/Settings.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/labels/BarcodePrinter.h"
#include "Src/nomenclatures/labels/DearerLots.h"
#include "Src/reports/NamedReports.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"
#include "Src/stock/old-protocols/ProtocolInfo.h"
#include "Src/stock/Stock.h"


namespace {

constexpr int InventoryType = 2, ServiceType = 9;

void PrintNewPriceLabels(int ProtocolID, const QString& Columns, const QString& Condition, bool OfArticles)
{
    const auto Lots = OpenQuery(
        QString(
            R"(SELECT A.ID, D.DEL_TYPE_ID, A.CYR_NAME NAME, I.NEW_SALE_PRICE PRICE, L.QUANTITY / M.FACTOR CNT, %1
               FROM SALE_PRICE_COR_ITEM I
               JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
               JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
               JOIN PARCEL P ON P.ID = L.PARCEL_ID
               JOIN ARTICLE A ON A.ID = L.ARTICLEID
               JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
               LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
               WHERE I.SALE_PRICE_COR_ID = :ID AND P.IS_BLOCKED = 'F' AND L.IS_NOT_FOR_SALE IS DISTINCT FROM 'T'
                 AND %2
               ORDER BY I.ID)")
            .arg(Columns, Condition),
        {{"ID", ProtocolID}});
    TBarcodePrinter Printer;
    Printer.LoadFromDataSet(*Lots);
    if (Printer.Count() == 0) {
        ShowWarning("Няма стоки, за които да е отбелязан печат на баркод!");
        return;
    }
    Printer.Print();
    TDearerLots Dearer;
    for (Lots->First(); OfArticles && !Lots->IsEof(); Lots->Next())
        if (KindOfStore((*Lots)["DEL_TYPE_ID"].AsInteger()) != dkNZOK)
            Dearer.Compare((*Lots)["ID"].AsInteger(), (*Lots)["PRICE"].AsCurrency());
    Dearer.Tell();
}

} // namespace

void TOldProtocolsForm::List(const QString& Sql, const TParams& Params, TLayoutRow Buttons)
{
    FProtocols = CreateQuery(Sql + " ORDER BY DOCUMENT_NO", Params);
    FProtocols->KeyFields = "ID";
    dgrProtocols->SetDataSet(FProtocols.get());
    dgrProtocols->setTabKeyNavigation(false);
    dgrProtocols->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrProtocols->addAction(acPrintProtocol);
    ServeGrid(dgrProtocols);
    acPrint->setShortcut({});

    Buttons.insert(Buttons.begin(), acPrintProtocol);
    for (const TLayoutCell& Button : Buttons)
        Button.Action()->OnUpdate = [this, Action = Button.Action()] {
            Action->setEnabled(!FProtocols->IsEmpty());
        };
    Buttons.push_back(acClose);
    Lay({{dgrProtocols}, Buttons});
    FitToColumns();
    FormStore.RestorePlacement();
    FProtocols->Open();
}

TInvOldProtocolForm::TInvOldProtocolForm() : TOldProtocolsForm("Стар инвентаризационен протокол")
{
    List("SELECT ID, DOCUMENT_NO, DOCUMENT_DATE, REMARK FROM INV_COR WHERE DOCUMENT_TYPE_ID IN (2, :ALSO)",
         {{"ALSO", InventoryType}}, {});
}

void TInvOldProtocolForm::acServiceProtocolsExecute()
{
    FProtocols->SetParam("ALSO", FProtocols->Param("ALSO") == ServiceType ? InventoryType : ServiceType);
    FProtocols->Refresh();
}

void TInvOldProtocolForm::acPrintProtocolExecute()
{
    TInvOldProtocolInfo Protocol(CurrentID());
    if (!InventoryHasFullInfo(Protocol.ID) || TInvOldProtTypeSelectForm(this).Execute(Protocol.IsFull))
        PrintNamedDocument("Инвентаризационен протокол", Protocol);
}

TSalePriceCorrectionOldProtocolForm::TSalePriceCorrectionOldProtocolForm()
    : TOldProtocolsForm("Протоколи за промяна на продажни цени")
{
    List("SELECT ID, DOCUMENT_NO, DOCUMENT_DATE, REMARK FROM SALE_PRICE_COR", {}, {acBarcodes});
}

void TSalePriceCorrectionOldProtocolForm::acPrintProtocolExecute()
{
    TSalePriceProtocolInfo Protocol(CurrentID());
    PrintNamedDocument("Протокол за промяна на продажни цени", Protocol);
}

void TSalePriceCorrectionOldProtocolForm::acBarcodesExecute()
{
    if (!AppOptions->AllowDIBC())
        return acArticleLabelsExecute();
    OfferAtButton(*acBarcodes, {acArticleLabels, acLotLabels});
}

void TSalePriceCorrectionOldProtocolForm::acArticleLabelsExecute()
{
    PrintNewPriceLabels(CurrentID(), "A.BARCODE1, A.BARCODE2, N.NZOK_CODE, N.REINBURSEMENT",
                        "A.PRINT_BARCODE = 'T'", true);
}

void TSalePriceCorrectionOldProtocolForm::acLotLabelsExecute()
{
    PrintNewPriceLabels(CurrentID(), "'$' || L.ID BARCODE1, CAST(NULL AS VARCHAR(20)) BARCODE2", "TRUE",
                        false);
}

TInvOldProtTypeSelectForm::TInvOldProtTypeSelectForm(QWidget* Owner)
    : TTVNForm("Избор на тип на прокола", Owner)
{
    Lay({{Group("Тип на протокола", {{rbStandard}, {rbFull}})}, {acConfirm, acCancel}});
    rbStandard->setChecked(true);
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("InvProtType", int(rbFull->isChecked())); };
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        QRadioButton* Chosen = R.Read("InvProtType", 0) == 0 ? rbStandard : rbFull;
        Chosen->setChecked(true);
        Chosen->setFocus();
    };
}

bool TInvOldProtTypeSelectForm::Execute(bool& IsFull)
{
    if (ShowModal() != mrOk)
        return false;
    IsFull = rbFull->isChecked();
    return true;
}

TForm* NewOldInventoriesForm()
{
    return new TInvOldProtocolForm;
}

TForm* NewOldSalePriceProtocolsForm()
{
    return new TSalePriceCorrectionOldProtocolForm;
}
