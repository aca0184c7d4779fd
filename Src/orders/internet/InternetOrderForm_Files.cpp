// Lines from files, and the supplier's codes of our articles.
#include "Src/orders/internet/InternetOrderForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/lookups/SupplierLookups.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/orders/services/SentServiceOrders.h"

#include <QDir>
#include <QScopedValueRollback>

#include <map>

void TInternetOrderForm::RenewOffer(TOrderLine& Line, const std::vector<TOffer>& Offers)
{
    Line.Offer = Offers.empty() ? TOffer() : Offers.front();
    for (const auto& AddOn : FAddOns)
        AddOn->LineChanged(Line);
    LinesChanged();
}

// The supplier may have another code for the article now.
void TInternetOrderForm::ArticleEdited(TOrderLine& Line)
{
    const std::vector<TOffer> Offers = FCatalogue->Find(EBy::Article, {QString::number(Line.Article.ID)});
    if (!FIsSent && std::ranges::find(Offers, Line.Offer.Code, &TOffer::Code) == Offers.end())
        RenewOffer(Line, Offers);
}

void TInternetOrderForm::acGetSupplierCodeExecute()
{
    TOrderLine& Line = *CurrentLine();
    QString Code = Line.Offer.Code;
    if (!SelectSupplierArticle(Code, {.SupplierID = FRules.SupplierID,
                                      .IsChainList = !FRules.KnowsStock,
                                      .IsForFund = FParams.Store == dkNZOK}))
        return;
    LinkSupplierCode(FRules.SupplierID, Line.Article.ID, Code);
    RenewOffer(Line, FCatalogue->Find(EBy::Code, {Code}));
}

static QString FolderOfFiles(const TInternetOrderRules& Rules)
{
    return Rules.Kind == EOrderKind::Service ? SupplierOrdersFolder(Rules.SupplierID)
                                             : TAppOptions::OrdersFolder();
}

// The ending of the file's name, with "f" for free sale and "n" for the fund as its last letter.
static QString OrderEnding(EOrderKind Kind, TDeliveryKind Store, bool WithOrders)
{
    return QString(Kind == EOrderKind::Service ? ".wsord"
                   : WithOrders                ? ".ordx"
                                               : ".ord") +
           (Store == dkNZOK ? 'n' : 'f');
}

void TInternetOrderForm::acSaveToFileExecute()
{
    const bool WithOrders = FOrder.Orders.size() > 1;
    const QString Ending = OrderEnding(FRules.Kind, FParams.Store, WithOrders);
    TOrderFile File{
        .Store = FParams.Store, .SupplierID = FRules.SupplierID, .SupplierName = FRules.SupplierName};
    bool HasUnknown = false;
    for (size_t At = 0; At < FOrder.Orders.size(); ++At)
        for (const TOrderLine& Line : *FOrder.Orders[At]) {
            HasUnknown |= Line.Offer.Code.isEmpty();
            File.Lines.push_back({.ArticleID = Line.Article.ID,
                                  .Code = Line.Offer.Code,
                                  .Quantity = Line.Ordered,
                                  .Order = static_cast<int>(At)});
        }
    if (HasUnknown && FRules.Kind == EOrderKind::Distributor) {
        if (!Confirm("Съществуват позиции, за които не е зададен код на съответствие.\r\n"
                     "Те няма да бъдат записани във файла за импортиране!\r\n"
                     "Сигурни ли сте, че желаете да запишете файла?"))
            return;
        std::erase_if(File.Lines, [](const TWanted& Line) { return Line.Code.isEmpty(); });
    }
    const QString Store = FParams.Store == dkNZOK ? "НЗОК" : "своб. продажба";
    const QString Name = AskSaveFile(
        "Запиши като",
        QDir(FolderOfFiles(FRules)).filePath(N18Now().toString("'Order('yyyy-MM-dd-HH-mm')'") + Ending),
        {"Файлове с данни за заявка по " + Store + " (*" + Ending + ')'});
    if (Name.isEmpty())
        return;
    if (FRules.Kind == EOrderKind::Service)
        WriteServiceOrder(Name, File);
    else
        WriteDataPacket(Name, File, WithOrders);
    ShowInfo("Данните са записани!");
}

// Adds each line to the order that the file names, as long as the pharmacy divides its orders. Otherwise all
// go to the shown one.
QStringList TInternetOrderForm::AddFiled(const std::vector<TWanted>& Wanted)
{
    const QScopedValueRollback AsFiled(FTakesFile, true);
    if (!FRules.MayBeSeveral || !ReadOrderLimits().IsOn)
        return Add(Wanted, ERepeated::Refuse);
    std::map<int, std::vector<TWanted>> ByOrder;
    for (const TWanted& Each : Wanted)
        ByOrder[Each.Order < 0 ? FOrder.Shown : Each.Order].push_back(Each);
    QStringList Refused;
    for (const auto& [Index, OfOrder] : ByOrder) {
        while (std::ssize(FOrder.Orders) <= Index)
            StartOrder(FOrder);
        ShowOrder(Index);
        Refused += Add(OfOrder, ERepeated::Refuse);
    }
    return Refused;
}

void TInternetOrderForm::ReadFile(const QString& FileName)
{
    const TOrderFile File = ReadAnyOrder(FileName);
    if (File.Store.value_or(FParams.Store) != FParams.Store)
        throw EError("Избрали сте файл с данни за заявка към друг тип склад!");
    // Files without the supplier's name aren't checked: people change the number in them.
    if (!File.SupplierName.isEmpty() && File.SupplierID != FRules.SupplierID)
        throw EError("Файлът е предназначен за изпращане към друг доставчик - " + File.SupplierName + '!');
    TellRefused("Грешки при импортирането на стоките", File.Unreadable + AddFiled(File.Lines));
}

void TInternetOrderForm::acLoadFromFileExecute()
{
    const QString Last = FParams.Store == dkNZOK ? "n" : "f";
    const QString Masks =
        FRules.Kind == EOrderKind::Service ? "*.wsord" + Last : "*.ord" + Last + " *.ordx" + Last;
    const QString Name = AskOpenFile("Изберете файл с данни за заявка", FolderOfFiles(FRules),
                                     {"Файлове с данни за заявка (" + Masks + " *.xml)"});
    if (!Name.isEmpty())
        ReadFile(Name);
}

void TInternetOrderForm::acLibFileImportExecute()
{
    const QString Letter = FParams.Store == dkNZOK ? "K" : "S";
    const QString Name = AskOpenFile("Посочете файл за заявка...", TAppOptions::OrdersFolder(),
                                     {"Файлове за заявка (*" + Letter + "*.lib)"});
    if (Name.isEmpty())
        return;
    if (QFileInfo(Name).fileName().mid(6, 1).toUpper() != Letter &&
        !Confirm(
            "Избраният файл е за заявка по различен тип склад!\r\nСигурни ли сте, че желаете да заредите данните?"))
        return;
    QStringList Unreadable;
    const std::vector<TWanted> Sent = FRules.ReadSentOrder(Name, Unreadable);
    TellRefused("Грешки при импортирането на стоките", Unreadable + AddFiled(Sent));
}
