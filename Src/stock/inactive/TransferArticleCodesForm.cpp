#include "Src/stock/inactive/TransferArticleCodesForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/nomenclatures/lookups/ArticleLookups.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/settings/AppGeneralOptions.h"

TTransferArticleCodesForm::TTransferArticleCodesForm(QList<TArticleSuccession>& Pairs, QWidget* Owner)
    : TTVNForm("Връзки стоки", Owner),
      FPairs(Pairs),
      FRows({{"ARTICLE_ID", TFieldType::Integer},
             {"ARTICLE_NAME", TFieldType::String},
             {"ARTICLE_NZOK_CODE", TFieldType::String},
             {"DEST_ARTICLE_ID", TFieldType::Integer},
             {"DEST_ARTICLE_NAME", TFieldType::String},
             {"DEST_ARTICLE_NZOK_CODE", TFieldType::String},
             {"MEASURES_IDENTICAL", TFieldType::Boolean}})
{
    FRows.Open();
    Fill();
    FRows.First();
    dgrLinks->SetDataSet(&FRows);
    dgrLinks->OnCell = [](TGridCell& Cell) {
        if (!Cell["DEST_ARTICLE_ID"].isNull() && !Cell["MEASURES_IDENTICAL"].toBool())
            Cell.Colour = Qt::red;
    };
    connect(dgrLinks, &TGrid::DoubleClicked, acSelect, &TAction::Execute);
    cbUseDestinationData->setChecked(GeneralOptions->ArticleTransferUseDestinationArticleDataAsValid());
    cbUseDestinationData->setVisible(!IsVirelanMode());
    FormStore.Keep({dgrLinks});
    Lay({{Toolbar({acSelect})}, {dgrLinks}, {cbUseDestinationData}, {acConfirm, acCancel}});
    resize(fontMetrics().averageCharWidth() * 168, fontMetrics().height() * 26);
    dgrLinks->setFocus();
}

void TTransferArticleCodesForm::Fill()
{
    const THeldStill Still(FRows);
    FRows.Clear();
    for (const TArticleSuccession& Pair : FPairs) {
        const auto& [From, To] = Pair;
        FRows.AppendRow({From.ID, From.Name, From.NZOKCode, To.ID > 0 ? To.ID : QVariant(), To.Name,
                         To.NZOKCode, To.ID > 0 && Pair.HasSameMeasures()});
    }
}

bool TTransferArticleCodesForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !dgrLinks->hasFocus())
        return false;
    acSelect->Execute();
    return true;
}

void TTransferArticleCodesForm::acSelectExecute()
{
    const int SourceID = FRows["ARTICLE_ID"].AsInteger();
    TArticleSuccession& Pair =
        *std::ranges::find(FPairs, SourceID, [](const TArticleSuccession& Each) { return Each.Source.ID; });
    int ID = Pair.Destination.ID;
    if (!SelectArticle(ID))
        return;
    if (ID == SourceID)
        throw EError("Изберете стока, различна от прехвърляната.");
    Pair.Destination = {ID, GetArticleCyrName(ID), GetArticleNZOKCode(ID)};
    Fill();
    FRows.Locate("ARTICLE_ID", SourceID);
}

void TTransferArticleCodesForm::acConfirmExecute()
{
    if (std::ranges::any_of(FPairs, [](const TArticleSuccession& Pair) { return Pair.Destination.ID < 0; }))
        throw EError(
            "В списъка присъстват стоки, за които няма указана стока, \r\nв която да се прехвърли движението. "
            "Прехвърлянето не може да \r\nбъде осъществено!");
    if (cbUseDestinationData->isChecked() !=
        GeneralOptions->ArticleTransferUseDestinationArticleDataAsValid()) {
        GeneralOptions->Load();
        GeneralOptions->SetArticleTransferUseDestinationArticleDataAsValid(cbUseDestinationData->isChecked());
        GeneralOptions->Save();
    }
    CloseWith(mrOk);
}
