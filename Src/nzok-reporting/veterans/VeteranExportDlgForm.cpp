#include "Src/nzok-reporting/veterans/VeteranExportDlgForm.h"

#include "Library/dialogs/BrowseDialogs.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/veterans/VeteranWorkbook.h"
#include "Src/reports/NamedReports.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QDir>
#include <QGuiApplication>
#include <QMouseEvent>

TVeteranExportDlgForm::TVeteranExportDlgForm(EVeterans Whose, QWidget* Owner)
    : TTVNForm(Whose == vtVeterans ? "Отчет - Ветерани" : "Отчет - Военноинвалиди и военнопострадали", Owner),
      FWhose(Whose)
{
    setObjectName("VeteranExportDlgForm");
    for (QDateTimeEdit* Edit : {dtpFromDate, dtpToDate}) {
        Edit->setDisplayFormat("dd.MM.yyyy");
        Edit->setCalendarPopup(true);
        connect(Edit, &QDateTimeEdit::dateChanged, this, [this] { RefreshDocuments(); });
    }
    for (QLabel* Number : {lblInvoiceNo, lblCorInvoiceNo})
        Number->installEventFilter(this);
    acInvoice->setToolTip("Преиздаване с Ctrl прави редовете на фактурата наново от сегашните продажби");
    acBrowsePath->setToolTip("Избери папка за таблицата");
    acExportSettings->setToolTip("Опции за експортен файл");
    acInvoice->OnUpdate = [this] { // bold while a click would make the lines anew
        QFont Font = font();
        Font.setBold(FInvoice->IsStored() && IsCtrlHeld());
        ButtonOf(*acInvoice)->setFont(Font);
    };
    EnableWhen({acExportSettings}, [this] { return FWhose == vtVeterans; });
    EnableWhen({acCorInvoice}, [this] { return FInvoice->IsStored(); });

    FOptions = Group("Опции за експортен файл", {{cbAddSummaryLine}});
    Lay({
        {"От дата:", dtpFromDate, "До дата:", dtpToDate, Toolbar({acPreviousPeriod, acNextPeriod})},
        {Group("Фактура", {{lblInvoiceNo, acInvoice}})},
        {Group("Кредитно известие", {{lblCorInvoiceNo, acCorInvoice}})},
        {acSpecification, acCorSpecification},
        {"Път за запис:", edExportPath, Toolbar({acBrowsePath, acExportSettings})},
        {FOptions},
        {acConfirm, acCancel},
    });
    FOptions->hide();

    FormStore.StoredProps = sfpLeft | sfpTop;
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        edExportPath->setText(R.Read("LastFolder", QDir::toNativeSeparators(QDir::homePath())));
        cbAddSummaryLine->setChecked(R.Read("AddSumaryLineAfterEachRecipe", false));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("LastFolder", edExportPath->text());
        R.Write("AddSumaryLineAfterEachRecipe", cbAddSummaryLine->isChecked());
    };
    SetMonth(N18Date());
}

void TVeteranExportDlgForm::SetMonth(QDate Day)
{
    const QDate First(Day.year(), Day.month(), 1);
    for (const auto& [Edit, Date] :
         {std::pair(dtpFromDate, First), {dtpToDate, First.addMonths(1).addDays(-1)}}) {
        const QSignalBlocker Silent(Edit);
        Edit->setDate(Date);
    }
    RefreshDocuments();
}

void TVeteranExportDlgForm::RefreshDocuments()
{
    FInvoice = std::make_unique<TVeteranReportDocument>();
    FNote = std::make_unique<TVeteranReportDocument>();
    if (FInvoice->LoadInvoice(FWhose, First(), Last()))
        FNote->LoadNoteTo(*FInvoice);
    ShowDocument(*FInvoice, *lblInvoiceNo, *acInvoice, PeekInvoiceNo());
    ShowDocument(*FNote, *lblCorInvoiceNo, *acCorInvoice, 0);
    RenewActions();
}

void TVeteranExportDlgForm::ShowDocument(const TVeteranReportDocument& Document, QLabel& Number,
                                         TAction& Issue, qint64 Preview)
{
    const qint64 No = Document.IsStored() ? Document.AccDoc.InvoiceNo() : Preview;
    Number.setText(QString("%1").arg(No, 10, 10, QChar('0')));
    Number.setEnabled(Document.IsStored());
    const QString Caption = Document.IsStored() ? "Пре&издаване" : "&Издаване";
    // Two buttons can't share a letter.
    Issue.setText(&Issue == acInvoice ? Caption : QString(Caption).remove('&'));
}

bool TVeteranExportDlgForm::AskInvoiceDate(QDate& Date)
{
    Date = N18Date();
    return BeginInvoiceNumbering() && SelectDate("Изберете дата ...", "Дата на издаване :", Date);
}

void TVeteranExportDlgForm::acInvoiceExecute()
{
    if (!FInvoice->IsStored()) {
        QDate Date;
        if (Last() >= N18Date() &&
            !Confirm(
                "Избраният период все още не е приключил. Следващите продажби няма да са във фактурата.\r\n"
                "Желаете ли да я издадете сега?"))
            return;
        if (!AskInvoiceDate(Date))
            return;
        TVeteranReportDocument().IssueInvoice(FWhose, First(), Last(), Date);
        RefreshDocuments();
    } else if (QGuiApplication::keyboardModifiers() == Qt::ControlModifier)
        RebuildInvoice();
    Print(*FInvoice);
}

void TVeteranExportDlgForm::RebuildInvoice()
{
    if (!Confirm("Сумите на издадената фактура ще се пресметнат наново от сегашните продажби.\r\n\r\nДа се "
                 "продължи ли?"))
        return;
    FInvoice->RebuildInvoice();
    RefreshDocuments();
}

void TVeteranExportDlgForm::acCorInvoiceExecute()
{
    if (!FNote->IsStored()) {
        QDate Date;
        if (!AskInvoiceDate(Date))
            return;
        TVeteranReportDocument Note;
        Note.AccDoc.SetInvoiceDate(Date);
        Note.AccDoc.SetInvoiceNo(PeekInvoiceNo());
        if (!Note.AccDoc.Correct(FInvoice->AccDoc))
            return;
        Note.IssueNote(*FInvoice);
        RefreshDocuments();
    }
    Print(*FNote);
}

void TVeteranExportDlgForm::Print(TVeteranReportDocument& Document)
{
    PrintNamedDocument("Фактура - ветерани", Document);
}

// A double click on the number with Ctrl, Alt and Shift held down deletes the document. A form sees the
// events of every window, and the mouse reaches the window before the label.
bool TVeteranExportDlgForm::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() == QEvent::MouseButtonDblClick && // before that, the labels may not be there yet
        (Target == lblInvoiceNo || Target == lblCorInvoiceNo) &&
        static_cast<QMouseEvent*>(Event)->modifiers() ==
            (Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier)) {
        Guarded([&] { Delete(Target == lblInvoiceNo ? *FInvoice : *FNote); });
        return true;
    }
    return TTVNForm::eventFilter(Target, Event);
}

void TVeteranExportDlgForm::Delete(TVeteranReportDocument& Document)
{
    if (!Document.IsStored() || !ConfirmWithCare("Сигурни ли сте, че желаете да изтриете документа?"))
        return;
    Document.Delete();
    RefreshDocuments();
    ShowInfo("Документът е изтрит!");
}

void TVeteranExportDlgForm::PrintSpecification(bool IsCorrection)
{
    CompleteVeteranPrescriptionLines(First(), Last());
    TVeteranReportDocument Period;
    Period.SetStartDate(First());
    Period.SetEndDate(Last());
    Period.AccDoc.SetDocType(FWhose);
    PrintNamedDocument(VeteranSpecificationTitle(FWhose, IsCorrection, First()), Period);
}

void TVeteranExportDlgForm::acBrowsePathExecute()
{
    TDVBrowseFolderDialog Dialog;
    Dialog.Folder = edExportPath->text();
    if (!Dialog.Execute())
        return;
    edExportPath->setText(Dialog.Folder);
}

void TVeteranExportDlgForm::acConfirmExecute()
{
    if (edExportPath->text().isEmpty() || !QDir(edExportPath->text()).exists()) {
        edExportPath->setFocus();
        throw EError("Избраният път не съществува!");
    }
    if (First() > Last())
        throw EError("Крайната дата е по-ранна от началната!");
    CompleteVeteranPrescriptionLines(First(), Last());
    const QString File =
        ExportVeteranReport(edExportPath->text(), FWhose, First(), Last(),
                            {.AddsSumLines = cbAddSummaryLine->isChecked(),
                             .IsFormatted = !AppOptions->DoNotCheckForExcelInstallVetExport()});
    ShowInfo("Файлът " + File + " \r\nбеше генериран успешно!");
    CloseWith(mrOk);
}

static void RequireGroup(int Category, const char* Name)
{
    if (!QueryHasRows("SELECT 1 FROM VETERAN_GROUP WHERE NHIF_CATEGORY = :CATEGORY",
                      {{"CATEGORY", Category}}))
        throw EError(
            QString("В номенклатурата на групите ветерани не е открита група с указана категория %1, "
                    "съответстваща на група %2!")
                .arg(Category)
                .arg(Name));
}

void ReportVeterans()
{
    RequireGroup(1, "Ветерани");
    TVeteranExportDlgForm(vtVeterans).ShowModal();
}

void ReportWarSuffered()
{
    RequireGroup(2, "Военноинвалиди");
    RequireGroup(3, "Военнопострадали");
    TVeteranExportDlgForm(vtInvalidsAndSufferers).ShowModal();
}
