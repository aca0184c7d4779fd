#include "Bench/random-user/HouseRules.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/main-window/menu/MainMenu.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>
#include <QSet>

#include <random>

namespace {

// Settings of services and devices, which never change: without them nobody could work.
const QRegularExpression Spared(
    "^(NZOK_NEXT_EXPORT_NO|Database.*|UseLocalIfServer|AllowMultipleInstance|N18FiscalDeviceConnected|"
    "N18FDDeviceType|UseExternalDriver|UseRecoveryCheck|N18FDSleepCommandCount|IsCashRegisterConnected|NextTicketDelay|"
    ".*(Port|Address|ServiceType|Server|BaudRate|TimeOut).*)$");

int ChangedPercent(unsigned Seed)
{
    return int(Seed % 4) * 4;
}

std::mt19937 DiceFor(unsigned Seed, const QString& Name)
{
    return std::mt19937(Seed * 7919u + qChecksum(Name.toUtf8()));
}

QVariant AnotherValue(const TSetting& Setting, unsigned Dice)
{
    const QVariant Old = Setting.Read();
    if (!Setting.Choices.empty())
        return Setting.Choices[Dice % Setting.Choices.size()].Key;
    if (Old.typeId() == QMetaType::Bool)
        return !Old.toBool();
    const auto& [Min, Max] = Setting.Limits;
    if (Max <= Min || Old.typeId() != QMetaType::Int)
        return Old;
    const double Some[] = {Min, Min + 1, std::min(Max, 30.), std::min(Max, 3.)};
    return int(Some[Dice % std::size(Some)]);
}

void Mix(const std::vector<TSetting>& Settings, unsigned Seed)
{
    for (const TSetting& Setting : Settings) {
        std::mt19937 Dice = DiceFor(Seed, Setting.Name);
        if (int(Dice() % 100) < ChangedPercent(Seed) && !Setting.Name.contains(Spared))
            Setting.Write(AnotherValue(Setting, Dice()));
    }
}

// The rights that open the menu's windows. Without them a task would end before it begins.
QSet<int> RightsOfMenu(const std::vector<TMainItem>& Items = MainMenu())
{
    QSet<int> Rights;
    for (const TMainItem& Item : Items)
        Rights += QSet<int>(Item.Rights.begin(), Item.Rights.end()) + RightsOfMenu(Item.Items);
    return Rights;
}

} // namespace

bool KeepsWhatIsDelivered(unsigned Seed)
{
    return ChangedPercent(Seed) == 0;
}

void MixGeneralSettings(unsigned Seed)
{
    Mix(GeneralOptions->Settings(), Seed);
    GeneralOptions->Save();
}

void MixOwnSettings(unsigned Seed)
{
    Mix(AppOptions->Settings(), Seed);
}

void MixRights(unsigned Seed)
{
    constexpr int Pharmacists = 3, MayWork = 200;
    const QSet<int> Spared = RightsOfMenu() + QSet{MayWork};
    QList<int> Taken;
    ForEachRow(DM->MainTransaction, "SELECT ID FROM OBJECT", {}, [&](const TStatement& Row) {
        const int Right = Row.Value(0).toInt();
        if (!Spared.contains(Right) &&
            int(DiceFor(Seed, QString::number(Right))() % 100) < 3 * ChangedPercent(Seed))
            Taken += Right;
    });
    ChangeDatabase({}, [&] {
        for (const int Right : Taken)
            ExecSQL("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE USER_ID = :GROUP_ID AND OBJECT_ID = :ID",
                    {{"GROUP_ID", Pharmacists}, {"ID", Right}});
    });
}
