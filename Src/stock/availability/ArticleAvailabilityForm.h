#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/stock/availability/StockCard.h"
#include "Src/stock/availability/StockList.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"

#include <QSplitter>

// What is in stock and at which prices, and below it the stock card of the article that is chosen there.
class TArticleAvailabilityForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbDeliveryType);
    CONTROL(TDVCheck, cbxIsDetailedReport, "По партиди");
    CONTROL(QLabel, lblFilters);
    CONTROL(TGrid, dgrAvailability, StockListColumns());

    CONTROL(QLabel, lblArticle, "ИЗБЕРЕТЕ СТОКА ...");
    CONTROL(TDVObjectDateTimePicker, dtpFrom);
    CONTROL(TDVObjectDateTimePicker, dtpTo, TSince(dtpFrom));
    CONTROL(TDVCombo, cbCardStore);
    CONTROL(TDVCheck, cbxUsePackQuantities, "В опаковки");
    CONTROL(QLabel, lblBalances);
    CONTROL(TGrid, dgrCard,
            {
                {"DOCUMENT_NO", "Док. No.", 7},
                {"DOCUMENT_DATE", "Дата", 15, "dd.mm.yyyy hh:nn"},
                {"SUPPLIER_CUSTOMER_NAME", "Доставчик / Клиент", 20},
                {"IN_QUANTITY_VIS", "Приход|Кол.", 7, Aligned(Qt::AlignRight), Sorted(false)},
                {"DEL_TOTAL_BUY_PRICE", "Приход|Ст-ст пок.", 10, "0.00;-0.00; ", Sum("0.00")},
                {"DEL_TOTAL_SALE_PRICE", "Приход|Ст-ст прод.", 11, "0.00;-0.00; ", Sum("0.00")},
                {"OUT_QUANTITY_VIS", "Разход|Кол.", 7, Aligned(Qt::AlignRight), Sorted(false)},
                {"SALE_TOTAL_BUY_PRICE", "Разход|Ст-ст пок.", 10, "0.00;-0.00; ", Sum("0.00")},
                {"SALE_TOTAL_SALE_PRICE", "Разход|Ст-ст прод.", 11, "0.00;-0.00; ", Sum("0.00")},
                {"QUANTITY_AFTER_VIS", "Остатък", 8, Aligned(Qt::AlignRight), Sorted(false)},
                {"PARCEL_NO", "Партида", 10},
                {"DEL_INV_NO_INV_DATE", "No. / Дата на фак. на дост.", 22},
                {"N_DELIVERY_TYPE_NAME", "Вид дост.", 14},
                {"BUY_PRICE", "Дост. цена с ДДС", 10, "0.00"},
                {"SALE_ITEM_UNIT_SALE_PRICE", "Прод. цена с ДДС", 10, "0.00"},
                {"APP_USER_NAME", "Потребител", 16},
            });
    CONTROL(QSplitter, Splitter, Qt::Vertical);

    ACTION(acChoose, "Избор на стока", "");
    ACTION(acArticleInfo, "Лекарствен справочник", "F7");
    ACTION(acFilters, "Филтри", "F1");
    ACTION(acRefresh, "Опресни", "F11");
    ACTION(acRefreshCard, "Опресни (F11)", "");
    ACTION(acExportCard, "Експорт", "");
    ACTION(acExportFocused, "Експорт към ексел", "Ctrl+Shift+E");
    ACTION(acChainAvailability, "Наличности във веригата", "Shift+F1");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TArticleAvailabilityForm(QWidget* Owner = nullptr);

protected:
    void OpenRow() override { acChoose->Execute(); }
    bool OpenScanned(const QString& Code) override;

private:
    void LayOut();
    void LoadStock();
    void LoadCard();
    void ShowCard();
    void ShowFilters();
    bool IsInList() const;

    void acChooseExecute();
    void acArticleInfoExecute();
    void acFiltersExecute();
    void acRefreshExecute() { IsInList() ? LoadStock() : LoadCard(); }
    void acRefreshCardExecute() { LoadCard(); }
    void acExportCardExecute();
    void acExportFocusedExecute() { (IsInList() ? acExport : acExportCard)->Execute(); }
    void acChainAvailabilityExecute() { FAvailability.Toggle(); }
    void acCloseExecute() { CloseWith(mrCancel); }

    const std::unique_ptr<TQuery> FStock;
    TStockCard FCard;
    int FArticleID = -1; // the article of the stock card
    TAvailabilityCheck FAvailability{*acChainAvailability, [this] {
                                         return TAskedArticle{FArticleID, lblArticle->text()};
                                     }};
};
