#include "Src/fiscal/receipts/TaxGroups.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/documents/VATGroups.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr double StandardVAT = 20;
constexpr int StandardTaxGroup = 1;

bool IsSameRate(double A, double B)
{
    return qAbs(A - B) < 0.001;
}

} // namespace

Currency TTaxGroupInfo::VATAmount() const
{
    return VATWithin(Total, VAT);
}

QString TTaxGroupInfo::GetVATText() const
{
    return QString::number(VAT, 'f', 2);
}

QString TTaxGroupInfo::GetGroupLetter() const
{
    return TaxGroupLetter(TaxGroup);
}

QString TaxGroupLetter(int TaxGroup)
{
    return TaxGroup < 0 ? QString() : QString("АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЬЮЯ").mid(TaxGroup, 1);
}

TTaxGroupsInfo::TTaxGroupsInfo()
{
    for (const TVATLevel& Level : GeneralOptions->VATLevels)
        FGroups += TTaxGroupInfo{Level.VAT(), Level.FD_TAX_GROUP()};
}

std::optional<int> TTaxGroupsInfo::FindTaxGroupOfVAT(double VAT) const
{
    for (const TTaxGroupInfo& Group : FGroups)
        if (IsSameRate(Group.VAT, VAT))
            return Group.TaxGroup;
    if (IsSameRate(VAT, StandardVAT))
        return StandardTaxGroup;
    const QVariant Former = GetQueryValue(
        "SELECT FD_TAX_GROUP FROM FORMER_VAT_RATE WHERE ABS(VAT - :VAT) < 0.001", {{"VAT", VAT}});
    return Former.isNull() ? std::nullopt : std::optional(Former.toInt());
}

int TTaxGroupsInfo::GetTaxGroupOfVAT(double VAT) const
{
    if (const std::optional<int> Group = FindTaxGroupOfVAT(VAT))
        return *Group;
    throw EError(QString("Ставката ДДС %1 % няма група на фискалното устройство.\n"
                         "Добавете я в Настройки > Общи настройки > ДДС, или поправете ставката на стоката.")
                     .arg(VAT));
}

void TTaxGroupsInfo::Add(int TaxGroup, Currency Total, Currency FundShare)
{
    qsizetype Index = Find(TaxGroup);
    if (Index < 0) { // the levels lack the standard rate; its goods must be registered all the same
        Index = FGroups.size();
        FGroups += TTaxGroupInfo{StandardVAT, TaxGroup};
    }
    FGroups[Index].Total += ToCents(Total);
    FGroups[Index].FundShare += ToCents(FundShare);
}

bool TTaxGroupsInfo::HasSeveralGroups() const
{
    return std::ranges::count_if(FGroups, [](const TTaxGroupInfo& Group) {
               return Group.Total > 0 || Group.FundShare > 0;
           }) > 1;
}

qsizetype TTaxGroupsInfo::Find(int TaxGroup) const
{
    qsizetype Standard = -1;
    for (qsizetype Index = 0; Index < FGroups.size(); ++Index) {
        if (FGroups[Index].TaxGroup == TaxGroup)
            return Index;
        if (IsSameRate(FGroups[Index].VAT, StandardVAT))
            Standard = Index;
    }
    return Standard;
}
