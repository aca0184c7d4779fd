#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/grid/Grid.h"
#include "Src/deliveries/price-lists/PriceListFormat.h"
#include "Src/shared-ui/forms/TVNForm.h"

// Shows a price list as its file has it, and lets the user say what its columns mean.
class TSupplierPriceListFormatEditDlg : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrExcelList);
    CONTROL(TDVCombo, cbArticleName);
    CONTROL(TDVCombo, cbCode);
    CONTROL(TDVCombo, cbProducer);
    CONTROL(TDVCombo, cbPrice);
    CONTROL(TDVCombo, cbDiscount);
    CONTROL(TDVCombo, cbPriceWithDiscount);
    CONTROL(TDVCombo, cbNzokCode);
    CONTROL(TDVCombo, cbNzokPrice);
    CONTROL(TDVCombo, cbNzokDiscount);
    CONTROL(TDVCombo, cbNzokPriceWithDiscount);
    CONTROL(TDVObjectCheckBox, cbUseNZOKPriceLine, "Използвай доп. ред за цени по НЗОК",
            "USE_NZOK_PRICE_LINE");
    CONTROL(TDVCombo, cbNZOKPriceFlag);
    CONTROL(TDVObjectEdit, edNZOKPriceFlagValue, "NZOK_PRICE_LINE_VALUE");
    CONTROL(TDVEdit, edCSVDelimiter, etString);
    CONTROL(TDVObjectCheckBox, cbRemoveQuotingSymbols, "Игнорирай ограждащите кавички",
            "REMOVE_QUOTING_SYMBOLS");
    ACTION(acSave, "Потвърди", "Ctrl+Return");
    ACTION(acClose, "Откажи", "Esc");

public:
    // Raises when the file can't be read.
    TSupplierPriceListFormatEditDlg(int SupplierID, const QString& FileName, QWidget* Owner = nullptr);
    ~TSupplierPriceListFormatEditDlg() override { dgrExcelList->SetDataSet(nullptr); }

private:
    // Each with the property that it sets.
    std::vector<std::pair<TDVCombo*, const char*>> ColumnCombos() const;
    void ShowFile();
    void acSaveExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const QString FFileName;
    TPriceListFormat FFormat;
    std::unique_ptr<TMemTable> FRows;
};
