#include "Src/fiscal/Fiscal.h"

#include "Src/core/Services.h"
#include "Src/fiscal/users/N18Auditor.h"

void ConnectFiscal()
{
    Services.EnsureAuditorUser = EnsureN18AuditorUser;
    Services.AuditLogin = SetN18AuditorFlag;
}
