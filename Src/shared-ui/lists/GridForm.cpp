#include "Src/shared-ui/lists/GridForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/grid/Export.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/grid/PrintGrid.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QMenu>
#include <QRegularExpression>
#include <QScreen>
#include <QScrollBar>

TGridForm::TGridForm(const QString& Caption, QWidget* Owner) : TTVNForm(Caption, Owner)
{
    acFilter->setCheckable(true);
    acFilter->OnUpdate = [this] {
        acFilter->setEnabled(FGrid && FGrid->DataSet() && FGrid->DataSet()->CanFilter());
        acFilter->setChecked(FGrid && FGrid->Filter().IsActive());
    };
    for (TAction* Action : {acExport, acPrint})
        Action->OnUpdate = [this, Action] {
            Action->setEnabled(FGrid && FGrid->DataSet() && FGrid->DataSet()->IsOpen() &&
                               !FGrid->DataSet()->IsEmpty());
        };
}

void TGridForm::ServeGrid(TGrid* Grid)
{
    FGrid = Grid;
    FScan.emplace(*Grid);
    FormStore.Keep({Grid});
    connect(Grid, &TGrid::DoubleClicked, this, [this] { OpenRow(); });
    connect(&Grid->Filter(), &TGridFilter::EditMade, this, [](QLineEdit& Edit) {
        if (ReadScannedCodes)
            ReadScannedCodes(Edit);
    });
}

bool TGridForm::OpenScanned(const QString&)
{
    return false;
}

bool TGridForm::KeyPreview(QKeyEvent& Key)
{
    const QString Code = FScan ? FScan->See(Key) : QString();
    if (!Code.isEmpty() && OpenScanned(Code))
        return true;
    if (!IsPlainEnter(Key) || !FGrid || !FGrid->hasFocus())
        return false;
    if (FScan->IsQuick()) {
        if (!Code.isEmpty() && !FGrid->Search().GoTo(Code)) // its letters may have come as Cyrillic ones
            throw EError(Format("Кодът \"%s\" не е намерен в избраната колона.", {Code}));
        FGrid->Search().End(); // the next code is no continuation
    }
    if (FGrid->IsEditable()) // there Enter is for the cell
        return false;
    OpenRow();
    return true;
}

void TGridForm::FitToColumns()
{
    const int Letter = fontMetrics().height();
    const int Width =
        FGrid->horizontalHeader()->length() + FGrid->verticalScrollBar()->sizeHint().width() + 3 * Letter;
    const QSize Screen = screen()->availableSize();
    const QSize Room(Screen.width() - Letter, Screen.height() * 9 / 10);
    resize(QSize(std::max({Width, sizeHint().width(), 30 * Letter}), 32 * Letter).boundedTo(Room));
}

void TGridForm::acFilterExecute()
{
    TGridFilter& Filter = FGrid->Filter();
    Filter.SetActive(!Filter.IsActive());
    if (Filter.IsActive())
        Filter.FocusEdit();
}

void TGridForm::acColumnsExecute()
{
    auto* Menu = NewPopupMenu(this);
    FGrid->FillColumnsMenu(*Menu);
    PopUpAtButton(*Menu, *acColumns);
}

void TGridForm::acExportExecute()
{
    FGrid->Filter().Apply();
    const QString Name =
        QString(windowTitle())
            .replace(QRegularExpression("[^\\w .()-]", QRegularExpression::UseUnicodePropertiesOption), "-");
    const QString Path =
        AskSaveFile("Експорт", Name + ".xls",
                    {"XLS (*.xls)", "CSV (*.csv)", "HTML (*.html)", "RTF (*.rtf)", "TXT (*.txt)"});
    if (!Path.isEmpty())
        ExportGrid(*FGrid, Path);
}

void TGridForm::PrintRows()
{
    FGrid->Filter().Apply();
    TPrintGrid Print(*FGrid);
    Print.Title = windowTitle();
    Print.Header = FGrid->Filter().Description();
    Print.Preview(this);
}
