#pragma once

#include "Platform/settings/IniText.h"
#include "Platform/settings/Settings.h"
#include "Platform/settings/SharedFile.h"

// An INI file, open for as long as the object lives. Several programs may use the file at once; it appears
// with the first value that is written.
class TIniFile : public TSettings {
public:
    explicit TIniFile(const QString& FileName) : FFile(FileName) {}

    const QString& FileName() const { return FFile.Path(); }
    QStringList Sections(const QString& Inside = {}) const override;
    QStringList GetValueNames(const QString& Section) const override { return Text().Names(Section); }

protected:
    QVariant Find(const QString& Section, const QString& Name) const override;
    void Apply(const TChanges& Changes) override;

private:
    const TIniText& Text() const;

    mutable TSharedFile FFile;
    mutable TIniText FText;
};
