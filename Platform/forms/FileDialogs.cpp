#include "Platform/forms/FileDialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QRegularExpression>

std::function<QStringList(const QString& Title, const QString& Start)> AnswerFileDialog;

namespace {

class TFileDialog : public QFileDialog {
public:
    using QFileDialog::QFileDialog;

protected:
    // "Sales 26.12" and "Report (2026 г.)" have no ending yet, for all their dots.
    void accept() override
    {
        static const QRegularExpression Ending("\\.[A-Za-z]\\w{0,4}$");
        const QString Name = selectedFiles().value(0);
        if (acceptMode() == AcceptSave && !defaultSuffix().isEmpty() && !QFileInfo(Name).isDir() &&
            !Name.contains(Ending))
            selectFile(Name + '.' + defaultSuffix());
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
    if (!Filters.isEmpty()) {
        static const QRegularExpression FirstEnding("\\*\\.(\\w+)");
        Dialog.setNameFilters(Filters);
        const auto FollowFilter = [&Dialog](const QString& Filter) {
            Dialog.setDefaultSuffix(FirstEnding.match(Filter).captured(1));
        };
        FollowFilter(Filters.first());
        QObject::connect(&Dialog, &QFileDialog::filterSelected, FollowFilter);
    }
    const QFileInfo At(Start);
    if (At.isDir()) {
        Dialog.setDirectory(Start);
    } else if (!Start.isEmpty()) {
        Dialog.setDirectory(At.absolutePath());
        Dialog.selectFile(At.fileName());
    }
    return Dialog.exec() == QDialog::Accepted ? Dialog.selectedFiles() : QStringList();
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
    return Ask(QFileDialog::AnyFile, QFileDialog::AcceptSave, Title, Start, Filters).value(0);
}

QString AskFolder(const QString& Title, const QString& Start)
{
    return Ask(QFileDialog::Directory, QFileDialog::AcceptOpen, Title, Start, {}).value(0);
}
