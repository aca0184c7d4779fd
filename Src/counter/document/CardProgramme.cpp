#include "Src/counter/document/CardProgramme.h"

#include "Src/settings/AppGeneralOptions.h"

bool HasContract(TCardProgramme Programme)
{
    return (Programme == cpPfizer && GeneralOptions->HasPfizerContractNew()) ||
           (Programme == cpMerz && GeneralOptions->HasMerzContractNew());
}
