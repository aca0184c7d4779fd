#include "Src/orders/internet/InternetOrderForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/deliveries/suppliers/SupplierLogo.h"
#include "Src/orders/catalogues/Promoted.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/internet/CheckBeforeSending.h"
#include "Src/orders/internet/ChooseOffers.h"
#include "Src/orders/internet/InternetColours.h"
#include "Src/orders/internet/OrderPictures.h"
#include "Src/orders/lines/Proposal.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/orders/window/PeriodDialogForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QScopeGuard>
#include <QToolBar>
#include <QToolButton>

namespace {

TGridColumns InternetColumns(const TInternetOrderRules& Rules)
{
    TGridColumns Columns{
        {"ARTICLE_ID", "Стока|Код", 6, FooterText("Общо:")},
        {"ARTICLE_NAME", "Стока|Наименование", 34},
        {"SUPPL_ARTICLE_ID_VIS", Rules.SupplierName + "|Код", 8, Count("0 стоки|1 стока")},
        {"SUPPL_ARTICLE_NAME", Rules.SupplierName + "|Наименование", 34},
        {"QUANTITY_LEFT", "Количество|Налично", 8, "0.##"},
        {"QUANTITY_SOLD", "Количество|Продадено", 10, "0.##"},
        {"QUANTITY_ORDERED", "Количество|Поръчано", 9, Editable(), Coloured(QColor(255, 255, 225))},
        {"AUTO_DELIVERY_MEASURE_NAME", "Количество|Мярка", 9},
        {"SUPPL_PRICE", "Цена с ТО с ДДС|Единична", 9, "0.00"},
        {"SUPPL_PRICE_SUM", "Цена с ТО с ДДС|Стойност", 10, "0.00", Sum("0.00")},
        {"SUPPL_DISCOUNT", "Цена с ТО с ДДС|ТО %", 6, "0.##"},
    };
    if (Rules.HasSteps)
        for (const TGridColumn& Column : TGridColumns{{"SUPPL_AKCIQ_QUANTITY", "Акция|Количество", 9},
                                                      {"SUPPL_AKCIQ_DISCOUNT", "Акция|Отстъпка", 8, "0.##"},
                                                      {"SUPPL_AKCIQ_REBATE", "Акция|бр. рабат", 7}})
            Columns.push_back(Column);
    for (const TGridColumn& Column :
         TGridColumns{{"NZOK_CODE", "НЗОК код|Аптека", 8},
                      {"SUPPL_NZOK_CODE", "НЗОК код|Доставчик", 9},
                      {"MIN_RESERVE", "Резерв|Минимален", 9, "0.##"},
                      {"MAX_RESERVE", "Резерв|Максимален", 10, "0.##"},
                      {"EXPIRY_DATE", "Срок на годност", 10, "dd.mm.yyyy"},
                      {"PRODUCER_NAME", "Производител", 16},
                      {"SHELF_NAME", "Рафт", 8},
                      {"ARTICLE_HAS_ADDITIONAL_INFO", "Доп. инф.", 6, CheckBox()},
                      {"IS_IN_TARGET_ACTION", "Участва в таргет акция", 9, CheckBox()}})
        Columns.push_back(Column);
    if (Rules.Kind == EOrderKind::Distributor)
        Columns.push_back({"ZEMMY_TYPE", "ZEMMY", 7, CheckBox()});
    if (Rules.KnowsStock)
        Columns.push_back({"ARTICLE_HAS_AKCIQ", "Участва в акция", 9, CheckBox()});
    return Columns;
}

QString DemandText(const TOrderParams& Params, bool WithPeriod)
{
    const QStringList Texts{"Ръчно попълване", "Според мин./макс. запас", "Според продажбите за периода",
                            "Според продажбите и наличността за периода", "Според отказите за периода"};
    const auto Day = [](const QDateTime& Moment) { return Moment.toString("dd.MM.yy"); };
    return Texts[Params.Demand] + (WithPeriod && Params.Demand >= edSales
                                       ? ' ' + Day(Params.Period.From) + " - " + Day(Params.Period.To)
                                       : QString());
}

} // namespace

TInternetOrderForm::TInternetOrderForm(const TInternetOrderRules& Rules,
                                       std::unique_ptr<TOrderChannel> Channel, QWidget* Owner)
    : TOrderWindow("Заявка за доставка (Интернет)", InternetColumns(Rules), Owner),
      FRules(Rules),
      FChannel(std::move(Channel))
{
    setObjectName(Rules.Name);
    FOrder.SupplierID = Rules.SupplierID;
    const auto HasLines = [this] { return FOrder.Lines().Count() > 0; };
    EnableWhen({acSaveToFile, acSendOrder, acGenerateOrderFromDenials}, HasLines);
    EnableWhen({acGetSupplierCode}, [this] { return CurrentLine() && CurrentLine()->Article.ID > 0; });
    EnableWhen({acProforma}, [=, this] { return FRules.GivesProforma && HasLines(); });
    acProforma->setToolTip(
        "Проверка на стойността на заявката през Интернет БЕЗ реалното заявяване на стоките");
    acDeliveredDenials->setToolTip("Доставени откази");
    acLibFileImport->setToolTip("Зареждане на вече изпратена заявка");
    acLibFileImport->setVisible(static_cast<bool>(Rules.ReadSentOrder));
    acProforma->setVisible(Rules.GivesProforma);

    LayOut();
    FitToColumns();
    dgrOrder->SortBy("ARTICLE_ID");
    connect(cbCheckNZOK, &QCheckBox::toggled, dgrOrder->viewport(), qOverload<>(&QWidget::update));
    connect(cbWithDueRabat, &QCheckBox::clicked, this, &TInternetOrderForm::RebateTicked);
    if (Rules.Kind == EOrderKind::Distributor)
        connect(dgrOrder->DataSet(), &TDataSet::Scrolled, this, [this] {
            Guarded([this] { HintPromotions(); }); // rows are also shown anew where nothing may be raised
        });
    if (!Rules.KeptFile.isEmpty())
        FKept.emplace(Rules.KeptFile);
    FOrder.Keep = [this] { Keep(); };
}

void TInternetOrderForm::LayOut()
{
    const auto Bar = [](const std::vector<TAction*>& Tools) {
        return qobject_cast<QToolBar*>(Toolbar(Tools));
    };
    QToolBar* Goods =
        Bar({acAdd, acDelete, acGetSupplierCode, nullptr, acDrugReference, acArticleHistoryReport});
    QToolBar* List = Bar({acPrint, acFilter, acColumns, acAddPeriodInfoColumn, nullptr, acExportImport,
                          acShowLegend, nullptr, acTransferToOrder, acLoadFromTransferOrderArticlesList});
    QToolBar* Offers = Bar({acDeliveredDenials, acGenerateOrderFromDenials});
    AddSupplierToolbarItem(*Goods, FRules.SupplierID);
    PutBehind(*acArticleHistoryReport, {acArticleHistoryReportSimple}, *Goods);
    PutBehind(*acAddPeriodInfoColumn, {acRemovePeriodInfoColumn}, *List);
    FFiles = PutBehind(*acExportImport, {acSaveToFile, acLoadFromFile, acLibFileImport}, *List);
    dgrOrder->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrOrder->addActions(
        {acAdd, acGetSupplierCode, acDelete, acShowLegend, acAddPeriodInfoColumn, acRemovePeriodInfoColumn});
    ServeGrid(dgrOrder);
    Lay({{Goods},
         {List},
         {Offers},
         {dgrOrder},
         {cbCheckNZOK, cbWithDueRabat},
         {acSendOrder, acProforma, acCancel, acClose}});
    GivePictures(*this);
}

void TInternetOrderForm::Begin()
{
    const bool IsFund = FOrder.Params.Store == dkNZOK;
    FOrder.SupplierID = FRules.SupplierID;
    FParams = FOrder.Params;
    FParams.SupplierID = FRules.SupplierID; // the supplier in the printout's head
    FCatalogue = OpenCatalogue(FRules.SupplierID, FParams.Store);
    FColours = InternetColours(
        FParams.Store, [this] { return cbCheckNZOK->isChecked(); }, FRules.KnowsStock, FRules.AsksStock);
    setWindowTitle(Title());
    cbCheckNZOK->setHidden(IsFund);
    cbCheckNZOK->setChecked(!IsFund);
    cbWithDueRabat->setDisabled(IsFund);
    cbWithDueRabat->setChecked(FOrder.DueRebate.has_value());
    ShowOrder(0);
    FormStore.RestorePlacement();
    dgrOrder->Change("QUANTITY_SOLD", Hidden(!FParams.CountsSales()));
    dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    if (FKept && !FIsSent)
        FKept->Begin(AppOptions->AutoOrderSaveItemsTimerIntervalInSeconds(), [this](const QString& FileName) {
            if (!FIsDecided)
                KeepOrder(FOrder, FileName);
        });
}

QString TInternetOrderForm::Title() const
{
    const QString To = FRules.Kind == EOrderKind::Distributor ? "КВАРНЕЛ Фарма ЕООД - Автоматична заявка"
                                                              : FRules.SupplierName + " - заявка";
    return To + " за доставка по " + (FParams.Store == dkNZOK ? "НЗОК" : "свободна продажба") +
           (FRules.Site.isEmpty() ? "" : " за " + FRules.Site) + " - [" + DemandText(FParams, !FIsSent) + ']';
}

void TInternetOrderForm::ShowOrder(int Index)
{
    FOrder.Shown = Index;
    Show(FOrder.Lines());
}

// Opens the kept order. One whose sending got no answer stays the same order: the supplier is asked about it
// before it goes again.
bool TInternetOrderForm::OpenKept()
{
    if (!FKept || !FKept->Resume({}, [this](const QString& FileName) { ReadKeptOrder(FileName, FOrder); }))
        return false;
    Begin();
    if (!FOrder.UnderWay.isEmpty())
        ShowWarning(
            "При последното изпращане на тази заявка не е получен отговор. При следващото първо ще бъде "
            "проверено дали доставчикът я има.");
    return true;
}

// Opens an order of what is proposed. For the fund that is only what the supplier offers for it.
bool TInternetOrderForm::OpenProposed()
{
    if (!EditOrderParams(FOrder.Params, FRules.Kind))
        return false;
    Propose(FOrder.Params, FOrder.Lines());
    OpenCatalogue(FRules.SupplierID, FOrder.Params.Store)->Offer(FOrder.Lines());
    if (FOrder.Params.Store == dkNZOK)
        FOrder.Lines().Drop(
            [](const TOrderLine& Line) { return Line.Offer.Code.isEmpty() || Line.Article.IsFreeOfCharge; });
    if (FRules.MayBeSeveral)
        DivideOrder(FOrder, ReadOrderLimits());
    Begin();
    return true;
}

void TInternetOrderForm::OpenEmpty(TDeliveryKind Store)
{
    FOrder.Params.Store = Store;
    Begin();
}

void TInternetOrderForm::OpenSent(const TOrderParams& Params, const std::vector<TWanted>& Sent,
                                  const std::vector<Currency>& Prices)
{
    FIsSent = true;
    FOrder.Params = Params;
    Begin();
    EnableWhen({acAdd, acDelete, acGetSupplierCode, acDeliveredDenials, acTransferToOrder,
                acLoadFromTransferOrderArticlesList, acSaveToFile, acLoadFromFile, acSendOrder, acCancel},
               [] { return false; });
    cbWithDueRabat->setDisabled(true);
    dgrOrder->SetReadOnly(true);
    std::vector<TOrderLine> Lines = Read(Sent);
    for (size_t At = 0; At < Lines.size(); ++At) {
        TOffer& Offer = Lines[At].Offer;
        Offer.Code = Sent[At].Code; // also for goods that the supplier no longer offers
        Offer.Price = Prices[At] > 0 ? std::optional(Prices[At]) : std::nullopt;
        Offer.Steps.clear();
        FOrder.Lines().Add(std::make_unique<TOrderLine>(std::move(Lines[At])));
    }
    LinesChanged();
}

bool TInternetOrderForm::OpenFile(const QString& FileName, TDeliveryKind Store)
{
    OpenEmpty(Store);
    return Guarded([&] { ReadFile(FileName); });
}

std::vector<TWanted> TInternetOrderForm::Choose()
{
    return ChooseOffers(FRules.SupplierID, FParams.Store, this);
}

QString TInternetOrderForm::Refusal(const TOrderLine& Line) const
{
    if (FIsSent)
        return "не се добавя: заявката вече е изпратена.";
    if (const QString Why = TOrderWindow::Refusal(Line); !Why.isEmpty())
        return Why;
    if (Line.Offer.IsOpiate && GeneralOptions->LICENCE_DRUGS().isEmpty())
        return "е опиат! Вашата аптека няма лиценз за извършване на търговска дейност с опиати. Ако бъдат "
               "заявени такива лекарства, те ще бъдат отказани от " +
               FRules.SupplierName + '.';
    if (FParams.Store != dkNZOK)
        return {};
    if (!Line.Offer.Code.isEmpty() && Line.Offer.NZOKCode.isEmpty())
        return "няма код по НЗОК.";
    if (Line.Article.IsFreeOfCharge)
        return "е безплатна по НЗОК! Не се позволява заявяването на безплатни лекарства по Интернет. Моля обадете "
               "се на вашия дилър в " +
               FRules.SupplierName + ", за да поръчате безплатните лекарства.";
    return {};
}

void TInternetOrderForm::OpenCell(const QString& Field)
{
    if (Field != "QUANTITY_ORDERED")
        acGetSupplierCode->Execute();
}

QString TInternetOrderForm::InfoOf(const QString& Field, const TOrderLine& Line) const
{
    if (Field != "ARTICLE_HAS_AKCIQ" || Line.Offer.PromotionText.trimmed().isEmpty())
        return TOrderWindow::InfoOf(Field, Line);
    QString Text = Line.Offer.PromotionText;
    return "Акция: \n" + Text.replace("<br>", "\n", Qt::CaseInsensitive);
}

// Tells in the tooltip all quantities from which the distributor gives something.
void TInternetOrderForm::HintPromotions()
{
    const TOrderLine* Line = CurrentLine();
    if (!Line || Line->Offer.StepCount() == 0)
        return dgrOrder->viewport()->setToolTip({});
    QString& Hint = FHints[Line->Offer.Code];
    if (Hint.isEmpty())
        Hint = FormatChainArticlePromotions(Line->Offer.Code.toInt(), FParams.Store);
    dgrOrder->viewport()->setToolTip(Hint);
}

void TInternetOrderForm::RebateTicked(bool Is)
{
    FOrder.DueRebate.reset();
    if (!Is)
        return;
    const QDate Day = N18Date();
    TOrderPeriod Period{QDate(Day.year(), Day.month(), 1).startOfDay(), Day.startOfDay()};
    if (ExecutePeriodDialog("Период на рабата", Period, this))
        FOrder.DueRebate = Period;
    else
        cbWithDueRabat->setChecked(false);
}

void TInternetOrderForm::acDeliveredDenialsExecute()
{
    const QStringList Codes = FChannel->DeliveredRefusals();
    if (Codes.isEmpty())
        return (void)ShowInfo("Няма доставени откази.");
    const std::vector<TWanted> Wanted =
        ChoosePromoted({.SupplierID = FRules.SupplierID,
                        .Store = FParams.Store,
                        .What = EPromoted::DeliveredRefusals,
                        .Codes = Codes,
                        .IsDistributor = FRules.Kind == EOrderKind::Distributor},
                       this);
    if (!Wanted.empty())
        TellRefused("Грешки при избора на стоки", Add(Wanted, ERepeated::Refuse));
}

// Keeps what the supplier hasn't got as an order for another one.
void TInternetOrderForm::acGenerateOrderFromDenialsExecute()
{
    const auto IsRefused = [](const TOrderLine& Line) { return Line.Offer.InStock == false; };
    TOrderLines Refused;
    bool HasUnknown = false;
    for (const TOrderLine& Line : Lines())
        if (IsRefused(Line)) {
            HasUnknown |= Line.Article.ID == 0;
            if (Line.Article.ID > 0)
                Refused.Add(std::make_unique<TOrderLine>(Line));
        }
    if (HasUnknown && !Confirm("Съществуват позиции на отказ, за които не е зададен код на съответствие.\r\n"
                               "Те няма да бъдат включени във заявката!\r\n"
                               "Сигурни ли сте, че желаете заявката да бъде генерирана?"))
        return;
    if (Refused.Count() == 0 && !HasUnknown)
        return (void)ShowWarning("В списъка няма стоки на отказ!");
    if (Refused.Count() > 0)
        ShowInfo(QString("Създадена е заявка за доставка с номер %1!")
                     .arg(StoreSupplierOrder(Refused, 0, FParams.Store)));
    Lines().Drop(IsRefused);
    RemoveEmptied();
    Keep(); // otherwise these lines would come back with the kept order
}

void TInternetOrderForm::acShowLegendExecute()
{
    ShowLegend(FColours, this);
}

bool TInternetOrderForm::Send()
{
    dgrOrder->DataSet()->CheckBrowse();
    const TSendingChecks Checks{.ComparesFundCodes = cbCheckNZOK->isChecked(),
                                .ChecksDuplicates = FRules.ChecksDuplicates,
                                .MayTakeOffToday = FRules.ChecksDuplicates,
                                .DropsDifferent = FRules.ChecksDuplicates};
    const auto MaySend = [&] {
        const auto After = qScopeGuard([this] { RemoveEmptied(); }); // also where a check has failed
        return CheckBeforeSending(FOrder, FChannel->OrderedToday(FOrder), Checks, FRules.SupplierName);
    };
    const bool MayGo = MaySend();
    const bool AreSeveral = !FOrder.IsProforma && FOrder.Orders.size() > 1;
    const ESendMode Mode = MayGo && AreSeveral ? AskSendMode() : ESendMode::Shown;
    if (!MayGo || Mode == ESendMode::GivenUp ||
        (!FOrder.IsProforma && FRules.ChooseDelivery && !FRules.ChooseDelivery(FOrder)))
        return false;
    if (AreSeveral)
        return SendSeveral(Mode);
    const auto After = qScopeGuard([this] { LinesChanged(); }); // some lines may have left
    const TOrderAnswer Answer = FChannel->Send(FOrder);
    if (!FOrder.IsProforma) { // he has the order, whatever fails from here on; the program may end here
        FIsDecided = true;
        DropKept();
    }
    if (FRules.ShowAnswer)
        Guarded([&] { FRules.ShowAnswer(Answer, FOrder.IsProforma); });
    return true;
}

// Removes orders that have lost all their lines to the checks. The only one stays.
void TInternetOrderForm::RemoveEmptied()
{
    if (RemoveEmptyOrders(FOrder))
        ShowOrder(FOrder.Shown);
    else
        LinesChanged();
}

// Sends several orders. What wasn't sent stays in the window.
bool TInternetOrderForm::SendSeveral(ESendMode Mode)
{
    const auto After = qScopeGuard([this] { ShowOrder(FOrder.Shown); });
    FIsDecided = SendOrders(FOrder, *FChannel, Mode);
    Keep();
    return FIsDecided;
}

void TInternetOrderForm::acSendOrderExecute()
{
    if (!MaySave() || !Send())
        return LinesChanged();
    DropKept(); // when there were several, each has left by itself
    CloseWith(mrOk);
}

void TInternetOrderForm::acProformaExecute()
{
    FOrder.IsProforma = true;
    const auto After = qScopeGuard([this] { FOrder.IsProforma = false; });
    Send();
}

void TInternetOrderForm::acCancelExecute()
{
    const bool MayHaveIt = !FOrder.UnderWay.isEmpty();
    if (MayHaveIt
            ? !ConfirmWithCare("Заявката е изпращана, но не е получен отговор, и доставчикът може да я има. "
                               "Отказът тук не я отменя при него: обадете му се.\r\n\r\nСигурни ли сте, че "
                               "желаете да я махнете от тази програма?")
            : !ConfirmWithCare("Сигурни ли сте, че желаете да откажете Интернет заявката?"))
        return;
    FIsDecided = true;
    DropKept();
    CloseWith(mrCancel);
}

void TInternetOrderForm::acCloseExecute()
{
    if (!ClosePopup() && (!FKept || !HasUnsent() ||
                          Confirm("Желаете ли да затворите Интернет заявката и да продължите по-късно?")))
        CloseWith(mrCancel);
}

bool TInternetOrderForm::HasUnsent() const
{
    return !FIsSent && !FIsDecided &&
           std::ranges::any_of(FOrder.Orders, [](const auto& Lines) { return Lines->Count() > 0; });
}

void TInternetOrderForm::Keep()
{
    if (FKept)
        FKept->Save();
}

void TInternetOrderForm::DropKept()
{
    if (FKept)
        FKept->Drop();
}

// Takes lines out of all orders: they may have been divided among several.
void TInternetOrderForm::TakeBack(const std::vector<TOrderLine*>& Added)
{
    for (const auto& Lines : FOrder.Orders)
        Lines->Drop([&](const TOrderLine& Line) { return std::ranges::find(Added, &Line) != Added.end(); });
    RemoveEmptied();
}

bool TInternetOrderForm::CloseQuery(int& Result)
{
    dgrOrder->DataSet()->CheckBrowse();
    return FKept ? FKept->MayClose()
                 : !HasUnsent() ||
                       ConfirmWithCare("Сигурни ли сте, че желаете да затворите/изтриете заявката?");
}
