#include "Src/nzok-prescriptions/blanks/BlankChoiceForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FormPart.h"
#include "Platform/forms/PlainTexts.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QKeyEvent>
#include <QRadioButton>

namespace {

const char LastTemplateSetting[] = "LastNZOKBlankTemplateName";

} // namespace

TPrescriptionBlankTypeParamForm::TPrescriptionBlankTypeParamForm(const TPrescription& Prescription)
    : TTVNForm("Изберете шаблон за печат на рецепти по НЗОК")
{
    FTemplates.Load();
    ShowTemplates();
    ShowLines(Prescription);
    acConfirm->OnUpdate = [this] { acConfirm->setEnabled(FChoices.checkedButton()); };
    acMoveAnItemUp->OnUpdate = [this] { acMoveAnItemUp->setEnabled(lbxPrescriptionItems->currentRow() > 0); };
    acMoveAnItemDown->OnUpdate = [this] {
        acMoveAnItemDown->setEnabled(lbxPrescriptionItems->currentRow() < TPrescription::LineCount - 1);
    };
    Lay({{sbNZOKBlankTemplates},
         {Group("Разместване на позиции от рецептата",
                {{lbxPrescriptionItems,
                  Panel({{SideButton(acMoveAnItemUp)}, {SideButton(acMoveAnItemDown)}})}})},
         {acConfirm, acCancel}});
    layout()->setSizeConstraint(QLayout::SetFixedSize);

    FormStore.StoredProps = sfpLeft | sfpTop;
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        const QString Last = R.Read(LastTemplateSetting, QString());
        for (int Index = 0; Index < FTemplates.size(); ++Index)
            if (FTemplates[Index].DisplayName.compare(Last, Qt::CaseInsensitive) == 0)
                Choose(Index);
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        if (FChoices.checkedButton())
            R.Write(LastTemplateSetting, Template().DisplayName);
    };
}

void TPrescriptionBlankTypeParamForm::ShowTemplates()
{
    auto* Column = new QVBoxLayout(new QWidget);
    Column->setContentsMargins({});
    Column->setSpacing(0);
    for (int Index = 0; Index < FTemplates.size(); ++Index) {
        auto* Choice = new QRadioButton(AsCaption(FTemplates[Index].DisplayName));
        Choice->setObjectName(QString("RadioButton%1").arg(Index + 1));
        FChoices.addButton(Choice, Index);
        Column->addWidget(Choice);
    }
    sbNZOKBlankTemplates->setWidget(Column->parentWidget());
    sbNZOKBlankTemplates->setWidgetResizable(true);
    sbNZOKBlankTemplates->setFrameShape(QFrame::NoFrame);
    sbNZOKBlankTemplates->setFocusPolicy(Qt::NoFocus);
    sbNZOKBlankTemplates->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    const int Most = std::max(1, GeneralOptions->PrescriptionBlankFormItemsCountBeforeSettingScrollVisible());
    sbNZOKBlankTemplates->setFixedHeight(std::min(int(FTemplates.size()), Most) *
                                         QRadioButton("А").sizeHint().height());
    Choose(0);
}

void TPrescriptionBlankTypeParamForm::ShowLines(const TPrescription& Prescription)
{
    for (int Index = 0; Index < TPrescription::LineCount; ++Index) {
        const TPrescriptionItem& Line = Prescription.GetItem(Index);
        auto* Row = new QListWidgetItem(
            Line.HasArticle() ? Line.Article.NZOK_CODE() + " -> " + Line.Article.CYR_NAME() : "Свободен",
            lbxPrescriptionItems);
        Row->setData(Qt::UserRole, Line.HasArticle() ? Index : -1);
    }
    lbxPrescriptionItems->setCurrentRow(0);
    lbxPrescriptionItems->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    lbxPrescriptionItems->setFixedSize(60 * fontMetrics().averageCharWidth(),
                                       (TPrescription::LineCount + 1) *
                                           lbxPrescriptionItems->sizeHintForRow(0));
}

QStringList TPrescriptionBlankTypeParamForm::PrintOrder() const
{
    QStringList Order;
    for (int Place = 0; Place < lbxPrescriptionItems->count(); ++Place)
        Order << lbxPrescriptionItems->item(Place)->data(Qt::UserRole).toString();
    return Order;
}

void TPrescriptionBlankTypeParamForm::Choose(int Index)
{
    QAbstractButton* Choice = Index < 0 ? nullptr : FChoices.button(Index);
    if (!Choice)
        return;
    Choice->setChecked(true);
    Choice->setFocus();
}

void TPrescriptionBlankTypeParamForm::MoveLine(int By)
{
    const int Row = lbxPrescriptionItems->currentRow();
    lbxPrescriptionItems->insertItem(Row + By, lbxPrescriptionItems->takeItem(Row));
    lbxPrescriptionItems->setCurrentRow(Row + By);
}

bool TPrescriptionBlankTypeParamForm::KeyPreview(QKeyEvent& Key)
{
    const bool IsArrow = Key.key() == Qt::Key_Up || Key.key() == Qt::Key_Down;
    if (IsEnter(Key) && !(focusWidget() && ActionOf(*focusWidget())))
        acConfirm->Execute();
    else if (IsArrow && !lbxPrescriptionItems->hasFocus())
        Choose(FChoices.checkedId() + (Key.key() == Qt::Key_Up ? -1 : 1));
    else
        return false;
    return true;
}
