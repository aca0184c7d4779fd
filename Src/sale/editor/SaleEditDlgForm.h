#pragma once

#include "Src/sale/editor/SaleEditorForm.h"
#include "Src/sale/model/SaleTransfer.h"

inline const QString RetailRecoveryFileName = "SaleAutoRecover.rci";
inline const QString VeteranRecoveryFileName = "VetSaleAutoRecover.rci";

// The retail sale: any article to anybody, who need not even have a name.
class TSaleEditDlgForm : public TSaleEditorForm {
    Q_OBJECT

public:
    explicit TSaleEditDlgForm(QWidget* Owner = nullptr);

    // Called before Execute: fills the sale with an issue document's goods. If one of them is refused, the
    // window closes again.
    void SetTransfer(TDocumentToSaleTransferInfo Transfer) { FTransferInfo = std::move(Transfer); }

protected:
    void Opened() override;

private:
    bool ApplyDocumentTransfer();

    std::optional<TDocumentToSaleTransferInfo> FTransferInfo;
};
