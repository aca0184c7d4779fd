#include "Src/deliveries/price-lists/SupplierPriceListsForm.h"

#include "Library/messages/WaitForm.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/GridCell.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/LineColours.h"
#include "Src/deliveries/price-lists/PriceList.h"
#include "Src/deliveries/price-lists/SupplierPriceListFormatEditDlg.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QFileInfo>
#include <QGuiApplication>

TSupplierPriceListsForm::TSupplierPriceListsForm(QWidget* Owner) : TGridForm("Ценови листи", Owner)
{
    for (const TKeyItem& Supplier :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM SUPPLIER ORDER BY NAME", "ID", "NAME"))
        cbSupplier->AddKeyItem(Supplier.Text, Supplier.Key);
    Lay({
        {"Доставчик :", cbSupplier, "Последна актуализация: ", lblLastActualizationTime},
        {dgrSuppliersData},
        {acRefreshPriceList, acEditPriceListFormat, acAddNewArticle, acArticleCode, acSpecialArticleCode,
         acAutoLinkByNZOKCodes, acClose},
    });
    acSpecialArticleCode->setToolTip("Съответствие по наименованието (Shift+F6)");
    acAutoLinkByNZOKCodes->setToolTip("Съответствия по НЗОК код; с Ctrl и към неактивни стоки");
    dgrSuppliersData->OnCell = [](TGridCell& Cell) {
        if (Cell["PHARMACY_CODE"].isNull())
            Cell.Background = AlarmingCell;
    };
    dgrSuppliersData->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrSuppliersData->addActions({acAddNewArticle, acArticleCode});
    ShowSupplier();
    ServeGrid(dgrSuppliersData);
    connect(cbSupplier, &QComboBox::currentIndexChanged, this,
            [this] { Guarded([this] { ShowSupplier(); }); });
    FormStore.Keep({cbSupplier});

    EnableWhen({acRefreshPriceList, acEditPriceListFormat},
               [this] { return cbSupplier->currentIndex() >= 0 && !FIsChainWarehouse; });
    EnableWhen({acAddNewArticle}, [this] { return !FList->IsEmpty() && (*FList)["PHARMACY_CODE"].IsNull(); });
    EnableWhen({acArticleCode, acSpecialArticleCode}, [this] { return !FList->IsEmpty(); });
}

void TSupplierPriceListsForm::ShowSupplier()
{
    FIsChainWarehouse = IsChainWarehouse(SupplierID());
    auto List = OpenPriceList(SupplierID());
    dgrSuppliersData->SetDataSet(List.get());
    FList = std::move(List);
    const QDateTime Updated = GetPriceListDate(SupplierID());
    lblLastActualizationTime->setText(
        Updated.isValid() ? FormatDateTime(FIsChainWarehouse ? "dd/mm/yyyy" : "dd/mm/yyyy hh:mm:ss", Updated)
                          : "---");
}

QString TSupplierPriceListsForm::ChooseFile() const
{
    const QString Path = AskOpenFile("Изберете ценова листа", AppOptions->BackupFolder(),
                                     {"Excel файл (*.xlsx *.xls)", "CSV файл (*.csv)"});
    if (Path.isEmpty())
        throw EAbort();
    if (!QStringList{"xls", "xlsx", "csv"}.contains(QFileInfo(Path).suffix().toLower()))
        throw EError("Можете да изберете само Excel или CSV файл!");
    return Path;
}

void TSupplierPriceListsForm::acRefreshPriceListExecute()
{
    const QString Path = ChooseFile();
    TRowFaults Faults;
    {
        TDVExecWaitForm Wait("Зареждане на файл... ");
        Wait.Show();
        Faults = ImportPriceList(SupplierID(), Path, [&](int Percent) {
            Wait.SetMessage(QString("Актуализиране на стойности...%1%").arg(Percent));
        });
    }
    ShowSupplier();
    if (!Faults.IsEmpty())
        ShowWarning("Ценовата листа има стойности, които не могат да бъдат прочетени.\r\n"
                    "Стоките, чиято цена без отстъпка е сред тях, не са взети.\r\n" +
                    Faults.ToText());
}

void TSupplierPriceListsForm::acEditPriceListFormatExecute()
{
    TSupplierPriceListFormatEditDlg(SupplierID(), ChooseFile(), this).ShowModal();
}

void TSupplierPriceListsForm::Link(int ArticleID)
{
    LinkSupplierCode(SupplierID(), ArticleID, (*FList)["SUPPLIER_CODE"].AsString());
    FList->Refresh();
}

void TSupplierPriceListsForm::acAddNewArticleExecute()
{
    TArticle Article;
    Article.SetANAME((*FList)["NAME"].AsString());
    Article.SetCYR_NAME(Article.ANAME());
    Article.SetNZOK_CODE((*FList)["NZOK_CODE"].AsString());
    if (Article.AddNew() && Article.ID() > 0) // in a chain the article may only be requested so far
        Link(Article.ID());
}

void TSupplierPriceListsForm::acArticleCodeExecute()
{
    if (int ID = (*FList)["PHARMACY_CODE"].AsInteger(); SelectArticle(ID))
        Link(ID);
}

void TSupplierPriceListsForm::acSpecialArticleCodeExecute()
{
    if (int ID = -1; SelectArticleExtended(ID, (*FList)["NAME"].AsString()))
        Link(ID);
}

void TSupplierPriceListsForm::acAutoLinkByNZOKCodesExecute()
{
    const bool InactiveToo = QGuiApplication::keyboardModifiers() & Qt::ControlModifier;
    TDVExecWaitForm Wait("Търсене на съответствия по НЗОК код...");
    Wait.Show();
    LinkPriceListByNZOKCodes(SupplierID(), InactiveToo);
    FList->Refresh();
}
