#include "Src/orders/window/TransferOrderArticlesDialog.h"

#include "Src/orders/files/TransferList.h"
#include "Src/orders/lines/OrderLine.h"
#include "Src/shared-ui/forms/ActionStates.h"

TTransferOrderArticlesDialog::TTransferOrderArticlesDialog(QWidget* Owner)
    : TGridForm("Стоки за прехвърляне в заявка по Интернет", Owner),
      FArticles({{"ARTICLE_ID", [](const TParked& Row) { return Row.ArticleID; }},
                 {"ARTICLE_NAME", [](const TParked& Row) { return Row.Name; }, 200},
                 {"QUANTITY_ORDERED", [](const TParked& Row) { return Row.Quantity; },
                  [](TParked& Row, const QVariant& Typed) { Row.Quantity = Typed.toInt(); }}}),
      FView(ShowObjects(*dgrTransferOrderArticles, FArticles))
{
    QStringList Unreadable;
    QHash<int, QString> Names;
    const std::vector<TWanted> Parked = ReadTransferList(Unreadable);
    QList<int> IDs;
    for (const TWanted& Each : Parked)
        IDs += Each.ArticleID;
    for (const TOrderedArticle& Article : ReadArticles({}, IDs))
        Names.insert(Article.ID, Article.Name);
    for (const TWanted& Each : Parked)
        FArticles.Add(std::make_unique<TParked>(TParked{Each, Names.value(Each.ArticleID)}));
    FView.BeforePost = [this] {
        if (const int Quantity = FView["QUANTITY_ORDERED"].AsInteger(); Quantity < 1 || Quantity > MaxOrdered)
            throw EError("Поръчаното количество трябва да е по-голямо от нула!");
    };
    connect(&FView, &TDataSet::Posted, this, &TTransferOrderArticlesDialog::Keep);
    EnableWhen({acDelete}, [this] { return FArticles.Count() > 0; });
    ServeGrid(dgrTransferOrderArticles);
    Lay({{Toolbar({acDelete, acFilter, acColumns})}, {dgrTransferOrderArticles}, {acClose}});
    FitToColumns();
    FView.Refresh();
    dgrTransferOrderArticles->SetCurrentField("QUANTITY_ORDERED");
    dgrTransferOrderArticles->setFocus();
}

void TTransferOrderArticlesDialog::Keep()
{
    std::vector<TWanted> Parked;
    for (const TParked& Row : FArticles)
        Parked.push_back(Row);
    WriteTransferList(Parked);
}

void TTransferOrderArticlesDialog::acDeleteExecute()
{
    FView.Delete();
    Keep();
}
