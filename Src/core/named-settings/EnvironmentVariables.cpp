#include "Src/core/named-settings/EnvironmentVariables.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/named-settings/EnvVarText.h"

namespace {

// Every setting with its text, while a TTVN2EnvironmentVariables lives. The defaults that it adds to the
// database are stored together at its end; those that can't be are added at the next reading.
struct TAllSettings {
    ~TAllSettings()
    {
        try {
            Own.Commit();
        } catch (const EDatabaseError&) {
        }
    }

    QHash<QString, QVariant> Texts;
    TTransaction Own{DM->MainDatabase, TTransaction::EWait::NoWait};
};
std::optional<TAllSettings> All;

constexpr char Insert[] = R"(
    INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE)
    VALUES (GEN_ID(TVN_ENV_VARS_ID, 1), :VAR_NAME, :VAR_VALUE))";

std::optional<QVariant> StoredText(const QString& Name)
{
    if (All)
        return All->Texts.contains(Name) ? std::optional(All->Texts.value(Name)) : std::nullopt;
    const QVariantList Row = FirstRow(
        DM->MainTransaction, "SELECT VAR_VALUE FROM TVN_ENV_VARS WHERE VAR_NAME = :NAME", {{"NAME", Name}});
    return Row.isEmpty() ? std::nullopt : std::optional(Row.first());
}

// Stores in a transaction of its own, since whoever reads a setting may be in the middle of a document.
void StoreDefault(const QString& Name, const QVariant& Text)
{
    std::optional<TTransaction> Single;
    if (!All)
        Single.emplace(DM->MainDatabase, TTransaction::EWait::NoWait);
    try {
        Execute(All ? All->Own : *Single, Insert, {{"VAR_NAME", Name}, {"VAR_VALUE", Text}});
        if (Single)
            Single->Commit();
    } catch (const EDatabaseError& Error) {
        if (!Error.IsDoubleKey() && !Error.IsConflict()) // else another workstation is just storing it
            throw;
    }
    if (All)
        All->Texts.insert(Name, Text);
}

} // namespace

QVariant ReadEnvVar(const QString& Name, const QVariant& Default, bool StoresDefault)
{
    const auto Text = StoredText(Name);
    if (!Text && StoresDefault)
        StoreDefault(Name, EnvVarToText(Default));
    return !Text || Text->isNull() ? Default : TextToEnvVar(Name, Text->toString(), Default.metaType());
}

void WriteEnvVar(const QString& Name, const QVariant& Value)
{
    const QVariant Text = EnvVarToText(Value);
    if (StoredText(Name) == Text)
        return;
    All.reset();
    ChangeDatabase({lkSettings}, [&] {
        const TParams Params{{"VAR_NAME", Name}, {"VAR_VALUE", Text}};
        if (ExecSQL("UPDATE TVN_ENV_VARS SET VAR_VALUE = :VAR_VALUE WHERE VAR_NAME = :VAR_NAME", Params) == 0)
            ExecSQL(Insert, Params);
    });
}

TTVN2EnvironmentVariables::TTVN2EnvironmentVariables()
{
    QHash<QString, QVariant> Texts;
    ForEachRow(DM->MainTransaction, "SELECT VAR_NAME, VAR_VALUE FROM TVN_ENV_VARS", {},
               [&](const TStatement& Row) { Texts.insert(Row.Value(0).toString(), Row.Value(1)); });
    All.emplace();
    All->Texts = Texts;
}

TTVN2EnvironmentVariables::~TTVN2EnvironmentVariables()
{
    All.reset();
}
