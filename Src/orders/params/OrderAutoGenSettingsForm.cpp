#include "Src/orders/params/OrderAutoGenSettingsForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

static constexpr int WasChecked = Qt::UserRole + 1;

TOrderAutoGenSettingsForm::TOrderAutoGenSettingsForm(QWidget* Owner)
    : TTVNForm("Настройки към критерии за поръчано количество", Owner)
{
    GeneralOptions->Load();
    const auto Types = OpenQuery(R"(SELECT S.ID, S.IS_ACTIVE, T.NAME
                                    FROM DELIVERY_ORDER_INV_SETTINGS S
                                    LEFT JOIN N_INV_COR_TYPE T ON T.ID = S.DOCUMENT_TYPE_ID
                                    ORDER BY S.ID)");
    for (; !Types->IsEof(); Types->Next()) {
        auto* Item = new QListWidgetItem((*Types)["NAME"].AsString(), clbInvProtocolTypes);
        Item->setData(Qt::UserRole, (*Types)["ID"].Value());
        Item->setCheckState(IsTrue((*Types)["IS_ACTIVE"].AsString()) ? Qt::Checked : Qt::Unchecked);
        Item->setData(WasChecked, Item->checkState());
    }
    cbxUseVeteranArticles->setChecked(AppOptions->UseVetArtsOrderAutoGen());
    cbxUseAutoTransferQuantitiesInOrders->setChecked(GeneralOptions->UseAutoTransferQuantitiesInOrders());
    Lay({{"Типове протоколи, участващи в генерирането на заявка :"},
         {clbInvProtocolTypes},
         {cbxUseVeteranArticles},
         {cbxUseAutoTransferQuantitiesInOrders},
         {acOk, acCancel}});
}

void TOrderAutoGenSettingsForm::acOkExecute()
{
    ChangeDatabase({lkSettings, lkOrders}, [&] {
        for (int Row = 0; Row < clbInvProtocolTypes->count(); ++Row) {
            const QListWidgetItem& Type = *clbInvProtocolTypes->item(Row);
            if (Type.checkState() == Type.data(WasChecked).toInt()) // the user hasn't changed it
                continue;
            ExecSQL("UPDATE DELIVERY_ORDER_INV_SETTINGS SET IS_ACTIVE = :COUNTS WHERE ID = :ID",
                    {{"COUNTS", Type.checkState() == Qt::Checked}, {"ID", Type.data(Qt::UserRole)}});
        }
        GeneralOptions->SetUseAutoTransferQuantitiesInOrders(
            cbxUseAutoTransferQuantitiesInOrders->isChecked());
        GeneralOptions->Save();
    });
    AppOptions->SetUseVetArtsOrderAutoGen(cbxUseVeteranArticles->isChecked());
    AppOptions->SaveWithBackup();
    CloseWith(mrOk);
}
