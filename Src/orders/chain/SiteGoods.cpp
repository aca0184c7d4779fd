#include "Src/orders/chain/SiteGoods.h"

#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/orders/chain/ChainOrderPharmQuantitiesForm.h"
#include "Src/orders/chain/ChainOrderQuantitiesForm.h"
#include "Src/orders/chain/ChainRequest.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

const char SitesLeft[] = "CHAIN_ORDER_QNT_LEFT", SitesOrdered[] = "CHAIN_ORDER_QNT_ORDERED";

TOrderWindow::TAddedColumn SitesColumn(const char* Field, const char* Title)
{
    const auto Read = [Field](const TOrderLine& Line) {
        const QVariant Packs = Line.More.value(Field);
        return Packs.isNull() ? std::nullopt : std::optional(Packs.toDouble());
    };
    return {TObjectColumn<TOrderLine>(Field, Read), {Field, Title, 8, "#0.##"}};
}

bool IsAsked(const TOrderLine& Line)
{
    return !Line.More.value(SitesLeft).isNull();
}

} // namespace

TSiteGoods::TSiteGoods(TOrderForm& Window) : TChainAddOn(Window), FChain(Window.Order())
{
    Window.AddColumns(
        {SitesColumn(SitesLeft, "Верига|Налично"), SitesColumn(SitesOrdered, "Верига|Поръчано")},
        "AUTO_DELIVERY_MEASURE_NAME");
    connect(&Window, &QDialog::finished, this, [this] { Guarded([this] { FChain.Forget(); }); });
    EnableWhen({acRefreshCurrentChainOrderData, acRefreshAllChainOrderData, acEditChainOrderQuantityOrdered,
                acAutoDistributeCurrentChainOrderQuantities, acAutoDistributeAllChainOrderQuantities},
               [this] { return FWindow.Lines().Count() > 0; });
}

void TSiteGoods::LineDeleted(const TOrderLine& Line)
{
    if (IsAsked(Line))
        FChain.Clear(Line.Article.ID);
}

bool TSiteGoods::OpenCell(const QString& Column)
{
    if (Column != SitesLeft && Column != SitesOrdered)
        return false;
    acEditChainOrderQuantityOrdered->Execute();
    return true;
}

void TSiteGoods::Ask(const std::vector<TOrderLine*>& Lines)
{
    QList<int> Articles;
    for (const TOrderLine* Line : Lines)
        Articles += Line->Article.ID;
    if (Articles.isEmpty())
        return;
    FChain.Ask(Articles);
    for (TOrderLine* Line : Lines)
        Line->More[SitesLeft] = 0.0;
    ShowTotals();
}

void TSiteGoods::ShowTotals()
{
    const auto Totals = FChain.Totals();
    for (TOrderLine& Line : FWindow.Lines())
        if (IsAsked(Line)) {
            const TChainStock::TTotal Total = Totals.value(Line.Article.ID);
            Line.More[SitesLeft] = Total.Left;
            Line.More[SitesOrdered] = Total.Ordered;
        }
    FWindow.LinesChanged();
}

void TSiteGoods::acRefreshCurrentChainOrderDataExecute()
{
    if (TOrderLine* Line = FWindow.CurrentLine())
        Ask({Line});
}

void TSiteGoods::acRefreshAllChainOrderDataExecute()
{
    std::vector<TOrderLine*> New;
    for (TOrderLine& Line : FWindow.Lines())
        if (!IsAsked(Line))
            New.push_back(&Line);
    Ask(New);
}

void TSiteGoods::acEditChainOrderQuantityOrderedExecute()
{
    TOrderLine* Line = FWindow.CurrentLine();
    if (!Line)
        return;
    if (!IsAsked(*Line))
        Ask({Line});
    ExecuteChainOrderQuantities(*Line, FWindow.Params().Store, FChain, false, &FWindow);
    ShowTotals();
}

void TSiteGoods::acAutoDistributeCurrentChainOrderQuantitiesExecute()
{
    const TOrderLine* Line = FWindow.CurrentLine();
    if (!Line || !IsAsked(*Line))
        return;
    ExecuteChainOrderQuantities(*Line, FWindow.Params().Store, FChain, true);
    ShowTotals();
}

void TSiteGoods::acAutoDistributeAllChainOrderQuantitiesExecute()
{
    for (const TOrderLine& Line : FWindow.Lines())
        if (IsAsked(Line))
            ExecuteChainOrderQuantities(Line, FWindow.Params().Store, FChain, true);
    ShowTotals();
}

void TSiteGoods::EditArticle(int ArticleID)
{
    if (const TOrderLine* Line = FWindow.Lines().FindArticle(ArticleID))
        ExecuteChainOrderQuantities(*Line, FWindow.Params().Store, FChain, false, &FWindow);
    ShowTotals();
}

void TSiteGoods::acSendChainOrdersExecute()
{
    if (FChain.Ordered().empty())
        return (void)ShowInfo("Няма данни за поръчано количество към обекти от веригата!");
    TChainOrderPharmQuantitiesForm(
        FChain, [this](int ArticleID) { EditArticle(ArticleID); },
        [this](int PharmID) { return Send(PharmID); }, &FWindow)
        .ShowModal();
}

// Sends a site its order, in whole packs. It may hold articles
// that have been taken out of the supplier's order meanwhile.
bool TSiteGoods::Send(int PharmID)
{
    QHash<int, int> Packs;
    for (const auto Goods = FChain.OpenGoodsOf(PharmID); !Goods->IsEof(); Goods->Next())
        if (const int Ordered = static_cast<int>((*Goods)["QUANTITY_ORDERED_PACKS"].AsFloat()); Ordered > 0)
            Packs.insert((*Goods)["ARTICLE_ID"].AsInteger(), Ordered);
    if (Packs.isEmpty())
        throw EError("Няма указани позиции за заявяване към обекта от веригата!");
    TOrderLines Wanted;
    for (const TOrderedArticle& Article : ReadArticles(FWindow.Params(), Packs.keys())) {
        TOrderLine& Line = Wanted.Add();
        Line.Article = Article;
        Line.Ordered = Packs[Article.ID] * Article.MeasuresInPack;
    }
    return RequestFromChain(Wanted, FWindow.Params().Store, PharmID, "Номер на заявка при обекта : ", [&] {
        QList<int> Reduced;
        for (const TOrderLine& Sent : Wanted)
            if (TOrderLine* Line = FWindow.Lines().FindArticle(Sent.Article.ID)) {
                Line->Ordered = qMax(0, Line->Ordered - Sent.Ordered);
                Reduced += Line->StoredID;
            }
        FWindow.RemoveLines([](const TOrderLine& Line) { return Line.Wanted() == 0; }, Reduced);
        FChain.Sent(PharmID);
        ShowTotals();
    });
}
