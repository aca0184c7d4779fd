#include "Src/stock/quick-inventory/QuickInventoryForms.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/shared-ui/forms/Legend.h"
#include "Src/stock/counting/InvProtocolEditForm.h"

namespace {

const QColor Uncounted(166, 202, 240), UncountedConsignment(128, 128, 0), WithoutDifference(192, 192, 192);

void ColourQuickCount(TGridCell& Cell)
{
    constexpr int Consignment = 3;
    if (!Cell["COUNTED_AS"].isNull() && Cell["QUANTITY_DELTA"].toInt() == 0)
        Cell.Background = WithoutDifference;
    else if (Cell["INV_COR_ITEM_QUANTITY"].isNull())
        Cell.Background = Cell["DEL_TYPE_ID"].toInt() == Consignment ? UncountedConsignment : Uncounted;
}

QLabel* QuickCountLegend()
{
    QLabel* Line =
        Legend({{{Qt::white}, "Инвентаризирани (Разлика: + / - )"},
                {{WithoutDifference}, "Инвентаризирани (Разлика: 0 )"},
                {{Uncounted, UncountedConsignment}, "Неинвентаризирани (съотв. своб., НЗОК и конс.)"}});
    Line->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred); // from the left edge on
    Line->setMinimumWidth(1);                                            // a small screen cuts its end
    return Line;
}

// The box ticks the whole list, and is ticked as long as the whole list is.
void OfferUnderBox(QCheckBox& All, TKeyCheckList& List, const TKeyItems& Items)
{
    All.setChecked(true);
    List.Add(Items, true);
    QObject::connect(&All, &QCheckBox::clicked, &List, [&List](bool Checked) { List.CheckAll(Checked); });
    QObject::connect(&List, &QListWidget::itemChanged, &All, [&] { All.setChecked(List.AreAllChecked()); });
}

} // namespace

TGridColumns QuickInventoryColumns()
{
    return {
        {"SHELF_NAME", "Рафт", 6},
        {"ARTICLE_ID", "Код", 6},
        {"ARTICLE_NAME", "Артикул", 34},
        {"SUPPLIER_NAME", "Доставчик", 22},
        {"PARCEL_NO", "Партида", 9},
        {"EXPIRY_DATE", "Срок на годност", 10},
        {"QUANTITY_LEFT", "Налично количество", 10},
        {"QUANTITY_FOUND", "Намерено количество", 10},
        {"QUANTITY_DELTA", "Разлика", 8},
    };
}

TInventorizationImediateStartForm::TInventorizationImediateStartForm(QWidget* Owner)
    : TTVNForm("Начало на инвентаризация", Owner)
{
    cbStore->AddKeyItem("Всички", 14);
    cbStore->AddKeyItem("Свободна продажба", 12);
    cbStore->AddKeyItem("Здравна каса", 13);
    cbStore->SetKeyValue(TQuickInventory().TypeID);
    edRemark->setMaxLength(200);
    OfferUnderBox(*cbxAllShelves, *clbShelves, ShelfChoices());
    OfferUnderBox(*cbxAllGroups, *clbGroups, ArticleGroupChoices());
    Lay({
        {"Склад:", cbStore},
        {"Забележка:", edRemark},
        {Beside({{{Group("Рафтове:", {{cbxAllShelves}, {clbShelves}})}},
                 {{Group("Групи стоки:", {{cbxAllGroups}, {clbGroups}})}}})},
        {acConfirm, acCancel},
    });
}

void TInventorizationImediateStartForm::acConfirmExecute()
{
    const TQuickInventory Chosen{cbStore->KeyValue(), edRemark->text(), clbShelves->CheckedKeys(),
                                 cbxAllGroups->isChecked() ? QStringList() : clbGroups->CheckedKeys()};
    if (Chosen.Shelves.isEmpty()) {
        clbShelves->setFocus();
        throw EError("Моля, изберете поне един рафт за инвентаризация!");
    }
    OpenQuickInventory(Chosen);
    CloseWith(mrOk);
}

TQuickCountForm::TQuickCountForm(QWidget* Owner)
    : TCountingListForm("Бърза инвентаризация", QuickInventoryLotsSql(true), Owner)
{
    FRows->KeyFields = "DELIVERY_ITEM_ID";
    ServeArticles(dgrLots);
    dgrLots->OnCell = ColourQuickCount;
    Lay({{"Търсене на стока F1", edSearch}, {dgrLots}, {QuickCountLegend()}, {acLookup, acEdit, acClose}});
    FitToColumns();
    FormStore.RestorePlacement();
    FRows->Open();
}

int TQuickCountForm::FindArticle(const QString& Text)
{
    int ID = FindArticleIDByText(Text, {.IncludeNotSalable = true});
    const bool IsName = Text.front().isLetter();
    if (ID < 0 && IsName && !SelectArticle(ID, {.IncludeNotSalable = true}, {.Search = Text}))
        throw EAbort();
    return ID;
}

void TQuickCountForm::Count(int ArticleID)
{
    const QString Name = GetArticleCyrName(ArticleID);
    TQuickCount Item(ArticleID);
    if (Item.Lots.Count() == 0)
        throw EError("Стоката " + Name + " няма партиди в склада, който се инвентаризира.");
    if (IsOnCountedShelves(ArticleID) ||
        Confirm("Стоката " + Name + " не е от избраните рафтове и групи.\nДа бъде ли инвентаризирана?"))
        TInvProtocolEditForm(Item, Name, this).Execute();
}

TInventorizationImediateEndForm::TInventorizationImediateEndForm(QWidget* Owner)
    : TGridForm("Край на инвентаризацията", Owner), FLots(CreateQuery(QuickInventoryLotsSql(false)))
{
    TDVExecWaitForm Wait("Зареждане на списъка с инвентаризираните стоки!");
    Wait.Show();
    FLots->KeyFields = "DELIVERY_ITEM_ID";
    dgrLots->SetDataSet(FLots.get());
    dgrLots->OnCell = ColourQuickCount;
    dgrLots->setTabKeyNavigation(false);
    ServeGrid(dgrLots);
    Lay({
        {Toolbar({acFilter, acColumns, acExport, acPrint})},
        {dgrLots},
        {QuickCountLegend()},
        {acConfirm, acCancel},
    });
    dgrLots->setFocus();
    FitToColumns();
    FormStore.RestorePlacement();
    FLots->Open();
}
