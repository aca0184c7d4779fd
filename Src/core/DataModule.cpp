#include "Src/core/DataModule.h"

TDM* DM = nullptr;

namespace {

// The events of other workstations that this one acts on.
const QStringList EventNames = {"INV_START",      "INV_END",        "INV_REFRESH",    "IMED_INV_START",
                                "IMED_INV_END",   "VERMAK_START",   "VERMAK_END",     "TVN2_UPDATE",
                                "LAST_UPD_DRUGS", "LAST_UPD_D_DIS", "LAST_UPD_D_PRE", "LAST_UPD_D_AGE",
                                "LAST_UPD_DISEA", "LAST_UPD_STICK", "LAST_UPD_M_AGE", "CNTRL_TRANSFER",
                                "PARTNER_ORDER",  "QRN_RECEIVED",   "QRN_PROCESSED",  "EMVS_BO_REG",
                                "TVNC_START",     "TNVC_UPDATE",    "TVNC_RESTART"};

} // namespace

TDM::TDM(QObject* Owner) : QObject(Owner)
{
    DM = this;
}

TDM::~TDM()
{
    DM = nullptr;
}

void TDM::Connect(const QString& Path, const QString& User, const QString& Password)
{
    MainDatabase.Connect(Path, User, Password);
    MainTransaction.Start();
    Events.Listen(EventNames);
}
