#include "Src/stock/transfers/LinkedLotsForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/messages/WaitForm.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QKeyEvent>

bool TransferLinkedLots(TLinkedLots& Lots)
{
    return Guarded([&] {
        TDVExecWaitForm Wait("Прехвърляне на количества...");
        Wait.Show();
        Lots.Transfer();
    });
}

TLinkedLotsForm::TLinkedLotsForm(const QString& Caption, TLinkedLots& Lots, QWidget* Owner)
    : TTVNForm(Caption, Owner), FLots(Lots), FView(ShowObjects(*dgrLinkedArticles, Lots))
{
    dgrLinkedArticles->Change("GIVEN_QUANTITY_PACKS", FooterBy([this] { return FLots.TotalInPacks(); }));
    dgrLinkedArticles->OnCell = [](TGridCell& Cell) {
        if (const int Given = Cell["GIVEN_QUANTITY"].toInt(); Given > 0) {
            Cell.Background = QColor(0, 164, 138);
            Cell.Colour = Qt::white;
            Cell.Font.setBold(Given > Cell["ATOMIC_FACTOR"].toInt());
        }
    };
    dgrLinkedArticles->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(dgrLinkedArticles, &QWidget::customContextMenuRequested, acRemovePack, &TAction::Execute);
    connect(dgrLinkedArticles, &TGrid::DoubleClicked, acAddPack, &TAction::Execute);

    EnableWhen({acAddPack, acRemovePack, acAddUnit, acRemoveUnit}, [this] { return FLots.Count() > 0; });
    EnableWhen({acConfirm}, [this] { return FLots.Total() > 0; });
    acKeys->setToolTip("Клавиши за работа");
}

void TLinkedLotsForm::LayUnder(const TLayoutRow& Head)
{
    Lay({{Toolbar({acAddPack, acRemovePack, acAddUnit, acRemoveUnit, nullptr, acKeys})},
         Head,
         {dgrLinkedArticles},
         {acConfirm, acCancel}});
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 24);
    FormStore.Keep({cbxUsePackQuantities, dgrLinkedArticles});
    FormStore.RestorePlacement();
    ShowQuantitiesInPacks(cbxUsePackQuantities->isChecked());
    connect(cbxUsePackQuantities, &QCheckBox::toggled, this, &TLinkedLotsForm::ShowQuantitiesInPacks);
}

void TLinkedLotsForm::Read(const std::function<void()>& Load)
{
    {
        TDVExecWaitForm Wait("Прочитане на данни за наличности...");
        Wait.Show();
        Load();
    }
    FView.Refresh();
}

void TLinkedLotsForm::GoToLots(QWidget* Otherwise)
{
    (FLots.Count() > 0 ? static_cast<QWidget*>(dgrLinkedArticles) : Otherwise)->setFocus();
}

void TLinkedLotsForm::ShowQuantitiesInPacks(bool InPacks)
{
    for (const QString Field : {"QUANTITY_LEFT", "GIVEN_QUANTITY"}) {
        dgrLinkedArticles->Change(Field, Hidden(InPacks));
        dgrLinkedArticles->Change(Field + "_PACKS", Hidden(!InPacks));
    }
}

bool TLinkedLotsForm::KeyPreview(QKeyEvent& Key)
{
    const QString Code = FScan.See(Key);
    if (FScan.IsQuick() && !Code.isEmpty()) { // seven times plus is no code
        if (!FView.Locate("ARTICLE_ID", FindArticleIDByBarcode(ReadBarcode(Code))))
            ShowInfo("Търсеното от вас лекарство не бе намерено!");
        return true;
    }
    const QHash<int, TAction*> Keys{{Qt::Key_Return, acAddPack},       {Qt::Key_Enter, acAddPack},
                                    {Qt::Key_Plus, acAddPack},         {Qt::Key_Equal, acAddPack},
                                    {Qt::Key_Backspace, acRemovePack}, {Qt::Key_Minus, acRemovePack},
                                    {Qt::Key_Insert, acAddUnit},       {Qt::Key_Delete, acRemoveUnit}};
    TAction* Action = Keys.value(Key.key());
    if (!Action || !dgrLinkedArticles->hasFocus() || Key.modifiers() & Qt::ControlModifier)
        return false;
    Action->Execute();
    return true;
}

void TLinkedLotsForm::Step(void (TLinkedLots::*Add)(TLinkedLot&, int) const, int Count)
{
    (FLots.*Add)(*CurrentObject(FLots, FView), Count);
    RefreshInPlace(FView);
}

void TLinkedLotsForm::acKeysExecute()
{
    ShowInfo("КЛАВИШИ ЗА РАБОТА С ДИАЛОГА:\r\n"
             "\"+\" или \"Enter\" - Увеличаване на количеството с 1 опаковка.\r\n"
             "\"-\" - Намаляване на количеството с 1 опаковка.\r\n"
             "\"Insert\" - Увеличаване на количеството с 1 таблетка.\r\n"
             "\"Delete\" - Намаляване на количеството с 1 таблетка.\r\n"
             "\"Ctrl+Enter\" - Потвърждение на прехвърлянето.\r\n\r\n"
             "РАБОТА С МИШКАТА: \r\n"
             "Двойно кликване (с левия бутон) - Увеличава количеството с 1 опаковка.\r\n"
             "Кликване с десен бутон - Намалява количеството с 1 опаковка.\r\n\r\n"
             "ЦВЕТОВИ ОЗНАЧЕНИЯ:\r\n"
             "Зелено - по позицията има указано за прехвърляне количество\r\n"
             "Удебелен шрифт - количеството за прехвърляне по позицията е по-голямо от 1 опаковка");
}

void TLinkedLotsForm::acConfirmExecute()
{
    if (TransferLinkedLots(FLots))
        CloseWith(mrOk);
    else
        FView.Refresh();
}
