#include "Src/orders/sent/InternetOrdersForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/settings/Settings.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/nomenclatures/lookups/MasterData.h"

#include <QRadioButton>
#include <QVBoxLayout>

TAutomaticOrdersSelectForm::TAutomaticOrdersSelectForm() : TTVNForm("Заявки през Интернет")
{
    rgAutoOrdersAction->setTitle(" Параметри ");
    rgAutoOrdersAction->setLayout(new QVBoxLayout);
    chkAutoDenial->setText("Автоматична проверка за откази");
    chkAutoDenial->setChecked(true);
    cbSupplier->addItem(GetSupplierName(GetDistributorSupplierID()), 0);
    for (const auto Services =
             OpenQuery(R"(SELECT S.ID, S.NAME || IIF(S.STICKER = 'LA', ' (WS)', '') NAME, S.STICKER
                          FROM WS_ORDER_SETTINGS W
                          JOIN SUPPLIER S ON S.ID = W.SUPPLIER_ID
                          WHERE W.IS_ACTIVE_FOR_ORDERS = 'T'
                          ORDER BY S.NAME DESC)");
         !Services->IsEof(); Services->Next()) {
        cbSupplier->addItem((*Services)["NAME"].AsString(), (*Services)["ID"].AsInteger());
        cbSupplier->setItemData(cbSupplier->count() - 1, (*Services)["STICKER"].AsString(), Qt::UserRole + 1);
    }
    Lay({{"Доставчик :", cbSupplier}, {rgAutoOrdersAction}, {chkAutoDenial}, {acOk, acCancel}});
    connect(cbSupplier, &QComboBox::currentIndexChanged, this, &TAutomaticOrdersSelectForm::OfferActions);
    OfferActions();
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        chkAutoDenial->setChecked(R.Read("chkAutoDenial", true));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("chkAutoDenial", chkAutoDenial->isChecked());
    };
    FormStore.StoredProps = sfpLeft | sfpTop;
    FormStore.RestorePlacement();
    cbSupplier->setFocus();
}

void TAutomaticOrdersSelectForm::OfferActions()
{
    const bool IsDistributor = cbSupplier->currentIndex() == 0;
    const bool HasNoOldOrders = cbSupplier->currentData(Qt::UserRole + 1) == "SA";
    const QStringList Actions =
        IsDistributor    ? QStringList{"Заявка", "Проверка на стара заявка / отказ", "Проверка на рабат",
                                    "Проверка за процент на интернет поръчки"}
        : HasNoOldOrders ? QStringList{"Заявка"}
                         : QStringList{"Заявка", "Проверка на стара заявка"};
    for (QAbstractButton* Old : FActions.buttons())
        delete Old;
    QWidget* Before = cbSupplier;
    for (int At = 0; At < Actions.size(); ++At) {
        auto* Button = new QRadioButton(Actions[At]);
        FActions.addButton(Button, At);
        Button->setChecked(At == 0);
        rgAutoOrdersAction->layout()->addWidget(Button);
        setTabOrder(Before, Button);
        Before = Button;
    }
    chkAutoDenial->setEnabled(IsDistributor);
    setTabOrder(Before, chkAutoDenial);
}

// Enter goes on with the supplier and the task that are proposed.
bool TAutomaticOrdersSelectForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || (focusWidget() && ActionOf(*focusWidget())))
        return false;
    acOk->Execute();
    return true;
}

void TAutomaticOrdersSelectForm::acImportXMLFileExecute()
{
    FImports = true;
    CloseWith(mrOk);
}

TInternetOrderChoice TAutomaticOrdersSelectForm::Choice() const
{
    return {.What = FImports ? ioImportFile : static_cast<EInternetOrders>(FActions.checkedId()),
            .SupplierID = cbSupplier->currentData().toInt(),
            .ChecksRefusals = chkAutoDenial->isChecked()};
}
