#include "Src/stock/transfers/NZOKArticlesTransferForm.h"

#include "Platform/values/Format.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/stock/Stock.h"
#include "Src/verification/codes/ScannerKeys.h"

#include <QKeyEvent>

// Articles that have left the fund's list may still have stock.
static const TArticleConditions OfFund{.NZOKOnly = true, .IncludeNotSalable = true};

TNZOKArticlesTransferForm::TNZOKArticlesTransferForm(TLinkedLots& Lots, bool IsSpecialSupplier,
                                                     QWidget* Owner)
    : TLinkedLotsForm("Прехвърляне на наличности по стоки НЗОК", Lots, Owner),
      FIsSpecialSupplier(IsSpecialSupplier)
{
    for (TDVText* Code : {edSrcNZOKCode, edDestNZOKCode}) {
        CaptureGS1ScannerKeys(*Code);
        Code->OnValueChanged = [=, this](const QVariant&, const QVariant& Typed) {
            const QString Text = Typed.toString().trimmed().toUpper();
            const int ArticleID = Text.isEmpty() ? -1 : FindArticleIDByText(Text, OfFund);
            if (ArticleID < 0 && !Text.isEmpty())
                throw EError(
                    Format("Няма стока по НЗОК с наименование, баркод, код или НЗОК код: \"%s\"", {Text}));
            Choose(Code, ArticleID);
        };
    }
    LayUnder({"От НЗОК код :", edSrcNZOKCode, "Към НЗОК код :", edDestNZOKCode, cbxUsePackQuantities});
    edSrcNZOKCode->setFocus();
}

void TNZOKArticlesTransferForm::Choose(TDVText* Code, int ArticleID)
{
    Code->setText(GetArticleNZOKCode(ArticleID));
    ArticleOf(Code) = ArticleID;
    Read([this] { FLots.LoadFrom(FSourceID, FDestinationID, FIsSpecialSupplier); });
    if (FSourceID > 0 && FDestinationID > 0)
        GoToLots(edSrcNZOKCode);
}

bool TNZOKArticlesTransferForm::KeyPreview(QKeyEvent& Key)
{
    for (TDVText* Code : {edSrcNZOKCode, edDestNZOKCode})
        if (Key.key() == Qt::Key_F1 && Code->hasFocus()) {
            if (int ID = ArticleOf(Code); SelectArticle(ID, OfFund))
                Choose(Code, ID);
            return true;
        }
    return TLinkedLotsForm::KeyPreview(Key);
}

bool ExecuteNZOKArticlesTransfer(bool IsSpecialSupplier)
{
    TLinkedLots Lots;
    return TNZOKArticlesTransferForm(Lots, IsSpecialSupplier).ShowModal() == mrOk;
}

void TransferNZOKArticles()
{
    ExecuteNZOKArticlesTransfer(false);
}
