#include "Src/reports/catalogue/NewReportDialog.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/reports/ReportClasses.h"

#include <QComboBox>
#include <QCompleter>
#include <QLineEdit>

TNewReportDialog::TNewReportDialog(const QString& FixedClass, const QString& Parent)
    : TDVDialog("Данни за добавяне на справка")
{
    QStringList Classes =
        FillStringsFromQuery("SELECT DISTINCT DATACLASS FROM REPORT WHERE DATACLASS IS NOT NULL",
                             "DATACLASS") +
        GetReportDataClassNames();
    Classes.removeDuplicates();
    for (const QString& Class : Classes)
        cbxDataClass.Items.push_back({Class, static_cast<int>(cbxDataClass.Items.size())});
    cbxDataClass = static_cast<int>(Classes.indexOf(FixedClass));

    cbxParentMenu.Items = FillKeyedListsFromQuery(
        "SELECT ID, MENU_ITEM_NAME FROM REPORT WHERE DATACLASS IS NULL ORDER BY ID", "ID", "MENU_ITEM_NAME");
    for (const TKeyItem& Group : cbxParentMenu.Items)
        if (Group.Text == Parent)
            cbxParentMenu = Group.Key;
    cbxParentMenu.Items.insert(cbxParentMenu.Items.begin(), {"Справки", TopLevel});
}

QVariant TNewReportDialog::ParentMenu() const
{
    if (cbxParentMenu == TopLevel)
        return {};
    return std::ranges::find(cbxParentMenu.Items, cbxParentMenu(), &TKeyItem::Key)->Text;
}

QComboBox& TNewReportDialog::DataClasses() const
{
    return *static_cast<QComboBox*>(cbxDataClass.Control());
}

void TNewReportDialog::InitForm()
{
    constexpr int LongestName = 100;
    TDVDialog::InitForm();
    QComboBox& Classes = DataClasses();
    Classes.setEnabled(cbxDataClass < 0);
    Classes.setEditable(true); // there are too many to look through
    Classes.setInsertPolicy(QComboBox::NoInsert);
    Classes.completer()->setCompletionMode(QCompleter::PopupCompletion);
    Classes.completer()->setFilterMode(Qt::MatchContains);
    for (QWidget* Edit : {edMenuName.Control(), edReportName.Control()})
        static_cast<QLineEdit*>(Edit)->setMaxLength(LongestName);
    edReportName.Control()->setToolTip(
        "Наименование на справката във базата данни. Това наименование трябва да "
        "е уникално за всяка нова справка");
}

void TNewReportDialog::CheckForm()
{
    const int Class = DataClasses().findText(DataClasses().currentText().trimmed(), Qt::MatchFixedString);
    QWidget* Missing = Class < 0                                    ? cbxDataClass.Control()
                       : edMenuName.Entered().trimmed().isEmpty()   ? edMenuName.Control()
                       : edReportName.Entered().trimmed().isEmpty() ? edReportName.Control()
                                                                    : nullptr;
    if (!Missing)
        return DataClasses().setCurrentIndex(Class);
    Missing->setFocus();
    throw EError("Непълни данни. Въведете стойности за всички полета.");
}
