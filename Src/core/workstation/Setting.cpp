#include "Src/core/workstation/Setting.h"

OneOf::OneOf(std::initializer_list<const char*> Texts)
{
    for (const char* Text : Texts)
        Items.push_back({Text, static_cast<int>(Items.size())});
}

bool TSettingTable::OpenPage(const char* Title, bool IsExpert)
{
    FPage = Title;
    FGroup.clear();
    FIsExpert = IsExpert;
    return true;
}

bool TSettingTable::OpenGroup(const char* Title)
{
    FGroup = Title;
    return true;
}

TSetting& TSettingTable::NewSetting(const char* Name, const char* Caption)
{
    TSetting& Setting = FSettings.emplace_back();
    Setting.Name = Name;
    Setting.Caption = Caption;
    Setting.Page = FPage;
    Setting.Group = FGroup;
    Setting.IsExpert = FIsExpert;
    return Setting;
}

void TSettingTable::LimitLength(const QString& Name, int MaxLength)
{
    for (TSetting& Setting : FSettings)
        if (Setting.Name == Name)
            Setting.MaxLength = MaxLength;
}
