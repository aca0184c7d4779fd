#include "Src/special-sales/drugs/DrugLine.h"

#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/blank/BlankEditorForm.h"
#include "Src/counter/saving/SaleSaving.h"

TDrugLine::TDrugLine(TBlankEditorForm& Editor, TDrugSale& Sale, int Index)
    : TBlankLine(Editor, Index), FSale(Sale)
{
    const bool MayDiscount = UserHasRight(GetCurrentUserID(), raDiscountLots);
    AllowTyping(*edUnitPrice, false);
    for (TDVObjectEdit* Money : {edTO, edPatientTotal}) {
        AllowTyping(*Money, MayDiscount);
        Money->OnValueChanged = [this](const QVariant&, const QVariant&) { FEditor.Refresh(); };
    }
    lblAvailableQnt->setToolTip("Налично количество от лекарството в аптеката");
    LayLine({{"код:", Narrow(edArticle, 8), "кол.:", Narrow(edQuantity, 4),
              Narrow(lblArticleAtomicMeasure, 7), "нал. кол.:", Narrow(lblAvailableQnt, 3), "ед. цена оп.:",
              Narrow(edUnitPrice, 6), "ТО %:", Narrow(edTO, 4), "сума:", Narrow(edPatientTotal, 7)}});
}

void TDrugLine::ShowLine(ELineStage Stage, bool MayChange)
{
    const TDrugSaleItem& Shown = Line();
    const bool HasArticle = Stage >= ELineStage::HasArticle, IsPriced = Stage >= ELineStage::HasQuantity;
    edArticle->Show(HasArticle ? QString::number(Shown.Article.ID()) : QString());
    edQuantity->Show(IsPriced ? QString::number(Shown.Quantity()) : QString());
    lblArticleAtomicMeasure->setText(HasArticle ? Shown.Article.AtomicMeasureName() : QString());
    for (QWidget* Money : {edUnitPrice, edPatientTotal})
        Money->setEnabled(MayChange && IsPriced);
}

// Makes it the article of the line. Another pack of the same one leaves the line as it is.
void TDrugLine::SetArticle(int ArticleID)
{
    if (ArticleID == Line().Article.ID())
        return;
    if (IsComplete())
        LogN18VoidSaleItem(FSale, Line());
    Line().SetArticle(ArticleID);
}

bool TDrugLine::TakeArticle(const QString& Typed)
{
    const int ID = FindOpiateByCode(Typed, FSale.DrugSaleTypeID());
    if (ID >= 0)
        SetArticle(ID);
    return ID >= 0;
}

bool TDrugLine::SelectArticle()
{
    const int ID = SelectOpiate(Line().Article.ID(), FSale.DrugSaleTypeID());
    if (ID >= 0)
        SetArticle(ID);
    return ID >= 0;
}

void TDrugLine::TakeQuantity(const QString& Typed)
{
    if (!Line().ChangeQuantity(ReadBlankQuantity(Typed)))
        throw EAbort(); // keeps the user in the field
}

void TDrugLine::Import(int ArticleID, int Quantity)
{
    RefuseForForm(ArticleID, FSale.DrugSaleTypeID());
    SetArticle(ArticleID);
    ArticleTaken();
    if (Line().ChangeQuantity(Quantity))
        AcceptQuantity();
    FEditor.Refresh();
}
