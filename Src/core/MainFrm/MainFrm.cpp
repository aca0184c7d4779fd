#include "Src/core/MainFrm/MainFrm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/UserRights.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/reports/Reports.h"

#include <QApplication>
#include <QCommandLineParser>
#include <QMenuBar>

TMainForm::TMainForm() : TMainFrame("Таворин")
{
    QMenu* Menu = menuBar()->addMenu("&Номенклатури");
    Menu->addAction(new TAction(
        "acNomArticleGroups", "&Групи", "",
        [this] {
            if (!BringForward("ArticleGroupsForm"))
                ShowChild(NewArticleGroupsForm());
        },
        this));
}

int RunTavorin()
{
    QCommandLineParser Words;
    Words.addOption({"database", "The database to work with.", "path"});
    Words.process(*qApp);
    InstallMessages();
    InstallRights();
    TMainForm Main;
    TDM Module;
    const bool Works = Guarded([&] {
        Module.Connect(Words.value("database"), "SYSDBA", {});
        StartReports(&Main);
    });
    if (!Works)
        return 1;
    Main.showMaximized();
    return qApp->exec();
}
