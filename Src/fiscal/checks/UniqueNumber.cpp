#include "Src/fiscal/checks/UniqueNumber.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/documents/N18Document.h"
#include "Src/fiscal/FiscalDeviceSettings.h"
#include "Src/fiscal/records/DeviceRegister.h"
#include "Src/fiscal/windows/N18Messages.h"

namespace {

int IdentifyDevice()
{
    ConnectN18Device();
    if (!IsDeviceIdentified())
        throw EError("Невалиден сериен номер / номер на фискален модул на фиск. устройство!");
    return GetCurrentN18FiscalDeviceID();
}

QString NewN18UNP(int DeviceID, int UserID)
{
    if (IsN18SaleCountLost(DeviceID)) {
        const std::optional<int> LastNo = FPTryGetLastDocumentNo();
        if (!LastNo)
            throw EError("Фискалното устройство не казва номера на последния си документ. Опитайте отново.");
        FindN18SaleCount(DeviceID, *LastNo);
    }
    return Format("%s-%.4u-%.7u", {FDComSettings().FPSerialNumber, UserID, DrawN18SaleNo(DeviceID)});
}

QString CorrectedSaleUNP(int SaleID)
{
    const QString UNP = GetQueryValue("SELECT UNP FROM N18_SALE WHERE ID = :ID", {{"ID", SaleID}}).toString();
    return UNP.isEmpty() ? "OO000000-0000-0000000" : UNP;
}

} // namespace

bool AssignN18DocumentUNP(TN18Document& Document, int UserID, int CorrectedSaleID)
{
    if (!N18Mode)
        return true;
    Document.SetN18StartDate(N18Now());
    Document.SetN18RegisterDate(N18Now());
    const auto Stamp = [&] {
        const int DeviceID = IdentifyDevice();
        Document.SetN18UNP(Document.N18DocumentType() == dtSaleCor ? CorrectedSaleUNP(CorrectedSaleID)
                                                                   : NewN18UNP(DeviceID, UserID));
        Document.SetN18FiscalDeviceID(DeviceID);
        Document.SetN18WorkStationID(AppOptions->N18WorkStationID());
    };
    return ShowingN18Errors(Stamp, "Грешка при генерирането на УНП:");
}
