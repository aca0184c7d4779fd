#pragma once

#include "Library/dialogs/DVDialog.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

class TReportInputControl;

struct TReportInputParam {
    TReportInputParam(TReportInput InputType) : InputType(InputType) {}

    TReportInput InputType;
    bool Required = false;  // red, and "Всички" is no answer
    bool Forgotten = false; // not remembered from one run to the next
    // Checks the answer in place of Required; it gets what the window shows.
    std::function<bool(const TReportChoices& Entered)> Validator;
    QString Refusal = "Моля, въведете валидни с-ти в задължителните полета, оцветени в червено!";
};
TReportInputParam Required(TReportInput InputType);
TReportInputParam Forgotten(TReportInput InputType);

// The dialog before a report. It names its inputs from top to bottom, and adds a PARAMETER for whatever else
// it needs. The answers are its fields; Period and Filters say all of them in words, the own ones too.
//
//     struct TShelfLifeDialog : TRptCommonParamDialog {
//         PARAMETER(bool, OnlyInStock, "Само наличните", true);
//
//         TShelfLifeDialog() : TRptCommonParamDialog({riMonth, riGroup, Required(riSupplier), riOwn, riSort})
//         {
//             SettingsName = "ShelfLife";
//             SortFields = {{"A.CYR_NAME", "По име"}, {"P.EXPIRY_DATE", "По срок"}};
//         }
//     };
//
// A period that ends before it begins is refused. TAskingReport (common/AskingReport.h) runs such a dialog.
class TRptCommonParamDialog : public TDVDialog, public TReportChoices {
public:
    explicit TRptCommonParamDialog(std::vector<TReportInputParam> Inputs = {});
    ~TRptCommonParamDialog() override;

    std::vector<TReportInputParam> InputParams;
    TOrderFields SortFields;
    QString SettingsName; // under which the inputs but for times and most dates are remembered; empty: none
    QStringList NotRemembered;        // own PARAMETERs that begin anew each time
    bool OffersNotSalable = false;    // articles
    EDrugs ListedDrugs = EDrugs::All; // in the list of articles

    bool HasInputParam(TReportInput InputType) const;
    TReportChoices Entered() const; // what the open window shows

protected:
    // An override calls the function of this class first.
    std::unique_ptr<TDVDialogFrm> CreateForm() override;
    void InitForm() override;
    void CheckForm() override;
    void ApplyForm() override;

private:
    void JoinInputs();
    QString DescribeFilters() const;

    std::vector<std::unique_ptr<TReportInputControl>> FInputs; // one for each of InputParams
    bool FWasConfirmed = false; // behind its report the window comes again with all that was chosen
};

// The two usual sets of inputs.
struct TDVRptDialog : TRptCommonParamDialog {
    TDVRptDialog() : TRptCommonParamDialog({riOwn, riSaleOrDeliveryType}) {}
};

struct TDVRptGroupDialog : TRptCommonParamDialog {
    TDVRptGroupDialog() : TRptCommonParamDialog({riMonthToDate, riGroup, riSaleOrDeliveryType, riOwn, riSort})
    {}
};
