#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/nzok-lists/server/UpdateSource.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QCheckBox>
#include <QLabel>

// The fund's lists in a folder or from the maker's server. All that are due are applied in one go.
class TNZOKFilesUpdaterForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrNZOKUpdateFileList,
            {
                {"UPDATE_TYPE", "Вид", 44},
                {"UPDATE_DATE", "Дата", 10, "dd.mm.yyyy"},
                {"FILE_NAME", "Файл", 34},
                {"MUST_APPLY", "Състояние", 18,
                 PickList({{"N", "за прилагане"},
                           {"Z", "за прилагане (архив)"},
                           {"O", "приложен"},
                           {"D", "приложен (архив)"}})},
            });
    CONTROL(QLabel, sbFileList);
    CONTROL(QCheckBox, cbKeepArticleNames, "Запазвай наименованията на стоките");
    ACTION(acFromFloppy, "От дискета", "");
    ACTION(acFromHdd, "От &твърд диск...", "");
    ACTION(acFromInternet, "От &Интернет", "");
    ACTION(acNZOKXlsInfoUpdate, "Акт. на &списък", "");
    ACTION(acNZOKHistoryManager, "Ист&ория", "");
    ACTION(acApply, "&Прилагане", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    // With AppliesAtOnce it fetches the due lists from the server, and begins to apply them.
    explicit TNZOKFilesUpdaterForm(bool AppliesAtOnce = false, QWidget* Owner = nullptr);

    void SetFolder(const QString& Folder);
    bool HasApplicableItems() const { return !ApplicableItems().empty(); }

protected:
    void DoAfterShow() override;

private:
    struct TListed {
        TNZOKUpdateFile File;
        QString Mark;
    };

    std::vector<TNZOKUpdateFile> ApplicableItems() const;
    void ShowFiles();
    void acFromFloppyExecute();
    void acFromHddExecute();
    void acFromInternetExecute();
    void acNZOKXlsInfoUpdateExecute();
    void acNZOKHistoryManagerExecute();
    void acApplyExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const bool FAppliesAtOnce;
    TFundListSource FSource;
    TObjectList<TListed> FListed;
    TObjectView& FView;
    QString FLastFolder;
};
