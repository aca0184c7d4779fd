#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"

#include "Library/messages/WaitForm.h"
#include "Library/values/Rounding.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/PopupMenu.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/price-changes/ChangeSalePricesForm.h"
#include "Src/deliveries/price-changes/LotPrices.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"

#include <QMenu>

void TAutomaticDeliveryConfirmForm::acLinkExecute()
{
    LinkLine(IsCtrlHeld());
}

void TAutomaticDeliveryConfirmForm::LinkLine(bool ByName)
{
    TADeliveryItem& Line = CurrentLine();
    const TArticleConditions Of{.NZOKOnly = FDelivery.IsNZOK(), .ForOrders = true};
    int ID = Line.Article ? Line.ARTICLE_ID : FLastArticleID;
    if (ByName ? SelectArticleExtended(ID, Line.FileArticleName, Of) : SelectArticle(ID, Of))
        Link(Line, FLastArticleID = ID);
    else if (!Line.Article)
        ShowWarning("Не въведохте съответствие за стоката!\r\n"
                    "Въведете я като нова стока с F5, иначе няма да можете да продължите!");
}

void TAutomaticDeliveryConfirmForm::Link(TADeliveryItem& Line, int ArticleID)
{
    const auto [Unlinked, Linked] = FDelivery.Link(Line, ArticleID);
    FHasEnteredCodes = true;
    ShowLines();
    QStringList Told;
    if (!Unlinked.isEmpty())
        Told += "Без съответствие останаха редовете, които имаха същата стока с друг код на доставчика:\r\n" +
                Unlinked.join("\r\n");
    if (!Linked.isEmpty())
        Told += "Същата стока получиха и редовете със същия код на доставчика:\r\n" + Linked.join("\r\n");
    if (!Told.isEmpty())
        ShowWarning(Told.join("\r\n\r\n") +
                    "\r\n\r\nАко не трябва да е така, включете в общите настройки „Един код на доставчик за "
                    "няколко стоки“.");
}

TAutomaticDeliveryConfirmForm::EAdded TAutomaticDeliveryConfirmForm::AddArticle(TADeliveryItem& Line,
                                                                                bool AskUser)
{
    TArticle Article;
    Article.SetANAME(Line.FileArticleName);
    Article.SetCYR_NAME(Line.FileArticleName);
    Article.SetDESCRIPTION(Line.Description);
    Article.SetBARCODE1(Line.Barcode1);
    Article.SetBARCODE2(Line.Barcode2);
    const auto CheckCode = [&] {
        if (FDelivery.IsNZOK() && !Article.HasNZOKData())
            throw EError("Не зададохте НЗОК код на новата стока!\r\nВъведете данните ѝ в табло 'НЗОК'.");
    };
    const int Factor = Line.Source ? Line.Source->AtomicFactor : 1;
    const QString Measure = Line.Source ? Line.Source->AtomicMeasureName : QString();
    if (Line.Source && !AskUser) {
        Article.MakeNew(Factor, Measure);
        if (!Guarded(CheckCode))
            return EAdded::No;
        Article.Save(false);
    } else if (!Article.AddNew(Factor, Measure, CheckCode)) {
        if (!Line.Article)
            ShowWarning(
                "Не създадохте нова стока!\r\nВъведете съответствие за стоката с F6, иначе няма да можете да продължите!");
        return EAdded::No;
    }
    FHasEnteredCodes = true;
    if (Article.ID() <= 0)
        return EAdded::Requested;
    Link(Line, Article.ID());
    if (AskUser)
        GoToUnknownLine();
    return EAdded::Yes;
}

void TAutomaticDeliveryConfirmForm::acEditArticleExecute()
{
    TArticle Article;
    if (!Article.Load(CurrentLine().ARTICLE_ID) || !Article.Edit())
        return;
    for (TADeliveryItem& Line : FDelivery.Lines)
        if (Line.ARTICLE_ID == Article.ID()) {
            FDelivery.SetArticle(Line, Article.ID());
            FDelivery.ShowSalePrice(Line);
        }
    ShowLines();
}

void TAutomaticDeliveryConfirmForm::acDeleteExecute()
{
    if (!Confirm(Format("Сигурни ли сте, че желаете да изтриете позицията %s от фактурата?",
                        {CurrentLine().FileArticleName})))
        return;
    FView.Delete();
    ShowLines();
}

void TAutomaticDeliveryConfirmForm::acInfoExecute()
{
    ShowInfo(Format("Бр. стоки без код на съотв.: %d",
                    {FDelivery.Lines.CountIf([](const TADeliveryItem& Line) { return !Line.Article; })}));
}

void TAutomaticDeliveryConfirmForm::PrintRows()
{
    FView.CheckBrowse();
    TAutoDeliveryPrintout Printout(FView);
    Printout.InvoiceNo = FDelivery.INVOICE_NO();
    Printout.Kind = FDelivery.DeliveryKind();
    PreviewReport("Автоматична доставка", &Printout);
}

void TAutomaticDeliveryConfirmForm::acChangeSalePricesAsModalExecute()
{
    TChangeSalePricesForm(-1, this).ShowModal();
}

void TAutomaticDeliveryConfirmForm::acChangeSalePricesForPrevDeliveriesExecute()
{
    FView.CheckBrowse();
    if (!Confirm(
            "Сигурни ли сте, че желаете да промените продажните цени на всички налични позиции от доставки, \r\n"
            "за които е установена разлика спрямо определените продажни цени от текущата доставка?"))
        return;
    TDVExecWaitForm Wait("Промяна на прод. цени по текущи наличности...");
    Wait.Show();
    for (int Done = 0; TADeliveryItem & Line : FDelivery.Lines) {
        const Currency Price = RoundCurrencyTo2(rmHalfUp, Line.ShownPackPrice());
        if (Line.Article && Price > 0 && Price != Line.LastSalePrice &&
            GetArticleQuantityLeft(Line.ARTICLE_ID, FDelivery.DeliveryKind()) > 0) {
            ChangeArticleSalePricesSilently(Line.ARTICLE_ID, Price, FDelivery.DeliveryKind());
            Line.LastSalePrice = Price;
        }
        Wait.SetProgress(++Done, FDelivery.Lines.Count());
    }
    ShowLines();
}

void TAutomaticDeliveryConfirmForm::acMenuExecute()
{
    auto* Menu = NewPopupMenu(this);
    Menu->addMenu("Доставка")->addAction(acChangeSalePricesAsModal);
    AddMainActions(*Menu->addMenu("Продажба"), {"acDirectSale", "acDrugSale", "acNZOKSale"});
    AddReportsAndHelp(*Menu);
    PopUpAtButton(*Menu, *acMenu);
}
