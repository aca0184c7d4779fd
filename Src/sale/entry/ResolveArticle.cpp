#include "Src/sale/entry/ResolveArticle.h"

#include "Platform/values/ProductCode.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/sale/model/SaleItem.h"

#include <QGuiApplication>

namespace {

TArticlesShown ShownAtTheCounter()
{
    return {.Info = AppOptions->ShowArticleAdditionalInfoF1SaleEditDlg(),
            .Shelf = AppOptions->ShowArticleShelfF1SaleEditDlg()};
}

TPickedRow LookUpArticle(int& ID, const QString& Search, const TArticleRange& Range)
{
    if (QGuiApplication::keyboardModifiers() & Qt::ControlModifier)
        RecalcDenormalizedQuantities();
    TArticlesShown Shown = ShownAtTheCounter();
    Shown.Search = Search;
    Shown.Quiet = !Search.isEmpty();
    Shown.MeasureQuantities = AppOptions->DisplayAvailQInDirectSaleAndDrugSaleWithDelimitter();
    Shown.DeliveredToo = AppOptions->AdvancedOptions()->ShowDeliveredButNotAvailableArticlesInDirectSale();
    return Range.VeteranMarker.isEmpty()
               ? SelectDirectSaleArticleFull(ID, EDrugs::All, Shown)
               : SelectVeteranSaleArticle(ID, Range.VeteranMarker, EDrugs::All, Shown);
}

int FindInRange(const QString& Text, const TArticleRange& Range)
{
    if (!Range.VeteranMarker.isEmpty()) {
        const int ID = FindArticleIDByText(Text, {.VeteranMarker = Range.VeteranMarker});
        if (ID < 0 && IsValidBarcode(Text) && FindArticleIDByBarcode(ReadBarcode(Text)) >= 0)
            throw NoSuchArticle(ReadBarcode(Text), Range);
        return ID;
    }
    const TFoundArticle Found = FindArticleIDAndSalableByText(Text);
    if (Found.ID >= 0 && !Found.IsSalable)
        throw EError(Format("Стока с номер \"%s\" не е активна!", {Text}));
    return Found.ID;
}

} // namespace

EError NoSuchArticle(const QString& Text, const TArticleRange& Range)
{
    if (Range.MeantFor.isEmpty())
        return EError(Format("Няма такава стока с наименование, баркод, код или НЗОК код: \"%s\"", {Text}));
    return EError(Format(
        "Няма такава стока, подходяща за изписване на %s с наименование, баркод, код или НЗОК код: \"%s\"",
        {Range.MeantFor, Text}));
}

std::optional<TScanned> ResolveArticle(const QString& Text, const TArticleRange& Range)
{
    const bool IsPackCode = ExtractGS1ProductCode && !ExtractGS1ProductCode(Text).isEmpty();
    TScanned Scanned{.PackCode = IsPackCode ? Text : QString()};
    if (const int Found = FindInRange(Text, Range); Found >= 0) {
        Scanned.ArticleID = Found;
    } else if (IsValidBarcode(Text) && IsCustomerCard(Text)) {
        Scanned.IsCard = true;
        return Scanned;
    } else if (IsValidBarcode(Text)) {
        Scanned.ArticleID = AssignUnknownBarcode(Text);
    } else if (const auto Lot = ParseDeliveryItemBarcode(Text)) {
        if (Lot->Kind == dkNZOK)
            throw EError("Избраната позиция е към друг тип склад!");
        Scanned = {Lot->ArticleID, Lot->DeliveryItemID};
    } else if (LookUpArticle(Scanned.ArticleID, Text, Range).Outcome() == ELookupOutcome::NothingFound) {
        throw NoSuchArticle(Text, Range);
    }
    return Scanned.ArticleID < 0 ? std::nullopt : std::optional(Scanned);
}

int SelectArticleFull(int CurrentID, const TArticleRange& Range)
{
    return LookUpArticle(CurrentID, {}, Range) ? CurrentID : -1;
}

int AssignUnknownBarcode(const QString& Code)
{
    // Tells that the code is unknown: in silence the cashier would believe that the pack is on the bill.
    if (!HasRight(raEditArticles) || AppOptions->DenyNewBarcodeAssignment())
        throw NoSuchArticle(ReadBarcode(Code));
    int ID = -1;
    TArticlesShown Shown = ShownAtTheCounter();
    Shown.NeedsChoice = true;
    if (!ConfirmNewBarcode(Code) || !SelectDirectSaleArticle(ID, EDrugs::All, Shown))
        return -1;
    MoveBarcode(ReadBarcode(Code), ID);
    return ID;
}

void WarnOfControlledDrug(const QString& Name)
{
    ShowWarning(
        Format("Лекарството %s е опиат.\r\nИзползвайте бутон \"Рец. Опиати (F4)\" за да изпишете рецепта "
               "за това лекарство.",
               {Name}));
}

void SetTypedQuantity(TSaleItem& Line, const QString& Text)
{
    if (IsValidBarcode(Text))
        throw EError(Format("\"%s\" не е количество.\r\nВъведете количеството и натиснете Enter, след това "
                            "сканирайте следващата стока.",
                            {Text.left(20)}));
    int Quantity = 0;
    if (!ParseMeasuresQuantity(Text, Quantity, Line.MeasureID(), Line.Article.Measures()) || Quantity < 1)
        throw EError("Въведете количество, по-голямо от нула, например 2 или 1/5.");
    Line.SetQuantityVisual(Text);
}

void OfferDenial(const QString& Message, int ArticleID, const QDateTime& SaleDate)
{
    TAppAdvancedOptions& Options = *AppOptions->AdvancedOptions();
    Options.SetAddArticleToDenialsList(
        ShowMessageDontShowAgain(Message, "Добави в списъка с откази.", Options.AddArticleToDenialsList()));
    if (Options.AddArticleToDenialsList())
        LogDenial(ArticleID, dkFreeSale, SaleDate);
}
