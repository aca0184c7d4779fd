#include "Src/report-catalogue/parameters/MultipleInvDocsLookupForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/DisplaySettings.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

#include <QKeyEvent>

TMultipleInvDocsLookupForm::TMultipleInvDocsLookupForm(const QList<int>& MarkedIDs, QWidget* Owner)
    : TTVNForm("Изберете инв. протокол...", Owner)
{
    const QString IsMarked = MarkedIDs.isEmpty() ? "FALSE" : "TRUE" + Only("ID", MarkedIDs);
    FData.Open();
    FData.CopyFrom(
        *OpenQuery("SELECT IIF(" + IsMarked + R"(, 'T', 'F') IS_MARKED, ID, DOCUMENT_NO, DOCUMENT_DATE, REMARK
                              FROM INV_COR
                              WHERE DOCUMENT_TYPE_ID = 2
                              ORDER BY ID)"));
    FData.First();
    dgrData->SetDataSet(&FData);
    dgrData->SetSelect(TGrid::ESelect::Rows);
    dgrData->setTabKeyNavigation(false);
    dgrData->addActions({acMarkSelected, acUnMarkSelected, acMarkAll, acUnMarkAll});
    dgrData->setContextMenuPolicy(Qt::ActionsContextMenu);
    connect(dgrData, &TGrid::DoubleClicked, this, [this] { Guarded([this] { ToggleCurrent(); }); });
    for (TAction* Action : {acOk, acMarkSelected, acUnMarkSelected, acMarkAll, acUnMarkAll})
        Action->setEnabled(!FData.IsEmpty());
    Lay({{dgrData}, {acInfo, acOk, acCancel}});
    resize(fontMetrics().horizontalAdvance('0') * 100, fontMetrics().height() * 24);
    FormStore.Keep({dgrData});
}

QList<int> TMultipleInvDocsLookupForm::MarkedIDs() const
{
    QList<int> IDs;
    for (const auto& Document : FData.Rows())
        if (IsTrue(Document["IS_MARKED"].toString()))
            IDs += Document["ID"].toInt();
    return IDs;
}

void TMultipleInvDocsLookupForm::Mark(bool Is)
{
    FData.Edit();
    FData["IS_MARKED"] = Is ? "T" : "F";
    FData.Post();
}

void TMultipleInvDocsLookupForm::MarkAll(bool Is)
{
    FData.ChangeShown([=, this] { Mark(Is); });
}

void TMultipleInvDocsLookupForm::MarkSelected(bool Is)
{
    const TDataSet& Shown = FData;
    QSet<int> IDs;
    for (const int Row : dgrData->SelectedRows())
        IDs += Shown.Value(Row, "ID").toInt();
    FData.ChangeShown([&] {
        if (IDs.contains(FData["ID"].AsInteger()))
            Mark(Is);
    });
}

void TMultipleInvDocsLookupForm::ToggleCurrent()
{
    if (!FData.IsEmpty())
        Mark(!FData["IS_MARKED"].AsBoolean());
}

bool TMultipleInvDocsLookupForm::KeyPreview(QKeyEvent& Key)
{
    if (focusWidget() != dgrData)
        return false;
    if (Key.key() == Qt::Key_Space)
        return ToggleCurrent(), true;
    if (IsEnter(Key))
        return acOk->Execute(), true;
    return false;
}

void TMultipleInvDocsLookupForm::acInfoExecute()
{
    ShowHelpBalloon(
        *dgrData, Format("Избрани инв. протоколи: %d / %d", {MarkedIDs().size(), int(FData.Rows().size())}) +
                      "\nВ таблицата може да се избират няколко протокола наведнъж и след това да се "
                      "редактират с десен бутон на мишката!");
}

void TMultipleInvDocsLookupForm::acOkExecute()
{
    if (MarkedIDs().isEmpty())
        throw EError("Няма маркирани инв. протоколи!");
    if (Confirm("Сигурни ли сте, че желаете да продължите с избраните от вас инв. прот.?"))
        CloseWith(mrOk);
}

bool SelectMarkedInvDocs(QList<int>& IDs, QWidget* Owner)
{
    TMultipleInvDocsLookupForm Form(IDs, Owner);
    if (Form.ShowModal() != mrOk)
        return false;
    IDs = Form.MarkedIDs();
    return true;
}
