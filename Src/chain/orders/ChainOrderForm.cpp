#include "Src/chain/orders/ChainOrderForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

#include <QPlainTextEdit>
#include <QScopedValueRollback>

namespace {

const QColor InfoTip(255, 255, 225), Lacking(255, 170, 170);

TGridColumns ItemColumns(const QString& OrderedTitle, bool HasDosages)
{
    TGridColumns Columns{
        {"IS_MARKED", "Отпусни", 7, CheckBox(), Editable()},
        {"ARTICLE_ID", "Код", 7},
        {"ARTICLE_NAME", "Наименование", 36},
        {"ORDERED_PACK_QUANTITY", OrderedTitle + "|Опак.", 9, Aligned(Qt::AlignRight)},
        {"ORDERED_QUANTITY", OrderedTitle + "|Tabl", 9},
        {"PACK_QUANTITY_LEFT", "Нал. кол.|Опак.", 9, Aligned(Qt::AlignRight)},
        {"QUANTITY_LEFT", "Нал. кол.|Tabl", 9},
        {"GIVEN_PACK_QUANTITY", "Отп. кол.|Опак.", 9, Editable(), Aligned(Qt::AlignRight), Coloured(InfoTip)},
        {"GIVEN_QUANTITY", "Отп. кол.|Tabl", 9, Editable(), Coloured(InfoTip)},
    };
    if (HasDosages)
        Columns.push_back({"DOSAGE_INFO", "Дозировка", 24});
    return Columns;
}

} // namespace

TChainOrderForm::TChainOrderForm(const TChainOrderInfo& Order)
    : TGridForm(Order.Caption),
      FOrder(Order),
      FItems({{"IS_MARKED", TFieldType::String, 1},
              {"ARTICLE_ID", TFieldType::Integer},
              {"ARTICLE_NAME", TFieldType::String, 100},
              {"ORDERED_PACK_QUANTITY", TFieldType::String, 100},
              {"ORDERED_QUANTITY", TFieldType::Integer},
              {"PACK_QUANTITY_LEFT", TFieldType::String, 100},
              {"QUANTITY_LEFT", TFieldType::Integer},
              {"GIVEN_PACK_QUANTITY", TFieldType::String, 100},
              {"GIVEN_QUANTITY", TFieldType::Integer},
              {"DOSAGE_INFO", TFieldType::String, 2000}})
{
    const bool HasDosages =
        std::ranges::any_of(Order.Items, [](const auto& Item) { return !Item.Dosage.isEmpty(); });
    setObjectName(Order.Name);
    FormStore.Key = "Software\\Dravik\\Tavorin\\" + Order.Name;
    for (const TGridColumn& Column : ItemColumns(Order.OrderedTitle, HasDosages))
        dgrItems->AddColumn(Column);
    FItems.Open();
    LoadItems();
    dgrItems->SetDataSet(&FItems);
    dgrItems->SetReadOnly(!IsOpen());
    dgrItems->OnCell = [this](TGridCell& Cell) { PaintItem(Cell); };
    connect(&FItems, &TDataSet::FieldChanged, this, &TChainOrderForm::FieldEntered);
    dgrItems->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrItems->addActions({acSelectAll, acDeselectAll});
    ServeGrid(dgrItems);
    DownOnEnter(*dgrItems);
    acOk->setText(Order.ServeCaption);
    TLayoutRows Rows = Order.Header;
    Rows.push_back({dgrItems});
    if (HasDosages)
        Rows.push_back({"Дозировка :", NewDosageMemo()});
    Rows.push_back({acSelectAll, acDeselectAll, acReject, acOk, acCancel});
    Lay(Rows);
    EnableWhen({acSelectAll, acDeselectAll, acReject, acOk}, [this] { return IsOpen(); });
    FitToColumns();
    FormStore.RestorePlacement();
}

void TChainOrderForm::DoAfterShow()
{
    if (!IsOpen())
        ShowWarning(FOrder.WhyClosed);
}

bool TChainOrderForm::KeyPreview(QKeyEvent& Key)
{
    if (TGridForm::KeyPreview(Key))
        return true;
    if (!IsOpen() || !IsPlainEnter(Key) || !dgrItems->hasFocus() || FItems.IsEmpty() ||
        dgrItems->CurrentField() != "IS_MARKED")
        return false;
    FItems.CheckBrowse();
    FItems.Edit();
    FItems.SetValue(FItems.FieldIndex("IS_MARKED"), FItems["IS_MARKED"].AsString() == "T" ? "F" : "T");
    FItems.Post();
    return true;
}

void TChainOrderForm::LoadItems()
{
    for (const TChainOrderInfo::TItem& Item : FOrder.Items) {
        const TArticleMeasures& Measures = FMeasures[Item.ArticleID] = LoadArticleMeasures(Item.ArticleID);
        const auto Packs = [&](int Quantity) { return QuantityToMeasuresText(Quantity, 0, Measures); };
        const int Ordered = Item.Packs * std::max(1, AtomicFactor(Measures));
        const int Left = GetArticleQuantityLeft(Item.ArticleID, FOrder.Store);
        const int Given = FOrder.Served.value(Item.ArticleID);
        FItems.AppendRow({Given > 0 ? "T" : "F", Item.ArticleID, Item.Name, Packs(Ordered), Ordered,
                          Packs(Left), Left, Given > 0 ? Packs(Given) : "0", Given, Item.Dosage});
    }
    FItems.First();
}

QWidget* TChainOrderForm::NewDosageMemo()
{
    auto* memDosageInfo = TakeControl("memDosageInfo", new QPlainTextEdit);
    memDosageInfo->setReadOnly(true);
    memDosageInfo->setTabChangesFocus(true);
    memDosageInfo->setFixedHeight(4 * fontMetrics().height());
    const auto Show = [=, this] { memDosageInfo->setPlainText(FItems["DOSAGE_INFO"].AsString()); };
    connect(&FItems, &TDataSet::Scrolled, this, Show);
    Show();
    return memDosageInfo;
}

void TChainOrderForm::FieldEntered(int Field)
{
    if (FIsGiving)
        return;
    const QString Name = FItems.FieldDefs()[Field].Name;
    int Quantity = FItems["GIVEN_QUANTITY"].AsInteger();
    if (Name == "IS_MARKED")
        Quantity = FItems["IS_MARKED"].AsString() == "T" ? FItems["ORDERED_QUANTITY"].AsInteger() : 0;
    else if (Name == "GIVEN_PACK_QUANTITY") // a text that is no quantity changes nothing
        ParseMeasuresQuantity(FItems["GIVEN_PACK_QUANTITY"].AsString(), Quantity, 0,
                              FMeasures[FItems["ARTICLE_ID"].AsInteger()]);
    else if (Name != "GIVEN_QUANTITY")
        return;
    Give(Quantity);
}

void TChainOrderForm::Give(int Quantity)
{
    const QScopedValueRollback Giving(FIsGiving, true);
    const int Given = std::clamp(Quantity, 0, std::max(0, FItems["QUANTITY_LEFT"].AsInteger()));
    const auto Set = [this](const char* Field, const QVariant& Value) {
        FItems.SetValue(FItems.FieldIndex(Field), Value);
    };
    Set("GIVEN_QUANTITY", Given);
    Set("GIVEN_PACK_QUANTITY", QuantityToMeasuresText(Given, 0, FMeasures[FItems["ARTICLE_ID"].AsInteger()]));
    Set("IS_MARKED", Given > 0 ? "T" : "F");
}

void TChainOrderForm::GiveAll(bool Wanted)
{
    FItems.ChangeShown([&] {
        if ((FItems["IS_MARKED"].AsString() == "T") == Wanted)
            return;
        FItems.Edit();
        Give(Wanted ? FItems["ORDERED_QUANTITY"].AsInteger() : 0);
    });
}

void TChainOrderForm::PaintItem(TGridCell& Cell) const
{
    const int Given = Cell["GIVEN_QUANTITY"].toInt();
    if (Cell.Is("QUANTITY_LEFT") || Cell.Is("PACK_QUANTITY_LEFT")) {
        if (Cell["QUANTITY_LEFT"].toInt() == 0)
            Cell.Background = Lacking;
    } else if ((Cell.Is("ARTICLE_ID") || Cell.Is("ARTICLE_NAME")) && Given > 0) {
        const bool IsWhole = Given >= Cell["ORDERED_QUANTITY"].toInt();
        Cell.Background = IsWhole ? QColor(0, 164, 138) : InfoTip;
        Cell.Colour = IsWhole ? QColor(Qt::white) : Cell.Colour;
        Cell.Font.setBold(!IsWhole);
    }
}

QList<TGrantedArticle> TChainOrderForm::Granted() const
{
    QList<TGrantedArticle> Articles;
    for (const auto& Item : FItems.Rows())
        Articles.append(
            {Item["ARTICLE_ID"].toInt(), Item["GIVEN_QUANTITY"].toInt(), Item["ORDERED_QUANTITY"].toInt()});
    return Articles;
}

void TChainOrderForm::acOkExecute()
{
    FItems.CheckBrowse();
    if (std::ranges::none_of(Granted(), [](const TGrantedArticle& Article) { return Article.Quantity > 0; }))
        throw EError(FOrder.NothingGranted);
    if (FOrder.Accept())
        CloseWith(mrOk);
}

void TChainOrderForm::acRejectExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да откажете заявката?") || !FOrder.Reject())
        return;
    ShowInfo("Заявката е отказана!");
    CloseWith(mrCancel);
}
