#include "Src/stock/inactive/AutoGenDischargesSelectForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/lists/MarkedRows.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"
#include "Src/stock/inactive/TransferArticleCodesForm.h"
#include "Src/stock/Stock.h"

#include <QLabel>

TAutoGenDischargesSelectForm::TAutoGenDischargesSelectForm(QWidget* Owner)
    : TGridForm("Неактивни стоки", Owner),
      FRows({{"IS_MARKED", TFieldType::String, 1},
             {"ARTICLE_ID", TFieldType::Integer},
             {"CYR_NAME", TFieldType::String},
             {"NAME", TFieldType::String},
             {"NZOK_CODE", TFieldType::String},
             {"QNT_FREE", TFieldType::Integer},
             {"QNT_NZOK", TFieldType::Integer},
             {"MEASURE_NAME", TFieldType::String}})
{
    cbxDeliveryType->AddKeyItem("Всички", scAll);
    cbxDeliveryType->AddKeyItem("Свободна продажба", scFreeSale);
    cbxDeliveryType->AddKeyItem("Здравна каса", scNZOK);
    FRows.Open();
    dgrArticlesForDischarge->SetDataSet(&FRows);
    ServeGrid(dgrArticlesForDischarge);
    EnableWhen({acDischarge, acTransfer},
               [this] { return FRows.Find({FRows.FieldIndex("IS_MARKED")}, {"T"}, TDataSet::Exact) >= 0; });
    Lay({{Toolbar({acMarkAll, acUnmarkAll, nullptr, acFilter, acExport})},
         {new QLabel("Склад :"), cbxDeliveryType},
         {dgrArticlesForDischarge},
         {acDischarge, acTransfer, acClose}});
    FitToColumns();
    FormStore.Keep({cbxDeliveryType});
    FormStore.RestorePlacement();
    Load();
    connect(cbxDeliveryType, &QComboBox::currentIndexChanged, this, [this] { Guarded([this] { Load(); }); });
    dgrArticlesForDischarge->SetCurrentField("CYR_NAME");
    dgrArticlesForDischarge->setFocus();
}

void TAutoGenDischargesSelectForm::Load()
{
    const auto Inactive = OpenQuery(R"(SELECT 'F' IS_MARKED, SP.*
                                       FROM SP_SPR_ALL_INACTIVE SP
                                       WHERE SP.NZOK_CODE IS NOT NULL OR :ONLY_NZOK = 'F'
                                       ORDER BY SP.CYR_NAME)",
                                    {{"ONLY_NZOK", cbxDeliveryType->KeyValue() == scNZOK}});
    const THeldStill Still(FRows);
    FRows.Cancel();
    FRows.Clear();
    FRows.CopyFrom(*Inactive);
    FRows.First();
}

void TAutoGenDischargesSelectForm::Mark(bool Is)
{
    FRows.Edit();
    FRows["IS_MARKED"] = Is ? "T" : "F";
    FRows.Post();
}

void TAutoGenDischargesSelectForm::MarkAll(bool Is)
{
    FRows.ChangeShown([=, this] { Mark(Is); });
}

bool TAutoGenDischargesSelectForm::KeyPreview(QKeyEvent& Key)
{
    if (TGridForm::KeyPreview(Key))
        return true;
    if (!IsPlainEnter(Key) || !dgrArticlesForDischarge->hasFocus() || FRows.IsEmpty())
        return false;
    Mark(!FRows["IS_MARKED"].AsBoolean());
    return true;
}

QList<TArticleSuccession> TAutoGenDischargesSelectForm::Marked() const
{
    QList<TArticleSuccession> Articles;
    for (const auto& Row : FRows.Rows())
        if (Row["IS_MARKED"] == "T")
            Articles.append(TArticleSuccession{
                {Row["ARTICLE_ID"].toInt(), Row["CYR_NAME"].toString(), Row["NZOK_CODE"].toString()}});
    return Articles;
}

void TAutoGenDischargesSelectForm::acDischargeExecute()
{
    if (!ConfirmWithCare(
            "Наличностите на избраните стоки ще бъдат изписани с протоколи.\r\nЖелаете ли да продължите?" +
            TellOfMarked(FRows, "CYR_NAME")))
        return;
    QList<int> IDs;
    for (const TArticleSuccession& Article : Marked())
        IDs += Article.Source.ID;
    QString Report;
    for (const TStoreChoice Store : {scFreeSale, scNZOK})
        if (const int Chosen = cbxDeliveryType->KeyValue(); Chosen == scAll || Chosen == Store)
            Report +=
                GenerateZeroingIssueProtocols(IDs, Store == scNZOK, "Автом. изписване на неактивни стоки.");
    if (Report.isEmpty())
        ShowWarning("Няма генерирани протоколи!");
    else
        ShowInfo("Генерирани документи:\r\n" + Report);
    Load();
    dgrArticlesForDischarge->setFocus();
}

void TAutoGenDischargesSelectForm::acTransferExecute()
{
    QList<TArticleSuccession> Pairs = Marked();
    if (TTransferArticleCodesForm(Pairs, this).ShowModal() != mrOk)
        return;
    TNZOKUpdateProcessForm Process("Информация за процеса по прехвърляне", this);
    Process.Run([&] {
        for (const TArticleSuccession& Pair : Pairs) {
            Process.AddLine(Format("Прехвърляне: %s -> %s", {Pair.Source.Name, Pair.Destination.Name}));
            try {
                Process.AddLine(Pair.Transfer());
            } catch (const EError& Failure) {
                Process.AddError("Грешка: " + Failure.Message());
            }
        }
    });
    Load();
    dgrArticlesForDischarge->setFocus();
}

void ShowInactiveArticles()
{
    TAutoGenDischargesSelectForm().ShowModal();
}
