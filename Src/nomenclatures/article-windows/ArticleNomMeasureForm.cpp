#include "Src/nomenclatures/article-windows/ArticleNomMeasureForm.h"

#include "Library/values/Variants.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/CheckedList.h"
#include "Src/shared-ui/lists/QueryPickList.h"

#include <QGuiApplication>

TArticleNomMeasureForm::TArticleNomMeasureForm(TArticle& Article, bool HasRightsToEditArticle, QWidget* Owner)
    : TGridForm("Мерни единици за стоката", Owner),
      FArticle(Article),
      FBlocked(Article.BlockedForDirectSale())
{
    dgrMeasures->Change("MEASURE_NAME_ID", QueryPickList("SELECT ID, NAME FROM MEASURE_NAME ORDER BY NAME"));
    FTable.Open();
    for (const TArticleMeasure& Measure : Article.Measures())
        FTable.AppendRow({Measure.ID, Measure.MeasureNameID, Measure.Factor});
    FTable.First();
    FTable.OnNewRow = [this] { FTable["MEASURE_NAME_ID"] = 1; };
    dgrMeasures->SetDataSet(&FTable);
    dgrMeasures->SetReadOnly(!HasRightsToEditArticle);
    dgrMeasures->MayInsert = dgrMeasures->MayDelete = HasRightsToEditArticle;

    acBlockedForDirectSale->setToolTip("Мерки, забранени в своб. продажба");
    acAppend->OnUpdate = acOK->OnUpdate = [=, this] {
        acAppend->setEnabled(HasRightsToEditArticle);
        acOK->setEnabled(HasRightsToEditArticle);
    };
    for (TAction* Action : {acEdit, acDelete, acBlockedForDirectSale})
        Action->OnUpdate = [=, this] { Action->setEnabled(HasRightsToEditArticle && !FTable.IsEmpty()); };
    Lay({{Toolbar({acAppend, acEdit, acDelete, nullptr, acBlockedForDirectSale})},
         {dgrMeasures},
         {acOK, acCancel}});
    ServeGrid(dgrMeasures);
    FitToColumns();
    dgrMeasures->setFocus();
}

void TArticleNomMeasureForm::acDeleteExecute()
{
    if (!FArticle.IsNew() && FArticle.HasNZOKData() &&
        !Confirm("Мярка на стока по здравна каса НЕ ТРЯБВА ДА СЕ ИЗТРИВА!\r\n\r\nИзключение може да се "
                 "направи само в "
                 "случаите когато аптеката няма договор с НЗОК.\r\nСигурни ли сте, че желаете да изтриете "
                 "мярката?"))
        return;
    FTable.Delete();
}

void TArticleNomMeasureForm::acBlockedForDirectSaleExecute()
{
    std::vector<TCheckedItem> Items;
    for (const TArticleMeasure& Measure : EnteredMeasures())
        Items.push_back({Measure.Name, Measure.MeasureNameID, FBlocked.IsBlocked(Measure.MeasureNameID)});
    if (!SelectChecked("Мерки, забранени в своб. продажба", Items, this))
        return;
    FBlocked.clear();
    for (const TCheckedItem& Item : Items)
        if (Item.Checked)
            FBlocked.insert(Item.Key.toInt());
}

void TArticleNomMeasureForm::acOKExecute()
{
    FTable.CheckBrowse();
    TArticleMeasures Measures = EnteredMeasures();
    for (const auto& Row : FTable.Rows())
        if (Row["FACTOR"].isNull())
            throw EError(Format("За мярка %s не е въведено количество!",
                                {MakeMeasure(-1, Row["MEASURE_NAME_ID"].toInt(), 0).Name}));
    CheckMeasures(Measures);
    CheckAgainstArticle(Measures);
    for (TArticleMeasure& Measure : Measures) {
        // A measure that was deleted and entered again keeps its ID, which documents hold.
        for (const TArticleMeasure& Old : FArticle.Measures())
            if (Measure.ID < 1 && Old.MeasureNameID == Measure.MeasureNameID &&
                IndexOfMeasure(Measures, Old.ID) < 0)
                Measure.ID = Old.ID;
        if (Measure.ID < 1 && !IsVirelanMode()) // the central server numbers its measures itself
            Measure.ID = NextID("MEASURE_ID");
    }
    FArticle.SetMeasures(Measures);
    FArticle.SetBlockedForDirectSale(FBlocked);
    CloseWith(mrOk);
}

TArticleMeasures TArticleNomMeasureForm::EnteredMeasures()
{
    TArticleMeasures Result;
    for (const auto& Row : FTable.Rows())
        Result.push_back(
            MakeMeasure(VarToIntDef(Row["ID"], -1), Row["MEASURE_NAME_ID"].toInt(), Row["FACTOR"].toInt()));
    return Result;
}

void TArticleNomMeasureForm::CheckAgainstArticle(const TArticleMeasures& Measures) const
{
    const int Factor = std::ranges::max(Measures, {}, &TArticleMeasure::Factor).Factor;
    const int OldFactor = FArticle.AtomicMeasureFactor();
    const auto [Less, More] = std::minmax(Factor, OldFactor);
    if (!FArticle.IsNew() && Less > 0 && More % Less != 0 &&
        QueryHasRows("SELECT FIRST 1 ID FROM DELIVERY_ITEM WHERE ARTICLEID = :ID", {{"ID", FArticle.ID()}}))
        throw EError(Format(
            "Новото количество в опаковка (%u) на атомарната мярка не се дели целочислено на старото (%u)!",
            {Factor, OldFactor}));
    constexpr auto AllThree = Qt::ControlModifier | Qt::ShiftModifier | Qt::AltModifier;
    if (FArticle.HasNZOKData() && Factor != FArticle.QUANTITY_PER_PACK() &&
        (QGuiApplication::keyboardModifiers() & AllThree) != AllThree)
        throw EError(Format("Най-малката мярка за стока с НЗОК код %s трябва да бъде %d!",
                            {FArticle.NZOK_CODE(), FArticle.QUANTITY_PER_PACK()}));
}
