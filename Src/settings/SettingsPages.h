#pragma once

#include "Platform/forms/Layout.h"
#include "Src/settings/SettingEntry.h"

#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QStackedWidget>

class QGridLayout;

// The inside of every settings window: a list of pages, a page of entries, and a search over all captions. It
// is made from tables of settings; pages and groups of the same name become one.
//
//     CONTROL(TSettingsPages, Pages, {&Options, Options.AdvancedOptions()});
//     Pages->Add("База данни", {acTestConnection});
//     ...
//     Pages->Apply();
class TSettingsPages : public QWidget {
    Q_OBJECT

public:
    explicit TSettingsPages(const std::vector<const TSettingTable*>& Tables, bool Expert = false);

    // More rows at the end of a page, such as buttons and grids.
    void Add(const QString& Page, const TLayoutRow& Row);

    void ShowPage(const QString& Page);
    QString SearchedText() const { return edSearch->text(); }
    void SearchFor(const QString& Text) { edSearch->setText(Text); }

    // What stands in the entry of a setting, not yet taken over.
    QVariant Entered(const QString& Setting) const;
    void Enter(const QString& Setting, const QVariant& Value); // as if the user had entered it

    // Hands the settings what the user has changed, and nothing else.
    void Apply();

private:
    struct TEntryRow {
        const TSetting* Setting;
        TParamControl Control;
        QVariant Shown;
        QList<QWidget*> Widgets; // the whole row
    };
    struct TGroup {
        QString Title;
        QLabel* Heading;
        std::vector<TEntryRow> Rows;
    };
    struct TPageOfSettings {
        QString Title;
        QGridLayout* Grid;
        std::vector<TGroup> Groups;
        QList<QWidget*> Extras;
    };

    const TParamControl& ControlOf(const QString& Setting) const;
    TPageOfSettings& PageOf(const QString& Title);
    TGroup& GroupOf(TPageOfSettings& Page, const QString& Title);
    void Place(TPageOfSettings& Page, TEntryRow& Row);
    void Search(const QString& Text);

    QLineEdit* const edSearch = new QLineEdit;
    QListWidget* const lstPages = new QListWidget;
    QStackedWidget* const Stack = new QStackedWidget;
    QLabel* const lblNothing = new QLabel("Тук няма такава настройка."); // in place of the pages
    std::vector<std::unique_ptr<TPageOfSettings>> FPages;
};
