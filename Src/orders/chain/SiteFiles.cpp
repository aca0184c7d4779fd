#include "Src/orders/chain/SiteFiles.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/PlainTexts.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/chain/OrderForSite.h"
#include "Src/orders/chain/SiteLogins.h"
#include "Src/orders/files/OrderFile.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>

namespace {

// The article's number, or the code that one supplier has for it. Empty when he has none.
QString CodeForOffice(const TOrderLine& Line, int SupplierID)
{
    if (SupplierID < 1)
        return QString::number(Line.Article.ID);
    return GetQueryValue(
               "SELECT FIRST 1 SUPPLIER_CODE FROM SUPPLIER_CODE WHERE SUPPLIER_ID = :SUPPLIER AND ARTICLE_ID = :ARTICLE",
               {{"SUPPLIER", SupplierID}, {"ARTICLE", Line.Article.ID}})
        .toString();
}

// An order in the supplier's codes. Articles for which he has none are left out and named.
TXMLDocument OrderForOffice(const TOrderWindow& Order, QStringList& LeftOut)
{
    TXMLDocument Document("Order");
    Document.Indented = true;
    Document.Root()->SetAttribute("OrderType", Order.Params().Store == dkNZOK ? "NZOK" : "Free");
    Document.Root()->AddChild("Object")->SetAttribute("Name", GeneralOptions->OrderChainObjectName());
    TXMLNode* Items = Document.Root()->AddChild("Items");
    for (const TOrderLine& Line : Order.Lines()) {
        const QString Code = CodeForOffice(Line, AppOptions->CentralOrderExportFileSupplierID());
        if (Code.isEmpty()) {
            LeftOut += "Стоката \"" + Line.Name() + "\" няма код при доставчика и не е записана във файла.";
            continue;
        }
        TXMLNode* Item = Items->AddChild("Item");
        Item->SetAttribute("ArticleID", Code);
        Item->SetAttribute("Quantity", QString::number(Line.Ordered));
        if (AppOptions->CentralOrderUseExtendedExportData()) {
            Item->SetAttribute("ArticleName", Line.Article.Name);
            Item->SetAttribute("NZOKCode", Line.Article.NZOKCode);
        }
    }
    return Document;
}

} // namespace

TSiteFiles::TSiteFiles(TOrderForm& Window) : TChainAddOn(Window)
{
    ImportOrderSites();
    acExportFromChainObject->setVisible(GeneralOptions->OrderChainObjectExportEnabled());
    acImportFromChainObject->setVisible(GeneralOptions->OrderChainObjectImportEnabled());
    acExportFromChainObject->OnUpdate = [this] {
        acExportFromChainObject->setEnabled(FWindow.Lines().Count() > 0);
    };
    if (!GeneralOptions->OrderChainObjectImportEnabled())
        return;
    FSite = Window.MakeAction("acChainObject", "", "", [this] { ChooseSite(); });
    FSite->OnUpdate = [this] { ShowSite(); };
    FSite->setToolTip("От името на кой обект се изпраща заявката");
    ShowSite();
    OfferBesideSending(FSite);
}

void TSiteFiles::ShowSite() const
{
    const QString Name = OrderSiteOf(FWindow);
    FSite->setText("Обект: " + (Name.isEmpty() ? "Няма избран обект" : AsCaption(Name)));
}

void TSiteFiles::ChooseSite()
{
    const std::optional<TOrderSite> Site = SelectOrderSite(OrderSiteOf(FWindow));
    SetOrderSite(FWindow, Site ? Site->Name : QString());
    ShowSite();
}

QString TSiteFiles::Ending() const
{
    return FWindow.Params().Store == dkNZOK ? ".ndox" : ".fdox";
}

QString TSiteFiles::Filter() const
{
    return QString("Заявка за доставка по ") + (FWindow.Params().Store == dkNZOK ? "НЗОК" : "своб. прод.") +
           " (*" + Ending() + ')';
}

void TSiteFiles::acExportFromChainObjectExecute()
{
    QStringList LeftOut;
    const TXMLDocument Document = OrderForOffice(FWindow, LeftOut);
    if (LeftOut.size() == FWindow.Lines().Count())
        throw EError(
            "Никоя от стоките няма код при доставчика, чиито кодове са избрани в локалните настройки за "
            "заявки. Въведете кодовете или изберете запис с кодовете на аптеката.");
    const QString Proposed = N18Now().toString("'Order('yyyy-MM-dd-HH-mm')_'") +
                             SafeFileName(GeneralOptions->OrderChainObjectName()) + Ending();
    const QString FileName =
        AskSaveFile("Запиши като", QDir(TAppOptions::OrdersFolder()).filePath(Proposed), {Filter()});
    if (FileName.isEmpty())
        return;
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Document.ToBytes()); });
    if (LeftOut.isEmpty())
        ShowInfo("Данните са записани!");
    else
        FWindow.TellRefused("Записани са само част от стоките", LeftOut);
}

void TSiteFiles::acImportFromChainObjectExecute()
{
    const QString FileName =
        AskOpenFile("Изберете файл с данни за заявка за доставка", TAppOptions::OrdersFolder(), {Filter()});
    if (FileName.isEmpty())
        return;
    if (!FileName.endsWith(Ending(), Qt::CaseInsensitive))
        throw EError("Невалиден файл за трансфер на данни от заявка за доставка!");
    const TOrderFile Order = ReadServiceOrder(FileName);
    if (Order.Store != FWindow.Params().Store)
        throw EError("Файлът е за друг тип заявка!");
    TakeSite(Order.Site);
    FWindow.TellRefused("Грешки при импортирането на стоките",
                        Order.Unreadable + FWindow.Add(Order.Lines, ERepeated::Add));
}

void TSiteFiles::TakeSite(const QString& Name)
{
    const QString Current = OrderSiteOf(FWindow);
    if (!Name.isEmpty() && !Current.isEmpty() && Name.compare(Current, Qt::CaseInsensitive) != 0)
        ShowWarning(Format("Импортирате файл, изпратен от обект \"%s\".\r\nТекущият обект ще бъде променен!",
                           {Name}));
    SetOrderSite(FWindow, Name);
    ShowSite();
    if (!Name.isEmpty() && !FindOrderSite(Name))
        ShowWarning(
            Format("Обектът-източник на посочения файл - %s не е намерен в списъка с обекти!", {Name}));
}
