#include "Src/orders/window/OrderForm.h"

#include "Library/messages/WaitForm.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/forms/PopupMenu.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/orders/lines/Proposal.h"
#include "Src/orders/Orders.h"
#include "Src/orders/params/OrderParamsForm.h"
#include "Src/orders/window/ChooseArticles.h"
#include "Src/orders/window/OrderRecovery.h"
#include "Src/orders/window/TransferOrderArticlesDialog.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"

#include <QDir>
#include <QMenu>

namespace {

// The columns that can be typed into stand beside the name.
const TGridColumns SupplierOrderColumns{
    {"ARTICLE_ID", "Стока|Код", 6, FooterText("Общо:")},
    {"NZOK_CODE", "Стока|НЗОК код", 7, Count("0 стоки|1 стока")},
    {"ARTICLE_NAME", "Стока|Наименование", 38},
    {"QUANTITY_LEFT", "Количество|Налично", 8, "#0.##"},
    {"QUANTITY_SOLD", "Количество|Продадено", 10, "#0.##"},
    {"QUANTITY_ORDERED", "Количество|Поръчано", 9, Editable(), Coloured(QColor(255, 255, 225))},
    {"AUTO_DELIVERY_MEASURE_NAME", "Количество|Мярка", 10},
    {"MIN_RESERVE", "Запас|Минимален запас", 10, "0.##"},
    {"MAX_RESERVE", "Запас|Максимален запас", 10, "0.##"},
    {"BUY_PRICE", "Доставка|Покупна цена", 8, "0.00"},
    {"TOTAL_BUY_PRICE", "Доставка|Общо", 9, "0.00", Sum("#0.00")},
    {"SUPPLIER_NAME", "Доставка|Доставчик", 20},
    {"PRODUCER_NAME", "Производител", 16},
    {"ARTICLE_GROUP_NAME", "Група", 18},
    {"ARTICLE_HAS_ADDITIONAL_INFO", "Доп. инф.", 6, CheckBox()},
};

std::vector<TOrderColour> SupplierOrderColours()
{
    const int Enough = AppOptions->MarkOrderItemsWithQuantityLeft();
    return {
        {.If = [](const TOrderLine& Line) { return Line.Article.Left == 0; },
         .Fields = {"QUANTITY_LEFT"},
         .Background = NothingThere},
        {.If = [Enough](const TOrderLine& Line) { return Enough > 0 && Line.Article.Left >= Enough; },
         .Fields = {"ARTICLE_ID", "ARTICLE_NAME", "NZOK_CODE", "QUANTITY_LEFT", "QUANTITY_ORDERED",
                    "AUTO_DELIVERY_MEASURE_NAME"},
         .Background = QColor(40, 157, 233)},
    };
}

} // namespace

void OpenSupplierOrder()
{
    if (MainWindow->ShowMDIChildByName("OrderForm"))
        return;
    auto Form = std::make_unique<TOrderForm>();
    if (Form->OpenOrder())
        MainWindow->ShowMDIChild(Form.release());
}

TOrderForm::TOrderForm(QWidget* Owner)
    : TOrderWindow("Заявка", SupplierOrderColumns, Owner), FKept(OrderRecoverFile())
{
    setObjectName("OrderForm");
    FColours = SupplierOrderColours();
    acTransferToOrder->setText("За Инт.за&явка");
    acTransferToOrder->setToolTip("За интернет заявка");
    EnableWhen({acSaveToFile}, [this] { return FOrder.Lines.Count() > 0; });
    acSend->setVisible(false);
    dgrOrder->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrOrder->addActions({acAdd, acDelete, acAddPeriodInfoColumn, acRemovePeriodInfoColumn});
    ServeGrid(dgrOrder);
    Lay({{Toolbar({acAdd, acDelete, nullptr, acDrugReference, acArticleHistoryReport,
                   acArticleHistoryReportSimple, nullptr, acFilter, acColumns, acAddPeriodInfoColumn,
                   acRemovePeriodInfoColumn})},
         {Toolbar({acPrint, acExport, nullptr, acTransferToOrder, acShowTransferOrderArticlesList,
                   acLoadFromTransferOrderArticlesList, nullptr, acSaveToFile, acLoadFromFile, nullptr,
                   acSend})},
         {dgrOrder},
         {acOk, acCancel, acClose}});
    FitToColumns();
}

// Keeps an undecided order, also when the whole program closes. The next opening offers it.
TOrderForm::~TOrderForm()
{
    if (!FIsDecided)
        Guarded([this] { Keep(); });
}

bool TOrderForm::OpenOrder()
{
    const bool IsRecovered = TryRecover();
    if (!IsRecovered && !SelectDocument()) {
        FIsDecided = true;
        return false;
    }
    FParams = FOrder.Params;
    FAddsAtOnce = !IsRecovered && FOrder.IsNew() && FParams.Demand == edByHand;
    ShowOrder();
    FKept.Begin(AppOptions->DoDeliveryOrderAutoRecoverFile() ? AppOptions->SaleAutoSaveIntervalInSeconds()
                                                             : 0,
                [this](const QString& FileName) {
                    if (FOrder.IsChanged())
                        WriteOrderTo(FileName, FOrder);
                    else
                        QFile::remove(FileName);
                });
    return true;
}

static bool IsStoredAlready(const QString& FileName)
{
    try {
        return IsKeptOrderStored(FileName);
    } catch (const EDatabaseError&) {
        throw;
    } catch (const EError&) { // resuming the file tells what is wrong with it
        return false;
    }
}

bool TOrderForm::TryRecover()
{
    if (FKept.IsWaiting() && IsStoredAlready(FKept.FileName()))
        FKept.Drop();
    QStringList Theirs;
    const bool IsResumed =
        FKept.Resume("Внимание: Съществува съхранена информация за незавършена заявка за доставка!\r\n\r\n"
                     "Желаете ли да продължите въвеждането на документа от момента преди срива?",
                     [&](const QString& FileName) {
                         ReadOrderFrom(FileName, FOrder);
                         if (!FOrder.IsNew())
                             Theirs = FOrder.Renew();
                     });
    TellRefused("Променени на друго работно място", Theirs);
    return IsResumed;
}

bool TOrderForm::SelectDocument()
{
    const std::optional<TDocumentNo> Chosen = SelectDocumentNo({
        .Caption = "Заявки за доставка",
        .Key = "OrderSelect",
        .Sql =
            R"(SELECT O.DOCUMENT_NO, S.NAME, IIF(O.ORDER_TYPE_ID = 2, 'НЗОК', 'Свободна продажба') STORE_NAME
               FROM DELIVERY_ORDER O
               LEFT JOIN SUPPLIER S ON S.ID = O.SUPPLIER_ID
               ORDER BY O.DOCUMENT_NO DESC)",
        .Columns = {{"DOCUMENT_NO", "Номер", 10}, {"NAME", "Доставчик", 40}, {"STORE_NAME", "Склад", 20}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return false;
    if (!Chosen->IsNew) {
        FOrder.Load(Chosen->No);
        return true;
    }
    if (!EditOrderParams(FOrder.Params, EOrderKind::Supplier))
        return false;
    Propose(FOrder.Params, FOrder.Lines);
    return true;
}

void TOrderForm::ShowOrder()
{
    setWindowTitle(QString("Заявка за доставка по ") +
                   (FParams.Store == dkNZOK ? "НЗОК" : "свободна продажба"));
    Show(FOrder.Lines);
    FormStore.RestorePlacement();
    dgrOrder->Change("QUANTITY_SOLD", Hidden(!FParams.CountsSales()));
    dgrOrder->Change("SUPPLIER_NAME", Hidden(!FParams.BestPrices));
    dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    dgrOrder->setFocus();
}

void TOrderForm::DoAfterShow()
{
    TOrderWindow::DoAfterShow();
    if (std::exchange(FAddsAtOnce, false))
        CallSoon(this, [this] { acAdd->Execute(); });
}

std::vector<TWanted> TOrderForm::Choose()
{
    return ChooseArticles(FParams, CurrentLine() ? CurrentLine()->Article.ID : 0, this);
}

void TOrderForm::OpenCell(const QString& Field)
{
    if (Field != "QUANTITY_ORDERED" &&
        AppOptions->AdvancedOptions()->TransferArticlesToInternetOrderOnDBClickInOrders())
        acTransferToOrder->Execute();
}

QString TOrderForm::Refusal(const TOrderLine& Line) const
{
    return Line.Article.ReplacedBy.isEmpty()
               ? TOrderWindow::Refusal(Line)
               : "вече е прехвърлена към " + Line.Article.ReplacedBy + ". Поръчайте нея.";
}

// A stored order must not bring them back either, even if the user gives up his other changes.
void TOrderForm::LinesGone(const QList<int>& StoredIDs)
{
    if (!FOrder.IsNew())
        Store([&] { FOrder.SaveLines(StoredIDs); });
    Keep();
}

bool TOrderForm::Store(const std::function<void()>& Save)
{
    try {
        Save();
        return true;
    } catch (const EOrderConflict& Conflict) {
        if (!Confirm(Conflict.Message() +
                     "\r\n\r\nЖелаете ли да я прочетете отново? Вашите промени в другите стоки "
                     "остават, и после можете да я потвърдите."))
            return false;
    }
    const QStringList Theirs = FOrder.Renew();
    Show(FOrder.Lines);
    TellRefused("Променени на друго работно място", Theirs);
    return false;
}

void TOrderForm::acShowTransferOrderArticlesListExecute()
{
    TTransferOrderArticlesDialog(this).ShowModal();
}

QString TOrderForm::FileFilter() const
{
    return FParams.Store == dkNZOK ? "Заявка за доставка по НЗОК (*.ndo)"
                                   : "Заявка за доставка по своб. прод. (*.fdo)";
}

void TOrderForm::acSaveToFileExecute()
{
    const QString Extension = FParams.Store == dkNZOK ? ".ndo" : ".fdo";
    const QString Proposed = QDir(TAppOptions::OrdersFolder())
                                 .filePath(N18Now().toString("'Order('yyyy-MM-dd-HH-mm')'") + Extension);
    const QString FileName = AskSaveFile("Запиши като", Proposed, {FileFilter()});
    if (FileName.isEmpty())
        return;
    TOrderFile File{.Store = FParams.Store};
    for (const TOrderLine& Line : FOrder.Lines)
        if (Line.Wanted() > 0)
            File.Lines.push_back({.ArticleID = Line.Article.ID, .Quantity = Line.Wanted()});
    WritePackedOrder(FileName, File);
    ShowInfo("Данните са записани!");
}

void TOrderForm::acLoadFromFileExecute()
{
    const QString FileName = AskOpenFile("Изберете файл с данни за заявка за доставка",
                                         TAppOptions::OrdersFolder(), {FileFilter()});
    if (FileName.isEmpty())
        return;
    const TOrderFile File = ReadPackedOrder(FileName);
    if (File.Store != FParams.Store)
        throw EError("Файлът е за другия склад. Отворете заявка за него и го заредете там.");
    if (FOrder.Lines.Count() > 0 &&
        !ConfirmWithCare("Стоките от файла ще заменят тези в заявката. Желаете ли да продължите?"))
        return;
    TellRefused("Грешки при импортирането на стоките", File.Unreadable + Add(File.Lines, ERepeated::Clear));
}

// Lists the codes of suppliers who take orders over the internet.
void TOrderForm::acLoadArticlesWithSupplierCodesExecute()
{
    TDVExecWaitForm Wait("Зареждане на стоки...");
    Wait.Show();
    std::vector<TWanted> Wanted;
    ForEachRow(DM->MainTransaction,
               R"(SELECT DISTINCT C.ARTICLE_ID
                  FROM SUPPLIER S
                  JOIN SUPPLIER_CODE C ON C.SUPPLIER_ID = S.ID
                  WHERE S.STICKER IN ('LA', 'SA', 'SE') AND C.ARTICLE_ID IS NOT NULL)",
               {}, [&](const TStatement& Row) { Wanted.push_back({.ArticleID = Row.Value(0).toInt()}); });
    const QStringList Refused = Add(Wanted, ERepeated::Refuse);
    Wait.Hide();
    TellRefused("Стоки, които не бяха добавени", Refused);
}

void TOrderForm::acSendExecute()
{
    dgrOrder->DataSet()->CheckBrowse(); // a barcode in the quantity must not be sent
    auto* Menu = NewPopupMenu(this);
    for (const auto& AddOn : FAddOns)
        AddOn->FillSendMenu(*Menu);
    PopUpAtButton(*Menu, *acSend);
}

void TOrderForm::acOkExecute()
{
    dgrOrder->DataSet()->CheckBrowse();
    if (!MaySave())
        return;
    if (!Store())
        return;
    FIsDecided = true;
    FKept.Drop();
    CloseWith(mrOk);
}

void TOrderForm::acCancelExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да откажете заявката?"))
        return;
    FIsDecided = true;
    FKept.Drop();
    CloseWith(mrCancel);
}

void TOrderForm::acCloseExecute()
{
    if (!ClosePopup() &&
        Confirm("Сигурни ли сте, че желаете да затворите заявката и да я продължите по-късно?"))
        CloseWith(mrCancel);
}

// Nothing is lost, however the window closes: a new order waits
// in its file, and changes of a stored one are stored now.
bool TOrderForm::CloseQuery(int& Result)
{
    if (FIsDecided)
        return true;
    dgrOrder->DataSet()->CheckBrowse();
    const bool WasStored = !FOrder.IsNew(); // without lines, Store deletes the order
    if (!(WasStored ? Store() : FKept.MayClose()))
        return false;
    if (WasStored)
        FKept.Drop();
    FIsDecided = true;
    return true;
}
