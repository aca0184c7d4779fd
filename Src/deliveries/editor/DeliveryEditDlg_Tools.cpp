#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/editor/ArticleDeliveriesInfoForm.h"
#include "Src/deliveries/editor/PriceCheckForm.h"
#include "Src/deliveries/price-changes/ChangeSalePricesForm.h"
#include "Src/deliveries/receipt/LotLabels.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"

#include <QMenu>

QList<const TDeliveryLine*> TDeliveryEditDlgForm::ShownLines() const
{
    QList<const TDeliveryLine*> Lines;
    for (int Row = 0; Row < FView.KnownRows(); ++Row)
        Lines += ObjectAt(FLines, FView, Row);
    return Lines;
}

void TDeliveryEditDlgForm::acBarcodeFindExecute()
{
    QString Text;
    if (!InputQueryWithIcon("Търсене на стока", "Въведете Баркод/Код/НЗОК код/Име :", Text))
        return;
    if (!FView.Locate("ARTICLE_ID", FindArticleIDByText(Text.trimmed(), {.IncludeNotSalable = true})))
        throw EError("Търсеното от вас лекарство не бе намерено!");
    dgrDeliveryItems->setFocus();
}

void TDeliveryEditDlgForm::acChangeCheckedStateExecute()
{
    TDeliveryLine& Line = *CurrentLine();
    if (Line.IsChecked && Line.ID > 0)
        ChangeDatabase({lkStock}, [&] {
            ExecSQL("DELETE FROM DELIVERY_ITEM_CHECK WHERE ID = :ID", {{"ID", Line.ID}});
        });
    Line.IsChecked = !Line.IsChecked;
    LinesChanged(&Line);
}

void TDeliveryEditDlgForm::acAllowForSaleExecute()
{
    if (!FRelease)
        FRelease = AskRelease(this);
    if (!FRelease)
        return;
    TDeliveryLine& Line = *CurrentLine();
    Line.IS_NOT_FOR_SALE = false;
    Line.IsModified = true;
    LinesChanged(&Line);
}

void TDeliveryEditDlgForm::acExportExecute()
{
    const QString Ending = FDelivery.IsNZOK() ? ".K$$" : ".S$$";
    const QString Name = FDelivery.INVOICE_NO().isEmpty() ? FDelivery.SupplierName : FDelivery.INVOICE_NO();
    QString Path =
        AskSaveFile("Запиши като", SafeFileName(Name) + Ending, {QString("*%1 (*%1)").arg(Ending)});
    if (Path.isEmpty())
        return;
    if (!Path.endsWith(Ending))
        Path += Ending;
    WriteFile(Path, [this](QIODevice& File) {
        WriteAll(File, ToWin1251(ExportedDeliveryText(ShownLines(), FDelivery.IsNZOK())));
    });
    ShowInfo("Експортирането приключи!");
}

void TDeliveryEditDlgForm::acBarcodesExecute()
{
    TLotLabels Labels(FDelivery.DeliveryKind());
    for (const TDeliveryLine* Line : ShownLines())
        if (Line->PRINT_BARCODE)
            Labels.AddArticleLabels(*Line, int(std::lrint(double(Line->QUANTITY) / Line->Factor())));
    Labels.Print();
}

void TDeliveryEditDlgForm::acBarcodeItemExecute()
{
    const TDeliveryLine& Line = *CurrentLine();
    if (!Line.PRINT_BARCODE || !Line.HAS_BARCODE) {
        ShowWarning("Избраната стока не е отбелязана за печат на баркод!");
        return;
    }
    TLotLabels Labels(FDelivery.DeliveryKind());
    Labels.AddArticleLabels(Line, Line.PacksNeeded());
    Labels.Print();
}

void TDeliveryEditDlgForm::acShowLastPricesExecute()
{
    if (!dgrDeliveryItems->HasColumn("LAST_SALE_PRICE")) {
        dgrDeliveryItems->AddColumn({"LAST_SUPPL_UNIT_PRICE", "Посл. цени|Дост. цена", 10, "0.00"});
        dgrDeliveryItems->AddColumn({"LAST_SALE_PRICE", "Посл. цени|Прод. цена", 10, "0.00"});
    }
    const auto Read = AppOptions->ShowBeforeLastArticlePricesInDelivery() ? GetArticleBeforeLastDeliveryPrices
                                                                          : GetArticleLastDeliveryPrices;
    for (TDeliveryLine& Line : FLines) {
        const TDeliveryPrices Last = Read(Line.ARTICLE_ID, FDelivery.DeliveryKind());
        Line.LAST_SUPPL_UNIT_PRICE = Last.SupplierUnitPrice;
        Line.LAST_SALE_PRICE = Last.SalePrice;
    }
    ShowLines(CurrentLine());
    dgrDeliveryItems->SetCurrentField("LAST_SALE_PRICE");
}

void TDeliveryEditDlgForm::acCheckItemsPriceExecute()
{
    TArticleDeliveriesPriceCheckFrm(FLines.Items(), FDelivery.IsNZOK(), this).ShowModal();
}

void TDeliveryEditDlgForm::acArticleHistoryExecute()
{
    TArticleDeliveriesInfoForm(FArticle->ID(), FDelivery.ID(), FDelivery.DEL_TYPE_ID(), this).ShowModal();
}

void TDeliveryEditDlgForm::acChangeSalePricesAsModalExecute()
{
    TChangeSalePricesForm(FDelivery.ID(), this).ShowModal();
}

void TDeliveryEditDlgForm::acChangeArticleSalePricesExecute()
{
    TChangeSalePricesForm Form(FDelivery.ID(), this);
    Form.StartWith(FArticle->ID(), Currency(FPrices.RoundedSalePrice()), FDelivery.DEL_TYPE_ID());
    Form.ShowModal();
}

// Shows what may be needed of the main menu: it can't be reached
// while the editor is open, and a customer may be waiting.
void TDeliveryEditDlgForm::acMenuExecute()
{
    auto* Menu = NewPopupMenu(this);
    Menu->addMenu("Доставка")->addAction(acChangeSalePricesAsModal);
    QMenu& Selling = *Menu->addMenu("Продажба");
    AddMainActions(Selling, {"acDirectSale", "acDrugSale", "acNZOKSale", "acPrescriptionCalc"});
    if (AppOptions->EnableRCDisplay())
        AddMainActions(Selling, {"acPrescriptionPriceCalc"});
    AddReportsAndHelp(*Menu);
    PopUpAtButton(*Menu, *acMenu);
}
