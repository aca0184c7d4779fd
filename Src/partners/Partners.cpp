#include "Src/partners/Partners.h"

#include "Src/partners/agency/Agency.h"

void ConnectPartners()
{
    ConnectAgency();
}
