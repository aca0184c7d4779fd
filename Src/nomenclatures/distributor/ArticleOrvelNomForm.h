#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

#define PROMOTION(TITLE, PREFIX, LEVEL)                                                                      \
    {PREFIX "QUANTITY" LEVEL, TITLE " " LEVEL "|Кол.", 6},                                                   \
        {PREFIX "PERCENT_DISCOUNT" LEVEL, TITLE " " LEVEL "|% Отст.", 7},                                    \
    {                                                                                                        \
        PREFIX "REBATE_DISCOUNT" LEVEL, TITLE " " LEVEL "|Бр. рабат", 7                                      \
    }

// The distributor's catalogue of goods, with their promotions. It can be replaced here.
class TArticleOrvelNomForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrArticleOrvel,
            {
                {"ID", "Код", 8},
                {"NZOK_CODE", "НЗОК Код", 8},
                {"NAME", "Наименование", 40},
                {"BASE_PRICE", "Базова цена", 9},
                {"DISCOUNT", "Отстъпка", 8},
                {"PRICE", "Цена ", 9, "0.00"},
                {"NZOK_BASE_PRICE", "Базова цена НЗОК", 9},
                {"NZOK_DISCOUNT", "Отстъпка НЗОК", 8},
                {"NZOK_PRICE", "Цена НЗОК", 9, "0.00"},
                {"IS_DRUG", "Опиат", 6, CheckBox()},
                PROMOTION("Акция", "", "1"),
                PROMOTION("Акция", "", "2"),
                PROMOTION("Акция", "", "3"),
                PROMOTION("Акция", "", "4"),
                PROMOTION("Акция НЗОК", "NZOK_", "1"),
                PROMOTION("Акция НЗОК", "NZOK_", "2"),
                PROMOTION("Акция НЗОК", "NZOK_", "3"),
                PROMOTION("Акция НЗОК", "NZOK_", "4"),
            });

public:
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acActualization, "Актуализация...", "");
    ACTION(acActualizationFromFile, "от файл", "");
    ACTION(acActualizationFromInternet, "през Интернет", "");
    ACTION(acFixBasePrices, "Акт. базови цени", "");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TArticleOrvelNomForm(QWidget* Owner = nullptr);

protected:
    void DatabaseChanged() override { FArticles->Refresh(); }
    void PrintRows() override;

private:
    void ShowLastUpdate();
    void Renew(const std::function<void()>& Work);
    void acDeleteExecute();
    void acActualizationExecute();
    void acActualizationFromFileExecute();
    void acActualizationFromInternetExecute();
    void acFixBasePricesExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FArticles;
};

#undef PROMOTION
