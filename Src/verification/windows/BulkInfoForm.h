#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/verification/bulk/BulkWorker.h"
#include "Src/verification/windows/PackStatus.h"

// Many packs and the answer about each: of a bulk operation while it is carried through, or from before.
class TBgMVOBulkInfoForm : public TGridForm {
    Q_OBJECT
    CONTROL(TPackMessage, lblMessage);
    CONTROL(TGrid, dgrProductInfo,
            {
                {"ProcessingState", "", 3, PackStatusPictures()},
                {"ArticleName", "Стока", 32},
                {"ProductCode", "Код на продукта", 15},
                {"SerialNumber", "Сериен номер", 15},
                {"BatchID", "Партида", 8},
                {"ExpiryDate", "Годен до", 8},
                {"ProductStateVisual", "Състояние", 11},
                {"Description", "Описание", 30},
                {"OperationCode", "Код", 7},
                {"ProductState", "Състояние (БОВЛ)", 14, Hidden()},
                {"ProductCodeScheme", "Схема", 8, Hidden()},
            });
    ACTION(acShowSinglePackOperationPreview, "&Информация", "");
    ACTION(acCancelProcessing, "&Откажи", "Esc");
    ACTION(acClose, "&Затвори", "Esc");

public:
    static void Run(const TBulkOperation& Operation, bool WithArticles);
    static void ShowStored(const TStoredReply& Stored); // nothing for a reply without packs

protected:
    void DoAfterShow() override;
    bool CloseQuery(int&) override { return !FIsRunning; }
    void OpenRow() override { acShowSinglePackOperationPreview->Execute(); }

private:
    TBgMVOBulkInfoForm(const TStoredReply& Shown, bool WithArticles);

    void acShowSinglePackOperationPreviewExecute();
    void acCancelProcessingExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    void Fill();
    void WorkerEnded();
    int CurrentIndex() { return FRows["OperationIndex"].AsInteger(); }

    TStoredReply FShown;
    const bool FWithArticles;
    TMemTable FRows;
    std::unique_ptr<TBgMVOBulkWorker> FWorker;
    bool FIsRunning = false;
};
