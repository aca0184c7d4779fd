#include "Src/stock/inventory/InvProtocolForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Platform/settings/Settings.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/stock/counting/InvProtocolEditForm.h"
#include "Src/stock/inventory/Inventory.h"

#include <QScopeGuard>

namespace {

constexpr int AllGroups = TArticleConditions::AllGroups;

// Keeps the order of the procedure, which is by name. To sort the rows here, all of them would have to be
// worked out first.
const char InventoryList[] = R"(
    SELECT SP.*, G.NAME ARTICLE_GROUP_NAME, C.ID CHECK_ID, L.QUANTITY_VISUAL QUANTITY_LEFT_VISUAL,
           F.QUANTITY_VISUAL QUANTITY_FOUND_VISUAL, L.MEASURE_SHORT_NAMES,
           SP.QUANTITY_LEFT * 1E0 / M.FACTOR PACKS_LEFT, SP.QUANTITY_FOUND * 1E0 / M.FACTOR PACKS_FOUND
    FROM SP_INVENTORY_INFO_NEW(:DELIVERY_TYPE) SP
    LEFT JOIN ARTICLE_GROUP G ON G.ID = SP.GROUP_ID
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = SP.ARTICLE_ID AND M.IS_ATOMIC = 'T'
    LEFT JOIN INVENTORY_CHECK C ON C.ARTICLE_ID = SP.ARTICLE_ID
    LEFT JOIN SP_ARTICLE_QUANTITY_TO_STRING(SP.ARTICLE_ID, SP.QUANTITY_LEFT, '/', NULL) L ON TRUE
    LEFT JOIN SP_ARTICLE_QUANTITY_TO_STRING(SP.ARTICLE_ID, SP.QUANTITY_FOUND, '/', NULL) F ON TRUE
    WHERE CAST(:ARTICLE_GROUP_ID AS INTEGER) IN (-1, SP.GROUP_ID))";

QString ProtocolCaption()
{
    const QStringList Stores{"св. прод и НЗОК", "свободни продажби", "НЗОК"};
    return "Инвентаризационен протокол (склад " + Stores.value(InventoryStore()) + ")";
}

void ColourByCount(TGridCell& Cell)
{
    const bool Agrees = Cell["QUANTITY_FOUND"] == Cell["QUANTITY_LEFT"];
    if (Agrees && !Cell["CHECK_ID"].isNull())
        Cell.Background = QColor(224, 224, 224);
    else if (!Agrees || !Cell["SHELF_ID"].isNull())
        Cell.Background = QColor(85, 255, 255);
}

} // namespace

TInvProtocolForm::TInvProtocolForm(QWidget* Owner)
    : TCountingListForm(ProtocolCaption(), InventoryList, Owner)
{
    TDVExecWaitForm Wait("Получаване на данни! Моля, изчакайте...");
    Wait.Show();
    FRows->KeyFields = "ARTICLE_ID";
    FRows->SetParam("DELIVERY_TYPE", int(InventoryStore()));
    ServeArticles(dgrArticles);
    dgrArticles->SetSelect(TGrid::ESelect::Rows);
    dgrArticles->OnCell = ColourByCount;
    dgrArticles->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrArticles->addActions({acEdit, acZero, acRestore, acRemark});

    EnableWhen({acZero}, [this] { return Changes(FRows->Row(), EFound::Nothing); });
    EnableWhen({acRestore}, [this] { return Changes(FRows->Row(), EFound::AsBooked); });
    EnableWhen({acRemark, acArticleInfo, acZeroAll}, [this] { return !FRows->IsEmpty(); });

    OfferGroups();
    QWidget* Groups = Panel({{"Група стоки:", cbGroup}});
    Lay({
        {Toolbar({acEdit, acZero, acRestore, acRemark, acArticleInfo, nullptr, acFilter, acColumns, acExport,
                  acPrint})},
        {new QLabel("Търсене на стока F1"), edSearch, Groups},
        {dgrArticles},
        {acRestoreSelected, acZeroSelected, acZeroAll, acClose},
    });
    if (cbGroup->count() <= 2)
        Groups->hide();
    FitToColumns();
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("ArticleGroupID", cbGroup->KeyValue()); };
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        cbGroup->setCurrentIndex(std::max(0, cbGroup->findData(R.Read("ArticleGroupID", AllGroups))));
    };
    FormStore.RestorePlacement();
    dgrArticles->SetCurrentField("ARTICLE_CYR_NAME");
    OpenList();
    connect(cbGroup, &QComboBox::currentIndexChanged, this, [this] { Guarded([this] { OpenList(); }); });
}

void TInvProtocolForm::OfferGroups()
{
    cbGroup->AddKeyItem("Всички", AllGroups);
    for (const auto& [Name, ID] : FillKeyedListsFromQuery(R"(SELECT DISTINCT G.ID, G.NAME
                                                             FROM ARTICLE A
                                                             JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
                                                             WHERE A.IS_INVENTORISED = 'T'
                                                             ORDER BY G.NAME)",
                                                          "ID", "NAME"))
        cbGroup->AddKeyItem(Name, ID);
}

void TInvProtocolForm::OpenList()
{
    FRows->Close();
    FRows->SetParam("ARTICLE_GROUP_ID", cbGroup->KeyValue() == AllGroups ? -1 : cbGroup->KeyValue());
    FRows->Open();
}

bool TInvProtocolForm::IsRunning() const
{
    return Inventorisation.IsActive(true);
}

int TInvProtocolForm::FindArticle(const QString& Text)
{
    constexpr int ShortestBarcode = 6, NZOKCodeSize = 5;
    const QString Code = ReadBarcode(Text);
    const bool IsNumber = IsDigitsOnly(Code);
    bool IsFound = false;
    if (IsNumber && Code.size() < ShortestBarcode)
        IsFound = FRows->Locate("ARTICLE_ID", Code.toInt());
    else if (IsNumber || (Code.startsWith('-') && IsDigitsOnly(Code.mid(1))))
        IsFound = FRows->Locate("BARCODE1", Code) || FRows->Locate("BARCODE2", Code) ||
                  FRows->Locate("ARTICLE_ID", FindArticleIDByAdditionalBarcode(Code));
    else if (Code.size() == NZOKCodeSize && IsDigitsOnly(Code.right(2)))
        IsFound = FRows->Locate("NZOK_CODE", Code, TDataSet::CaseInsensitive);
    else
        IsFound = FRows->Locate("ARTICLE_CYR_NAME", Text, TDataSet::CaseInsensitive | TDataSet::PartialKey);
    return IsFound ? CurrentArticle() : -1;
}

void TInvProtocolForm::Count(int ArticleID)
{
    if (!FRows->Locate("ARTICLE_ID", ArticleID))
        throw EError(ArticleIsNotListed);
    TInventorisationItem Item(ArticleID);
    TInvProtocolEditForm(Item, (*FRows)["ARTICLE_CYR_NAME"].AsString(), this).Execute();
}

bool TInvProtocolForm::Changes(int Row, EFound Found) const
{
    if (Row < 0 || !FRows->IsOpen())
        return false;
    const int Quantity = FRows->Value(Row, "QUANTITY_FOUND").toInt();
    return Found == EFound::Nothing ? Quantity > 0 : Quantity != FRows->Value(Row, "QUANTITY_LEFT").toInt();
}

// Sets what was found of these articles. Each is a unit of
// its own: after a failure, those before it stay counted.
void TInvProtocolForm::SetFound(const QList<int>& Rows, EFound Found, const QString& Progress)
{
    QList<int> IDs;
    for (int Row : Rows)
        if (Changes(Row, Found))
            IDs += FRows->Value(Row, "ARTICLE_ID").toInt();
    if (IDs.isEmpty())
        return;
    const auto Tell = qScopeGuard([this] {
        Guarded([this] {
            PostDatabaseEvent("INV_REFRESH");
            Follow();
        });
    });
    TDVExecWaitForm Wait(Progress);
    if (!Progress.isEmpty())
        Wait.Show();
    for (int Done = 0; int ID : IDs) {
        TInventorisationItem Item(ID);
        Found == EFound::Nothing ? Item.FindNothing() : Item.FindAsBooked();
        Item.SaveQuietly();
        if (Wait.isVisible()) {
            Wait.SetProgress(++Done, IDs.size());
            Wait.SetMessage(Progress + Format(" (%d/%d)", {Done, IDs.size()}));
        }
    }
}

void TInvProtocolForm::acZeroSelectedExecute()
{
    SetFound(dgrArticles->SelectedRows(), EFound::Nothing, "Зануляване кол. на селектираните стоки...");
}

void TInvProtocolForm::acRestoreSelectedExecute()
{
    SetFound(dgrArticles->SelectedRows(), EFound::AsBooked, "Възстановяване кол. на селектираните стоки...");
}

void TInvProtocolForm::acZeroAllExecute()
{
    if (!ConfirmWithCare(
            Format("Сигурни ли сте, че желаете да занулите количествата на всички показани стоки (%d)?",
                   {FRows->RowCount()})))
        return;
    QList<int> Rows(FRows->RowCount());
    std::iota(Rows.begin(), Rows.end(), 0);
    SetFound(Rows, EFound::Nothing, "Зануляване на количествата...");
    dgrArticles->setFocus();
    ShowInfo("Процесът по зануляване приключи!");
}

void TInvProtocolForm::acRemarkExecute()
{
    TDVMemoDialog Memo{.Caption = "Забележка", .Text = InventoryRemark()};
    if (Memo.Execute())
        SetInventoryRemark(Memo.Text);
}

void TInvProtocolForm::acArticleInfoExecute()
{
    if (EditArticleCard(CurrentArticle()))
        Follow();
}
