#pragma once

#include "Src/partners/cards/CardProgramme.h"
#include "Src/shared-ui/lists/ListForm.h"

// The products of a card programme beside the articles that they are. Those without one stand out: their
// buyers get no discount.
class TProgrammeProductsForm : public TListForm {
    Q_OBJECT
    ACTION(acRefreshProducts, "Об&новяване", "");

public:
    explicit TProgrammeProductsForm(TCardProgramme Programme, QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;    // another article for it; -1: a new one, for the product in the list
    void DeleteRecord(int ID) override; // only the product's link
    QString DeleteQuestion() const override;

private:
    void ShowVersion();
    int AddArticle();
    void acRefreshProductsExecute();

    const TCardProgramme FProgramme;
};
