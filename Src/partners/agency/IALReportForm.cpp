#include "Src/partners/agency/IALReportForm.h"

#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/Messages.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/DataChecks.h"
#include "Src/partners/agency/IALArticlesNomForm.h"
#include "Src/partners/agency/ProductList.h"
#include "Src/partners/agency/ReportFile.h"
#include "Src/partners/agency/ReportPeriod.h"
#include "Src/partners/agency/ZeroDays.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QPushButton>

namespace {

const QColor AllWell(100, 200, 100), HalfWell(240, 217, 81), NotWell(200, 50, 50);

QString DayText(QDate Day)
{
    return Day.toString("dd.MM.yyyy");
}

void ShowState(QLabel& Panel, const QString& Text, const QColor& Colour)
{
    Panel.setStyleSheet(QString("background: %1; color: %2; font-weight: bold; padding: 6px;")
                            .arg(Colour.name(), Colour == HalfWell ? "black" : "white"));
    Panel.setText(Text);
    Panel.repaint();
}

void ShowCountState(QLabel& Panel, const QString& Prefix, int Count, const QString& Suffix = {})
{
    ShowState(Panel, (Count == 0 ? "ОК" : Prefix + QString::number(Count)) + Suffix,
              Count == 0 ? AllWell : NotWell);
}

void TellOfOpenPositions(int Count)
{
    ShowWarning(Format("Не са коригирани %d позиции!", {Count}));
}

} // namespace

TIALReportForm::TIALReportForm(const TSespaPeriod& Period, QWidget* Owner)
    : TTVNForm("Отчет към ИАЛ (СЕСПА)", Owner)
{
    TLayoutRows Rows{{panPeriod, acChangePeriod}};
    for (const auto& [Action, Panel] : {std::pair(acSend, panSendReportDescription),
                                        {acCheckParcels, panParcelsDataCheck},
                                        {acCheckData, panDataCheck},
                                        {acShowErrors, panErrorTransactionsReport},
                                        {acNomenclature, panIALNomenclature}}) {
        Panel->setText("...");
        Panel->setAlignment(Qt::AlignCenter);
        Panel->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
        Panel->setMinimumSize(fontMetrics().averageCharWidth() * 48, fontMetrics().lineSpacing() * 3);
        Rows.push_back({Action, Panel});
    }
    Rows.push_back({acSettings, acExport, acClose});
    Lay(Rows);
    FormStore.Key = ""; // each period has a window of its own
    for (TAction* Action : {acSend, acCheckParcels, acCheckData, acShowErrors, acNomenclature}) {
        QPushButton& Button = *ButtonOf(*Action);
        Button.setMinimumSize(Button.fontMetrics().averageCharWidth() * 52,
                              Button.fontMetrics().lineSpacing() * 3);
    }
    QFont Large = panPeriod->font();
    Large.setBold(true);
    panPeriod->setFont(Large);
    acChangePeriod->setToolTip("Промяна на текущо-указания период за отчитане");
    SetPeriod(Period);
}

void TIALReportForm::SetPeriod(const TSespaPeriod& Period)
{
    FPeriod = Period;
    panPeriod->setText("ПЕРИОД " + DayText(Period.First) + " - " + DayText(Period.Last));
    RefreshSections({seSend, seParcels, sePartners, seErrors, seNomenclature});
}

void TIALReportForm::RefreshSections(std::initializer_list<ESection> Sections)
{
    TProgressMessage Progress("Проверка на данни за отчет към СЕСПА ...");
    const QMap<ESection, QString> Details{{seSend, "Проверка на брой транзакции за отчитане ..."},
                                          {seParcels, "Проверка на данни за партиди ..."},
                                          {sePartners, "Проверка на данни - клиенти / доставчици ..."}};
    for (const ESection Section : Sections) {
        Progress.SetDetail(Details.value(Section));
        RefreshSection(Section);
    }
}

void TIALReportForm::RefreshSection(ESection Section)
{
    switch (Section) {
    case seSend: {
        const int Zero = int(CollectSespaZeroDates(FPeriod).NotRegistered.size());
        ShowCountState(
            *panSendReportDescription, "Бр. транзакции за отчитане: ", CountSespaTransactions(FPeriod),
            Zero == 0 ? QString() : Format(" (+ %d %s)", {Zero, Zero == 1 ? "нулев ден" : "нулеви дни"}));
        break;
    }
    case seParcels:
        ShowCountState(*panParcelsDataCheck, "Без данни: ", CountLotsWithoutBatch(FPeriod));
        break;
    case sePartners:
        ShowCountState(*panDataCheck, "Брой за корекция: ", CountSespaDataIssues(FPeriod));
        break;
    case seErrors:
        ShowCountState(*panErrorTransactionsReport,
                       "Бр. проблемни транзакции: ", CountSespaErrorTransactions(FPeriod));
        break;
    case seNomenclature:
        ShowNomenclatureState();
    }
}

void TIALReportForm::ShowNomenclatureState()
{
    const TSespaLinksStatus Status = GetSespaLinksStatus(spActive);
    const double Percent = Status.Total() == 0 ? 100 : 100.0 * Status.Linked / Status.Total();
    ShowState(*panIALNomenclature,
              Format("Брой свързани стоки : %d от %d%s", {Status.Linked, Status.Total(), Status.Percent()}),
              Percent >= 100  ? AllWell
              : Percent >= 50 ? HalfWell
                              : NotWell);
}

void TIALReportForm::DoAfterShow()
{
    TTVNForm::DoAfterShow();
    if (!std::exchange(FIsOffered, true))
        CallSoon(this, [this] { OfferUpdate(); });
}

void TIALReportForm::OfferUpdate()
{
    if (!PLSUpdateRequested && SespaPLSUpdateDue())
        PLSUpdateRequested = Confirm("Актуализацията на номенклатура ПЛС на СЕСПА е твърде стара.\r\n"
                                     "Желаете ли да актуализирате данните сега?");
    if (PLSUpdateRequested)
        acNomenclature->Execute();
}

void TIALReportForm::acChangePeriodExecute()
{
    TSespaReportPeriod Entered;
    Entered.Set(FPeriod);
    if (Entered.Execute(this))
        SetPeriod(Entered.Period());
}

// Lets the user mend what the agency would refuse. Batches are not asked for in a long period: the first
// report covers half a year, and old lots may never have had one.
bool TIALReportForm::MaySend()
{
    if (!SespaCredentialsComplete())
        throw EError("Не са въведени данни за клиентски ИН/парола за уеб-услугите!");
    int Open = RunSespaDataCheck(FPeriod);
    if (Open == 0 && qAbs(FPeriod.First.daysTo(FPeriod.Last)) <= 60)
        Open = CheckSespaParcelData(FPeriod);
    if (Open > 0)
        TellOfOpenPositions(Open);
    return Open == 0;
}

void TIALReportForm::acSendExecute()
{
    if (!MaySend())
        return RefreshSections({seParcels, sePartners}); // some may have been mended
    const TSespaSending Sending = SendSespaPeriodTransactions(FPeriod);
    if (!Sending.Failure.isEmpty())
        ShowError(Sending.Failure);
    if (ReportZeroDays() && Sending.Problems > 0)
        ShowWarning(Format("Установени са %d бр. транзакции с проблеми при отчитането.\r\nМожете да получите "
                           "детайлна информация от секция \"Проблемни транзакции\".",
                           {Sending.Problems}));
    RefreshSections({seSend, seParcels, sePartners, seErrors});
}

bool TIALReportForm::ReportZeroDays()
{
    constexpr int Shown = 52;
    QStringList Days;
    {
        const TProgressMessage Progress("Проверка на данни за нулеви дни ...");
        Days = CollectSespaZeroDates(FPeriod).NotRegistered;
    }
    if (Days.isEmpty())
        return true;
    if (!Confirm(Format(
            "Открити са следните %d дати без данни за движение на лекарствени продукти от ПЛС, за които "
            "няма регистрация в СЕСПА като нулеви дни:\r\n%s%s\r\nЖелаете ли да ги регистрирате в СЕСПА "
            "като такива?",
            {int(Days.size()), Days.mid(0, Shown).join(", "), Days.size() > Shown ? " и др." : ""})))
        return false;
    try {
        const TProgressMessage Progress("Регистриране на данни за нулеви дни в СЕСПА ...");
        ReportSespaZeroDates(FPeriod);
    } catch (const EError& Failure) {
        ShowError("Грешка при регистрирането на данни за нулеви дни: \r\n" + Failure.Message());
    }
    return true;
}

void TIALReportForm::acCheckParcelsExecute()
{
    if (const int Open = CheckSespaParcelData(FPeriod))
        TellOfOpenPositions(Open);
    else
        ShowInfo("Не са открити данни за липсващи партидни номера!");
    RefreshSections({seParcels});
}

void TIALReportForm::acCheckDataExecute()
{
    if (const int Open = RunSespaDataCheck(FPeriod))
        TellOfOpenPositions(Open);
    else
        ShowInfo("Не са открити транзакции с липсващи или некоректни данни за контрагенти!");
    RefreshSections({sePartners});
}

void TIALReportForm::acShowErrorsExecute()
{
    if (CountSespaErrorTransactions(FPeriod) == 0)
        ShowInfo("Не са открити проблемни транзакции за отчетния период!");
    else
        ShowSespaErrorTransactions(FPeriod);
    RefreshSections({seErrors});
}

void TIALReportForm::acNomenclatureExecute()
{
    const QString Name = "IALArticlesNomForm"; // the name under which the menu opens it
    auto* List = dynamic_cast<TIALArticlesNomForm*>(MainWindow->FindMDIChildByName(Name));
    const bool IsOpen = List;
    if (!IsOpen) {
        List = new TIALArticlesNomForm;
        List->setObjectName(Name);
    }
    // Counts anew when the list has gone for good, and its queries with it.
    disconnect(List, &QObject::destroyed, this, nullptr);
    connect(
        List, &QObject::destroyed, this, [this] { RefreshSections({seNomenclature}); }, Qt::QueuedConnection);
    if (!IsOpen)
        return MainWindow->ShowMDIChild(List);
    MainWindow->ShowMDIChildByName(Name);
    if (PLSUpdateRequested)
        List->acUpdate->Execute();
}

void TIALReportForm::acExportExecute()
{
    const QString FileName =
        AskSaveFile("Експорт към СЕСПА",
                    Format("SESPA_EXPORT_%s_%s.csv", {DayText(FPeriod.First), DayText(FPeriod.Last)}),
                    {"Експорт към СЕСПА (*.csv)"});
    if (FileName.isEmpty())
        return;
    ExportSespaReportFile(FPeriod, FileName);
    ShowInfo("Експортът на данни приключи успешно!");
}

// Several reports may be open, each with a period of its own.
void ShowIALReportForm(const TSespaPeriod& Period)
{
    auto* Form = new TIALReportForm(Period);
    Form->setObjectName("IALReportForm" + Period.First.toString("yyyyMMdd") +
                        Period.Last.toString("yyyyMMdd"));
    MainWindow->ShowMDIChild(Form);
}
