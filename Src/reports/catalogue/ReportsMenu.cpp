#include "Src/reports/catalogue/ReportsMenu.h"

#include "Platform/db/Statement.h"
#include "Platform/forms/Action.h"
#include "Platform/forms/PlainTexts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/reports/catalogue/GridReports.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/OverallBalance.h"
#include "Src/reports/ReportClasses.h"
#include "Src/shared-ui/forms/MenuLetters.h"

#include <QMenu>
#include <QPointer>

namespace {

constexpr char IsOurs[] = "FromCatalogue";

// Builds the menu once.
class TMenuBuilder {
public:
    explicit TMenuBuilder(QMenu& Root) : FRoot(Root) {}

    void Build()
    {
        Clear();
        const QList<QAction*> Fixed = FRoot.actions();
        ReadCatalogue();
        QList<QAction*> Top = EntriesOf({});
        if (AppOptions->AdvancedOptions()->OrganizeReportsByCategory())
            Top = InCategories(Top);
        QMenu *Grids = NewMenu("Справки в табличен вид"), *Audit = NewMenu("СУПТО (Наредба Н18)");
        AddGridReports(*Grids, *Audit);
        FRoot.insertActions(Fixed.value(0), Top + QList{NewLine(), Grids->menuAction(), NewLine()});
        FRoot.addActions({NewLine(), Audit->menuAction()});
    }

private:
    struct TEntry {
        int ID;
        QString Caption, Parent, ReportName, Category;
        bool IsGroup;
    };

    // Deletes its old entries only later: one of the actions may be running.
    void Clear()
    {
        for (QAction* Action : FRoot.actions())
            if (Action->property(IsOurs).toBool())
                FRoot.removeAction(Action);
        for (QObject* Child : FRoot.children())
            if (Child->property(IsOurs).toBool())
                Child->deleteLater();
    }

    void ReadCatalogue()
    {
        const char Sql[] = R"(
            SELECT R.ID, R.MENU_ITEM_NAME, P.MENU_ITEM_NAME, R.REPORT_NAME, C.CATEGORY_NAME, R.DATACLASS
            FROM REPORT R
            LEFT JOIN REPORT P ON P.MENU_ITEM_NAME = R.PARENT_MENU_ITEM_NAME AND P.DATACLASS IS NULL
            LEFT JOIN REPORT_CATEGORY C ON C.DATA_CLASS = R.DATACLASS
            WHERE R.IS_STATIC IS DISTINCT FROM 'T'
            ORDER BY R.SORT_NO, R.ID)";
        ForEachRow(DM->MainTransaction, Sql, {}, [this](const TStatement& Row) {
            FEntries.push_back({Row.Value(0).toInt(), Row.Value(1).toString(), Row.Value(2).toString(),
                                Row.Value(3).toString(), Row.Value(4).toString(), Row.Value(5).isNull()});
        });
    }

    // A group is of the category of its first report.
    QList<QAction*> EntriesOf(const QString& Parent)
    {
        QList<QAction*> Actions;
        for (const TEntry& Entry : FEntries) {
            if (Entry.Parent != Parent || Entry.Caption.isEmpty())
                continue;
            if (!Entry.IsGroup) {
                Actions += NewReportAction(Entry);
                continue;
            }
            QMenu* Group = NewMenu(Entry.Caption);
            Group->addActions(EntriesOf(Entry.Caption));
            Actions += Group->menuAction();
            FCategories[Actions.last()] = FCategories.value(Group->actions().value(0));
        }
        return Actions;
    }

    QAction* NewReportAction(const TEntry& Entry)
    {
        TAction* Action = NewAction("acReport" + QString::number(Entry.ID), Entry.Caption, [ID = Entry.ID] {
            ReportController->PreviewReport(ReportController->IndexOfReportID(ID), true);
        });
        Action->SetMissing(WhyReportIsMissing(Entry.ReportName));
        FCategories[Action] = Entry.Category;
        return Action;
    }

    QList<QAction*> InCategories(const QList<QAction*>& Entries)
    {
        QList<QAction*> Top;
        QHash<QString, QMenu*> Menus;
        for (const QString& Name :
             FillStringsFromQuery("SELECT NAME FROM N_REPORT_CATEGORY ORDER BY SORT_NO, ID", "NAME"))
            Top += (Menus[Name] = NewMenu(Name))->menuAction();
        QMenu* Others = Menus.value("Други");
        if (!Others)
            return Entries + Top;
        for (QAction* Entry : Entries)
            Menus.value(FCategories.value(Entry), Others)->addAction(Entry);
        return Top;
    }

    void AddGridReports(QMenu& Grids, QMenu& Audit)
    {
        const char Sql[] = R"(
            SELECT ID, DISPLAY_NAME, UPPER(NAME) STARTING WITH 'N18_', CATEGORY1, CATEGORY2, CATEGORY3
            FROM GR_REPORT
            ORDER BY IIF(UPPER(NAME) STARTING WITH 'N18_', DISPLAY_NAME, ''), ID)";
        ForEachRow(DM->MainTransaction, Sql, {}, [&](const TStatement& Row) {
            QMenu* Target = Row.Value(2).toBool() ? &Audit : &Grids;
            for (int Column = 3; Column <= 5 && !Row.Value(Column).toString().isEmpty(); ++Column)
                Target = GetOrAddSubmenu(*Target, Row.Value(Column).toString());
            const int ID = Row.Value(0).toInt();
            Target->addAction(NewAction("acGridReport" + QString::number(ID), Row.Value(1).toString(),
                                        [ID] { RunGridReport(ID); }));
        });
        TAction* Balance = NewAction("acOverallBalance", "Общ баланс", ShowOverallBalanceReport);
        Balance->Right = raReports;
        Balance->Renew();
        Grids.addAction(Balance);
        Audit.setEnabled(!Audit.isEmpty());
        if (Audit.isEmpty())
            Audit.menuAction()->setStatusTip(
                "Тези справки идват с програмата за справки в табличен вид, която не е инсталирана.");
    }

    QMenu* GetOrAddSubmenu(QMenu& Menu, const QString& Caption)
    {
        for (const QAction* Action : Menu.actions())
            if (Action->menu() && Action->text().compare(AsCaption(Caption), Qt::CaseInsensitive) == 0)
                return Action->menu();
        return Menu.addMenu(NewMenu(Caption))->menu();
    }

    template <typename T>
    static T* Ours(T* Object)
    {
        Object->setProperty(IsOurs, true);
        return Object;
    }

    QMenu* NewMenu(const QString& Caption)
    {
        QMenu* Menu = Ours(new QMenu(AsCaption(Caption), &FRoot));
        Ours(Menu->menuAction());
        GiveLettersTo(*Menu);
        Menu->setToolTipsVisible(true);
        return Menu;
    }

    QAction* NewLine()
    {
        QAction* Line = Ours(new QAction(&FRoot));
        Line->setSeparator(true);
        return Line;
    }

    // The name lets a user's quick access keep the action as a favourite.
    TAction* NewAction(const QString& Name, const QString& Caption, std::function<void()> Work)
    {
        TAction* Action = Ours(new TAction(Name, AsCaption(Caption), {}, std::move(Work), &FRoot));
        Action->OnUpdate = [Action] { Action->setEnabled(GetCurrentUserID() > 0); };
        return Action;
    }

    QMenu& FRoot;
    std::vector<TEntry> FEntries;
    QHash<const QAction*, QString> FCategories;
};

} // namespace

void FillReportsMenu(QMenu& Reports)
{
    ReportController->OnReportsChanged = [Menu = QPointer(&Reports)] {
        if (Menu)
            TMenuBuilder(*Menu).Build();
    };
    ReportController->OnReportsChanged();
}

QString WhyReportIsMissing(const QString& ReportName)
{
    const int Position = ReportController ? ReportController->IndexOfReportName(ReportName) : -1;
    const QString Class = Position < 0 ? QString() : ReportController->GetReport(Position).DataClass;
    const bool IsThere = TReportController::IsExternalDataClass(Class) || IsReportDataClassRegistered(Class);
    return IsThere ? QString() : "Тази справка още не е част от програмата.";
}
