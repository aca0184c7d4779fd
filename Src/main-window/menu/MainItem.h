#pragma once

#include <QStringList>

#include <functional>
#include <vector>

class TForm;
class TMainForm;

// Stands in place of the rights for what everybody may do, also while nobody is logged in.
constexpr int Always = 0;

// One thing that the program can do, as a line of the table in MainMenu.cpp:
//
//     {"acNomShelf", "Рафтове", {205, 2505, 2500}, Opens("ShelfNomForm", NewShelvesForm)},
//
// The user needs all the rights; without any, it is enough to be logged in. A line that neither opens nor
// runs anything belongs to a window that isn't there yet: its action is off and says so.
struct TMainItem {
    using TCondition = std::function<bool()>;
    using TWork = std::function<void(TMainForm& Main)>;
    using TPart = std::function<void(TMainItem& Item)>;

    TMainItem(const char* Name, const char* Caption, std::vector<int> Rights, const TPart& One = {},
              const TPart& Another = {});

    QString Name; // empty for submenus and separators
    QString Caption;
    std::vector<int> Rights;
    TWork Work;
    TCondition Enabled;
    TCondition Shown;   // asked when somebody logs in and when settings have changed
    TCondition Renamed; // asked at the same time: does the line show its other caption?
    QString OtherCaption;
    QString Keys;
    QStringList Windows;          // by the beginnings of their names: those that the line opens
    QString Report;               // the one that it runs; the line is off while that is not there
    std::vector<TMainItem> Items; // of a submenu
};

// The parts that a line may have behind its rights. Opens brings a window forward that is open already; its
// name is the one under which the window keeps its settings.
TMainItem::TPart Opens(const char* WindowName, TForm* (*Window)());
TMainItem::TPart Runs(const TMainItem::TWork& Work);
TMainItem::TPart Runs(void (*Work)(), const QStringList& Windows = {}); // among the tabs, if any
TMainItem::TPart Prints(const char* Report);
TMainItem::TPart If(const TMainItem::TCondition& Condition);
TMainItem::TPart ShownIf(const TMainItem::TCondition& Condition);
TMainItem::TPart CalledIf(const TMainItem::TCondition& Condition, const char* OtherCaption);
TMainItem::TPart Key(const char* Keys);

TMainItem Menu(const char* Caption, std::vector<TMainItem> Items);
TMainItem Line();
