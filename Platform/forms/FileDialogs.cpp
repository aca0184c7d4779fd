#include "Platform/forms/FileDialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QLineEdit>
#include <QMessageBox>
#include <QRegularExpression>
#include <QStandardPaths>

std::function<QStringList(const QString& Title, const QString& Start)> AnswerFileDialog;

namespace {

// A name with one of the endings that the filters allow. "Sales 26.12" and "Report (2026 г.)" have none, for
// all their dots.
QString Completed(const QString& Name, const QStringList& Filters, const QString& Chosen)
{
    static const QRegularExpression Allowed("\\*(\\.[\\w$]+)"), AnyFile("\\*(\\.\\*)?[ )]"),
        Foreign("\\.[A-Za-z]\\w{0,4}$");
    const QString First = Allowed.match(Chosen.isEmpty() ? Filters.value(0) : Chosen).captured(1);
    auto Endings = Allowed.globalMatch(Filters.join(' '));
    while (Endings.hasNext())
        if (Name.endsWith(Endings.next().captured(1), Qt::CaseInsensitive))
            return Name;
    if (First.isEmpty())
        return Name;
    return Name.contains(Foreign) && Filters.join(' ').contains(AnyFile) ? Name : Name + First;
}

class TFileDialog : public QFileDialog {
public:
    using QFileDialog::QFileDialog;

protected:
    void accept() override // completes the name before the dialog asks about a file that is there
    {
        const QString Name = selectedFiles().value(0);
        if (acceptMode() == AcceptSave && !Name.isEmpty() && !QFileInfo(Name).isDir()) {
            const QString Whole = Completed(Name, nameFilters(), selectedNameFilter());
            selectFile(Whole);
            // That goes to the file's folder, but leaves the field alone while the user is in it.
            if (auto* Field = findChild<QLineEdit*>("fileNameEdit"))
                Field->setText(directory().relativeFilePath(Whole));
        }
        QFileDialog::accept();
    }
};

QStringList Ask(QFileDialog::FileMode Mode, QFileDialog::AcceptMode Accept, const QString& Title,
                const QString& Start, const QStringList& Filters)
{
    if (AnswerFileDialog)
        return AnswerFileDialog(Title, Start);
    TFileDialog Dialog(QApplication::activeWindow(), Title);
    Dialog.setFileMode(Mode);
    Dialog.setAcceptMode(Accept);
    Dialog.setOption(QFileDialog::ShowDirsOnly, Mode == QFileDialog::Directory);
    if (!Filters.isEmpty())
        Dialog.setNameFilters(Filters);
    // Where nobody names a folder, it is the one that the user has chosen last.
    static QDir LastFolder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    if (!LastFolder.exists()) // a stick that was pulled out
        LastFolder = QDir::home();
    const QFileInfo At(LastFolder.filePath(Start));
    if (At.isDir()) {
        Dialog.setDirectory(At.filePath());
    } else {
        Dialog.setDirectory(At.absolutePath());
        Dialog.selectFile(At.fileName());
    }
    if (Dialog.exec() != QDialog::Accepted)
        return {};
    if (QDir::isRelativePath(Start))
        LastFolder = Dialog.directory();
    return Dialog.selectedFiles();
}

} // namespace

QString AskOpenFile(const QString& Title, const QString& Start, const QStringList& Filters)
{
    return Ask(QFileDialog::ExistingFile, QFileDialog::AcceptOpen, Title, Start, Filters).value(0);
}

QStringList AskOpenFiles(const QString& Title, const QString& Start, const QStringList& Filters)
{
    return Ask(QFileDialog::ExistingFiles, QFileDialog::AcceptOpen, Title, Start, Filters);
}

QString AskSaveFile(const QString& Title, const QString& Start, const QStringList& Filters)
{
    if (const QFileInfo Proposed(Start); Proposed.isAbsolute()) // else the dialog opens in the folder above
        QDir().mkpath(Proposed.path());
    const QString Chosen = Ask(QFileDialog::AnyFile, QFileDialog::AcceptSave, Title, Start, Filters).value(0);
    const QString Path = Chosen.isEmpty() ? Chosen : Completed(Chosen, Filters, {});
    // The dialog of some systems leaves the name as it was typed.
    const bool IsOther = Path != Chosen && QFile::exists(Path) && !AnswerFileDialog;
    if (IsOther &&
        QMessageBox::question(QApplication::activeWindow(), Title,
                              QString("Файлът „%1“ вече съществува. Да бъде ли заместен?").arg(Path),
                              QMessageBox::Yes | QMessageBox::No, QMessageBox::No) != QMessageBox::Yes)
        return {};
    return Path;
}

QString AskFolder(const QString& Title, const QString& Start)
{
    return Ask(QFileDialog::Directory, QFileDialog::AcceptOpen, Title, Start, {}).value(0);
}
