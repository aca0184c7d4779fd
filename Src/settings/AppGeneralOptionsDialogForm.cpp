#include "Src/settings/AppGeneralOptionsDialogForm.h"

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/Colors.h"

#include <QColorDialog>

// The last one that fits; null when none does.
static const TVATLevel* FindLevel(const TVATLevels& Levels,
                                  const std::function<bool(const TVATLevel& Level)>& Fits)
{
    const TVATLevel* Found = nullptr;
    for (const TVATLevel& Level : Levels)
        if (Fits(Level))
            Found = &Level;
    return Found;
}

TGeneralSettingsForm::TGeneralSettingsForm(TAppGeneralOptions& Options, const QString& Caption, bool Expert)
    : TTVNForm(Caption), FOptions(Options)
{
    FOptions.Load();
    const TTVN2EnvironmentVariables All;
    Pages = TakeControl("Pages", new TSettingsPages({&FOptions}, Expert));
    FormStore.DefaultWidth = 960;
    FormStore.DefaultHeight = 640;
}

void TGeneralSettingsForm::Show(const TLayoutRow& Buttons)
{
    TLayoutRow Row = Buttons;
    Row.insert(Row.end(), {acConfirm, acCancel});
    Lay({{Pages}, Row});
}

bool TGeneralSettingsForm::CloseQuery(int& Result)
{
    if (Result != mrOk) {
        Guarded([this] { FOptions.Load(); }); // windows behind the buttons have written to the options
        return true;
    }
    try {
        ChangeDatabase(LocksToSave(), [this] {
            CheckStillAllowed(raGeneralSettings, "променяте общите настройки");
            SaveMore();
            Pages->Apply();
            FOptions.Save();
        });
    } catch (...) {
        Guarded([this] { FOptions.Load(); });
        throw;
    }
    FOptions.Load();
    return true;
}

TAppGeneralOptionsDialogForm::TAppGeneralOptionsDialogForm(TAppGeneralOptions& Options)
    : TGeneralSettingsForm(Options, "Общи настройки", false)
{
    FVATLevels.Load();
    ShowObjects(*dgrVATLevels, FVATLevels);
    dgrVATLevels->MayInsert = true;
    FMarkSigns.Load();
    ShowObjects(*dgrMarkSigns, FMarkSigns);
    dgrMarkSigns->MayInsert = dgrMarkSigns->MayDelete = true;
    dgrMarkSigns->OnCell = [](TGridCell& Cell) {
        if (!Cell.Is("MARK_COLOR"))
            return;
        Cell.Text.clear();
        Cell.Background = ToQColor(Cell["MARK_COLOR"].toInt());
    };
    connect(dgrMarkSigns, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field == "MARK_COLOR")
            acMarkColor->Execute();
    });
    acMarkColor->OnUpdate = [this] { acMarkColor->setEnabled(!dgrMarkSigns->DataSet()->IsEmpty()); };
    NeedsWindow(*acNZOKBlanksTemplates, SettingsWindows.NZOKBlanksTemplates);
    NeedsWindow(*acNZOKSpecData, SettingsWindows.NZOKSpecData);
    NeedsWindow(*acPromotions, SettingsWindows.Promotions);
    NeedsWindow(*acTestPrescriberCheck, SettingsWindows.TestPrescriberCheck);

    Pages->Add("ДДС", {dgrVATLevels});
    Pages->Add("Маркирани стоки", {dgrMarkSigns});
    Pages->Add("Маркирани стоки", {acMarkColor});
    Pages->Add("Отстъпки и промоции", {acPromotions});
    Pages->Add("Продажби и фактури", {acNZOKBlanksTemplates});
    Pages->Add("Данни за спецификации", {acNZOKSpecData});
    Pages->Add("Услуги", {acTestPrescriberCheck});
    Show({acExpert});
    ShowPromotionLimit();
}

// This setting only chooses for whom the limit holds that is set in the other window.
void TAppGeneralOptionsDialogForm::ShowPromotionLimit()
{
    Pages->findChild<QWidget*>("SingleArticlePromOptions")
        ->setEnabled(GeneralOptions->LimitSalePriceToSupplierPriceInDirectSale());
}

bool TAppGeneralOptionsDialogForm::CloseQuery(int& Result)
{
    FNewRates.clear();
    FKeptRates.clear();
    FIsOtherFirm = false;
    if (Result == mrOk) {
        dgrVATLevels->DataSet()->CheckBrowse();
        if (!CheckVATNumber())
            return false;
        FNewRates = ChangedRates();
        for (const auto& [Old, New] : std::as_const(FNewRates))
            if (!ConfirmNewRate(Old, New))
                return false;
        FIsOtherFirm = AskWhetherOtherFirm();
    }
    return TGeneralSettingsForm::CloseQuery(Result);
}

bool TAppGeneralOptionsDialogForm::CheckVATNumber()
{
    if (!Pages->Entered("IS_TAX_REGISTERED").toBool() || !Pages->Entered("VAT_ID").toString().isEmpty() ||
        !ConfirmStaying(
            "Аптеката е регистрирана по ДДС, но няма въведен номер по ДДС. Фактурите ѝ ще излизат без "
            "него.\r\nЖелаете ли да останете и да го въведете?"))
        return true;
    Pages->ShowPage("ДДС");
    Pages->findChild<QWidget*>("VAT_ID")->setFocus();
    return false;
}

// When a level gets another rate, as after a change of the law, its goods follow, unless another level still
// has the old rate.
QList<std::pair<double, double>> TAppGeneralOptionsDialogForm::ChangedRates() const
{
    QList<std::pair<double, double>> Rates;
    for (const TVATLevel& Old : GeneralOptions->VATLevels) {
        const TVATLevel* Now = FindLevel(FVATLevels, [&](auto& Level) { return Level.ID() == Old.ID(); });
        if (Now && !FindLevel(FVATLevels, [&](auto& Level) { return Level.VAT() == Old.VAT(); }))
            Rates.append({Old.VAT(), Now->VAT()});
    }
    return Rates;
}

// Where another level has the new rate already, the goods go to that one, since the cash register knows it
// under a group of its own. Their own level keeps the old rate then.
bool TAppGeneralOptionsDialogForm::ConfirmNewRate(double Old, double New)
{
    const auto HadIt = [&](const TVATLevel& Level) {
        return FindLevel(GeneralOptions->VATLevels,
                         [&](auto& Before) { return Before.ID() == Level.ID() && Before.VAT() == New; });
    };
    const TVATLevel* Target =
        FindLevel(FVATLevels, [&](auto& Level) { return Level.VAT() == New && HadIt(Level); });
    if (Target)
        for (const TVATLevel& Known : GeneralOptions->VATLevels)
            if (Known.VAT() == Old)
                FKeptRates[Known.ID()] = Old;
    const int Count = GetQueryValue("SELECT COUNT(*) FROM ARTICLE WHERE VAT = :VAT", {{"VAT", Old}}).toInt();
    const QString Group = Target ? QString(" и група %1 на фискалното устройство. В списъка остава и старата")
                                       .arg(QString("АБВГДЕЖЗ").mid(Target->FD_TAX_GROUP(), 1))
                                 : QString();
    return Count == 0 || Confirm(QString("Ставката ДДС %1 % става %2 %.\n"
                                         "Стоките с нея са %3 и ще получат новата ставка%4. Продължавате ли?")
                                     .arg(Old)
                                     .arg(New)
                                     .arg(Count)
                                     .arg(Group));
}

bool TAppGeneralOptionsDialogForm::AskWhetherOtherFirm() const
{
    const QString Bulstat = GeneralOptions->BULSTAT();
    return !Bulstat.isEmpty() && Pages->Entered("BULSTAT").toString() != Bulstat &&
           Confirm(QString("ЕИК на фирмата беше %1. Друга фирма ли е това сега?\r\n"
                           "Да: досегашните доставки остават вътрешни или външни за старата.\r\n"
                           "Не: поправката важи и за тях.")
                       .arg(Bulstat));
}

std::vector<TLock> TAppGeneralOptionsDialogForm::LocksToSave() const
{
    return FNewRates.isEmpty() && !FIsOtherFirm ? std::vector{lkSettings}
                                                : std::vector{lkArticles, lkSettings};
}

void TAppGeneralOptionsDialogForm::SaveMore()
{
    // All in one statement: the new rate of some may be the old one of others.
    QString Cases, Places;
    TParams Rates;
    for (const auto& [Old, New] : FNewRates) {
        const QString At = QString::number(Rates.size());
        Cases += QString(" WHEN VAT = :OLD_%1 THEN CAST(:NEW_%1 AS DOUBLE PRECISION)").arg(At);
        Places += (Places.isEmpty() ? ":OLD_" : ", :OLD_") + At;
        Rates += TParams{{"OLD_" + At, Old}, {"NEW_" + At, New}};
    }
    if (!Rates.isEmpty())
        ExecSQL(QString("UPDATE ARTICLE SET VAT = CASE%1 END WHERE VAT IN (%2)").arg(Cases, Places), Rates);
    for (TVATLevel& Level : FVATLevels)
        if (FKeptRates.contains(Level.ID())) {
            OnRollback([&Level, New = Level.VAT()] { Level.SetVAT(New); });
            Level.SetVAT(FKeptRates[Level.ID()]);
        }
    FVATLevels.Write();
    FMarkSigns.Write();
    if (FIsOtherFirm)
        ExecSQL(R"(UPDATE DELIVERY D
                   SET IS_FROM_OWN_FIRM = (SELECT IIF(IS_OWN_FIRM, 'T', 'F') FROM DELIVERY_SENDER WHERE ID = D.ID)
                   WHERE IS_FROM_OWN_FIRM IS NULL AND DEL_DATE < :TODAY)",
                {{"TODAY", N18Date()}});
}

void TAppGeneralOptionsDialogForm::acMarkColorExecute()
{
    TField Color = dgrMarkSigns->DataSet()->Field("MARK_COLOR");
    const QColor Chosen = QColorDialog::getColor(ToQColor(Color.AsInteger()), this);
    if (!Chosen.isValid())
        return;
    dgrMarkSigns->DataSet()->Edit();
    Color = FromQColor(Chosen);
    dgrMarkSigns->DataSet()->Post();
}

void TAppGeneralOptionsDialogForm::acExpertExecute()
{
    // What isn't found in the one window is looked for in the other.
    TAppGeneralOptionsAdvDialogForm(*GeneralOptions, Pages->SearchedText()).ShowModal();
    ShowPromotionLimit();
}

TAppGeneralOptionsAdvDialogForm::TAppGeneralOptionsAdvDialogForm(TAppGeneralOptions& Options,
                                                                 const QString& SearchedText)
    : TGeneralSettingsForm(Options, "Разширени общи настройки", true)
{
    NeedsWindow(*acRecipesFormula, SettingsWindows.RecipesFormula);
    NeedsWindow(*acWorkingMode, SettingsWindows.WorkingMode);
    Pages->Add("Проверки по НЗОК", {acRecipesFormula});
    Pages->Add("Верига", {acWorkingMode});
    Show({});
    Pages->SearchFor(SearchedText);
}
