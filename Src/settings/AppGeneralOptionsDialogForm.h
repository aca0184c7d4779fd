#pragma once

#include "Platform/grid/Grid.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/shared-ui/forms/TVNForm.h"

// What the two windows of the pharmacy's settings share: they show what the database holds now, and save what
// the user has changed in one go.
class TGeneralSettingsForm : public TTVNForm {
    Q_OBJECT
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

protected:
    TGeneralSettingsForm(TAppGeneralOptions& Options, const QString& Caption, bool Expert);

    void Show(const TLayoutRow& Buttons);
    virtual void SaveMore() {}
    virtual std::vector<TLock> LocksToSave() const { return {lkSettings}; }
    bool CloseQuery(int& Result) override;

    TSettingsPages* Pages;

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TAppGeneralOptions& FOptions;
};

// The settings that a pharmacy sets up for itself.
class TAppGeneralOptionsDialogForm : public TGeneralSettingsForm {
    Q_OBJECT
    CONTROL(TGrid, dgrVATLevels,
            {
                {"DESCRIPTION", "Описание", 40, Editable()},
                {"VAT", "Ставка %", 10, "0.00", Editable()},
                {"FD_TAX_GROUP", "Група на ФУ", 14, Editable(),
                 PickList({{0, "А"}, {1, "Б"}, {2, "В"}, {3, "Г"}, {4, "Д"}, {5, "Е"}, {6, "Ж"}, {7, "З"}})},
            });
    CONTROL(TGrid, dgrMarkSigns,
            {
                {"MARK_SIGNS", "Знак в името", 40, Editable()},
                {"MARK_COLOR", "Цвят", 14},
            });
    ACTION(acMarkColor, "&Цвят ...", "");
    ACTION(acNZOKBlanksTemplates, "Бланки по НЗОК", "");
    ACTION(acNZOKSpecData, "Данни спецификация и Е-документи", "");
    ACTION(acPromotions, "Промоции", "");
    ACTION(acTestPrescriberCheck, "Тест проверка за валиден лекар", "");
    ACTION(acExpert, "&Разширени настройки ...", "");

public:
    explicit TAppGeneralOptionsDialogForm(TAppGeneralOptions& Options);

private:
    bool CloseQuery(int& Result) override;
    void SaveMore() override;
    std::vector<TLock> LocksToSave() const override;
    bool CheckVATNumber(); // false when the user stays to enter it
    QList<std::pair<double, double>> ChangedRates() const;
    bool ConfirmNewRate(double Old, double New);
    bool AskWhetherOtherFirm() const;
    void acMarkColorExecute();
    void acNZOKBlanksTemplatesExecute() { SettingsWindows.NZOKBlanksTemplates(*Pages); }
    void acNZOKSpecDataExecute() { SettingsWindows.NZOKSpecData(*Pages); }
    void acPromotionsExecute() { SettingsWindows.Promotions(*Pages); }
    void acTestPrescriberCheckExecute() { SettingsWindows.TestPrescriberCheck(*Pages); }
    void acExpertExecute();
    void ShowPromotionLimit();

    TVATLevels FVATLevels;
    QList<std::pair<double, double>> FNewRates; // of articles, by the old ones
    QMap<int, double> FKeptRates;               // the rates of levels whose goods go to another level
    bool FIsOtherFirm = false;                  // than the one that has received the deliveries until now
    TArticlesMarkSigns FMarkSigns;
};

// The settings that change how the program works in detail.
class TAppGeneralOptionsAdvDialogForm : public TGeneralSettingsForm {
    Q_OBJECT
    ACTION(acRecipesFormula, "Формула (F1)", "F1");
    ACTION(acWorkingMode, "Настройки", "");

public:
    explicit TAppGeneralOptionsAdvDialogForm(TAppGeneralOptions& Options, const QString& SearchedText = {});

private:
    void acRecipesFormulaExecute() { SettingsWindows.RecipesFormula(*Pages); }
    void acWorkingModeExecute() { SettingsWindows.WorkingMode(*Pages); }
};
