#pragma once

#include "Src/orders/chain/ChainAddOn.h"
#include "Src/orders/chain/SiteStock.h"

// What the chain's other pharmacies have of the order's articles, and how much of each is ordered from them
// instead of from a supplier. The order itself keeps its quantities until a site has got its order.
class TSiteGoods : public TChainAddOn {
public:
    explicit TSiteGoods(TOrderForm& Window);

    void LineDeleted(const TOrderLine& Line) override;
    bool OpenCell(const QString& Column) override;

private:
    ACTION(acRefreshCurrentChainOrderData, "Опресни данни за наличности във веригата за избраната позиция",
           "Ctrl+F11");
    ACTION(acRefreshAllChainOrderData, "Опресни данни за наличности във веригата за всички позиции без данни",
           "Ctrl+Shift+F11");
    ACTION(acEditChainOrderQuantityOrdered, "Редактирай поръчано количество от други обекти от веригата", "");
    ACTION(acAutoDistributeCurrentChainOrderQuantities,
           "Разпредели количеството за избраната позиция към обектите от веригата", "Ctrl+M");
    ACTION(acAutoDistributeAllChainOrderQuantities,
           "Разпредели количеството за всички позиции към обектите от веригата", "Ctrl+Shift+M");
    ACTION(acSendChainOrders, "Изпрати заявки към обектите от веригата", "Ctrl+Shift+S");

    void Ask(const std::vector<TOrderLine*>& Lines);
    void ShowTotals(); // shows the sites' totals in lines that have been asked about
    void EditArticle(int ArticleID);
    bool Send(int PharmID);
    void acRefreshCurrentChainOrderDataExecute();
    void acRefreshAllChainOrderDataExecute();
    void acEditChainOrderQuantityOrderedExecute();
    void acAutoDistributeCurrentChainOrderQuantitiesExecute();
    void acAutoDistributeAllChainOrderQuantitiesExecute();
    void acSendChainOrdersExecute();

    TChainStock FChain;
};
