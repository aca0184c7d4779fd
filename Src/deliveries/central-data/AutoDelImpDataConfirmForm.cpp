#include "Src/deliveries/central-data/AutoDelImpDataConfirmForm.h"

#include "Library/messages/WaitForm.h"
#include "Library/texts/Texts.h"
#include "Platform/grid/GridCell.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/central-data/MasterData.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/lists/QueryPickList.h"

namespace {

const TGridColumns CentralColumns{
    {"ARTICLE_NAME_INV", "Наименование по фактура", 24, Count("Брой позиции: 0"), Editable()},
    {"ARTICLE_NAME", "Ще бъде заведено по код на съотв. като", 24},
    {"NZOK_CODE", "НЗОК Код", 7},
    {"QUANTITY", "Кол. (Опак.)", 7, "0.##"},
    {"AUTO_DELIVERY_MEASURE_NAME", "Мярка", 6},
    {"SUPPLIER_UNIT_PRICE", "Доставна цена", 8, "0.00"},
    {"SUPPLIER_UNIT_DPRICE", "Доставна цена с отстъпка", 9, "0.00"},
    {"SALE_PRICE", "Прод. цена", 7, "0.00"},
    {"LAST_SALE_PRICE", "Посл. прод. цена", 7, "0.00"},
    {"PARCEL_NO", "Партида", 9},
    {"EXPIRY_DATE", "Срок на годност", 10, "dd.mm.yyyy"},
    {"SHELF_ID", "Рафт", 14, Editable()},
    {"SUPPLIER_DISCOUNT", "Отстъпка", 8, "0.00"},
    {"LAST_BUY_PRICE", "Посл. пок. цена", 7, "0.00"},
    {"QUANTITY_LEFT", "Нал. кол (Опак.)", 8, "0.###"},
};

// Articles that the chain's server has been asked to add, and hasn't yet.
int CountPendingAddRequests()
{
    return !IsVirelanMode() ? 0
                            : GetQueryValue(R"(SELECT COUNT(*) FROM NOM_UPDATE_REQUEST
                                               WHERE NOMENCLATURE_ID = 1 AND UPDATE_ACTION = 1 AND IS_SEND = 'F')")
                                  .toInt();
}

} // namespace

TAutoDelImpDataConfirmForm::TAutoDelImpDataConfirmForm(TCentralDelivery& Delivery, QWidget* Owner)
    : TAutomaticDeliveryConfirmForm(Delivery, TBare(), Owner), FCentral(Delivery)
{
    ShowColumns();
    SetUp({acLink, acNewArticle, acEditArticle, acRefreshLinks, acDelete, acMarkAllForDeletetion},
          {acFixShelfs, acFixArticleGroups, acFixProducers, nullptr, acInfo, acPrint, acColumns});
    Rename();
    acChangeSalePricesForPrevDeliveries->setVisible(false); // the file has another pharmacy's prices
    acDelete->Right = 0; // needs no right, since nothing is lost
    EnableWithKeyWhen(IsCtrlHeld, {acNewArticle, acRefreshLinks}, [this] { return !FView.IsEmpty(); });
    EnableWhen({acDelete, acMarkAllForDeletetion, acNewArticles, acRefreshAllLinks, acFixShelfs,
                acFixArticleGroups, acFixProducers},
               [this] { return !FView.IsEmpty(); });
    for (TAction* Action : {acNewArticle, acRefreshLinks})
        Action->setToolTip("С Ctrl - за всички позиции без съответствие");
}

void TAutoDelImpDataConfirmForm::ShowColumns()
{
    for (const TGridColumn& Column : TGridColumns(dgrDeliveryItems->Columns()))
        dgrDeliveryItems->RemoveColumn(Column.Field);
    for (const TGridColumn& Column : CentralColumns)
        dgrDeliveryItems->AddColumn(Column);
}

// Renames the tools that a supplier's file has as well: they do a little more here.
void TAutoDelImpDataConfirmForm::Rename()
{
    acLink->setObjectName("acGetArticle");
    acQuickLink->setObjectName("acGetSimilarArticle");
    acDelete->setObjectName("acMarkForDeletion");
    acDelete->setText("Маркирай за изтр.");
    acInfo->setObjectName("acGetProcessDescription");
    acInfo->setShortcut(QKeySequence("Ctrl+F1"));
}

void TAutoDelImpDataConfirmForm::Colour(TGridCell& Cell) const
{
    TAutomaticDeliveryConfirmForm::Colour(Cell);
    if (!Cell["IS_MARKED_FOR_DELETION"].toBool())
        return;
    Cell.Background = QColor(184, 47, 27);
    Cell.Colour = Qt::white;
    Cell.Font.setBold(true);
}

bool TAutoDelImpDataConfirmForm::MayImport()
{
    if (!TAutomaticDeliveryConfirmForm::MayImport())
        return false;
    QStringList Guessed;
    for (const TADeliveryItem& Line : FCentral.Lines)
        if (!Line.IsMarkedForDeletion && FCentral.IsGuessed(Line))
            Guessed += Line.FileArticleName + " -> " + Line.ARTICLE_NAME;
    Guessed.removeDuplicates();
    return Guessed.isEmpty() ||
           ConfirmWithCare(
               "Тези стоки са разпознати само по номера им в другата аптека, а имената им са други:\r\n" +
               FirstFew(Guessed).join("\r\n") +
               "\r\n\r\nДруга аптека може да има под този номер друга стока.\r\n"
               "Сигурни ли сте, че това са същите стоки?");
}

void TAutoDelImpDataConfirmForm::acDeleteExecute()
{
    bool& IsMarked = CurrentLine().IsMarkedForDeletion;
    IsMarked = !IsMarked;
    ShowLines();
}

void TAutoDelImpDataConfirmForm::acMarkAllForDeletetionExecute()
{
    for (TADeliveryItem& Line : FCentral.Lines)
        Line.IsMarkedForDeletion |= !Line.Article || Line.NZOK_CODE.isEmpty();
    ShowLines();
}

void TAutoDelImpDataConfirmForm::acInfoExecute()
{
    QSet<int> Unknown;
    for (const TADeliveryItem& Line : FCentral.Lines)
        if (!Line.Article)
            Unknown += Line.Source->ID;
    const int Rounded =
        FCentral.Lines.CountIf([](const TADeliveryItem& Line) { return Line.Source->IsRounded; });
    QString Text = Format("Бр. стоки без код на съотв.: %d\r\nБр. партиди с корекция на количествата: %d",
                          {Unknown.size(), Rounded});
    if (IsVirelanMode())
        Text += Format("\r\nБрой неизпратени заявки за добавяне: %d", {CountPendingAddRequests()});
    ShowInfo(Text);
}

// Refuses to add an article whose barcode is known here:
// the same goods under two names would be counted apart.
void TAutoDelImpDataConfirmForm::RefuseKnownBarcodes(const TADeliveryItem& Line) const
{
    for (const QString& Barcode : {Line.Barcode1, Line.Barcode2}) {
        const TKeyItems Known = Barcode.isEmpty()
                                    ? TKeyItems()
                                    : FillKeyedListsFromQuery(R"(SELECT ID, CYR_NAME FROM ARTICLE
                                                                 WHERE BARCODE1 = :CODE OR BARCODE2 = :CODE)",
                                                              "ID", "CYR_NAME", {{"CODE", Barcode}});
        QStringList Names;
        for (const auto& Article : Known)
            Names += Format("%d -> %s", {Article.Key, Article.Text});
        if (!Names.isEmpty())
            throw EError("В номенклатурата вече съществуват стоки с тези баркодове: \r\n" +
                         Names.join("\r\n"));
    }
}

void TAutoDelImpDataConfirmForm::acNewArticleExecute()
{
    if (IsCtrlHeld())
        return acNewArticlesExecute();
    RefuseKnownBarcodes(CurrentLine());
    AddArticle(CurrentLine());
}

void TAutoDelImpDataConfirmForm::acNewArticlesExecute()
{
    if (const int Pending = CountPendingAddRequests())
        throw EError(Format("Съществуват %d необработени заявки за създаване на нови стоки.\r\n"
                            "Обработката трябва да бъде извършена преди да продължи създаването!",
                            {Pending}));
    FView.CheckBrowse();
    QStringList Names;
    for (const TADeliveryItem& Line : FCentral.Lines)
        if (!Line.Article && !Line.IsMarkedForDeletion)
            Names += Line.FileArticleName;
    if (!ConfirmArticleNames(Names))
        return;
    int Added = 0;
    QSet<int> Requested; // lines with these articles stay without one until the server has answered
    {
        TDVExecWaitForm Wait("Създаване на нови стоки...");
        Wait.Show();
        for (int Done = 0; TADeliveryItem & Line : FCentral.Lines) {
            Wait.SetProgress(Done++, FCentral.Lines.Count());
            if (Line.Article || Line.IsMarkedForDeletion || Requested.contains(Line.Source->ID))
                continue;
            RefuseKnownBarcodes(Line);
            const EAdded Result = AddArticle(Line, false);
            if (Result == EAdded::No)
                return;
            if (Result == EAdded::Requested)
                Requested += Line.Source->ID;
            ++Added;
        }
    }
    if (const int Pending = CountPendingAddRequests())
        ShowInfo(Format("Съществуват %d необработени заявки за добавяне на стоки!", {Pending}));
    else
        ShowInfo(Format("Бяха създадени %d нови стоки!", {Added}));
}

bool TAutoDelImpDataConfirmForm::Relink(TADeliveryItem& Line)
{
    const int Found = Line.Article ? -1 : FCentral.MatchArticle(Line);
    if (Found < 0)
        return false;
    FCentral.SetArticle(Line, Found);
    FCentral.ShowSalePrice(Line);
    return true;
}

void TAutoDelImpDataConfirmForm::acRefreshLinksExecute()
{
    if (IsCtrlHeld())
        return acRefreshAllLinksExecute();
    const int SourceID = CurrentLine().Source->ID;
    for (TADeliveryItem& Line : FCentral.Lines)
        if (Line.Source->ID == SourceID)
            Relink(Line);
    ShowLines();
}

void TAutoDelImpDataConfirmForm::acRefreshAllLinksExecute()
{
    if (const int Pending = CountPendingAddRequests())
        ShowWarning(Format("Съществуват %d необработени заявки за създаване на нови стоки.", {Pending}));
    FView.CheckBrowse();
    int Found = 0;
    {
        TDVExecWaitForm Wait("Търсене на съответствия...");
        Wait.Show();
        for (int Done = 0; TADeliveryItem & Line : FCentral.Lines) {
            Wait.SetProgress(Done++, FCentral.Lines.Count());
            Found += Relink(Line);
        }
    }
    ShowLines();
    ShowInfo(Format("Открити са %d съответствия.", {Found}));
}

void TAutoDelImpDataConfirmForm::acFixShelfsExecute()
{
    FView.CheckBrowse();
    const bool MoveStock =
        QueryHasRows("SELECT FIRST 1 ID FROM DELIVERY") &&
        Confirm("Желаете ли да преместите наличните количества от стоките на новите рафтове?");
    FixMasterData(EMasterData::Shelf, FCentral, MoveStock);
    dgrDeliveryItems->Change("SHELF_ID", QueryPickList("SELECT ID, NAME FROM SHELF ORDER BY NAME"));
    ShowLines();
}

void TAutoDelImpDataConfirmForm::acFixArticleGroupsExecute()
{
    FixMasterData(EMasterData::ArticleGroup, FCentral);
}

void TAutoDelImpDataConfirmForm::acFixProducersExecute()
{
    FixMasterData(EMasterData::Producer, FCentral);
}
