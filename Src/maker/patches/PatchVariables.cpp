#include "Src/maker/patches/PatchVariables.h"

#include <QStringList>

#include <algorithm>
#include <array>
#include <optional>

namespace {

std::optional<std::array<int, 4>> FourNumbers(const QString& Version)
{
    const QStringList Parts = Version.split('.');
    std::array<int, 4> Numbers{};
    if (Parts.size() != qsizetype(Numbers.size()))
        return {};
    for (size_t At = 0; At < Numbers.size(); ++At) {
        bool IsNumber = false;
        Numbers[At] = Parts[qsizetype(At)].trimmed().toInt(&IsNumber);
        if (!IsNumber)
            return {};
    }
    return Numbers;
}

} // namespace

int CompareVersions(const QString& A, const QString& B)
{
    const auto Left = FourNumbers(A), Right = FourNumbers(B);
    if (!Left || !Right)
        return QString::localeAwareCompare(A, B);
    return *Left == *Right ? 0 : *Left < *Right ? -1 : 1;
}

QString TPatchVariables::Get(const QString& Name) const
{
    for (const TVariable& Variable : FVariables)
        if (Variable.Name.compare(Name, Qt::CaseInsensitive) == 0)
            return Variable.Value;
    return {};
}

void TPatchVariables::Set(const QString& Name, const QString& Value, bool IsFromOutside)
{
    const auto Known = std::ranges::find_if(FVariables, [&](const TVariable& Variable) {
        return Variable.Name.compare(Name, Qt::CaseInsensitive) == 0;
    });
    if (Known == FVariables.end())
        FVariables.push_back({Name, Value, IsFromOutside});
    else
        *Known = {Known->Name, Value, IsFromOutside};
}

QString TPatchVariables::Replace(QString Text, bool IsSQL) const
{
    for (const TVariable& Variable : FVariables) {
        QString Value = Variable.Value;
        if (IsSQL && Variable.IsFromOutside)
            Value.replace('\'', "''");
        Text.replace('%' + Variable.Name + '%', Value);
    }
    return Text;
}

bool TPatchVariables::IsReserved(const QString& Name)
{
    static const QStringList Reserved{"MIN_SUPPORTED_VERSION", "MAX_SUPPORTED_VERSION",
                                      "CURRENT_VERSION",       "BIN_PATH",
                                      "WINDOWS_TEMP_DIR",      "UPDATE_TEMP_DIR"};
    return Reserved.contains(Name);
}
