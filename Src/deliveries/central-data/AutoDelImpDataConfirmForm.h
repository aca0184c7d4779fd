#pragma once

#include "Src/deliveries/central-data/CentralDelivery.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"

// The lines that another pharmacy of the chain has sent, before they are stored. The user gives each an
// article or marks it as not to be received; with Ctrl the tools for articles go through all lines at once.
// He may also take over the other pharmacy's shelves, groups and producers.
class TAutoDelImpDataConfirmForm : public TAutomaticDeliveryConfirmForm {
    Q_OBJECT
    ACTION(acNewArticles, "Всички нови стоки", "Ctrl+F5");
    ACTION(acRefreshLinks, "Опресни", "F11");
    ACTION(acRefreshAllLinks, "Опресни всички", "Ctrl+F11");
    ACTION(acMarkAllForDeletetion, "Маркирай вс. за изтр.", "Ctrl+F8");
    ACTION(acFixShelfs, "Рафтове", "");
    ACTION(acFixArticleGroups, "Групи", "");
    ACTION(acFixProducers, "Производители", "");

public:
    explicit TAutoDelImpDataConfirmForm(TCentralDelivery& Delivery, QWidget* Owner = nullptr);

protected:
    void Colour(TGridCell& Cell) const override;
    bool MayImport() override;
    void acNewArticleExecute() override;
    void acDeleteExecute() override; // marks the line, or unmarks it
    void acInfoExecute() override;

private:
    void Rename();
    void ShowColumns();
    void RefuseKnownBarcodes(const TADeliveryItem& Line) const;
    bool Relink(TADeliveryItem& Line);
    void acNewArticlesExecute();
    void acRefreshLinksExecute();
    void acRefreshAllLinksExecute();
    void acMarkAllForDeletetionExecute();
    void acFixShelfsExecute();
    void acFixArticleGroupsExecute();
    void acFixProducersExecute();

    TCentralDelivery& FCentral;
};
