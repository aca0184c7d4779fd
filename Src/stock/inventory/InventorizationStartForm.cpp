#include "Src/stock/inventory/InventorizationStartForm.h"

#include "Platform/settings/Settings.h"
#include "Platform/values/Errors.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/inventory/Inventory.h"
#include "Src/stock/inventory/InventoryArticles.h"

#include <QGuiApplication>
#include <QLayout>
#include <QScopeGuard>
#include <QScreen>
#include <QStyle>

static QList<int> ListedIDs(const TMemTable& Articles)
{
    QList<int> IDs;
    for (const auto& Article : Articles.Rows())
        IDs += Article["ID"].toInt();
    return IDs;
}

TInventorizationStartForm::TInventorizationStartForm(QWidget* Owner)
    : TTVNForm("Влизане в режим на инвентаризация за стоки:", Owner)
{
    cbStore->AddKeyItem("Всички", csAll);
    cbStore->AddKeyItem("Свободна продажба", csFreeSale);
    cbStore->AddKeyItem("Здравна каса", csFund);
    cbxInactive->setChecked(true);
    OfferWithAll(*clbShelves, ShelfChoices());
    OfferWithAll(*clbGroups, ArticleGroupChoices());
    connect(cbStore, &QComboBox::currentIndexChanged, this, [this] { CriteriaChanged(); });
    for (QCheckBox* Box : {cbxWithoutStock, cbxInactive})
        connect(Box, &QCheckBox::toggled, this, [this] { CriteriaChanged(); });

    FArticles.Open();
    dgrArticles->SetDataSet(&FArticles);
    dgrArticles->SetSelect(TGrid::ESelect::Rows);
    dgrArticles->setTabKeyNavigation(false);
    edArticle->OnEntered = [this](const QString& Text) { Add(*ArticleToCount(Text, Store())); };
    acLeftOut->setToolTip("Добави неинвентаризирани стоки от стар протокол");
    EnableWhen({acLookup}, [this] { return FIsExpanded; });
    EnableWhen({acRemove}, [this] { return FIsExpanded && !FArticles.IsEmpty(); });

    QWidget* Lists =
        Beside({{{Group("Рафтове:", {{clbShelves}})}}, {{Group("Групи стоки:", {{clbGroups}})}}});
    Lists->setMaximumHeight(Lists->sizeHint().height());
    FList = Panel({{"Добави стока :", edArticle, acLookup}, {dgrArticles}, {acLeftOut, acRemove, acClear}});
    Lay({
        {"Склад:", cbStore},
        {Lists},
        {cbxWithoutStock},
        {cbxInactive},
        {FList},
        {acExpand, acConfirm, acCancel},
    });
    FormStore.StoredProps = {};
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("FormExpanded", FIsExpanded); };
    FormStore.OnRestoreSettings = [this](TSettings& R) { SetExpanded(R.Read("FormExpanded", false)); };
    SetExpanded(false);
    FormStore.RestorePlacement();
}

void TInventorizationStartForm::OfferWithAll(TKeyCheckList& List, const TKeyItems& Items)
{
    List.AddWithAll(0, Items);
    List.setFixedHeight(9 * fontMetrics().height());
    connect(&List, &QListWidget::itemChanged, this, [this] { CriteriaChanged(); });
}

void TInventorizationStartForm::SetExpanded(bool Is)
{
    FIsExpanded = Is;
    FList->setVisible(Is);
    acExpand->setIcon(style()->standardIcon(Is ? QStyle::SP_ArrowUp : QStyle::SP_ArrowDown));
    layout()->activate();
    const int Letter = fontMetrics().height();
    resize(QSize(60 * Letter, Is ? 48 * Letter : 0).boundedTo(screen()->availableSize() * 0.9));
    if (const int Below = frameGeometry().bottom() - screen()->availableGeometry().bottom();
        isVisible() && Below > 0)
        move(x(), y() - Below);
    CriteriaChanged();
}

void TInventorizationStartForm::CriteriaChanged()
{
    if (FIsExpanded)
        Guarded([this] { FillByCriteria(); });
}

void TInventorizationStartForm::FillByCriteria()
{
    const QVariant Current = FArticles.IsEmpty() ? QVariant() : FArticles["ID"].Value();
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    const auto Restore = qScopeGuard([] { QGuiApplication::restoreOverrideCursor(); });
    const THeldStill Still(FArticles);
    FArticles.Clear();
    Add(*ArticlesToCount({.Store = Store(),
                          .Shelves = clbShelves->CheckedWithoutAll(),
                          .Groups = clbGroups->CheckedWithoutAll(),
                          .WithoutStockToo = cbxWithoutStock->isChecked(),
                          .InactiveToo = cbxInactive->isChecked()}));
    if (!FArticles.Locate("ID", Current))
        FArticles.First();
}

void TInventorizationStartForm::Add(TDataSet& Articles)
{
    const QList<int> IDs = ListedIDs(FArticles);
    const QSet<int> Listed(IDs.begin(), IDs.end());
    const THeldStill Still(FArticles);
    for (int Row = 0, Rows = Articles.RowCount(); Row < Rows; ++Row)
        if (!Listed.contains(Articles.Value(Row, "ID").toInt()))
            FArticles.AppendRow(Articles, Row);
    if (!Articles.IsEmpty())
        FArticles.Locate("ID", Articles.Value(0, "ID"));
}

void TInventorizationStartForm::acLookupExecute()
{
    if (const auto Article = SelectArticleToCount(Store(), this))
        Add(*Article);
}

void TInventorizationStartForm::acLeftOutExecute()
{
    constexpr int InventoryProtocol = 2;
    QString Typed = QString::number(NextInvCorNo(InventoryProtocol) - 1);
    if (!InputQueryDlg("Номер на стар инв. протокол", "Въведете номер :", Typed))
        return;
    bool IsNumber = false;
    const int No = Typed.toInt(&IsNumber);
    if (!IsNumber)
        throw EError("Въведете коректен номер на протокол!");
    Add(*ArticlesLeftOutOf(No, Store()));
}

void TInventorizationStartForm::acRemoveExecute()
{
    TDataSet& Shown = FArticles;
    QList<int> Rows = dgrArticles->SelectedRows();
    if (Rows.isEmpty())
        Rows += Shown.Row();
    std::sort(Rows.rbegin(), Rows.rend());
    const THeldStill Still(Shown);
    for (int Row : Rows) {
        Shown.MoveTo(Row);
        Shown.Delete();
    }
}

bool TInventorizationStartForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.key() != Qt::Key_Delete || !dgrArticles->hasFocus())
        return false;
    acRemove->Execute();
    return true;
}

void TInventorizationStartForm::acConfirmExecute()
{
    if (!FIsExpanded)
        FillByCriteria();
    if (!FArticles.IsEmpty())
        CloseWith(StartInventory(ListedIDs(FArticles), Store()) ? mrOk : mrIgnore);
    else if (!ConfirmStaying(
                 "Няма стоки отговарящи на зададеният критерий.\nИнвентаризацията ще бъде отказана.\n\n"
                 "Желаете ли да останете и промените условията?"))
        CloseWith(mrCancel);
}

void TInventorizationStartForm::DatabaseChanged()
{
    if (Inventorisation.IsActive() || Inventorisation.IsImmediateActive())
        CloseWith(mrIgnore);
}
