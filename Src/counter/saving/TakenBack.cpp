#include "Src/counter/saving/TakenBack.h"

#include "Src/core/database/ChangeDatabase.h"

void TellTakenBack(const TTakenBack& What)
{
    ChangeDatabase({lkSales}, [&] {
        for (const auto& Listener : OnTakenBack)
            Listener(What);
    });
}
