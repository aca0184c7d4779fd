#pragma once

#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QRadioButton>

// A list of finished protocols, which can be printed.
class TOldProtocolsForm : public TGridForm {
    Q_OBJECT

protected:
    CONTROL(TGrid, dgrProtocols,
            {{"DOCUMENT_NO", "Номер", 9}, {"DOCUMENT_DATE", "Дата", 19}, {"REMARK", "Забележка", 50}});
    ACTION(acPrintProtocol, "&Разпечатай", "Ctrl+P");
    ACTION(acClose, "&Затвори", "Esc");

    using TGridForm::TGridForm;
    void List(const QString& Sql, const TParams& Params, TLayoutRow Buttons);
    int CurrentID() const { return (*FProtocols)["ID"].AsInteger(); }

    virtual void acPrintProtocolExecute() = 0;
    void OpenRow() override { acPrintProtocol->Execute(); }
    void DatabaseChanged() override { FProtocols->Refresh(); }

    std::unique_ptr<TQuery> FProtocols;

private:
    void acCloseExecute() { CloseWith(mrCancel); }
};

class TInvOldProtocolForm : public TOldProtocolsForm {
    Q_OBJECT
    ACTION(acServiceProtocols, "Служебни протоколи", "Ctrl+Alt+Ins"); // they put goods back for a sale

public:
    TInvOldProtocolForm();

private:
    void acPrintProtocolExecute() override;
    void acServiceProtocolsExecute();
};

class TSalePriceCorrectionOldProtocolForm : public TOldProtocolsForm {
    Q_OBJECT
    ACTION(acBarcodes, "&Баркод", "");
    ACTION(acArticleLabels, "Генерирани баркодове", "");
    ACTION(acLotLabels, "Партидни баркодове", "");

public:
    TSalePriceCorrectionOldProtocolForm();

private:
    void acPrintProtocolExecute() override;
    void acBarcodesExecute();
    void acArticleLabelsExecute();
    void acLotLabelsExecute();
};

class TInvOldProtTypeSelectForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QRadioButton, rbStandard, "Стандартен");
    CONTROL(QRadioButton, rbFull, "Пълен");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TInvOldProtTypeSelectForm(QWidget* Owner);
    bool Execute(bool& IsFull);

private:
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
};
