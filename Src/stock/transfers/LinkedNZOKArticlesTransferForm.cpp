#include "Src/stock/transfers/LinkedNZOKArticlesTransferForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/messages/WaitForm.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/Stock.h"

#include <QKeyEvent>

namespace {

void LoadLinkedLots(TLinkedLots& Lots, const QString& NZOKCode, bool IsSpecialSupplier)
{
    TDVExecWaitForm Wait("Прочитане на данни за наличности...");
    Wait.Show();
    Lots.Load(NZOKCode, IsSpecialSupplier);
}

bool TransferLinkedLots(TLinkedLots& Lots)
{
    return Guarded([&] {
        TDVExecWaitForm Wait("Прехвърляне на количества...");
        Wait.Show();
        Lots.Transfer();
    });
}

} // namespace

TLinkedNZOKArticlesTransferForm::TLinkedNZOKArticlesTransferForm(TLinkedLots& Lots, const QString& NZOKCode,
                                                                 bool IsSpecialSupplier, QWidget* Owner)
    : TTVNForm("Прехвърляне на наличности по свързани стоки НЗОК", Owner),
      FLots(Lots),
      FView(ShowObjects(*dgrLinkedArticles, Lots))
{
    edNZOKCode->setText(NZOKCode);
    edNZOKCode->setMaxLength(5);
    edNZOKCode->setFixedWidth(fontMetrics().horizontalAdvance("WWWWWWW"));
    edNZOKCode->OnValueChanged = [=, this](const QVariant&, const QVariant& Typed) {
        edNZOKCode->setText(Typed.toString().toUpper());
        LoadLinkedLots(FLots, edNZOKCode->text(), IsSpecialSupplier);
        FView.Refresh();
    };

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

    Lay({{Toolbar({acAddPack, acRemovePack, acAddUnit, acRemoveUnit, nullptr, acKeys})},
         {"НЗОК код:", edNZOKCode, cbxUsePackQuantities},
         {dgrLinkedArticles},
         {acConfirm, acCancel}});
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 24);
    FormStore.Keep({cbxUsePackQuantities, dgrLinkedArticles});
    FormStore.RestorePlacement();
    ShowQuantitiesInPacks(cbxUsePackQuantities->isChecked());
    connect(cbxUsePackQuantities, &QCheckBox::toggled, this,
            &TLinkedNZOKArticlesTransferForm::ShowQuantitiesInPacks);
    (Lots.Count() > 0 ? static_cast<QWidget*>(dgrLinkedArticles) : edNZOKCode)->setFocus();
}

void TLinkedNZOKArticlesTransferForm::ShowQuantitiesInPacks(bool InPacks)
{
    for (const QString Field : {"QUANTITY_LEFT", "GIVEN_QUANTITY"}) {
        dgrLinkedArticles->Change(Field, Hidden(InPacks));
        dgrLinkedArticles->Change(Field + "_PACKS", Hidden(!InPacks));
    }
}

bool TLinkedNZOKArticlesTransferForm::KeyPreview(QKeyEvent& Key)
{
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

void TLinkedNZOKArticlesTransferForm::Step(void (TLinkedLots::*Add)(TLinkedLot&, int) const, int Count)
{
    (FLots.*Add)(*CurrentObject(FLots, FView), Count);
    RefreshInPlace(FView);
}

void TLinkedNZOKArticlesTransferForm::acKeysExecute()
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

void TLinkedNZOKArticlesTransferForm::acConfirmExecute()
{
    if (TransferLinkedLots(FLots))
        CloseWith(mrOk);
    else
        FView.Refresh();
}

bool ExecuteLinkedNZOKArticlesTransfer(const QString& NZOKCode, bool IsSpecialSupplier, int RequiredQuantity,
                                       bool IsAutomatic)
{
    TLinkedLots Lots;
    LoadLinkedLots(Lots, NZOKCode, IsSpecialSupplier);
    const QStringList Refusals = Lots.Distribute(RequiredQuantity);
    const bool IsCovered = RequiredQuantity > 0 && Lots.Total() == RequiredQuantity;
    if (IsCovered && IsAutomatic)
        return TransferLinkedLots(Lots);
    if (!IsCovered && !Refusals.isEmpty())
        ShowWarning(Refusals.join("\r\n\r\n"));
    return TLinkedNZOKArticlesTransferForm(Lots, NZOKCode, IsSpecialSupplier).ShowModal() == mrOk;
}
