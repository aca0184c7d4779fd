#pragma once

#include "Library/Controls/ValueControls.h"
#include "Src/stock/transfers/LotTransferForm.h"

#include <QCheckBox>

// The base of windows that move lots to other articles: the user chooses a lot, looks among the articles that
// may get it, and pairs the two.
class TArticlePairsForm : public TLotTransferForm {
    Q_OBJECT

protected:
    TArticlePairsForm(const QString& Caption, QWidget* Owner);

    CONTROL(TGrid, dgrDestArticle,
            {
                {"ARTICLE_ID", "Код", 7, SortedBy("A.ID")},
                {"NZOK_CODE", "НЗОК код", 9},
                {"NAME", "Наименование (лат.)", 44},
                {"CYR_NAME", "Наименование (кир.)", 44},
            });
    CONTROL(QCheckBox, cbUseNameFilter, "Филтрирай по Наименование (лат.)");
    ACTION(acFindLink, "&Търси връзка", "");
    ACTION(acRegister, "&Регистрирай", "");

    // Lays out the window, with filters above the lots and above
    // the articles. The check boxes among them are remembered.
    void LayPairs(const TLayoutRow& LotFilters, TLayoutRow ArticleFilters);
    void OpenLot() override; // lists the articles that may get the lot
    bool KeyPreview(QKeyEvent& Key) override;

    // SQL for the articles A that may get the current lot, with the fund's data AN: the conditions behind
    // WHERE, and joins before it.
    virtual QString Destinations(TParams& Params) const = 0;

    static QString NotForVeterans(TParams& Params); // a condition for the lots

private:
    void acFindLinkExecute() { OpenLot(); }
    void acRegisterExecute();

    std::unique_ptr<TQuery> FArticles;
    TGridScan FDestinationScan{*dgrDestArticle};
};

// Moves lots from ordinary articles to those for veterans, within free sale.
class TArticlesFreeSaleTransferForm : public TArticlePairsForm {
    Q_OBJECT
    CONTROL(QCheckBox, cbUseVeteranGroupFilter, "Филтрирай по група ветерани");

public:
    explicit TArticlesFreeSaleTransferForm(const QString& GroupLetter, QWidget* Owner = nullptr);

protected:
    QString Destinations(TParams& Params) const override;
    TStores Stores(const TLink&) const override { return {dkFreeSale, dkFreeSale}; }

private:
    const QString FGroupLetter;
};

// Moves lots from one of the fund's articles to the stock of another.
class TArticlesNZOKCodesTransferForm : public TArticlePairsForm {
    Q_OBJECT
    CONTROL(QCheckBox, cbDoNotUseVeteranArticlesForSource, "Изключи наличности по стоки - ветерани");
    CONTROL(QCheckBox, cbReimbursement100Percent, "Само стоки с реимбурсация 100%");
    CONTROL(TDVText, edMKB);

public:
    explicit TArticlesNZOKCodesTransferForm(const QString& MKB, QWidget* Owner = nullptr);

protected:
    QString Destinations(TParams& Params) const override;
    TStores Stores(const TLink& Link) const override { return {Link.Store, dkNZOK}; }

private:
    void ListFundLots();
};
