#include "Src/shared-ui/choosing/CheckedListForm.h"

TCheckedListForm::TCheckedListForm(const QString& Title, const std::vector<TCheckedItem>& Items,
                                   QWidget* Owner)
    : TTVNForm(Title, Owner)
{
    for (const TCheckedItem& Item : Items) {
        auto* Line = new QListWidgetItem(Item.Text, lbItems);
        Line->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable);
        Line->setCheckState(Item.Checked ? Qt::Checked : Qt::Unchecked);
    }
    lbItems->setCurrentRow(0);
    Lay({{lbItems}, {acAll, acNone}, {acConfirm, acCancel}});
}

void TCheckedListForm::CheckAll(Qt::CheckState State)
{
    for (int Item = 0; Item < lbItems->count(); ++Item)
        lbItems->item(Item)->setCheckState(State);
}

bool SelectChecked(const QString& Title, std::vector<TCheckedItem>& Items, QWidget* Owner)
{
    TCheckedListForm Form(Title, Items, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    for (int Item = 0; Item < static_cast<int>(Items.size()); ++Item)
        Items[Item].Checked = Form.IsChecked(Item);
    return true;
}
