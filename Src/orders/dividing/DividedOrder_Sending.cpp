// Sends each supplier his share of the order.
#include "Src/orders/dividing/DividedOrder.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/PlainTexts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/files/SupplierFiles.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/orders/Orders.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QFileInfo>
#include <QMenu>
#include <QScopeGuard>

namespace {

TDeliveryKind OtherStore(TDeliveryKind Store)
{
    return Store == dkNZOK ? dkFreeSale : dkNZOK;
}

QString QuietFolder()
{
    const QDir Folder(QDir(TAppOptions::OrdersFolder()).filePath("AutoOrders"));
    if (!Folder.mkpath("."))
        throw EError("Папката " + QDir::toNativeSeparators(Folder.path()) + " не може да бъде създадена.");
    return Folder.path();
}

// A name that no file has yet. Names hold the minute, in which two shares of one supplier may be written.
QString FreeFileName(const QString& Folder, const QString& Name)
{
    const QFileInfo Wanted(QDir(Folder).filePath(Name));
    QString Free = Wanted.filePath();
    for (int No = 2; QFile::exists(Free); ++No)
        Free = QDir(Folder).filePath(
            QString("%1 (%2).%3").arg(Wanted.completeBaseName(), QString::number(No), Wanted.suffix()));
    return Free;
}

void WarnAboutGLNs()
{
    if (!IsValidGLN(GeneralOptions->EDIBuyerGLN()))
        ShowInfo("Въвели сте вероятно невалиден GLN за купувач в глобаните опции!");
    if (!IsValidGLN(GeneralOptions->EDIDeliveryPointGLN()))
        ShowInfo("Въвели сте вероятно невалиден GLN за мястото на доставка в глобаните опции!");
}

ESupplierFile FileFor(const TOrderSupplier& Supplier)
{
    return Supplier.TakesEDI      ? ESupplierFile::EDI
           : Supplier.TakesSheets ? ESupplierFile::Sheet
                                  : ESupplierFile::Document;
}

std::vector<TWanted> ByHisCodes(const std::vector<TOrderLine*>& Lines)
{
    std::vector<TWanted> Wanted;
    for (const TOrderLine* Line : Lines)
        Wanted.push_back({.Code = Line->Offer.Code, .Quantity = Line->Ordered});
    return Wanted;
}

} // namespace

std::vector<TOrderLine*> TDividedOrder::ShareOf(int SupplierID, TDeliveryKind Store) const
{
    std::vector<TOrderLine*> Share;
    for (TOrderLine& Line : FWindow.Lines())
        if (Line.Offer.SupplierID == SupplierID && Line.Offer.Store == Store && Line.Ordered > 0)
            Share.push_back(&Line);
    return Share;
}

// Adds an action for each supplier. When both stores are compared, he may have a share of each.
void TDividedOrder::FillSendMenu(QMenu& Menu)
{
    const TDeliveryKind Own = FWindow.Params().Store;
    for (const TOrderSupplier& Each : FSuppliers)
        for (const TDeliveryKind Store : {dkFreeSale, dkNZOK}) {
            if (FComparesStores ? ShareOf(Each.ID, Store).empty() : Store != Own)
                continue;
            const QString Suffix = !FComparesStores ? "" : Store == dkNZOK ? " - НЗОК" : " - своб. прод.";
            Menu.addAction(AsCaption(Each.Name) + Suffix, this, [this, ID = Each.ID, Store] {
                Guarded([=, this] { SendTo(*FindSupplier(FSuppliers, ID), Store, false); });
            });
        }
    if (!Menu.isEmpty()) {
        Menu.addSeparator();
        Menu.addAction("Към всички указани доставчици", this, [this] { Guarded([this] { SendToAll(); }); });
        Menu.addSeparator();
    }
    Menu.addAction("Стоки с неустановен доставчик", this, [this] { Guarded([this] { SendUnassigned(); }); });
}

TDividedOrder::TSent TDividedOrder::SendTo(const TOrderSupplier& Supplier, TDeliveryKind Store, bool IsQuiet)
{
    const TSent Sent = OrderFrom(Supplier, Store, IsQuiet);
    DropSent(Sent, Supplier.ID, Store);
    return Sent;
}

TDividedOrder::TSent TDividedOrder::OrderFrom(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                              bool IsQuiet)
{
    const std::vector<TOrderLine*> Share = ShareOf(Supplier.ID, Store);
    if (Supplier.IsDistributor || Supplier.HasService) {
        if (!Share.empty())
            return HandOver(Supplier, Store, IsQuiet);
        ShowInfo("Няма избрани позиции за заявка към доставчик \"" + Supplier.Name + "\"!");
        return {};
    }
    return WriteShare(Supplier, Store, Share, IsQuiet);
}

// Hands the share to a window that orders from the supplier. The distributor's
// share may instead go to another run of the program, which orders it in the
// name of a site. Lines that the window doesn't take stay here.
TDividedOrder::TSent TDividedOrder::HandOver(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                             bool IsQuiet)
{
    TSent Sent{.Lines = ShareOf(Supplier.ID, Store)};
    const std::vector<TWanted> Wanted = ByHisCodes(Sent.Lines);
    TWSOrderSettings Settings;
    if (!Supplier.IsDistributor) {
        Settings.LoadForSupplier(Supplier.ID);
        if (!Settings.IsActiveForOrders())
            throw EError("За доставчик '" + Supplier.Name +
                         "' няма указани настройки за изпращане на заявки през интернет!");
    }
    std::optional<TOrderSite> Site;
    if (!ReadOrderSites().empty()) {
        Site = ChooseOrderSite(FWindow, Supplier.Name, IsQuiet);
        if (!Site)
            return {};
        if (Supplier.IsDistributor) {
            Sent.FileName = StartOrderForSite(*Site, Wanted, Store);
            return Sent;
        }
    }
    const auto LogIn = [Site](TWSOrderSettings& Login) {
        if (Site)
            LogInAsSite(*Site, Login);
    };
    const std::vector<TWanted> NotTaken = Supplier.IsDistributor
                                              ? OrderFromDistributor(Wanted, Store)
                                              : OrderFromService(Supplier.ID, Wanted, Store, LogIn);
    std::erase_if(Sent.Lines, [&](const TOrderLine* Line) {
        return std::ranges::find(NotTaken, Line->Offer.Code, &TWanted::Code) != NotTaken.end();
    });
    return Sent;
}

// Writes the share to a file. When IsQuiet, it goes into
// the folder for such files; otherwise the user names it.
TDividedOrder::TSent TDividedOrder::WriteShare(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                               const std::vector<TOrderLine*>& Lines, bool IsQuiet)
{
    TSupplierShare Share{
        .SupplierID = Supplier.ID, .SupplierName = Supplier.Name, .GLN = Supplier.GLN, .Store = Store};
    std::ranges::copy(Lines, std::back_inserter(Share.Lines));
    const ESupplierFile Kind = FileFor(Supplier);
    TSheetHead Head;
    if (Kind == ESupplierFile::Sheet) {
        if (ReadOrderSites().empty())
            throw EError("Невалиден файл с настройки за верига!");
        const auto Site = ChooseOrderSite(FWindow, Supplier.Name, IsQuiet);
        if (!Site)
            return {};
        Head = {.Site = Site->Name, .PriceList = PriceListDate(Supplier)};
    } else if (Lines.empty()) {
        throw EError("НЯМА ИЗБРАНИ ПОЗИЦИИ КЪМ ДОСТАВЧИКА!");
    }
    if (Kind == ESupplierFile::EDI)
        WarnAboutGLNs();
    const QString Proposed = SupplierFileName(Kind, Share, Head);
    const QString FileName =
        IsQuiet ? FreeFileName(QuietFolder(), Proposed)
                : AskSaveFile("Запиши като", QDir(TAppOptions::OrdersFolder()).filePath(Proposed));
    if (FileName.isEmpty())
        return {};
    WriteSupplierFile(Kind, Share, FileName, Head);
    if (!IsQuiet)
        ShowInfo("Файлът " + QDir::toNativeSeparators(FileName) + " е създаден успешно!");
    return {.Lines = Lines, .FileName = FileName};
}

void TDividedOrder::DropSent(const TSent& Sent, int SupplierID, TDeliveryKind Store)
{
    if (!cbxRemoveItemsAfterSending->isChecked() || Sent.Lines.empty())
        return;
    const auto After = qScopeGuard([&] { // the supplier has these lines, whatever fails from here on
        FWindow.RemoveLines(
            [&](const TOrderLine& Line) { return std::ranges::find(Sent.Lines, &Line) != Sent.Lines.end(); });
    });
    if (cbxCreateNewOrderAfterRemoving->isChecked()) {
        TOrderLines Kept;
        for (const TOrderLine* Line : Sent.Lines)
            Kept.Add(std::make_unique<TOrderLine>(*Line));
        StoreSupplierOrder(Kept, SupplierID, Store);
    }
}

// Sends all shares. When one fails, that is told, and the other suppliers still get theirs.
void TDividedOrder::SendToAll()
{
    QStringList Notes;
    bool HadShares = false;
    const TDeliveryKind Own = FWindow.Params().Store;
    for (const TDeliveryKind Store : {Own, OtherStore(Own)}) {
        QList<int> Suppliers;
        for (const TOrderLine& Line : FWindow.Lines())
            if (Line.Offer.SupplierID > 0 && Line.Offer.Store == Store && Line.Ordered > 0 &&
                !Suppliers.contains(Line.Offer.SupplierID))
                Suppliers += Line.Offer.SupplierID;
        for (const int ID : Suppliers) {
            HadShares = true;
            const TOrderSupplier& Supplier = *FindSupplier(FSuppliers, ID);
            Guarded([&] {
                const TSent Sent = SendTo(Supplier, Store, true);
                if (Sent.FileName.isEmpty() && Sent.Lines.empty())
                    return;
                Notes += Supplier.Name + " - " +
                         (Sent.FileName.isEmpty() ? "[прехвърлена в заявка през Интернет]"
                          : Supplier.IsDistributor ? "[директно изпращане]"
                                                   : QFileInfo(Sent.FileName).fileName());
            });
        }
    }
    if (!HadShares)
        throw EError("Няма стоки, указани за изпращане към доставчик!");
    if (Notes.isEmpty())
        return (void)ShowInfo("Няма създадени файлове за заявки!");
    const QString Site = OrderSiteOf(FWindow);
    ShowInfo((Site.isEmpty() ? Site : "Заявки от обект " + Site + "\r\n\r\n") +
             "Следните файлове са подготвени и записани в директория \r\n" +
             QDir::toNativeSeparators(QuietFolder()) + " :\r\n\r\n" + Notes.join("\r\n\r\n"));
}

// Writes the lines without a supplier to a sheet for one whom the user chooses, in that supplier's codes. If
// he is in the list, his own share goes with them.
void TDividedOrder::SendUnassigned()
{
    const auto HasNobody = [](const TOrderLine* Line) { return Line->Offer.SupplierID == 0; };
    if (std::ranges::none_of(AllLines(), HasNobody))
        throw EError("Няма позиции с неустановен доставчик!");
    int ID = -1;
    if (!SelectSupplier(ID))
        return;
    TOrderSupplier Supplier = NewOrderSupplier(ID);
    Supplier.TakesSheets = true;
    const TDeliveryKind Store = FWindow.Params().Store;
    std::vector<TOrderLine*> Lines = AllLines();
    std::erase_if(Lines, [&](const TOrderLine* Line) {
        const bool IsHis = Line->Offer.SupplierID == ID && Line->Offer.Store == Store;
        return Line->Ordered < 1 || !(HasNobody(Line) || IsHis);
    });
    QList<int> Articles;
    for (const TOrderLine* Line : Lines)
        Articles += Line->Article.ID;
    const QHash<int, TListedArticle> Listed = ReadPriceList(Supplier, Store, Articles);
    for (TOrderLine* Line : Lines)
        if (const TListedArticle His = Listed.value(Line->Article.ID); HasNobody(Line)) {
            Line->Offer.Code = His.Code;
            Line->Offer.Name = His.Name;
        }
    const TSent Sent = WriteShare(Supplier, Store, Lines, true);
    DropSent(Sent, ID, Store);
    if (!Sent.FileName.isEmpty())
        ShowInfo("Беше създаден файл: \r\n" + QDir::toNativeSeparators(Sent.FileName));
}
