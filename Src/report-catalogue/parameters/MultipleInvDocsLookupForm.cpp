#include "Src/report-catalogue/parameters/MultipleInvDocsLookupForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"
#include "Src/shared-ui/forms/DisplaySettings.h"

#include <QKeyEvent>

#include <numeric>

namespace {

enum { MarkField, IDField };

} // namespace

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
        Action->setEnabled(FData.KnownRows() > 0);
    Lay({{dgrData}, {acInfo, acOk, acCancel}});
    resize(fontMetrics().horizontalAdvance('0') * 100, fontMetrics().height() * 24);
    FormStore.Keep({dgrData});
}

QList<int> TMultipleInvDocsLookupForm::AllRows() const
{
    QList<int> Rows(FData.KnownRows());
    std::iota(Rows.begin(), Rows.end(), 0);
    return Rows;
}

QList<int> TMultipleInvDocsLookupForm::IDsOf(const QList<int>& Rows) const
{
    QList<int> IDs;
    for (int Row : Rows)
        IDs += FData.Value(Row, IDField).toInt();
    return IDs;
}

QList<int> TMultipleInvDocsLookupForm::MarkedIDs() const
{
    QList<int> Rows = AllRows();
    Rows.removeIf([this](int Row) { return !IsTrue(FData.Value(Row, MarkField).toString()); });
    return IDsOf(Rows);
}

// By their keys: in a list that is sorted by the mark the rows move.
void TMultipleInvDocsLookupForm::Mark(const QList<int>& Rows, bool Is)
{
    const QVariant Current = FData.Value(FData.Row(), IDField);
    for (int ID : IDsOf(Rows)) {
        FData.Locate("ID", ID);
        FData.Edit();
        FData.SetValue(MarkField, Is ? "T" : "F");
        FData.Post();
    }
    FData.Locate("ID", Current);
}

void TMultipleInvDocsLookupForm::ToggleCurrent()
{
    if (FData.KnownRows() > 0)
        Mark({FData.Row()}, !IsTrue(FData.Value(FData.Row(), MarkField).toString()));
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
    ShowHelpBalloon(*dgrData,
                    Format("Избрани инв. протоколи: %d / %d", {MarkedIDs().size(), FData.KnownRows()}) +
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
