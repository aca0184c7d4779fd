#include "Src/orders/params/OrderParamsForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/payments/SupplierField.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/orders/params/OrderAutoGenSettingsForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

constexpr int EveryGroup = TArticleConditions::AllGroups, AllProducers = -2; // as they are stored

// The named settings that hold the period when workstations share it: for orders to suppliers, and for those
// over the internet.
const QStringList SharedPeriods{"OrderParamsDlgSalesPeriod", "OrderAutomaticParamsDlgSalesPeriod"};

const char* FormName(EOrderKind Kind)
{
    return Kind == EOrderKind::Supplier      ? "OrderParamsForm"
           : Kind == EOrderKind::Distributor ? "OrderAutomaticParamsForm"
                                             : "WSOrderAutomaticParamsForm";
}

bool IsPeriodShared(EOrderKind Kind)
{
    return Kind == EOrderKind::Supplier ? GeneralOptions->GetDateAndTimeInOrdersSelectFromDB()
                                        : GeneralOptions->GetDateAndTimeInAutomaticOrdersSelectFromDB();
}

TOrderPeriod ReadSharedPeriod(const QString& Name)
{
    const TOrderPeriod Default = Today();
    return {ReadEnvVar(Name + "StartDate", Default.From).toDateTime(),
            ReadEnvVar(Name + "EndDate", Default.To).toDateTime()};
}

void WriteSharedPeriod(const QString& Name, const TOrderPeriod& Period)
{
    WriteEnvVar(Name + "StartDate", Period.From);
    WriteEnvVar(Name + "EndDate", Period.To);
}

QDateTime Moment(const TSettings& R, const char* Name, const QDateTime& Default)
{
    const QDateTime Stored = QDateTime::fromString(R.Read(Name, ""), Qt::ISODate);
    return Stored.isValid() ? Stored : Default;
}

QList<int> Numbers(const QStringList& Texts)
{
    QList<int> Numbers;
    for (const QString& Text : Texts)
        Numbers += Text.toInt();
    return Numbers;
}

} // namespace

bool EditOrderParams(TOrderParams& Params, EOrderKind Kind, QWidget* Owner)
{
    TOrderParamsForm Form(Kind, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    Params = Form.Params();
    return true;
}

TOrderParamsForm::TOrderParamsForm(EOrderKind Kind, QWidget* Owner)
    : TTVNForm("Данни за заявка", Owner), FKind(Kind)
{
    setObjectName(FormName(Kind));
    Offer();
    LookUpSuppliers(*edSupplierCode);
    Lay({
        {"Склад:", cbxDeliveryType},
        {"Критерий за поръчано количество:", cbxGenType},
        {panSalesPeriod},
        {cbWithDelOnly},
        {"Група стоки:", lbArticleGroups},
        {"Производител:", cbxProducers},
        {cbArticlesFromCertainSupplerOnly},
        {"Доставчик:", edSupplierCode},
        {cbBestDeliveryPrices},
        {cbBestBuyPrices},
        {panBestDeliveryPrices},
        {cbShowInactiveArticles},
        {acOrderAutoGenSettings, acOk, acCancel},
    });
    FormStore.OnStoreSettings = [this](TSettings& R) { Remember(R); };
    FormStore.OnRestoreSettings = [this](TSettings& R) { Recall(R); };
    FormStore.RestorePlacement();

    connect(cbxGenType, &QComboBox::currentIndexChanged, this, &TOrderParamsForm::DemandChosen);
    for (const auto& [Box, Other] : {std::pair(cbArticlesFromCertainSupplerOnly, cbBestDeliveryPrices),
                                     std::pair(cbBestDeliveryPrices, cbArticlesFromCertainSupplerOnly)})
        connect(Box, &QCheckBox::toggled, this, [this, Other](bool Checked) {
            if (Checked)
                Other->setChecked(false);
            ShowWhatCounts();
        });
    connect(cbBestBuyPrices, &QCheckBox::toggled, this, &TOrderParamsForm::ShowWhatCounts);
    connect(cbArticlesFromCertainSupplerOnly, &QCheckBox::clicked, this, [this](bool Checked) {
        if (Checked) // F1 chooses the supplier
            edSupplierCode->setFocus(Qt::TabFocusReason);
    });
    ShowWhatCounts();
}

void TOrderParamsForm::Offer()
{
    cbxDeliveryType->AddKeyItem(FKind == EOrderKind::Supplier ? "Свободна продажба" : "Свободни продажби",
                                StoreID(dkFreeSale));
    cbxDeliveryType->AddKeyItem("Здравна каса НЗОК", StoreID(dkNZOK));
    cbxGenType->AddKeyItem("Ръчно попълване", edByHand);
    cbxGenType->AddKeyItem("Според мин./макс. запас", edReserves);
    cbxGenType->AddKeyItem("Според продажбите за периода", edSales);
    cbxGenType->AddKeyItem("Според продажбите и наличността за периода", edSalesLessStock);
    cbxGenType->AddKeyItem("Според отказите за периода", edRefusals);
    lbArticleGroups->AddWithAll(EveryGroup, ArticleGroupChoices());
    cbxProducers->AddKeyItem("Всички", AllProducers);
    for (const TKeyItem& Producer :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM PRODUCER ORDER BY NAME", "ID", "NAME"))
        cbxProducers->AddKeyItem(Producer.Text, Producer.Key);
}

TOrderParams TOrderParamsForm::Params() const
{
    TOrderParams Params;
    Params.Store = cbxDeliveryType->KeyValue() == StoreID(dkNZOK) ? dkNZOK : dkFreeSale;
    Params.Demand = Demand();
    Params.Period = panSalesPeriod->Period();
    Params.WithDeliveriesOnly = cbWithDelOnly->isChecked();
    Params.WithInactive = cbShowInactiveArticles->isChecked();
    Params.Groups = Numbers(lbArticleGroups->CheckedWithoutAll());
    if (cbxProducers->KeyValue() != AllProducers)
        Params.Producers = {cbxProducers->KeyValue()};
    if (edSupplierCode->isVisibleTo(this) && edSupplierCode->Record())
        Params.SupplierID = edSupplierCode->Record()->No;
    if (panBestDeliveryPrices->isVisibleTo(this))
        Params.BestPrices = panBestDeliveryPrices->Period();
    return Params;
}

void TOrderParamsForm::Remember(TSettings& R) const
{
    const auto WritePeriod = [&](const char* From, const char* To, const TOrderPeriod& Period) {
        R.Write(From, Period.From.toString(Qt::ISODate));
        R.Write(To, Period.To.toString(Qt::ISODate));
    };
    const QStringList Groups = lbArticleGroups->CheckedWithoutAll();
    R.Write("DeliveryTypeID", cbxDeliveryType->KeyValue());
    R.Write("GenType", cbxGenType->KeyValue());
    R.Write("GroupIDs", Groups.isEmpty() ? QString::number(EveryGroup) : Groups.join(','));
    R.Write("ProducerID", cbxProducers->KeyValue());
    R.Write("WithDelOnly", cbWithDelOnly->isChecked());
    R.Write("ShowInactiveArticles", cbShowInactiveArticles->isChecked());
    if (!IsPeriodShared(FKind))
        WritePeriod("SalesPeriodStartDate", "SalesPeriodEndDate", panSalesPeriod->Period());
    if (FKind != EOrderKind::Supplier)
        return;
    R.Write("ArticlesFromCertainSupplerOnly", cbArticlesFromCertainSupplerOnly->isChecked());
    R.Write("SupplierID", edSupplierCode->Record() ? edSupplierCode->Record()->No : 0);
    R.Write("BestDeliveryPrices", cbBestDeliveryPrices->isChecked());
    R.Write("BestBuyPrices", cbBestBuyPrices->isChecked());
    WritePeriod("BestPricesStartDate", "BestPricesEndDate", panBestDeliveryPrices->Period());
}

void TOrderParamsForm::Recall(const TSettings& R)
{
    const bool IsSupplierOrder = FKind == EOrderKind::Supplier;
    const TOrderPeriod Now = Today();
    cbxDeliveryType->SetKeyValue(R.Read("DeliveryTypeID", 1));
    cbxGenType->SetKeyValue(R.Read("GenType", 0));
    cbWithDelOnly->setChecked(R.Read("WithDelOnly", IsSupplierOrder));
    cbShowInactiveArticles->setChecked(R.Read("ShowInactiveArticles", true));
    cbxProducers->setCurrentIndex(qMax(0, cbxProducers->findData(R.Read("ProducerID", AllProducers))));
    if (AppOptions->AdvancedOptions()->StorePreviouslyMarkedGroupsInOrders()) {
        const QStringList Marked = R.Read("GroupIDs", QString::number(EveryGroup)).split(',');
        for (int Row = 0; Row < lbArticleGroups->count(); ++Row) {
            QListWidgetItem& Group = *lbArticleGroups->item(Row);
            Group.setCheckState(Marked.contains(Group.data(Qt::UserRole).toString()) ? Qt::Checked
                                                                                     : Qt::Unchecked);
        }
    }
    panSalesPeriod->Show(IsPeriodShared(FKind) ? ReadSharedPeriod(SharedPeriods[IsSupplierOrder ? 0 : 1])
                                               : TOrderPeriod{Moment(R, "SalesPeriodStartDate", Now.From),
                                                              Moment(R, "SalesPeriodEndDate", Now.To)});
    if (!IsSupplierOrder)
        return;
    const QDate Day = N18Date();
    panBestDeliveryPrices->Show(
        {Moment(R, "BestPricesStartDate", QDate(Day.year(), Day.month(), 1).startOfDay()),
         Moment(R, "BestPricesEndDate", Now.To)});
    if (const int SupplierID = R.Read("SupplierID", 0); SupplierID > 0)
        edSupplierCode->Show(edSupplierCode->Find(QString::number(SupplierID)));
    cbArticlesFromCertainSupplerOnly->setChecked(R.Read("ArticlesFromCertainSupplerOnly", false));
    cbBestDeliveryPrices->setChecked(R.Read("BestDeliveryPrices", false));
    cbBestBuyPrices->setChecked(R.Read("BestBuyPrices", false));
}

void TOrderParamsForm::DemandChosen()
{
    if (FKind == EOrderKind::Supplier && Demand() != edReserves && Demand() != edRefusals)
        cbWithDelOnly->setChecked(true);
    ShowWhatCounts();
}

void TOrderParamsForm::ShowWhatCounts()
{
    const bool IsProposed = Demand() != edByHand, IsOfRefusals = Demand() == edRefusals;
    const auto ShowRow = [](QWidget* Control, bool Is) {
        Control->setVisible(Is);
        if (QLabel* Label = LabelOf(*Control))
            Label->setVisible(Is);
    };
    lbArticleGroups->setEnabled(IsProposed);
    cbxProducers->setEnabled(IsProposed);
    cbShowInactiveArticles->setEnabled(IsProposed);
    panSalesPeriod->setVisible(Demand() >= edSales);
    cbWithDelOnly->setVisible(Demand() == edReserves);

    const bool IsSupplierOrder = FKind == EOrderKind::Supplier, HasSuppliers = IsProposed && !IsOfRefusals;
    cbArticlesFromCertainSupplerOnly->setVisible(IsSupplierOrder);
    cbArticlesFromCertainSupplerOnly->setEnabled(HasSuppliers);
    cbBestDeliveryPrices->setVisible(IsSupplierOrder && !IsOfRefusals);
    cbBestDeliveryPrices->setEnabled(HasSuppliers);
    cbBestBuyPrices->setVisible(IsSupplierOrder && IsOfRefusals);
    ShowRow(edSupplierCode, IsSupplierOrder && HasSuppliers && cbArticlesFromCertainSupplerOnly->isChecked());
    panBestDeliveryPrices->setVisible(IsSupplierOrder &&
                                      ((HasSuppliers && cbBestDeliveryPrices->isChecked()) ||
                                       (IsOfRefusals && cbBestBuyPrices->isChecked())));
}

bool TOrderParamsForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !lbArticleGroups->hasFocus())
        return TTVNForm::KeyPreview(Key);
    ButtonOf(*acOk)->setFocus();
    return true;
}

void TOrderParamsForm::acOrderAutoGenSettingsExecute()
{
    TOrderAutoGenSettingsForm(this).ShowModal();
}

void TOrderParamsForm::acOkExecute()
{
    if (edSupplierCode->isVisibleTo(this))
        edSupplierCode->Demand("Изберете доставчик!");
    if (const TOrderPeriod Period = panSalesPeriod->Period();
        panSalesPeriod->isVisibleTo(this) && Period.From > Period.To.addDays(1))
        return panSalesPeriod->dtpStartDate->setFocus(),
               throw EError("Периодът завършва, преди да е започнал. Поправете датите.");
    if (IsPeriodShared(FKind)) {
        const bool InAll = GeneralOptions->GetSameDateAndTimeInAllOrdersSelectFromDB();
        for (const QString& Name : SharedPeriods)
            if (InAll || Name == SharedPeriods[FKind == EOrderKind::Supplier ? 0 : 1])
                WriteSharedPeriod(Name, panSalesPeriod->Period());
    }
    CloseWith(mrOk);
}
