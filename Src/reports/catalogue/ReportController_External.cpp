#include "Src/reports/catalogue/ReportController.h"

#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"

#include <QCoreApplication>

namespace {

// The data classes that only the external report program knows.
const QStringList ExternalDataClasses{
    "Справка за посл. прод. цени",
    "Справка за работно време",
    "Изписване",
    "Дневник на изпълнените рецепти в аптеката",
    "Плащания към доставчиците",
    "Рецепти по своб. продажба",
    "Рецепти по своб. продажба само за ветерани",
    "Не инвентаризирани стоки към протокол",
    "Промоции на стоки",
    "Статистика на продажбите по дилъри и дни",
    "Статистика на продажбите по дилъри",
    "Статистика на продажбите по стоки",
    "Статистика на продажбите по клиенти",
    "Статистика на продажбите",
    "Статистика на продажбите по групи стоки",
    "Статистика на продажбите по групи стоки и по дилъри",
    "Статистика на продажбите по дилъри, дни и документи",
    "Рецепти по своб. продажба само за ветерани (подробно)",
    "Стоково-паричен отчет",
    "Статистика на продажбите по дилъри - ефективност",
    "Единично изписване - по партиди",
    "Дневник на продажбите",
};

// Makes the text one word of a command line, where a quote is written three times.
QString Quoted(QString Text)
{
    return '"' + Text.replace('"', "\"\"\"") + '"';
}

QString Flag(bool Value)
{
    return Value ? "T" : "F";
}

} // namespace

bool TReportController::IsExternalDataClass(const QString& DataClass)
{
    return ExternalDataClasses.contains(DataClass);
}

bool TReportController::RunExternalReportTool(bool Edit, int Position, const QString& Device,
                                              bool ShowPrintDialog, const QString& Text)
{
    QStringList Words{Edit ? "-EditReport" : "-ProduceReport"};
    if (AppOptions->AdvancedOptions()->AutoShowReportParamDialog())
        Words[0] += "[$]AutoShowParamDialog";
    Words += {QString::number(GetCurrentUserID()), QString::number(Position)};
    if (!Edit)
        Words += Device;
    Words += {Flag(ShowPrintDialog),
              Quoted(DM->MainDatabase.Path()),
              QString::number(AppOptions->FormScallingFactor()),
              QString::number(AppOptions->GridFontSize()),
              Flag(AppOptions->PrintToMatrixPrinter()),
              "F"}; // no second password
    if (!Text.isEmpty())
        Words += Quoted(Text);
    FExternal.ProgParams = Words.join(' ');

    const auto Start = [this] {
        try {
            FExternal.Execute();
            return true;
        } catch (const EError&) {
            return false;
        }
    };
    if (Start())
        return true;
    if (!Confirm("Програмата за справки „" + FExternal.ProgName +
                 "“ не може да се стартира, а тази справка се прави от нея. Желаете ли да я посочите?"))
        return false;
    const QString Path =
        AskOpenFile("Програма за справки", QCoreApplication::applicationDirPath(),
                    {"TVN2ReportController.exe (TVN2ReportController.exe)", "Всички програми (*.exe)"});
    if (Path.isEmpty())
        return false;
    FExternal.ProgName = Path;
    FExternal.Execute();
    return true;
}
