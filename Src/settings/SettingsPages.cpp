#include "Src/settings/SettingsPages.h"

#include "Library/Controls/ValueControls.h"
#include "Platform/values/Errors.h"

#include <QComboBox>
#include <QGridLayout>
#include <QScrollArea>

namespace {

constexpr int WidestEntry = 42; // in characters; a wider one stands below its caption

template <typename T>
bool Contains(const T& Text, const QStringList& Words)
{
    return std::all_of(Words.begin(), Words.end(),
                       [&](const QString& Word) { return Text.contains(Word, Qt::CaseInsensitive); });
}

} // namespace

TSettingsPages::TSettingsPages(const std::vector<const TSettingTable*>& Tables, bool Expert)
{
    edSearch->setObjectName("edSearch");
    edSearch->setPlaceholderText("Търсене на настройка");
    edSearch->setClearButtonEnabled(true);
    lstPages->setObjectName("lstPages");
    lstPages->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    lstPages->setSpacing(1);
    connect(lstPages, &QListWidget::currentRowChanged, Stack, &QStackedWidget::setCurrentIndex);
    connect(edSearch, &QLineEdit::textChanged, this, &TSettingsPages::Search);

    std::vector<const TSetting*> Settings;
    for (const TSettingTable* Table : Tables)
        for (const TSetting& Setting : Table->Settings())
            if (Setting.IsExpert == Expert)
                Settings.push_back(&Setting);
    for (const TSetting* Setting : Settings)
        GroupOf(PageOf(Setting->Page), Setting->Group).Rows.push_back({Setting, {}, {}, {}});
    for (const auto& Page : FPages)
        for (TGroup& Group : Page->Groups) {
            Group.Heading = new QLabel(Group.Title);
            Group.Heading->setStyleSheet("font-weight: bold");
            if (&Group != &Page->Groups.front())
                Group.Heading->setContentsMargins(0, fontMetrics().height() / 2, 0, 0);
            Page->Grid->addWidget(Group.Heading, Page->Grid->rowCount(), 0, 1, 2);
            for (TEntryRow& Row : Group.Rows)
                Place(*Page, Row);
        }

    auto* Line = new QGridLayout(this);
    Line->setContentsMargins({});
    Line->addWidget(edSearch, 0, 0);
    Line->addWidget(lstPages, 1, 0);
    Line->addWidget(Stack, 0, 1, 2, 1);
    Line->addWidget(lblNothing, 0, 1, 2, 1, Qt::AlignCenter);
    lblNothing->hide();
    Line->setColumnStretch(1, 1);
    lstPages->setFixedWidth(lstPages->sizeHintForColumn(0) + 2 * lstPages->frameWidth() + 12);
    edSearch->setFixedWidth(lstPages->width());
    lstPages->setCurrentRow(0);
}

TSettingsPages::TPageOfSettings& TSettingsPages::PageOf(const QString& Title)
{
    for (const auto& Page : FPages)
        if (Page->Title == Title)
            return *Page;
    auto* Content = new QWidget;
    auto* Grid = new QGridLayout;
    Grid->setColumnStretch(1, 1);
    auto* Column = new QVBoxLayout(Content);
    Column->addLayout(Grid);
    Column->addStretch();
    auto* Area = new QScrollArea;
    Area->setWidget(Content);
    Area->setWidgetResizable(true);
    Area->setFrameShape(QFrame::NoFrame);
    Area->setFocusPolicy(Qt::NoFocus); // nothing would show that the area has the focus
    Stack->addWidget(Area);
    lstPages->addItem(Title);
    return *FPages.emplace_back(new TPageOfSettings{Title, Grid, {}, {}});
}

TSettingsPages::TGroup& TSettingsPages::GroupOf(TPageOfSettings& Page, const QString& Title)
{
    for (TGroup& Group : Page.Groups)
        if (Group.Title == Title)
            return Group;
    return Page.Groups.emplace_back(TGroup{Title, nullptr, {}});
}

void TSettingsPages::Place(TPageOfSettings& Page, TEntryRow& Row)
{
    const int At = Page.Grid->rowCount();
    Row.Control = MakeEntry(*Row.Setting);
    Row.Control.Show(Row.Setting->Read());
    Row.Shown = Row.Control.Read();
    QWidget* Entry = Row.Control.Widget;
    if (qobject_cast<TDVCheck*>(Entry)) {
        Page.Grid->addWidget(Entry, At, 0, 1, 2);
        Row.Widgets = {Entry};
        return;
    }
    auto* Caption = new QLabel(Row.Setting->Caption + ':');
    Caption->setBuddy(Entry);
    Caption->setWordWrap(Row.Setting->Caption.size() > 60); // a long one would push the entries off the page
    const int Widest = WidestEntry * Entry->fontMetrics().averageCharWidth();
    if (qobject_cast<QComboBox*>(Entry)) { // lists to choose from are equally wide where there is room
        Entry->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        Entry->setMaximumWidth(std::max(Entry->sizeHint().width(), Widest));
    }
    auto* Unit = new QLabel(Row.Setting->Unit);
    auto* Field = new QHBoxLayout;
    Field->addWidget(Entry, 1);
    Field->addWidget(Unit);
    Field->addStretch();
    Row.Widgets = {Caption, Entry, Unit};
    if (Entry->sizeHint().width() > Widest) {
        Page.Grid->addWidget(Caption, At, 0, 1, 2);
        Page.Grid->addLayout(Field, At + 1, 0, 1, 2);
    } else {
        Page.Grid->addWidget(Caption, At, 0);
        Page.Grid->addLayout(Field, At, 1);
    }
}

void TSettingsPages::Add(const QString& Title, const TLayoutRow& Row)
{
    TPageOfSettings& Page = PageOf(Title);
    QWidget* Extra = Panel({Row, {}});
    Page.Grid->addWidget(Extra, Page.Grid->rowCount(), 0, 1, 2);
    Page.Extras += Extra;
}

void TSettingsPages::ShowPage(const QString& Page)
{
    for (QListWidgetItem* Item : lstPages->findItems(Page, Qt::MatchExactly))
        lstPages->setCurrentItem(Item);
}

// Every word has to stand in the caption, in the titles above it, or in the name that messages give.
void TSettingsPages::Search(const QString& Text)
{
    const QStringList Words = Text.split(' ', Qt::SkipEmptyParts);
    int First = -1;
    for (int At = 0; At < lstPages->count(); ++At) {
        const TPageOfSettings& Page = *FPages[At];
        bool AnyOnPage = Contains(Page.Title, Words);
        for (QWidget* Extra : Page.Extras)
            Extra->setVisible(AnyOnPage);
        for (const TGroup& Group : Page.Groups) {
            bool AnyInGroup = false;
            for (const TEntryRow& Row : Group.Rows) {
                const QStringList Texts{Page.Title, Group.Title, Row.Setting->Caption, Row.Setting->Name};
                const bool Found = Contains(Texts.join(' '), Words);
                for (QWidget* Widget : Row.Widgets)
                    Widget->setVisible(Found);
                AnyInGroup = AnyInGroup || Found;
            }
            Group.Heading->setVisible(AnyInGroup);
            AnyOnPage = AnyOnPage || AnyInGroup;
        }
        lstPages->item(At)->setHidden(!AnyOnPage);
        if (AnyOnPage && First < 0)
            First = At;
    }
    Stack->setVisible(First >= 0);
    lblNothing->setVisible(First < 0);
    if (First >= 0 && lstPages->currentItem()->isHidden())
        lstPages->setCurrentRow(First);
}

QVariant TSettingsPages::Entered(const QString& Setting) const
{
    return ControlOf(Setting).Read();
}

void TSettingsPages::Enter(const QString& Setting, const QVariant& Value)
{
    ControlOf(Setting).Show(Value);
}

const TParamControl& TSettingsPages::ControlOf(const QString& Setting) const
{
    for (const auto& Page : FPages)
        for (const TGroup& Group : Page->Groups)
            for (const TEntryRow& Row : Group.Rows)
                if (Row.Setting->Name == Setting)
                    return Row.Control;
    throw EAssertion("There is no setting " + Setting);
}

void TSettingsPages::Apply()
{
    for (const auto& Page : FPages)
        for (const TGroup& Group : Page->Groups)
            for (const TEntryRow& Row : Group.Rows)
                if (const QVariant Value = Row.Control.Read(); Value != Row.Shown)
                    Row.Setting->Write(Value);
}
