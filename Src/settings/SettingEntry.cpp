#include "Src/settings/SettingEntry.h"

#include "Library/Controls/DVEdit.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/values/Currency.h"
#include "Src/core/workstation/Colors.h"
#include "Src/settings/SecretEdit.h"

#include <QColorDialog>
#include <QDir>
#include <QFontDatabase>
#include <QPrinterInfo>
#include <QToolButton>

std::map<QString, std::function<TKeyItems()>> SettingChoices;

namespace {

template <typename TControl>
TParamControl Of(TControl* Control)
{
    return {Control, [Control](const QVariant& Value) { Control->SetValue(Value); },
            [Control] { return Control->Value(); }};
}

TParamControl Choice(const TKeyItems& Items)
{
    auto* List = new TDVCombo;
    List->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    for (const TKeyItem& Item : Items)
        List->AddKeyItem(Item.Text, Item.Key);
    // A stored number that the list lacks stays until the user chooses another.
    return {List,
            [List](const QVariant& Value) {
                if (List->findData(Value.toInt()) < 0)
                    List->AddKeyItem(Value.toString(), Value.toInt());
                List->SetValue(Value);
            },
            [List] { return List->Value(); }};
}

TParamControl Names(const QStringList& Known)
{
    auto* List = new TDVCombo;
    List->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    List->setMinimumContentsLength(22);
    List->addItem("");
    List->addItems(Known);
    return {List,
            [List](const QVariant& Value) {
                if (List->findText(Value.toString(), Qt::MatchFixedString) < 0)
                    List->addItem(Value.toString());
                List->SetValue(Value);
            },
            [List] { return List->Value(); }};
}

TParamControl Number(const TSetting& Setting, bool IsWhole)
{
    auto* Control = new TDVNumber;
    const auto [Min, Max] = Setting.Limits;
    Control->MinValue = Min;
    Control->MaxValue = Max;
    Control->DecimalPlaces = IsWhole ? 0 : Min > 0 && Min < 0.01 ? 4 : 2;
    const bool IsCode = Min == -1; // the ID of a record: none shows as an empty entry
    const double Blank = IsCode ? -1 : Max > Min ? qBound(Min, 0.0, Max) : 0;
    Control->BlankValue = Blank;
    Control->BlankText = IsCode ? "" : QLocale().toString(Blank, 'f', Control->DecimalPlaces);
    return Of(Control);
}

TParamControl Typed(TDVEditDataType Type)
{
    auto* Control = new TDVEdit(Type);
    Control->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    return Of(Control);
}

// A long text shows its beginning.
TParamControl Of(TDVText* Control)
{
    const auto Show = [Control](const QVariant& Value) {
        Control->SetValue(Value);
        Control->setCursorPosition(0);
    };
    return {Control, Show, [Control] { return Control->Value(); }};
}

TDVText* Text(const TSetting& Setting)
{
    auto* Control = new TDVText;
    Control->setMaximumWidth(Control->fontMetrics().averageCharWidth() * 64);
    if (Setting.MaxLength > 0)
        Control->setMaxLength(Setting.MaxLength);
    return Control;
}

// An entry with a button that opens the system's dialog.
TParamControl Path(const TSetting& Setting)
{
    const bool IsFolder = Setting.Entry == TEntry::Folder;
    TDVText* Control = Text(Setting);
    auto* Browse = new QAction("...", Control);
    Browse->setToolTip(IsFolder ? "Избор на папка" : "Избор на файл");
    Browse->setIcon(Control->style()->standardIcon(IsFolder ? QStyle::SP_DirOpenIcon : QStyle::SP_FileIcon));
    Control->addAction(Browse, QLineEdit::TrailingPosition);
    QObject::connect(Browse, &QAction::triggered, Control, [Control, IsFolder] {
        const QString Chosen = IsFolder ? AskFolder("Избор на папка", Control->text())
                                        : AskOpenFile("Избор на файл", Control->text());
        if (!Chosen.isEmpty())
            Control->SetValue(QDir::toNativeSeparators(Chosen));
    });
    return Of(Control);
}

TParamControl Color()
{
    auto* Button = new QToolButton;
    Button->setIconSize({48, 16});
    const auto Show = [Button](const QVariant& Value) {
        QPixmap Picture(Button->iconSize());
        Picture.fill(ToQColor(Value.toInt()));
        Button->setIcon(Picture);
        Button->setProperty("Color", Value.toInt());
    };
    const auto Read = [Button] { return Button->property("Color"); };
    QObject::connect(Button, &QToolButton::clicked, Button, [Button, Show, Read] {
        if (const QColor Chosen = QColorDialog::getColor(ToQColor(Read().toInt()), Button); Chosen.isValid())
            Show(FromQColor(Chosen));
    });
    return {Button, Show, Read};
}

TParamControl ByType(const TSetting& Setting)
{
    const QMetaType Type = Setting.Read().metaType();
    if (Type == QMetaType::fromType<TSecret>())
        return Of(new TSecretEdit);
    if (Type == QMetaType::fromType<Currency>())
        return Number(Setting, false);
    switch (Type.id()) {
    case QMetaType::Bool:
        return Of(new TDVCheck(Setting.Caption));
    case QMetaType::Int:
        return Number(Setting, true);
    case QMetaType::Double:
        return Number(Setting, false);
    case QMetaType::QDate:
        return Typed(etDate);
    case QMetaType::QTime:
        return Typed(etTime);
    default:
        return Setting.Limits.Max > 0 ? Number(Setting, true) : Of(Text(Setting));
    }
}

} // namespace

TParamControl MakeEntry(const TSetting& Setting)
{
    const auto Later = SettingChoices.find(Setting.Name);
    const TKeyItems Items = Later == SettingChoices.end() ? Setting.Choices : Later->second();
    TParamControl Control = !Items.empty()                     ? Choice(Items)
                            : Setting.Entry == TEntry::Folder  ? Path(Setting)
                            : Setting.Entry == TEntry::File    ? Path(Setting)
                            : Setting.Entry == TEntry::Color   ? Color()
                            : Setting.Entry == TEntry::Font    ? Names(QFontDatabase::families())
                            : Setting.Entry == TEntry::Printer ? Names(QPrinterInfo::availablePrinterNames())
                                                               : ByType(Setting);
    Control.Widget->setObjectName(Setting.Name);
    return Control;
}
