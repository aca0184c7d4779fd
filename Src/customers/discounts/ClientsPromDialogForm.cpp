#include "Src/customers/discounts/ClientsPromDialogForm.h"

#include "Platform/settings/Settings.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/customers/discounts/ClientsPromotionsForm.h"

#include <QRegularExpressionValidator>

namespace {

const struct {
    QString Name, Title, Whom;
} TierWords[] = {{"Good", "1. Добри клиенти", "добри"},
                 {"Regular", "2. Редовни клиенти", "редовни"},
                 {"VIP", "3. ВИП клиенти", "ВИП"}};

} // namespace

TAppGeneralOptionsClientsPromDialogForm::TAppGeneralOptionsClientsPromDialogForm(QWidget* Owner)
    : TTVNForm("Отстъпки за клиенти", Owner)
{
    cbSaleType->SetKeyValue(1);
    FPages = static_cast<QTabWidget*>(
        Pages({{"Според посещения", MakeTiersPage(false)}, {"Според оборот", MakeTiersPage(true)}}));
    Lay({{"Тип на продажбите :", cbSaleType},
         {lblSubject},
         {"периода от дата :", dtpStartDate, "до дата :", dtpEndDate},
         {FPages},
         {acOK, acCancel}});

    FormStore.OnRestoreSettings = [this](TSettings& R) {
        ForEachKept([&R](const QString& Key, Currency& Value) {
            Value = Currency::FromString(R.Read(Key, QString("0")));
        });
        FPages->setCurrentIndex(R.Read(KeyPrefix() + "CustomerDiscountType", 0));
        ShowTiers();
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        ForEachKept([&R](const QString& Key, Currency& Value) { R.Write(Key, Value.ToString()); });
        R.Write(KeyPrefix() + "CustomerDiscountType", FPages->currentIndex());
    };
    QDate First, Today;
    GetMonthToDatePeriod(First, Today);
    dtpStartDate->SetValue(First.startOfDay());
    dtpEndDate->SetValue(Today.startOfDay());
    ShowTiers();
    connect(cbSaleType, &QComboBox::currentIndexChanged, this,
            [this] { Guarded([this] { ChangeSaleType(); }); });
    acOK->OnUpdate = [this] {
        lblSubject->setText(QString("Отстъпки по %1 според %2 за")
                                .arg(FIsNZOK ? "НЗОК" : "своб. прод.",
                                     FPages->currentIndex() == 0 ? "броя посещения" : "оборота"));
    };
}

TLayoutRows TAppGeneralOptionsClientsPromDialogForm::MakeTiersPage(bool ByTurnover)
{
    TTiersPage& Page = FModes[ByTurnover];
    const auto NewEdit = [&](const QString& Name, bool IsWhole) {
        auto* Edit = TakeControl(qPrintable("ed" + Name), new TDVEdit(etFloat, IsWhole ? "0" : "0.00"));
        Edit->setValidator(new QRegularExpressionValidator(
            QRegularExpression(IsWhole ? "\\d{0,6}" : "\\d{0,9}([.,]\\d{0,2})?"), Edit));
        Edit->setAlignment(Qt::AlignRight);
        Edit->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        return Edit;
    };
    TLayoutRows Rows;
    for (const int Tier : {tiGood, tiRegular, tiVIP}) {
        const QString Name = TierWords[Tier].Name + (ByTurnover ? "Turnover" : "Visits");
        TDVEdit* Threshold = Page.Thresholds[Tier] = NewEdit(Name, !ByTurnover);
        TDVEdit* Discount = Page.Discounts[Tier] = NewEdit(Name + "Discount", false);
        Threshold->OnValueChanged = [this, &Page, Tier](const QVariant&, const QVariant& Value) {
            Page.Tiers.SetThreshold(Tier, Currency(Value.toDouble()));
            ShowTiers();
        };
        Discount->OnValueChanged = [&Page, Tier](const QVariant&, const QVariant& Value) {
            if (Value.toDouble() > 100)
                throw EError("Въведете отстъпка от 0 до 100 %.");
            Page.Tiers.Discounts[Tier] = Currency(Value.toDouble());
        };
        Rows.push_back({TierWords[Tier].Title + (ByTurnover ? " с общ оборот >=" : " с брой посещения >="),
                        Threshold, ByTurnover ? "лв." : "", "ТО %", Discount});
    }
    return Rows;
}

void TAppGeneralOptionsClientsPromDialogForm::ShowTiers()
{
    for (TTiersPage& Page : FModes)
        for (const int Tier : {tiGood, tiRegular, tiVIP}) {
            Page.Thresholds[Tier]->SetValue(Page.Tiers.Thresholds[Tier].ToDouble());
            Page.Discounts[Tier]->SetValue(Page.Tiers.Discounts[Tier].ToDouble());
            for (TDVEdit* Edit : {Page.Thresholds[Tier], Page.Discounts[Tier]})
                Edit->setEnabled(Tier == tiGood || !Page.Tiers.Thresholds[Tier - 1].IsZero());
        }
}

void TAppGeneralOptionsClientsPromDialogForm::ForEachKept(
    const std::function<void(const QString& Key, Currency& Value)>& Work)
{
    auto &Visits = FModes[0].Tiers, &Turnover = FModes[1].Tiers;
    for (const int Tier : {tiGood, tiRegular, tiVIP}) {
        const QString& Name = TierWords[Tier].Name;
        Work(KeyPrefix() + "ClientProm" + Name + "CustomersCnt", Visits.Thresholds[Tier]);
        Work(KeyPrefix() + "ClientProm" + Name + "CustomersDiscount", Visits.Discounts[Tier]);
        Work(KeyPrefix() + "TurnoverStartAmount" + Name + "Client", Turnover.Thresholds[Tier]);
        Work(KeyPrefix() + "TurnoverStartDiscount" + Name + "Client", Turnover.Discounts[Tier]);
    }
}

void TAppGeneralOptionsClientsPromDialogForm::ChangeSaleType()
{
    FormStore.SavePlacement();
    FIsNZOK = cbSaleType->currentIndex() == 1;
    FormStore.RestorePlacement();
}

void TAppGeneralOptionsClientsPromDialogForm::acOKExecute()
{
    const bool ByTurnover = FPages->currentIndex() == 1;
    const TTiersPage& Page = FModes[ByTurnover];
    if (Page.Tiers.Thresholds[tiGood].IsZero()) {
        Page.Thresholds[tiGood]->setFocus();
        throw EError(ByTurnover ? "Въведете филтър за оборот!" : "Въведете филтър за посещения!");
    }
    for (const int Tier : {tiGood, tiRegular, tiVIP})
        if (!Page.Tiers.Thresholds[Tier].IsZero() && Page.Tiers.Discounts[Tier].IsZero() &&
            ConfirmStaying(QString("Не сте въвели ТО за %1 клиенти! Желаете ли да останете и да я въведете?")
                               .arg(TierWords[Tier].Whom)))
            return Page.Discounts[Tier]->setFocus();
    if (TClientsPromotionsForm({FIsNZOK, ByTurnover, dtpStartDate->date(), dtpEndDate->date(), Page.Tiers},
                               this)
            .ShowModal() == mrOk)
        CloseWith(mrOk);
}
