#pragma once

#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/windows/PacksInHandForm.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>

// Serves the certification with the verification system: it runs the operations on packs in hand, records
// each under the number and step of its test case, and shows the system's own log of them.
class TBgMVOTestForm : public TPacksInHandForm {
    Q_OBJECT
    CONTROL(QComboBox, cbxDecommissionType);
    CONTROL(QComboBox, cbxBulkType);
    CONTROL(QComboBox, cbxBulkDecommissionType);
    CONTROL(QCheckBox, cbTestMode, "&Тестов режим");
    CONTROL(QLineEdit, edTestCaseID);
    CONTROL(QLineEdit, edTestStep);
    ACTION(acPreviewResult, "&Преглед", "");
    ACTION(acPreviewXML, "&XML", "");
    ACTION(acRequestLog, "РЕЗУЛТАТИ", "");
    ACTION(acFetchLog, "РЕЗ. (CSV)", "");

public:
    TBgMVOTestForm();

protected:
    TProductState AskDecommissionState() override;
    EBulkType BulkType() const override { return EBulkType(cbxBulkType->currentIndex()); }
    TProductState BulkDecommissionState() const override;
    bool MayBegin() override;
    void Stored(bool IsBulk, int OperationID) override;

private:
    void acPreviewResultExecute();
    void acPreviewXMLExecute();
    void acRequestLogExecute();
    void acFetchLogExecute();

    QString ResultFile() const;
    TStoredReply RecordedReply() const;
    void ShowLog(TCommandType Command, const QString& Address, const QString& Request,
                 const QString& AcceptType);
};
