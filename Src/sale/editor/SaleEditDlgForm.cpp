#include "Src/sale/editor/SaleEditDlgForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Platform/values/Format.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/sale/editor/FreeSaleCustomer.h"

static TPersonRules RetailCustomer(TCustomer& Customer)
{
    return FreeSaleCustomer(Customer, AppOptions->AdvancedOptions()->UseNewTypeSearchCustomerDirectSale()
                                          ? EUnknownName::LookUp
                                          : EUnknownName::NewCustomer);
}

TSaleEditDlgForm::TSaleEditDlgForm(QWidget* Owner)
    : TSaleEditorForm({.Kind = ESaleKind::Retail,
                       .Caption = "Директна продажба",
                       .RecoveryFileName = RetailRecoveryFileName,
                       .Customer = RetailCustomer,
                       .CustomerBrings = TreatVeteranAsCustomer,
                       .IsFreeDateChange = [](QDate From, QDate To) { return To >= From; }},
                      Owner)
{
    setObjectName("SaleEditDlgForm");
}

void TSaleEditDlgForm::Opened()
{
    if (FTransferInfo && !ApplyDocumentTransfer())
        CloseWith(mrCancel);
}

bool TSaleEditDlgForm::ApplyDocumentTransfer()
{
    if (FTransferInfo->CustomerID > 0)
        SetCustomer(FTransferInfo->CustomerID);
    QStringList Warnings;
    for (const TDocumentToSaleTransferItemInfo& Entry : FTransferInfo->Items)
        if (const QString Why = FSale.AddItemFromTransfer(Entry); !Why.isEmpty())
            Warnings << Format("Стока %d ", {Entry.ArticleID}) + Why;
    Refresh();
    ShowLines("Предупреждения при генериране", Warnings);
    return Warnings.isEmpty();
}
