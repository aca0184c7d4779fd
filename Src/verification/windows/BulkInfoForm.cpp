#include "Src/verification/windows/BulkInfoForm.h"

#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/PackInfoForm.h"

namespace {

TFieldDefs BulkFields()
{
    TFieldDefs Fields{{"OperationIndex", TFieldType::Integer}, {"ProcessingState", TFieldType::Integer}};
    for (const char* Name :
         {"ArticleName", "ProductCode", "SerialNumber", "BatchID", "ExpiryDate", "ProductCodeScheme",
          "ProductState", "ProductStateVisual", "OperationCode", "Description"})
        Fields.push_back({Name});
    return Fields;
}

QString ArticleNameOfProduct(const QString& ProductCode)
{
    return GetArticleCyrName(FindArticleIDByBarcode(Storable(ProductCode, BarcodeLength)));
}

} // namespace

TBgMVOBulkInfoForm::TBgMVOBulkInfoForm(const TStoredReply& Shown, bool WithArticles)
    : TGridForm("Пакетна операция - БОВЛ"), FShown(Shown), FWithArticles(WithArticles), FRows(BulkFields())
{
    if (Shown.Command != ctNone)
        setWindowTitle(windowTitle() + " - " + BgMVOCommandCaption(Shown.Command).toUpper());
    if (Shown.Reply.ResponseDate.isValid())
        setWindowTitle(windowTitle() +
                       " - Дата на статус: " + Shown.Reply.ResponseDate.toString("dd.MM.yyyy HH:mm:ss"));
    if (WithArticles)
        FormStore.OnGetKey = [](QString& Key) { Key += "ArticleInfo"; };
    else
        dgrProductInfo->RemoveColumn("ArticleName");

    FRows.Open();
    Fill();
    dgrProductInfo->SetDataSet(&FRows);
    dgrProductInfo->Change("ProductCode", FooterBy([&Shown = static_cast<TDataSet&>(FRows)] {
                               return QString("No ред: %1").arg(Shown.Row() + 1);
                           }));
    connect(dgrProductInfo->selectionModel(), &QItemSelectionModel::currentRowChanged, dgrProductInfo,
            &TGrid::RenewFooter);
    dgrProductInfo->OnCell = [this](TGridCell& Cell) {
        const TPackColours Colours = ColoursOfIndex(
            FShown.Reply.Operations.value(Cell["OperationIndex"].toInt()).OperationCodeInfo.ColorIndex);
        Cell.Background = Colours.Background;
        Cell.Colour = Colours.Text;
    };
    acShowSinglePackOperationPreview->OnUpdate = [this] {
        acShowSinglePackOperationPreview->setEnabled(!FIsRunning && !FRows.IsEmpty() &&
                                                     FShown.Reply.Operations[CurrentIndex()].IsAnswered());
    };
    acCancelProcessing->OnUpdate = [this] { acCancelProcessing->setEnabled(FIsRunning); };
    acClose->OnUpdate = [this] { acClose->setEnabled(!FIsRunning); };
    ServeGrid(dgrProductInfo);
    Lay({{lblMessage}, {dgrProductInfo}, {acShowSinglePackOperationPreview, acCancelProcessing, acClose}});
    FitToColumns();
    resize(width(), height() * 2 / 3);
}

void TBgMVOBulkInfoForm::Run(const TBulkOperation& Operation, bool WithArticles)
{
    TBgMVOBulkInfoForm Form({Operation.Command(), Operation.Reply()}, WithArticles);
    Form.FWorker = std::make_unique<TBgMVOBulkWorker>(Operation);
    Form.ShowModal();
}

void TBgMVOBulkInfoForm::ShowStored(const TStoredReply& Stored)
{
    if (!Stored.Reply.Operations.isEmpty())
        TBgMVOBulkInfoForm(Stored, false).ShowModal();
}

void TBgMVOBulkInfoForm::DoAfterShow()
{
    if (!FWorker)
        return;
    lblMessage->Show("Изпращане на информация...", TPackMessage::Sending);
    FWorker->OnStatus = [this](TBulkState State, const QString& Text) {
        const bool GoesWell = State == bkRegistered || State == bkProcessing || State == bkResults;
        lblMessage->Show(Text, GoesWell ? TPackMessage::Sending : TPackMessage::Failure);
    };
    FWorker->OnEnd = [this] { WorkerEnded(); };
    FIsRunning = true;
    FWorker->start(QThread::LowPriority);
}

void TBgMVOBulkInfoForm::WorkerEnded()
{
    FIsRunning = false;
    FShown.Reply = FWorker->Operation().Reply();
    Fill();
    if (!FWorker->HasResults())
        lblMessage->Show(lblMessage->text() +
                             "\nОперацията е отложена. Довършете я от \"Отложени операции\".",
                         TPackMessage::Failure);
    else if (FShown.Reply.HasProblemOperations(FShown.Command))
        lblMessage->Show(lblMessage->text() + " Съществуват позиции с предупреждения.",
                         TPackMessage::Warning);
    else
        lblMessage->Show({}, TPackMessage::Success);
    RenewActions();
}

void TBgMVOBulkInfoForm::Fill()
{
    FRows.Clear();
    QHash<QString, QString> Names;
    for (int Index = 0; const TBgMVOPackOperationInfo& Answer : FShown.Reply.Operations) {
        const TProductInfo& Pack = Answer.Product;
        const TBgMVOOperationCodeInfo& Info = Answer.OperationCodeInfo;
        if (FWithArticles && !Names.contains(Pack.ProductCode))
            Names.insert(Pack.ProductCode, ArticleNameOfProduct(Pack.ProductCode));
        const bool IsGood =
            Answer.AlertID.isEmpty() && Answer.Classify(FShown.Command) == TPackOutcome::Success;
        const TBarcodesStatus Status = !Answer.IsAnswered() ? bsWaiting : IsGood ? bsPassed : bsFailed;
        const QString Description = !Answer.IsAnswered()
                                        ? "Няма отговор"
                                        : (Answer.AlertID.isEmpty() ? "" : "Подаден е сигнал! ") +
                                              FShown.Reply.GetOperationMessage(Index);
        FRows.AppendRow({Index++, int(Status), Names.value(Pack.ProductCode), Pack.ProductCode, Pack.Serial,
                         Pack.Batch, Pack.ExpiryDate, ProductCodeSchemaName(Pack.ProductCodeSchema),
                         BgMVOPackStateName(Info.PackState), BgMVOPackStateCaption(Info.PackState),
                         Info.OperationCode, Description});
    }
    FRows.First();
}

void TBgMVOBulkInfoForm::acShowSinglePackOperationPreviewExecute()
{
    TBgMVOPackInfoForm::Preview({FShown.Command, FShown.Reply.ExtractPackOperation(CurrentIndex())});
}

void TBgMVOBulkInfoForm::acCancelProcessingExecute()
{
    lblMessage->Show("Прекъсване на операцията...", TPackMessage::Sending);
    FWorker->Cancel();
}
