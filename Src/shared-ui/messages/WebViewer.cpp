#include "Src/shared-ui/messages/WebViewer.h"

#include "Platform/system/Process.h"
#include "Src/core/files/Archives.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>
#include <QTimer>

namespace {

const TEnvVar<QString> WebViewerArchivePassword{"WebViewerArchivePassword", "QWENT804mk217#"};
const QString ViewerName = "WebViewer", ViewerFolder = "/apps/WebViewer";

struct TTool {
    QString Package, Folder, ProgramFolder, Program, Password;
    QString Name, DownloadFailure;

    bool IsInstalled() const { return !QStandardPaths::findExecutable(Program, {ProgramFolder}).isEmpty(); }

    bool Ensure() const
    {
        if (IsInstalled())
            return true;
        QDir().mkpath(Folder);
        if (!DownloadFromUpdateServer("/x/updates/LumethTools/" + QFileInfo(Package).fileName(), Package,
                                      "Сваляне на " + Name + "...")) {
            ShowCustomMessage(DownloadFailure);
            return false;
        }
        {
            const TProgressMessage Progress("Инсталиране на " + Name + "...");
            if (ExtractArchive(Package, Folder, Password) && IsInstalled())
                return true;
        }
        ShowCustomMessage("Грешка при инсталирането на " + Name + '!');
        return false;
    }
};

// The viewer reads its files as it starts. They may hold the user's key for a service, so none stays.
class TPassingFile : public QObject {
public:
    explicit TPassingFile(const QString& Name) : QObject(qApp), FName(Name)
    {
        QTimer::singleShot(std::chrono::seconds(30), this, &QObject::deleteLater);
    }
    ~TPassingFile() override { QFile::remove(FName); }

private:
    const QString FName;
};

} // namespace

TWebViewer::TWebViewer() : TWebViewer(TAppOptions::ProgramFolder() + "/LumethTools") {}

bool TWebViewer::EnsureReady() const
{
    const QString Own = FTools + ViewerFolder;
    const TTool Java{FTools + "/jre.zip",
                     FTools + "/jre",
                     FTools + "/jre/bin",
                     "java",
                     {},
                     "Java-среда (JRE)",
                     "Грешка при сваляне на Java-среда (JRE)!"};
    const TTool Viewer{Own + '/' + ViewerName + ".zip",
                       Own,
                       Own,
                       ViewerName,
                       WebViewerArchivePassword(),
                       "модул за визуализация на уеб-съдържание",
                       "Грешка при свалянето на модула за визуализация на уеб-съдържание!"};
    return Java.Ensure() && Viewer.Ensure();
}

QString TWebViewer::NewWorkFile(const QString& Extension, const QString& Content) const
{
    const QString Folder = FTools + ViewerFolder + "/logs/";
    QDir().mkpath(Folder);
    QFile File(Folder + QDateTime::currentDateTime().toString("ddMMyyyyHHmmss") + Extension);
    return File.open(QFile::WriteOnly) && File.write(Content.toUtf8()) >= 0 && File.flush() ? File.fileName()
                                                                                            : QString();
}

bool TWebViewer::ShowWebContent(const QString& Address, const QString& Encoding)
{
    ResultURL.clear();
    if (!EnsureReady())
        return false;
    QString Lines = "[Main]\r\n";
    const std::pair<QString, QString> Keys[] = {
        {"contentLocation", Address},  {"contentEncoding", Encoding},
        {"windowTitle", Title},        {"bottomPanelVisible", HasBottomPanel ? "1" : "0"},
        {"useUtilityWindowMode", "0"}, {"maximizeWindow", "1"}};
    for (const auto& [Key, Value] : Keys)
        if (!Value.isEmpty())
            Lines += Key + '=' + QString(Value).remove('\r').replace('\n', ' ') + "\r\n";
    const QString Descriptor = NewWorkFile(".txt", Lines);
    if (Descriptor.isEmpty()) {
        ShowCustomMessage("Грешка при създаване на описателен файл!");
        return false;
    }

    TProcess Viewer;
    if (!Viewer.Start(QStandardPaths::findExecutable(ViewerName, {FTools + ViewerFolder}), {Descriptor})) {
        QFile::remove(Descriptor);
        ShowCustomMessage(Viewer.ErrorText());
        return false;
    }
    if (!Wait) {
        new TPassingFile(Descriptor);
        return false;
    }
    {
        TProgressMessage Progress("Визуализиране на уеб-съдържание...");
        while (!Viewer.Wait(100))
            QCoreApplication::processEvents();
    }
    QFile::remove(Descriptor);
    return TakeAnswer(Descriptor.chopped(4) + ".ans");
}

bool TWebViewer::TakeAnswer(const QString& FileName)
{
    QFile File(FileName);
    if (!File.open(QFile::ReadOnly))
        return false;
    QHash<QString, QString> Answer;
    for (const QString& Line : QString::fromUtf8(File.readAll()).split('\n'))
        Answer[Line.section('=', 0, 0).trimmed()] = Line.section('=', 1).trimmed();
    File.remove();
    ResultURL = Answer["webViewResultURL"];
    return Answer["responseCode"] == "1";
}

bool TWebViewer::ShowHTMLContent(const QString& HTML)
{
    const QString Page = NewWorkFile(".html", HTML);
    if (Page.isEmpty()) {
        ShowCustomMessage("Грешка при създаването на файл с HTML-съдържание!");
        return false;
    }
    const bool Finished =
        ShowWebContent("file://" + QDir::toNativeSeparators(Page).replace('\\', "\\\\"), "UTF-8");
    if (Wait)
        QFile::remove(Page);
    else
        new TPassingFile(Page);
    return Finished;
}
