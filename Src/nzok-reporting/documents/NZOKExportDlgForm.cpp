#include "Src/nzok-reporting/documents/NZOKExportDlgForm.h"

#include "Library/dialogs/BrowseDialogs.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/Focus.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/nzok-reporting/documents/SentReports.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QGuiApplication>
#include <QRegularExpressionValidator>

TNZOKExportDlgForm::TNZOKExportDlgForm(QWidget* Owner) : TTVNForm("Запис на отчета за НЗОК", Owner)
{
    setObjectName("NZOKExportDlgForm");
    DemandFundOffice();
    for (QDateTimeEdit* Edit : {dtpFromDate, dtpToDate, dtpInvoiceDate})
        Edit->setDisplayFormat("dd.MM.yyyy");
    for (QDateTimeEdit* Edit : {dtpFromDate, dtpToDate}) {
        Edit->setEnabled(false);
        connect(Edit, &QDateTimeEdit::dateChanged, this, [this, Edit] {
            if (Edit->isEnabled())
                Guarded([this] { LoadDocument(); });
        });
    }
    dtpInvoiceDate->setCalendarPopup(true);
    edInvoiceNo->setValidator(new QRegularExpressionValidator(QRegularExpression("\\d{0,10}"), this));
    const QString Document = ReportsWithInvoices() ? "фактура:" : "фин.отчет:";
    Lay({
        {"От дата:", dtpFromDate, "До дата:", dtpToDate, Toolbar({acPreviousPeriod, acNextPeriod})},
        {"Номер на " + Document, edInvoiceNo, "Дата на " + Document, dtpInvoiceDate},
        {acInvoice},
        {"Път за запис:", edExportPath, Toolbar({acBrowsePath})},
        {acSendToNzok, acCheckNzokFileStatus},
        {acOk, acCancel},
    });
    for (TAction* Action : {acSendToNzok, acCheckNzokFileStatus})
        Action->setVisible(GeneralOptions->NhifServicesActive());

    FormStore.StoredProps = sfpLeft | sfpTop;
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        edExportPath->setText(R.Read("LastFolder", QDir::toNativeSeparators(QDir::homePath())));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("LastFolder", edExportPath->text()); };
    LoadRequestedPeriods();
    SetPeriod(N18Date());
}

// Whether the pharmacy issues its invoices elsewhere, and types their numbers here.
static bool IsNumberedElsewhere()
{
    return ReportsWithInvoices() && !GeneralOptions->ISSUE_INVOICES_FROM_PROGRAM();
}

void TNZOKExportDlgForm::SetPeriod(QDate Day)
{
    QDate Start, End;
    GetHalfMonthPeriod(Day, Start, End);
    dtpFromDate->setDate(Start);
    dtpToDate->setDate(End);
    LoadDocument();
}

void TNZOKExportDlgForm::LoadDocument()
{
    FDocument = FindFundInvoice(First(), Last());
    ShowDocument();
    if (!FKnowsUpdates && !NHIFPeriodStartsOn(First()))
        RenewRequestedPeriods(this, [this] { FKnowsUpdates = true; });
}

void TNZOKExportDlgForm::ShowDocument()
{
    const bool IsInvoice = ReportsWithInvoices();
    edInvoiceNo->setText(IsNumberedElsewhere() && !FDocument.IsStored()
                             ? QString()
                             : QString("%1").arg(FDocument.No, IsInvoice ? 10 : 0, 10, QChar('0')));
    edInvoiceNo->setEnabled(!IsInvoice || IsNumberedElsewhere());
    dtpInvoiceDate->setDate(FDocument.Date);
    dtpInvoiceDate->setEnabled(!IsInvoice || !FDocument.IsStored());
    acInvoice->setText(QString(FDocument.IsStored() ? "Пре&издаване" : "&Издаване") +
                       (IsInvoice ? " на фактура" : " на фин.отчет"));
}

void TNZOKExportDlgForm::acInvoiceExecute()
{
    const QString Name = ReportsWithInvoices() ? "фактура" : "финансов отчет";
    if (Last() > N18Date() &&
        !Confirm("Избраният период все още не е приключил.\r\nСигурни ли сте, че желаете да "
                 "издадете " +
                 Name + " за този период по НЗОК?"))
        return;
    const qint64 Shown = edInvoiceNo->text().toLongLong();
    TFundInvoice Issued = FDocument;
    Issued.No = Shown;
    Issued.Date = dtpInvoiceDate->date();
    if (!IssueFundInvoice(Issued, First(), Last()))
        return;
    FDocument = Issued;
    ShowDocument();
    if (Issued.No != Shown)
        ShowInfo(QString("Фактурата получи номер %1, защото предложеният вече е зает.")
                     .arg(Issued.No, 10, 10, QChar('0')));
    PrintFundInvoice(FDocument, First());
}

// Any key that is pressed with Ctrl, Alt and Shift held down leaves out the encrypter. The next other key
// brings it back.
bool TNZOKExportDlgForm::KeyPreview(QKeyEvent& Key)
{
    constexpr auto AllThree = Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier;
    if (Key.key() < Qt::Key_Shift || Key.key() > Qt::Key_Alt) // the three keys by themselves change nothing
        FIsEncrypted = (Key.modifiers() & AllThree) != AllThree;
    return false;
}

void TNZOKExportDlgForm::acEnablePeriodControlsExecute()
{
    FIsEncrypted = false; // this action's shortcut has the three keys, too
    dtpFromDate->setEnabled(true);
    dtpToDate->setEnabled(true);
}

void TNZOKExportDlgForm::acBrowsePathExecute()
{
    TDVBrowseFolderDialog Dialog;
    Dialog.Folder = edExportPath->text();
    if (Dialog.Execute())
        edExportPath->setText(Dialog.Folder);
}

// Refuses when the period's update is missing. With Ctrl held down the user may go on.
bool TNZOKExportDlgForm::MayReportWithoutUpdate()
{
    if (HalfMonthHasNoPendingUpdate(First())) {
        if (!FKnowsUpdates && !NHIFPeriodStartsOn(First()))
            ShowWarning("Грешка при свалянето на файл за проверка на задължителна актуализация!\r\n"
                        "Отчетният файл ще бъде генериран без да бъде направена проверка за приложена "
                        "задължителна актуализация.");
        return true;
    }
    const QString Missing =
        QString("Не е приложена задължителната актуализация на номенклатури по НЗОК за период %1 "
                "до %2.\r\n")
            .arg(First().toString("dd.MM.yyyy"), Last().toString("dd.MM.yyyy"));
    if (QGuiApplication::keyboardModifiers() & Qt::ControlModifier)
        return ConfirmWithCare(
            Missing + "Всички рецепти, с неактуални данни за продуктите ЩЕ БЪДАТ СТОРНИРАНИ от Вашия "
                      "РЗОК!\r\nСигурни ли сте, че желаете да продължите?");
    throw EError(Missing + "Не можете да генерирате файл преди актуализацията да бъде приложена!");
}

void TNZOKExportDlgForm::acOkExecute()
{
    if (IsBeforeCurrentHalfMonth(Last().addDays(1)) && !IsNZOKReportForPreviousPeriodAllowed())
        throw EError("Периодът е по-стар от последния приключил, а общите настройки не позволяват отчет за "
                     "такъв.");
    if (!MayReportWithoutUpdate())
        return;
    const qint64 No = edInvoiceNo->text().toLongLong();
    if (No < 1) {
        edInvoiceNo->setFocus();
        throw EError("Не е въведен номер на фактура!");
    }
    const bool IsIssued =
        FDocument.IsStored() && FDocument.No == No && FDocument.Date == dtpInvoiceDate->date();
    if (!IsIssued && !IsNumberedElsewhere()) {
        TrySetFocus(ButtonOf(*acInvoice));
        throw EError("Издайте първо документа за периода с този номер и дата: отчетът ги съдържа.");
    }
    if (edExportPath->text().isEmpty() || !QDir(edExportPath->text()).exists()) {
        edExportPath->setFocus();
        throw EError("Избраният път не съществува!");
    }
    const auto Export = [&, Folder = edExportPath->text(), Number = QString::number(No),
                         Date = dtpInvoiceDate->date()] {
        return First() >= CutoverDate20090601
                   ? ExportNZOKReportXML(Folder, Number, Date, First(), Last())
                   : ExportNZOKReportText(Folder, Number, Date, First(), Last(), FIsEncrypted);
    };
    if (!Export())
        return;
    AskWhetherReportIsHandedIn(First());
    CloseWith(mrOk);
}

void TNZOKExportDlgForm::acSendToNzokExecute()
{
    const QString FileName =
        AskOpenFile("Изберете отчетен файл", edExportPath->text(), {"XML отчетен файл (*.xml)"});
    if (FileName.isEmpty())
        return;
    const QDate Start = PeriodOfReportFile(FileName);
    if (Start.isValid())
        SetPeriod(Start);
    if (!Start.isValid() || !FDocument.IsStored())
        throw EError("Няма издаден финансов отчет за периода, посочен в избрания файл!");
    SendReportFile(FDocument.ID, FileName);
}

void TNZOKExportDlgForm::acCheckNzokFileStatusExecute()
{
    if (!FDocument.IsStored())
        throw EError("Няма издаден финансов отчет за избрания период!");
    ShowSentReport(FDocument.ID);
}

void ReportOnPaper()
{
    TNZOKExportDlgForm().ShowModal();
}
