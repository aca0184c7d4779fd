#include "Src/main-window/menu/MainItem.h"

#include "Src/main-window/MainFrm.h"
#include "Src/reports/NamedReports.h"

TMainItem::TMainItem(const char* Name, const char* Caption, std::vector<int> Rights, const TPart& One,
                     const TPart& Another)
    : Name(Name), Caption(Caption), Rights(std::move(Rights))
{
    for (const TPart* Part : {&One, &Another})
        if (*Part)
            (*Part)(*this);
}

TMainItem::TPart Opens(const char* WindowName, TForm* (*Window)())
{
    return [=](TMainItem& Item) {
        Item.Windows = {WindowName};
        Item.Work = [=](TMainForm& Main) {
            if (Main.ShowMDIChildByName(WindowName))
                return;
            TForm* Form = Window();
            Form->setObjectName(WindowName);
            Main.ShowMDIChild(Form);
        };
    };
}

TMainItem::TPart Runs(const TMainItem::TWork& Work)
{
    return [=](TMainItem& Item) { Item.Work = Work; };
}

TMainItem::TPart Runs(void (*Work)(), const QStringList& Windows)
{
    return [=](TMainItem& Item) {
        Item.Windows = Windows;
        Item.Work = [=](TMainForm&) { Work(); };
    };
}

TMainItem::TPart Prints(const char* Report)
{
    return [=](TMainItem& Item) {
        Item.Report = Report;
        Item.Work = [=](TMainForm&) { RunNamedReport(Report); };
    };
}

TMainItem::TPart If(const TMainItem::TCondition& Condition)
{
    return [=](TMainItem& Item) { Item.Enabled = Condition; };
}

TMainItem::TPart ShownIf(const TMainItem::TCondition& Condition)
{
    return [=](TMainItem& Item) { Item.Shown = Condition; };
}

TMainItem::TPart CalledIf(const TMainItem::TCondition& Condition, const char* OtherCaption)
{
    return [=](TMainItem& Item) {
        Item.Renamed = Condition;
        Item.OtherCaption = OtherCaption;
    };
}

TMainItem::TPart Key(const char* Keys)
{
    return [=](TMainItem& Item) { Item.Keys = Keys; };
}

TMainItem Menu(const char* Caption, std::vector<TMainItem> Items)
{
    TMainItem Result("", Caption, {});
    Result.Items = std::move(Items);
    return Result;
}

TMainItem Line()
{
    return TMainItem("", "", {});
}
