#include "Src/verification/windows/MethodsForm.h"

#include "Src/shared-ui/choosing/SelectFromList.h"

#include <QGroupBox>
#include <QHBoxLayout>

namespace {

QWidget* LargeButton(TAction* Action)
{
    QWidget* Button = ActionButton(Action);
    Button->setMinimumHeight(Button->fontMetrics().height() * 3);
    return Button;
}

QWidget* ButtonGroup(const QString& Title, const std::vector<std::vector<QWidget*>>& Rows)
{
    auto* Box = new QGroupBox(Title);
    auto* Column = new QVBoxLayout(Box);
    for (const auto& Widgets : Rows) {
        auto* Row = new QHBoxLayout;
        for (QWidget* Widget : Widgets)
            Row->addWidget(Widget, 1);
        Column->addLayout(Row);
    }
    return Box;
}

} // namespace

TEMVSMethodsForm::TEMVSMethodsForm() : TPacksInHandForm("ВЕРИФИКАЦИЯ")
{
    FDecommissionButton = LargeButton(acBulkDecommissionType);
    lstCodes->setWordWrap(true);

    lstCodes->setMinimumWidth(fontMetrics().horizontalAdvance('0') * 54);
    auto* Groups = new QWidget;
    auto* Line = new QHBoxLayout(Groups);
    Line->setContentsMargins({});
    Line->addWidget(ButtonGroup("ЕДИНИЧНА ОПЕРАЦИЯ", {{LargeButton(acVerify), LargeButton(acSupply)},
                                                      {LargeButton(acReactivate)},
                                                      {LargeButton(acSample), LargeButton(acDestroy)},
                                                      {LargeButton(acDecommission)}}),
                    0, Qt::AlignTop);
    Line->addWidget(
        ButtonGroup("ПАКЕТНА ОПЕРАЦИЯ", {{LargeButton(acBulkType), FDecommissionButton},
                                         {lstCodes},
                                         {LargeButton(acAdd), LargeButton(acDelete), LargeButton(acSend)}}),
        1);
    Lay({{Groups}, {acClose}});
    ShowBulkType();
}

int TEMVSMethodsForm::AskDecommissionType(const QString& Caption)
{
    QStringList Names;
    for (const TDecommissionType& Type : DecommissionTypes())
        Names << Type.Name;
    return SelectFromList(Caption, Names);
}

TProductState TEMVSMethodsForm::AskDecommissionState()
{
    const int Chosen = AskDecommissionType("ТИП НА ИЗВЕЖДАНЕТО");
    return Chosen < 0 ? psUnknown : DecommissionTypes()[Chosen].State;
}

void TEMVSMethodsForm::acBulkTypeExecute()
{
    const int Chosen = SelectFromList(
        "ТИП ПАКЕТНА ОПЕРАЦИЯ", {"ПРОВЕРКА", "ОТПУСКАНЕ", "ИЗВЕЖДАНЕ ОТ ПРОДАЖБА", "ВРЪЩАНЕ В ПРОДАЖБА"});
    if (Chosen < 0)
        return;
    FBulkType = EBulkType(Chosen);
    FDecommissionType = 0;
    ShowBulkType();
}

void TEMVSMethodsForm::acBulkDecommissionTypeExecute()
{
    if (const int Chosen = AskDecommissionType("ТИП ИЗВЕЖДАНЕ ОТ ПРОДАЖБА"); Chosen >= 0)
        FDecommissionType = Chosen;
    ShowBulkType();
}

void TEMVSMethodsForm::ShowBulkType()
{
    acBulkType->setText(
        QStringList{"ПРОВЕРКА", "ОТПУСКАНЕ", "ИЗВЕЖДАНЕ", "ВРЪЩАНЕ В ПРОДАЖБА"}.at(FBulkType));
    acBulkDecommissionType->setText(DecommissionTypes()[FDecommissionType].ShortName);
    acBulkDecommissionType->setVisible(FBulkType == Decommission);
    FDecommissionButton->setVisible(FBulkType == Decommission);
}
