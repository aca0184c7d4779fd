#include "Src/deliveries/price-changes/ChangeSalePricesForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Platform/forms/FormPart.h"
#include "Platform/forms/Guard.h"
#include "Platform/grid/GridCell.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/price-changes/ChangeSalePricesEditDlg.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/shared-ui/forms/ActionStates.h"

TChangeSalePricesForm::TChangeSalePricesForm(int EditedDeliveryID, QWidget* Owner)
    : TGridForm("Промяна на продажните цени определени при доставка", Owner),
      FEditedDeliveryID(EditedDeliveryID),
      FLots(CreateLotsInStockQuery())
{
    for (int Key = 0; const char* Store : {"Всички", "Своб. прод.", "Здравна каса"})
        cbDeliveryType->AddKeyItem(Store, Key++);
    TLayoutRow Article{"Стока :", edArticle, SideButton(acSelectArticle), lblArticleName};
    acCheckAvailability->setVisible(MayAskTheChain());
    if (acCheckAvailability->isVisible())
        Article.insert(Article.end() - 1, SideButton(acCheckAvailability));
    Lay({
        Article,
        {"Склад:", cbDeliveryType, cbOnlyAvailable},
        {dgrDeliveries},
        {acEdit, acChangeAll, acRemark, acClose},
    });
    edArticle->setFixedWidth(fontMetrics().horizontalAdvance('0') * 20);
    if (ReadScannedCodes)
        ReadScannedCodes(*edArticle);

    FLots->KeyFields = "DELIVERY_ITEM_ID";
    FLots->Open();
    dgrDeliveries->SetDataSet(FLots.get());
    dgrDeliveries->SortBy("DOCUMENT_NO");
    dgrDeliveries->OnCell = [this](TGridCell& Cell) {
        if (Cell.Is("QNT_LEFT_VISUAL"))
            Cell.Text = QuantityToMeasuresText(Cell["QUANTITY_LEFT"].toInt(), -1, FMeasures);
    };
    ServeGrid(dgrDeliveries);
    FitToColumns();
    FormStore.Keep({cbDeliveryType, cbOnlyAvailable});
    FormStore.RestorePlacement();

    edArticle->OnValueChanged = [this](const QVariant&, const QVariant& Text) {
        OpenScanned(Text.toString().trimmed());
    };
    connect(cbDeliveryType, &QComboBox::currentIndexChanged, this,
            [this] { Guarded([this] { RefreshLots(); }); });
    EnableWhen({acEdit, acChangeAll}, [this] { return !FLots->IsEmpty(); });
    EnableWhen({acRemark}, [this] { return !FCorrection.IsEmpty(); });
    EnableWhen({acCheckAvailability}, [this] { return FArticleID > 0; });
    edArticle->setFocus();
}

void TChangeSalePricesForm::StartWith(int ArticleID, Currency SalePrice, int DeliveryTypeID)
{
    cbDeliveryType->SetKeyValue(DeliveryTypeID == 2 ? 2 : 1);
    ShowArticle(ArticleID);
    FStartSalePrice = SalePrice;
    FStartsAtOnce = true;
}

void TChangeSalePricesForm::DoAfterShow()
{
    TGridForm::DoAfterShow();
    if (std::exchange(FStartsAtOnce, false))
        acChangeAll->Execute();
}

void TChangeSalePricesForm::ShowArticle(int ID)
{
    if (ID != FArticleID)
        FStartSalePrice = 0;
    FArticleID = qMax(0, ID);
    FMeasures = LoadArticleMeasures(FArticleID);
    edArticle->SetValue(FArticleID ? QVariant(QString::number(FArticleID)) : QVariant());
    lblArticleName->setText(GetArticleCyrName(FArticleID));
    RefreshLots();
    if (FArticleID)
        dgrDeliveries->setFocus();
}

// Shows the lots of a pack that is scanned while the list has the focus.
bool TChangeSalePricesForm::OpenScanned(const QString& Code)
{
    ShowArticle(FindArticleIDByText(Code, {.IncludeNotSalable = true}));
    return true;
}

void TChangeSalePricesForm::RefreshLots()
{
    FLots->SetParam("ARTICLE_ID", FArticleID);
    FLots->SetParam("DELIVERY_TYPE_ID", qMax(0, cbDeliveryType->KeyValue()));
    FLots->Refresh();
}

bool TChangeSalePricesForm::IsLotOfEditedDelivery(int Row)
{
    if (FLots->Value(Row, "DELIVERY_ID").toInt() != FEditedDeliveryID)
        return false;
    ShowError(
        "Избраната позиция е от доставка, която се редактира в момента!\rНе се разрешава променянето на продажната й цена!");
    return true;
}

void TChangeSalePricesForm::acSelectArticleExecute()
{
    if (int ID = FArticleID;
        SelectStockArticle(ID, qMax(0, cbDeliveryType->KeyValue()), cbOnlyAvailable->isChecked()))
        ShowArticle(ID);
}

void TChangeSalePricesForm::acEditExecute()
{
    if (IsLotOfEditedDelivery(FLots->Row()))
        return;
    if (TChangeSalePricesEditDlgForm((*FLots)["DELIVERY_ITEM_ID"].AsInteger(), FCorrection, this)
            .ShowModal() == mrOk)
        RefreshLots();
}

void TChangeSalePricesForm::acChangeAllExecute()
{
    QString Typed = FormatFloat(
        "0.00", FStartSalePrice > 0 ? FStartSalePrice : FLots->Value(0, "SALE_PRICE").value<Currency>());
    if (!InputQueryDlg("Въведете нова прод. цена", "Нова цена :", Typed))
        return;
    bool IsNumber = false;
    const Currency Price = Currency::FromString(Typed, &IsNumber);
    if (!IsNumber || Price < Currency(0.01) || Price > Currency(LargestTypedAmount))
        throw EError("Невалидна стойност за прод. цена!");
    QList<int> Lots;
    for (int Row = 0; Row < FLots->RowCount(); ++Row)
        if (!IsLotOfEditedDelivery(Row))
            Lots += FLots->Value(Row, "DELIVERY_ITEM_ID").toInt();
    if (const QStringList Warnings = SalePriceWarnings(Lots, Price);
        !Warnings.isEmpty() &&
        !ConfirmWithCare(Format("Нова цена %.2f:\r\n%s\r\n\r\nСигурни ли сте, че искате да "
                                "продължите?",
                                {Price, FirstFew(Warnings).join("\r\n")})))
        return;
    Guarded([&] {
        const auto Text = [](int Percent) { return QString("Актуализиране позиция...(%1%)").arg(Percent); };
        TDVExecWaitForm Wait(Text(0));
        Wait.Show();
        ChangeLotsSalePrice(Lots, Price, FCorrection, [&](int Percent) { Wait.SetMessage(Text(Percent)); });
    });
    RefreshLots();
}

void TChangeSalePricesForm::acRemarkExecute()
{
    TDVMemoDialog Memo;
    Memo.Caption = "Забележка";
    Memo.Text = FCorrection.Remark();
    if (!Memo.Execute())
        return;
    CheckStorable(Memo.Text);
    FCorrection.SetRemark(Memo.Text);
}
