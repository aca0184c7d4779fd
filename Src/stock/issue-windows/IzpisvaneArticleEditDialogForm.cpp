#include "Src/stock/issue-windows/IzpisvaneArticleEditDialogForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/grid/GridSearch.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleOffers.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"
#include "Src/stock/issue-windows/IzpisvaneParcelEditDialogForm.h"
#include "Src/stock/issue-windows/IzpisvanePaymentDlgForm.h"
#include "Src/stock/issues/DeliveryFileWriter.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Src/stock/Stock.h"
#include "Src/verification/PackScanning.h"

#include <QGuiApplication>
#include <QMenu>

TIzpisvaneArticleEditDialogForm::TIzpisvaneArticleEditDialogForm(TIzpisvane& Document,
                                                                 TPharmacyOrderInvCorInfo* Order,
                                                                 QWidget* Owner)
    : TTVNForm(Document.GetCaption(), Owner), Rows(Document), FDocument(Document), FOrder(Order)
{
    if (Order)
        FImportLog = ImportPharmacyOrder(Document, *Order);
    dgrArticles->SetDataSet(&Rows);
    dgrArticles->OnCell = [](TGridCell& Cell) {
        if (Cell.Is("ARTICLE_NAME"))
            MarkArticleName(Cell);
    };
    dgrArticles->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(dgrArticles, &QWidget::customContextMenuRequested, this, [this] {
        auto* Menu = NewPopupMenu(this);
        Menu->addActions({acAdd, acEdit, acDelete});
        Menu->popup(QCursor::pos());
    });
    connect(dgrArticles, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field == "EMVS_BARCODES_STATUS" && CurrentArticle().IsEMVSProduct)
            Guarded([this] { ShowEMVSPackResults(CurrentArticle().EMVSInfo); });
        else
            acEdit->Execute();
    });
    connect(cbPrintInvoice, &QCheckBox::clicked, this, [this](bool Checked) {
        if (Checked)
            Guarded([this] { EditInvoiceData(); });
    });
    FormStore.Keep({dgrArticles});

    Lay({{Toolbar({acAdd, acEdit, acDelete, acAddGS1Barcode, nullptr, acPrint, acPrintPackingList, acExport,
                   nullptr, acMenu})},
         {dgrArticles},
         {cbPrintInvoice, cbEMVSVerify, panLoyaltyInfo},
         {acDeleteInvoice, acPaymentInfo, acLoyaltyInvCorRemark, acTransferToSale, acClose, acCancel}});
    SetUpActions();
    SetUpPacks();
    AddShortcutsAction(*this);
    ShowDocument();
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 32);
    dgrArticles->SetCurrentField("ARTICLE_NAME");
    dgrArticles->setFocus();
}

void TIzpisvaneArticleEditDialogForm::SetUpActions()
{
    const auto HasRow = [this] { return !Rows.IsEmpty(); };
    EnableWhen({acAdd}, [this] { return MayChangeLines() && !FDocument.HasInvoice(); });
    EnableWhen({acEdit}, [=, this] { return HasRow() && MayChangeLines(); });
    EnableWhen({acDelete}, [=, this] { return HasRow() && MayChangeLines() && !FDocument.HasInvoice(); });
    EnableWhen({acExport, acPrint, acPrintPackingList}, HasRow);
    EnableWhen({acPaymentInfo}, [this] { return !FDocument.HasInvoice(); });
    EnableWhen({acAddGS1Barcode},
               [=, this] { return HasRow() && !FReadOnly && CurrentArticle().IsEMVSProduct; });
    EnableWhen({acTransferToSale}, [=, this] { return HasRow() && !FReadOnly; });
    EnableWhen({acToggleInvoice}, [this] { return cbPrintInvoice->isVisible(); });
    EnableWhen({acClose},
               [this] { return !dgrArticles->Search().IsActive(); }); // there its key finds the next row
    acDeleteInvoice->OnUpdate = [this] {
        acDeleteInvoice->setVisible(FDocument.HasInvoice() && !N18Mode && HasRight(raDeleteInvoices) &&
                                    QGuiApplication::queryKeyboardModifiers() & Qt::ControlModifier);
    };
    acDeleteInvoice->setVisible(false);

    const bool IsPaid = FDocument.Kind == ikProtocol && !N18Mode && !FDocument.Loyalty && !FOrder;
    cbPrintInvoice->setVisible(IsPaid);
    acPaymentInfo->setVisible(IsPaid);
    acPrintPackingList->setVisible(GeneralOptions->WholeSalerMode() && IssueHooks.PrintPackingList);
    acPrintPackingList->setToolTip("Опаковъчен лист");
    acLoyaltyInvCorRemark->setToolTip("Коментар по програма \"Лоялност\"");
    acAddGS1Barcode->setToolTip("Добави баркод за верификация (Ctrl+1)");
    acMenu->setToolTip("Главно меню");
}

void TIzpisvaneArticleEditDialogForm::SetUpPacks()
{
    const bool IsOn = IsEMVSVerifyOn(pdInvCor);
    cbEMVSVerify->setChecked(VerifiesPacks());
    cbEMVSVerify->setEnabled(false);
    cbEMVSVerify->setVisible(IsOn);
    acAddGS1Barcode->setVisible(VerifiesPacks());
    if (!IsOn)
        for (const char* Field : {"EMVS_BARCODES_STATUS", "EMVS_BARCODES_INFO"})
            dgrArticles->RemoveColumn(Field);
}

void TIzpisvaneArticleEditDialogForm::ShowDocument(int ArticleID)
{
    const TIzpisvane& D = FDocument;
    FReadOnly = D.IsReadOnly();
    Rows.Fill();
    Rows.Locate("ARTICLE_ID", ArticleID);
    if (OnChanged)
        OnChanged();

    setWindowTitle(Format("%s Документ No: %d", {D.GetCaption(), D.DocumentNo}) +
                   (D.HasInvoice() ? " Фактура №: " + D.InnerInvoiceNo.toString() : QString()));
    cbPrintInvoice->setChecked(cbPrintInvoice->isChecked() || D.HasInvoice());
    cbPrintInvoice->setEnabled(!D.HasInvoice());
    acTransferToSale->setVisible(D.Kind == ikProtocol && !D.IsNZOK && !D.IsNew() && !D.Loyalty &&
                                 IssueHooks.TransferToSale); // goods that were given for points are paid

    const bool SpendsPoints = D.Loyalty && D.IsNew();
    panLoyaltyInfo->setVisible(SpendsPoints);
    acLoyaltyInvCorRemark->setVisible(SpendsPoints);
    if (SpendsPoints) {
        const int OnCard = int(D.Loyalty->PointsAccumulated), Used = int(D.TotalLoyaltyPoints());
        panLoyaltyInfo->setText(
            Format("Натрупани точки : %d     Използвани точки : %d     Оставащи точки : %d",
                   {OnCard, Used, OnCard - Used}));
    }
}

void TIzpisvaneArticleEditDialogForm::DoAfterShow()
{
    ShowLines("Предупреждения при импортиране", std::exchange(FImportLog, {}));
}

bool TIzpisvaneArticleEditDialogForm::KeyPreview(QKeyEvent& Key)
{
    if (const QString Code = FScan.See(Key); !Code.isEmpty()) {
        AddScanned(Code);
        return true;
    }
    if (!IsPlainEnter(Key) || !dgrArticles->hasFocus())
        return false;
    acEdit->Execute();
    return true;
}

TIzpisvaneArticle& TIzpisvaneArticleEditDialogForm::CurrentArticle()
{
    return FDocument.ArticleFor(Rows["ARTICLE_ID"].AsInteger());
}

bool TIzpisvaneArticleEditDialogForm::MayChangeLines() const
{
    return FDocument.Loyalty ? FDocument.IsNew() : !FReadOnly;
}

bool TIzpisvaneArticleEditDialogForm::SelectArticleToIssue(int& ID) const
{
    if (FDocument.Loyalty)
        return SelectLoyaltyBonusArticle(ID);
    return SelectArticleLookup(ID, {.NZOKOnly = FDocument.IsNZOK, .Lots = ELots::InStock},
                               {.Barcodes = true,
                                .Info = AppOptions->ShowArticleAdditionalInfoF1SaleEditDlg(),
                                .Shelf = AppOptions->ShowArticleShelfF1SaleEditDlg()});
}

void TIzpisvaneArticleEditDialogForm::acAddExecute()
{
    if (int ID = -1; SelectArticleToIssue(ID))
        EditLots(ID);
}

void TIzpisvaneArticleEditDialogForm::AddScanned(const QString& Code)
{
    if (FDocument.Loyalty) // goods for points are chosen from a list of their own
        return acAdd->Execute();
    if (!acAdd->isEnabled())
        return;
    const int ID = FindArticleIDByText(Code, {.NZOKOnly = FDocument.IsNZOK, .Lots = ELots::InStock});
    if (ID < 0)
        throw EError(Format("Няма налична стока с баркод %s.", {ReadBarcode(Code)}));
    EditLots(ID);
}

void TIzpisvaneArticleEditDialogForm::EditLots(int ArticleID)
{
    CheckArticleMayMove(ArticleID, FDocument.FromStore());
    TIzpisvaneArticle& Article = FDocument.ArticleFor(ArticleID);
    if (TIzpisvaneParcelEditDialogForm(FDocument, Article, this).Execute() && Article.GivenQuantity() == 0)
        Article.Remove();
    ShowDocument(ArticleID);
}

void TIzpisvaneArticleEditDialogForm::acDeleteExecute()
{
    if (!Confirm("Сигурни ли сте, че желаете да изтриете тази стока?"))
        return;
    TIzpisvaneArticle& Article = CurrentArticle();
    if (Article.IsStored())
        CheckArticleMayMove(Article.ArticleID, FDocument.FromStore());
    Article.Remove();
    ShowDocument();
}

void TIzpisvaneArticleEditDialogForm::acAddGS1BarcodeExecute()
{
    TIzpisvaneArticle& Article = CurrentArticle();
    FPacksScanned |= ScanEMVSPack(Article.EMVSInfo, {}, IsEMVSRealtimeCheckOn(pdInvCor),
                                  ArticleProductCheck(Article.ArticleID, HasRight(raEditArticles)),
                                  FDocument.GetEMVSProductStateID());
    ShowDocument(Article.ArticleID);
}

void TIzpisvaneArticleEditDialogForm::acExportExecute()
{
    const QString FileName =
        AskSaveFile("Експорт", {}, {"Файл за автоматично завеждане (*.S$$)", "Всички файлове (*.*)"});
    if (!FileName.isEmpty())
        ShowLines("Предупреждения", ExportToDeliveryFile(FDocument, FileName));
}

void TIzpisvaneArticleEditDialogForm::acPrintPackingListExecute()
{
    IssueHooks.PrintPackingList(FDocument);
}

void TIzpisvaneArticleEditDialogForm::acMenuExecute()
{
    auto* Menu = NewPopupMenu(this);
    AddMainActions(*Menu->addMenu("Продажба"), {"acFreeDelivery", "acDeliveryCorrection", "acDirectSale"});
    AddFundMenu(*Menu);
    AddReportsAndHelp(*Menu);
    PopUpAtButton(*Menu, *acMenu);
}

void TIzpisvaneArticleEditDialogForm::acPaymentInfoExecute()
{
    TIzpisvanePaymentDlgForm(FDocument, this).ShowModal();
}

void TIzpisvaneArticleEditDialogForm::acLoyaltyInvCorRemarkExecute()
{
    InputQueryDlg("Програма \"Лоялност\"", "Коментар", FDocument.Loyalty->Remark);
}

void TIzpisvaneArticleEditDialogForm::acTransferToSaleExecute()
{
    if (FDocument.IsModified() || FPacksScanned)
        throw EError(
            "Протоколът има незаписани промени. Приключете го, отворете го отново и тогава го прехвърлете.");
    if (!Confirm(
            "Прехвърлянето на позициите от протокола към директна продажба \r\nще доведе до създаване на допълнителни "
            "документи, свързани с движението на  \r\nстоките.\r\nСигурни ли сте, че желаете да продължите?") ||
        !CheckN18DeviceBeforeSale())
        return;
    TransformProtocolToSale(FDocument, IssueHooks.TransferToSale);
    ShowDocument();
}
