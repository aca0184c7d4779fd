#include "Src/nzok-prescriptions/FundPrescriptions.h"

#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/nzok-prescriptions/periods/NZOKRecipesRestrictFormulaForm.h"
#include "Src/settings/SettingsPages.h"
#include "Src/settings/SettingsWindows.h"

void ConnectFundPrescriptions()
{
    SettingsWindows.NZOKBlanksTemplates = [](TSettingsPages& Pages) { EditBlankTemplates(Pages.window()); };
    SettingsWindows.RecipesFormula = [](TSettingsPages& Pages) {
        TNZOKRecipesRestrictFormulaForm(Pages.window()).ShowModal();
    };
}
