#include "Src/nzok-dialogs/editor/PrescriptionLine.h"

#include "Src/core/codes/CodeChecks.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/stock/Stock.h"
#include "Src/stock/transfers/LinkedLots.h"

constexpr int LongestMKB = 7;

// Takes a diagnosis. A medicine may be scanned here, too, when its diagnosis is that of the line above.
void TPrescriptionLine::MKBTyped(const QString& Text)
{
    const QString Code = ReadTypedCode(Text, IsKnownMKB);
    const bool IsMedicine =
        Code.size() > LongestMKB || IsValidNZOKCode(Code) || ParseDeliveryItemBarcode(Text);
    if (IsMedicine && edArticle->isEnabled()) {
        edArticle->OnTyped(Text);
        edQuantity->Enter();
    } else if (!Code.isEmpty() || (Line().HasArticle() && !Line().MKB().isEmpty())) {
        SetMKB(Code);
        FEditor.Refresh();
    }
}

void TPrescriptionLine::SetMKB(const QString& Code)
{
    const auto Disease = OpenQuery(R"(SELECT MKB, NAME
                                      FROM SP_GET_NHIF_DISEASE(:DAY)
                                      WHERE UPPER(MKB) = :MKB AND IS_ACTIVE = 'T')",
                                   {{"DAY", SaleDay()}, {"MKB", Code.left(10)}});
    if (Disease->IsEmpty())
        throw EError(Format("Диагноза с МКБ \"%s\" не е в списъка на НЗОК.\r\n"
                            "Проверете кода или го изберете с F1.",
                            {Code.left(20)}));
    Line().SetMKB(Disease->Field("MKB").AsString());
    Line().SetDiseaseName(Disease->Field("NAME").AsString());
}

void TPrescriptionLine::SelectDisease()
{
    edMKB->Revert();
    const TPickedRow Disease = ExecuteDocumentLookup({
        .Caption = "Диагнози по НЗОК",
        .Key = "NHIFDiseaseSelect",
        .Sql = "SELECT MKB, NAME FROM SP_GET_NHIF_DISEASE(:DAY) WHERE IS_ACTIVE = 'T' ORDER BY MKB",
        .Params = {{"DAY", SaleDay()}},
        .Columns = {{"MKB", "МКБ", 8}, {"NAME", "Диагноза", 70}},
        .Current = MKB(),
        .KeyField = "MKB",
    });
    if (!Disease)
        return;
    SetMKB(Disease["MKB"].toString().toUpper());
    FEditor.Refresh();
    FocusField("NZOK_CODE");
}

// Why the fund doesn't pay this medicine for this diagnosis on the day of the sale.
QString TPrescriptionLine::WhyNotPaid(const QString& Code) const
{
    TArticle Article;
    if (Article.LoadForNHIFDate(FindArticleIDByText(Code, {.NZOKOnly = true}), SaleDay()))
        if (const QString Why = WhyNotListed(Article, SaleDay()); !Why.isEmpty())
            return Why;
    return Format("Няма лекарство с код \"%s\", което НЗОК заплаща при диагноза %s.\r\n"
                  "Проверете кода и диагнозата или изберете лекарството с F1.",
                  {Code.left(40), MKB()});
}

bool TPrescriptionLine::TakeArticle(const QString& Typed)
{
    const std::optional<TLotBarcode> Lot = ParseDeliveryItemBarcode(Typed);
    if (Lot && Lot->Kind != dkNZOK && !MayUseGeneralStore())
        throw EError("Избраната позиция е към друг тип склад!");
    const QString Code = Lot ? QString::number(Lot->ArticleID) : ReadTypedCode(Typed, IsKnownNZOKCode);
    TArticle Found;
    if (!Found.FindForNZOKSaleOnDate(Code, MKB(), SaleDay())) {
        if (Lot || !GeneralOptions->PrescrNZOKSearchForGenerica())
            throw EError(WhyNotPaid(Code));
        if (!Found.SelectNZOKStockForDiseaseOnDate(MKB(), Code, SaleDay()))
            return false;
    }
    SetArticle(Found.ID());
    FScannedLotID = Lot ? Lot->DeliveryItemID : -1;
    return true;
}

bool TPrescriptionLine::SelectArticle()
{
    if (window()->focusWidget() == edMKB) {
        SelectDisease();
        return false;
    }
    TArticle Found;
    if (!edArticle->isEnabled() || !Found.SelectInStockForDiseaseOnDate(MKB(), SaleDay()))
        return false;
    SetArticle(Found.ID());
    return true;
}

// Makes it the article of the line. Another pack of the same one leaves the line as it is.
void TPrescriptionLine::SetArticle(int ArticleID)
{
    TPrescriptionItem& Item = Line();
    FScannedLotID = -1;
    if (ArticleID == Item.Article.ID())
        return;
    if (const TPrescriptionItem* Other = FPrescription.FindItemByArticle(ArticleID))
        throw EError(Format("%s вече е в рецептата като лекарство %d.\r\nПроменете количеството там.",
                            {Other->Article.CYR_NAME(), Other->Index() + 1}));
    if (IsComplete()) {
        CheckArticleMayMove(Item.Article.ID(), dkNZOK);
        LogN18VoidSaleItem(FPrescription, Item);
    }
    if (OffersMKBAbove()) {
        Item.SetDiseaseName(FPrescription.GetItem(FIndex - 1).DiseaseName());
        Item.SetMKB(MKB());
    }
    if (!Item.SetArticle(ArticleID))
        throw EError(Format("Стока с код %d вече не съществува. Изберете друга.", {ArticleID}));
    Item.AddDiscount(FPrescription.AdditionalDiscountAdded());
    FPrescription.Recalculate({.ItemIndex = FIndex});
}

void TPrescriptionLine::TakeQuantity(const QString& Typed)
{
    Typed.contains('/') ? TakePacks(Typed) : Prescribe(ReadBlankQuantity(Typed));
}

void TPrescriptionLine::DropQuantity()
{
    Line().TakeFromLots({}, false);
    Line().SetPrescribedQuantity(0);
    FPrescription.Recalculate();
}

void TPrescriptionLine::TakePacks(const QString& Typed)
{
    const TArticle& Article = Line().Article;
    int Quantity = 0;
    if (IsValidBarcode(Typed) ||
        !ParseMeasuresQuantity(Typed, Quantity, Article.PackMeasureID(), Article.Measures()) || Quantity < 1)
        throw EError("Въведете брой опаковки, по-голям от нула, например 2 или 1/5.");
    Prescribe(ReadBlankQuantity(QString::number(Quantity)));
}

void TPrescriptionLine::Prescribe(int Quantity)
{
    TPrescriptionItem& Item = Line();
    if (Item.IsPackOnly() && Quantity < Item.AtomicFactor())
        throw EError(Format("%s се отпуска само в цели опаковки.\r\nВъведете количество поне %d.",
                            {Item.Article.CYR_NAME(), Item.AtomicFactor()}));
    auto Restore = qScopeGuard([&Item, Before = Item.PrescribedQuantity()] {
        Item.SetPrescribedQuantity(Before);
        Item.SetGivenQuantity(Item.DistributedQuantity());
    });
    Item.SetPrescribedQuantity(Quantity);
    // When a lot was scanned and has enough, no other one is asked for.
    const int LotID = std::exchange(FScannedLotID, -1);
    const bool IsInLot = LotID >= 0 && LoadLot(LotID).Available >= Quantity;
    if (!(IsInLot && TakeFromLot(LotID)) && !Item.ExecuteQuantityDistribution())
        throw EAbort(); // keeps the user in the field
    Restore.dismiss();
    Price();
}

// -1 takes from any lot.
bool TPrescriptionLine::TakeFromLot(int LotID)
{
    TPrescriptionItem& Item = Line();
    Item.SetGivenQuantity(Item.QuantityToGive());
    return Item.AutoDistributeQuantityFromLot(MayUseGeneralStore(), GeneralOptions->AutoTransferPrescrQts(),
                                              LotID);
}

void TPrescriptionLine::Price()
{
    Line().SetDefaultUnitSalePrice();
    FEditor.Refresh(); // shows the line behind a question about its price
    FPrescription.Recalculate({.ItemIndex = FIndex});
    Line().CheckOstomyReimbursementLimit();
}

void TPrescriptionLine::Distribute()
{
    if (Line().ExecuteQuantityDistribution())
        Price();
}

QString TPrescriptionLine::Import(const TImportedLine& Imported)
{
    TPrescriptionItem& Item = Line();
    CheckArticleMayMove(Imported.ArticleID, dkNZOK);
    if (!Imported.MKB.isEmpty())
        SetMKB(Imported.MKB.toUpper());
    SetArticle(Imported.ArticleID);
    ArticleTaken();
    if (Imported.Days > 0)
        Item.SetItemPeriod(Imported.Days);
    Item.SetPrescribedQuantity(Imported.Quantity);
    if (TakeFromLot(Imported.LotID))
        Price();
    AcceptQuantity();
    if (Item.GivenQuantity() == Imported.Quantity)
        return {};
    return Format("%s: отпуснати са %d от предписаните %d.",
                  {Item.Article.CYR_NAME(), Item.GivenQuantity(), Imported.Quantity});
}

void TPrescriptionLine::acGenerateLotExecute()
{
    const std::optional<TGeneratedLot> Lot =
        CommitFocused() ? GeneratePseudoSaleLot(MKB(), FPrescription.PrescriptionDate()) : std::nullopt;
    if (!Lot)
        return;
    SetArticle(Lot->ArticleID);
    Line().SetUnitSalePrice(Lot->SalePrice);
    if (const QString Missing = Import({Lot->ArticleID, Lot->Quantity, Lot->DeliveryItemID});
        !Missing.isEmpty())
        ShowWarning(Missing);
    FocusField("ItemPeriod");
}

// Moves stock between articles, and takes the one that got it for the line.
void TPrescriptionLine::acCodesTransferExecute()
{
    int ArticleID = -1;
    if (!CommitFocused() || !ExecuteArticlesNZOKCodesTransfer(ArticleID, MKB()) ||
        !TakeArticle(QString::number(ArticleID)))
        return;
    ArticleTaken();
    edQuantity->Enter();
}

void TPrescriptionLine::acLinkedTransferExecute()
{
    TPrescriptionItem& Item = Line();
    if (!CommitFocused() ||
        !ExecuteLinkedNZOKArticlesTransfer(Item.Article.NZOK_CODE(), FPrescription.IsSpecialPrescription(),
                                           Item.PrescribedQuantity() - Item.GivenQuantity(),
                                           GeneralOptions->NHIFAutoConfirmI10Transfer()))
        return;
    Item.ReloadAvailableQuantity();
    if (Item.PrescribedQuantity() > 0) {
        Item.SetGivenQuantity(Item.QuantityToGive());
        Item.RedistributeGivenQuantity();
        Price();
    }
    FEditor.Refresh();
}
