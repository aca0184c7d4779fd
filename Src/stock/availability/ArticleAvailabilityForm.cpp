#include "Src/stock/availability/ArticleAvailabilityForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Library/messages/WaitForm.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/settings/Settings.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/Today.h"
#include "Src/stock/Stock.h"

TArticleAvailabilityForm::TArticleAvailabilityForm(QWidget* Owner)
    : TGridForm("Наличности, цени и движение на стоки", Owner), FStock(CreateQuery(StockListSql(false)))
{
    for (TDVCombo* Stores : {cbDeliveryType, cbCardStore})
        for (const char* Name : {"Всички", "Своб. продажба", "НЗОК", "Консигнация"})
            Stores->AddKeyItem(Name, Stores->count());
    dtpFrom->setDate(N18Date().addDays(1 - N18Date().day()));
    ShowToday({dtpTo});

    FStock->KeyFields = "LOT_ID";
    dgrAvailability->SetDataSet(FStock.get());
    dgrAvailability->Filter().IsKept = true;
    ServeGrid(dgrAvailability);
    ShowObjects(*dgrCard, FCard.Lines);
    dgrCard->Change("IN_QUANTITY_VIS", FooterBy([this] { return FCard.QuantityText(FCard.In.Quantity); }));
    dgrCard->Change("OUT_QUANTITY_VIS", FooterBy([this] { return FCard.QuantityText(FCard.Out.Quantity); }));

    connect(&dgrAvailability->Filter(), &TGridFilter::Applied, this, [this] { ShowFilters(); });
    connect(lblFilters, &QLabel::linkActivated, this,
            [this] { Guarded([this] { dgrAvailability->Filter().Clear(); }); });
    acChainAvailability->setVisible(MayAskTheChain());
    EnableWhen({acChoose, acArticleInfo}, [this] { return FStock->IsOpen() && !FStock->IsEmpty(); });
    EnableWhen({acRefreshCard, acExportCard, acChainAvailability}, [this] { return FArticleID > 0; });

    LayOut();
    FormStore.Keep({dgrCard, Splitter, cbxIsDetailedReport, cbxUsePackQuantities});
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("cbDeliveryType", cbDeliveryType->KeyValue());
    };
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        cbDeliveryType->SetKeyValue(R.Read("cbDeliveryType", 0));
    };
    FormStore.RestorePlacement();
    dgrAvailability->SetCurrentField("ARTICLE_CYR_NAME");
    LoadStock();
    ShowFilters();
    ShowCard();

    const auto Reload = [this] { Guarded([this] { LoadStock(); }); };
    connect(cbDeliveryType, &QComboBox::currentIndexChanged, this, Reload);
    connect(cbxIsDetailedReport, &QCheckBox::toggled, this, Reload);
    connect(cbCardStore, &QComboBox::currentIndexChanged, this, [this] { Guarded([this] { LoadCard(); }); });
    connect(cbxUsePackQuantities, &QCheckBox::toggled, this, [this] { ShowCard(); });
}

void TArticleAvailabilityForm::LayOut()
{
    QFont Bold = font();
    Bold.setBold(true);
    for (QLabel* Label : {lblArticle, lblBalances})
        Label->setFont(Bold);
    for (QLabel* Label : {lblArticle, lblFilters})
        Label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    lblFilters->setTextFormat(Qt::RichText);
    lblFilters->setWordWrap(true);
    for (TGrid* Grid : {dgrAvailability, dgrCard})
        Grid->setTabKeyNavigation(false);
    cbxUsePackQuantities->setToolTip("Показвай количествата в опаковки");

    Splitter->addWidget(
        Panel({{"Тип :", cbDeliveryType, cbxIsDetailedReport, lblFilters}, {dgrAvailability}}));
    Splitter->addWidget(Group("КАРТОН НА СТОКА", {{lblArticle, lblBalances, cbxUsePackQuantities},
                                                  {new QLabel("От дата :"), dtpFrom, "До дата :", dtpTo,
                                                   "Тип :", cbCardStore, acRefreshCard, acExportCard},
                                                  {dgrCard}}));
    Splitter->setChildrenCollapsible(false);
    Splitter->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Lay({{Toolbar({acChoose, acArticleInfo, acChainAvailability, nullptr, acRefresh, acFilters, acColumns,
                   nullptr, acExport, acPrint})},
         {Splitter},
         {acClose}});
    dgrAvailability->setFocus();
    FitToColumns();
}

bool TArticleAvailabilityForm::IsInList() const
{
    return Splitter->widget(0)->isAncestorOf(focusWidget());
}

void TArticleAvailabilityForm::LoadStock()
{
    TDVExecWaitForm Wait("Зареждане на данни...");
    Wait.Show();
    const QVariant Current =
        FStock->IsOpen() && !FStock->IsEmpty() ? (*FStock)["ARTICLE_ID"].Value() : QVariant();
    FStock->Close();
    FStock->SetSql(StockListSql(cbxIsDetailedReport->isChecked()));
    FStock->SetParam("STORE", cbDeliveryType->KeyValue());
    FStock->SortBy(dgrAvailability->SortExpressions().join(';'));
    FStock->Open();
    if (!Current.isNull())
        FStock->Locate("ARTICLE_ID", Current);
}

void TArticleAvailabilityForm::LoadCard()
{
    if (FArticleID < 0)
        return;
    dtpFrom->CommitEntry();
    dtpTo->CommitEntry();
    FCard.Load(FArticleID, dtpFrom->date(), dtpTo->date(), cbCardStore->KeyValue());
    ShowCard();
    dgrCard->DataSet()->First();
}

void TArticleAvailabilityForm::ShowCard()
{
    FCard.InPacks = cbxUsePackQuantities->isChecked();
    FCard.Lines.Refresh();
    dgrCard->RenewFooter();
    lblBalances->setText("Начално салдо : " + FCard.QuantityText(FCard.Opening) +
                         "     Крайно салдо : " + FCard.QuantityText(FCard.Closing()));
}

// Tells which filters are set: they outlive the window, and most of their columns are out of sight.
void TArticleAvailabilityForm::ShowFilters()
{
    const QString Active = dgrAvailability->Filter().Description();
    lblFilters->setText(Active.isEmpty() ? QString()
                                         : "<b>Филтри:</b> " + Active.toHtmlEscaped() +
                                               " &nbsp; <a href='all'>Покажи всички</a>");
}

void TArticleAvailabilityForm::acFiltersExecute()
{
    dgrAvailability->Filter().SetActive(true);
    dgrAvailability->Filter().FocusEdit();
}

void TArticleAvailabilityForm::acChooseExecute()
{
    if (const int ID = (*FStock)["ARTICLE_ID"].AsInteger(); ID != std::exchange(FArticleID, ID)) {
        lblArticle->setText((*FStock)["ARTICLE_CYR_NAME"].AsString());
        LoadCard();
    }
    dtpFrom->setFocus();
}

bool TArticleAvailabilityForm::OpenScanned(const QString& Code)
{
    const QString Barcode = ReadBarcode(Code);
    if (!FStock->Locate("ARTICLE_ID", FindArticleIDByBarcode(Barcode)))
        throw EError(QString("В списъка няма стока с баркод %1.").arg(Barcode));
    acChoose->Execute();
    return true;
}

void TArticleAvailabilityForm::acArticleInfoExecute()
{
    if (EditArticleCard((*FStock)["ARTICLE_ID"].AsInteger()))
        FStock->Refresh();
}

void TArticleAvailabilityForm::acExportCardExecute()
{
    DM->ExportGridToFile(*dgrCard);
}

TForm* NewArticleAvailabilityForm()
{
    return new TArticleAvailabilityForm;
}
