#include "Src/verification/packs/MissingPacks.h"

#include "Platform/values/Format.h"
#include "Src/core/Messages.h"

bool TMissingPacks::WantsToScan(const QString& Question) const
{
    return Lines > 0 &&
           ConfirmStaying(
               Format("Съществуват позиции, подлежащи на верифициране, за които не са сканирани необходимия "
                      "брой опаковки.\r\n\r\nБрой позиции: %d\r\nБрой необходими баркодове: %d\r\n\r\n%s",
                      {Lines, Packs, Question}));
}
