#include "Src/orders/internet/SeveralOrders.h"

#include "Platform/forms/Guard.h"
#include "Platform/values/Format.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/internet/OrderPictures.h"

#include <QLayout>
#include <QSplitter>
#include <QToolBar>

TSeveralOrders::TSeveralOrders(TInternetOrderForm& Window)
    : FWindow(Window), FList(new QListWidget), FMenu(new QMenu("Прехвърли към", &Window))
{
    TGrid* Grid = Window.dgrOrder;
    FList->setObjectName("lbOrdersList");
    FList->setFocusPolicy(Qt::ClickFocus);
    auto* Both = new QSplitter;
    delete Window.layout()->replaceWidget(Grid, Both);
    Both->addWidget(FList);
    Both->addWidget(Grid);
    Both->setStretchFactor(1, 1);
    Both->setSizes({200, 800});
    connect(FList, &QListWidget::currentRowChanged, this, [this](int Row) {
        if (Row >= 0 && Row != FWindow.Order().Shown)
            FWindow.ShowOrder(Row);
    });

    Grid->SetSelect(TGrid::ESelect::Rows);
    Grid->insertAction(Window.acShowLegend, FMenu->menuAction());
    connect(FMenu, &QMenu::aboutToShow, this, &TSeveralOrders::FillMenu);
    if (const auto Bars = Window.findChildren<QToolBar*>(); !Bars.isEmpty()) {
        QAction* Split = Bars.last()->addAction("Разделяй заявката");
        Split->setObjectName("acSplitAutoOrder");
        connect(Split, &QAction::triggered, this, [this] { Guarded([this] { EditLimits(); }); });
        GivePictures(Window);
    }
}

void TSeveralOrders::ShowList()
{
    const TInternetOrder& Order = FWindow.Order();
    const TOrderLimits Limits = ReadOrderLimits();
    const bool AreSeveral = Order.Orders.size() > 1;
    FList->setVisible(Limits.AreSet() || AreSeveral);
    FMenu->menuAction()->setVisible(Limits.IsOn || AreSeveral); // without limits the user divides by himself
    const QSignalBlocker Quiet(FList);
    FList->clear();
    for (size_t At = 0; At < Order.Orders.size(); ++At)
        FList->addItem(QString("Заявка No. %1\nСума: %2, Бр. позиции: %3")
                           .arg(At + 1)
                           .arg(Format("%.2f", {Order.Orders[At]->Sum()}))
                           .arg(Order.Orders[At]->Count()));
    FList->setCurrentRow(Order.Shown);
    FList->setMinimumWidth(FList->sizeHintForColumn(0) + 2 * FList->frameWidth()); // a cut number misleads
}

void TSeveralOrders::BeforeAdd(const TOrderLine& Line)
{
    if (FWindow.TakesFile() || HasRoom(FWindow.Lines(), ReadOrderLimits(), Line.Total().value_or(0)))
        return;
    StartOrder(FWindow.Order());
    FWindow.ShowOrder(FWindow.Order().Shown);
}

void TSeveralOrders::LineDeleted(const TOrderLine&)
{
    if (FWindow.Lines().Count() > 0 || FWindow.Order().Orders.size() == 1)
        return ShowList();
    RemoveOrder(FWindow.Order(), FWindow.Order().Shown);
    FWindow.ShowOrder(FWindow.Order().Shown);
}

void TSeveralOrders::EditLimits()
{
    if (!EditOrderLimits())
        return;
    if (!ReadOrderLimits().IsOn && FWindow.Order().Orders.size() > 1) {
        MergeOrders(FWindow.Order());
        FWindow.ShowOrder(0);
    }
    ShowList();
}

std::vector<TOrderLine*> TSeveralOrders::Selected() const
{
    std::vector<TOrderLine*> Lines;
    for (const int Row : FWindow.dgrOrder->SelectedRows())
        Lines.push_back(FWindow.LineAt(Row));
    if (Lines.empty() && FWindow.CurrentLine())
        Lines.push_back(FWindow.CurrentLine());
    return Lines;
}

void TSeveralOrders::Move(const std::vector<TOrderLine*>& Lines, int To)
{
    if (Lines.empty())
        return;
    MoveLines(FWindow.Order(), Lines, To);
    FWindow.ShowOrder(FWindow.Order().Shown);
}

void TSeveralOrders::GatherTargets()
{
    if (!GatherTargetActions(FWindow.Order()))
        throw EError("Няма избрани позиции, участващи в таргет-акции!");
    FWindow.ShowOrder(FWindow.Order().Shown);
}

void TSeveralOrders::FillMenu()
{
    FMenu->clear();
    FMenu->addAction("Нова заявка", this, [this] { Move(Selected(), -1); });
    FMenu->addSeparator();
    for (int At = 0; At < std::ssize(FWindow.Order().Orders); ++At)
        if (At != FWindow.Order().Shown)
            FMenu->addAction(QString("Заявка No. %1").arg(At + 1), this,
                             [this, At] { Move(Selected(), At); });
    FMenu->addSeparator();
    FMenu->addAction("Всички позиции, участващи в таргет-акции към нова заявка", this,
                     [this] { Guarded([this] { GatherTargets(); }); });
}
