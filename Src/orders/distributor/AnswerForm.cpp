#include "Src/orders/distributor/AnswerForm.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/settings/Settings.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <QFontDialog>
#include <QGuiApplication>
#include <QLabel>
#include <QPrinter>
#include <QScreen>

namespace {

const QString FontKey = "ProformInvoicePreviewFont";

QLabel* Paragraph(const QString& Text)
{
    auto* Label = new QLabel(Text);
    Label->setWordWrap(true);
    return Label;
}

class TRabatCheckResultsDialog : public TTVNForm {
    ACTION(acClose, "&Затвори", "Esc");

public:
    TRabatCheckResultsDialog(QDate From, QDate To, Currency Own, Currency Group) : TTVNForm("Натрупан рабат")
    {
        setObjectName("RabatCheckResultsDialog");
        const auto Line = [](const QString& Text, const QString& Style) {
            auto* Label = new QLabel(Text);
            Label->setAlignment(Qt::AlignCenter);
            Label->setStyleSheet("font-weight: bold;" + Style);
            return Label;
        };
        const auto Money = [](Currency Value) { return Format("%m", {Value}); };
        const QString Dates =
            QString("от %1 до %2").arg(From.toString("dd.MM.yyyy"), To.toString("dd.MM.yyyy"));
        Lay({{Line("Стойност на натрупания рабат за периода", "color: navy;")},
             {Line(Dates, "font-size: 12pt;")},
             {"за аптеката:", Line(Money(Own), "font-size: 14pt; color: palette(highlight);")},
             {"за групата аптеки:", Line(Money(Group), "font-size: 14pt; color: palette(highlight);")},
             {Line("(предоставя се при липса на просрочено задължение)", "color: navy;")},
             {acClose}});
        FormStore.RestorePlacement();
    }

private:
    void acCloseExecute() { CloseWith(mrCancel); }
};

} // namespace

TOrderAnswerForm::TOrderAnswerForm(const TKind& Kind, const QStringList& Lines)
    : TTVNForm(Kind.Caption), FKind(Kind)
{
    setObjectName(Kind.Name);
    memText->setReadOnly(true);
    memText->setLineWrapMode(QPlainTextEdit::NoWrap);
    memText->setPlainText(Lines.join('\n'));
    memText->setFont(QFont("Courier New", 8));
    acPrint->setToolTip("Печат на текущият принтер");
    acFont->setVisible(Kind.IsWide);
    TLayoutRows Rows = {{Paragraph(Kind.Intro)}};
    if (!Kind.Headline.isEmpty())
        Rows.push_back({Paragraph(Kind.Headline)});
    Rows.push_back({memText});
    Rows.push_back({acPrint, acFont, acOk});
    Lay(Rows);
    resize(Kind.IsWide ? QGuiApplication::primaryScreen()->availableSize() - QSize(0, 50) : QSize(632, 390));
    FormStore.StoredProps = sfpLeft | sfpTop;
    if (Kind.IsWide) {
        FormStore.OnRestoreSettings = [this](TSettings& R) {
            QFont Font(R.Read(FontKey + "Name", QString("Courier New")), R.Read(FontKey + "Size", 8));
            Font.setBold(R.Read(FontKey + "StyleBold", false));
            Font.setItalic(R.Read(FontKey + "StyleItalic", false));
            memText->setFont(Font);
        };
        FormStore.OnStoreSettings = [this](TSettings& R) {
            const QFont Font = memText->font();
            R.Write(FontKey + "Name", Font.family());
            R.Write(FontKey + "Size", Font.pointSize());
            R.Write(FontKey + "StyleBold", Font.bold());
            R.Write(FontKey + "StyleItalic", Font.italic());
        };
    }
    FormStore.RestorePlacement();
}

void PrintOrderText(const QPlainTextEdit& Text, const QString& Title, bool IsWide)
{
    QPrinter Printer;
    if (Printer.printerName().isEmpty())
        throw EError("На този компютър няма инсталиран принтер.");
    Printer.setDocName(Title);
    Printer.setPageOrientation(IsWide ? QPageLayout::Landscape : QPageLayout::Portrait);
    Printer.setPageMargins({10, 25, 10, 25}, QPageLayout::Millimeter);
    Text.print(&Printer);
}

bool TOrderAnswerForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key) || !memText->hasFocus())
        return TTVNForm::KeyPreview(Key);
    acOk->Execute();
    return true;
}

void TOrderAnswerForm::acPrintExecute()
{
    PrintOrderText(*memText, FKind.PrintTitle, FKind.IsWide);
}

void TOrderAnswerForm::acFontExecute()
{
    memText->setFont(QFontDialog::getFont(nullptr, memText->font(), this));
}

void ShowOrderRefusals(const QStringList& Refusals)
{
    TOrderAnswerForm(
        {.Name = "OrderAutomaticRefusesDialogForm",
         .Caption = "Откази",
         .Intro =
             "Заявката е изпратена успешно и вече се обработва от манипулантите на КВАРНЕЛ Фарма ЕООД. Ще "
             "получите файл за автоматично завеждане, когато манипулантите приключат с обработката. "
             "Използвайте команда \"Проверка за изпълнени автоматични заявки.",
         .PrintTitle = "ОТКАЗИ",
         .Headline = "Поради изброените причини, следните стоки бяха отказани:"},
        Refusals)
        .ShowModal();
}

void ShowProforma(const QStringList& Proforma)
{
    TOrderAnswerForm(
        {.Name = "OrderAutomaticProformaDialogForm",
         .Caption = "Проформа фактура",
         .Intro =
             "Заявката беше приета и оценена от сървера на КВАРНЕЛ Фарма ЕООД съобразно индивидуалните Ви "
             "търговски условия (отстъпки). По-долу виждате ПРОФОРМА ФАКТУРА изпратена от КВАРНЕЛ Фарма ЕООД както и "
             "списък на отказаните стоки (ако има такива).",
         .PrintTitle = "ПРОФОРМА ФАКТУРА",
         .IsWide = true},
        Proforma)
        .ShowModal();
}

void ShowRabatCheckResults(QDate From, QDate To, Currency Own, Currency Group)
{
    TRabatCheckResultsDialog(From, To, Own, Group).ShowModal();
}
