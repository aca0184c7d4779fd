// What the help menu and its neighbours open.

#include "Library/exchange/XMLText.h"
#include "Platform/http/HttpClient.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/Session.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/maker/help/News.h"
#include "Src/maker/help/WhatsNewForm.h"
#include "Src/maker/help/WhatsNewWebForm.h"
#include "Src/maker/Maker.h"
#include "Src/maker/versions/Release.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QDesktopServices>
#include <QFile>
#include <QUrl>

namespace {

QString WebPage(const QString& Page)
{
    return EnsureTrailingSlash(GetWhatsNewBaseURL.OrDefault()) + Page;
}

QString VersionQuery()
{
    return "?version=" + VersionText(RunningVersion());
}

// The text for the server, which expects it escaped as in XML.
QString QueryText(const QString& Text, const QString& WhenEmpty)
{
    const QString Escaped = XMLEscape(Text);
    return QUrl::toPercentEncoding(Escaped.isEmpty() ? WhenEmpty : Escaped);
}

QString CustomerQuery()
{
    const int User = GetCurrentUserID();
    const auto Value = [](const QString& Sql, const TParams& Params = {}) {
        return DM && DM->MainDatabase.IsConnected() ? GetQueryValue(Sql, Params).toString() : QString();
    };
    return "?pn_code=" + QueryText(GeneralOptions ? GeneralOptions->PHARMACY_NO() : QString(), "0") +
           "&cp_code=" +
           QueryText(Value("SELECT PHARMACY_CODE FROM SUPPLIER WHERE STICKER = 'LA' ROWS 1"), "0") +
           "&un=" + QueryText(Value("SELECT NAME FROM APP_USER WHERE ID = :ID", {{"ID", User}}), "UserInfo") +
           "&uid=" + QString::number(User);
}

// Opens the page, or brings it forward. An open page is
// fetched again if it didn't come, or if Seen waits for it.
void ShowWebPage(const char* WindowName, const char* Caption, const QString& Address,
                 const std::function<void()>& Seen = {})
{
    auto* Form = qobject_cast<TWhatsNewWebForm*>(MainWindow->FindMDIChildByName(WindowName));
    const bool IsDue = !Form || Form->HasFailed() || Seen;
    if (Form) {
        MainWindow->ShowMDIChildByName(WindowName);
    } else {
        Form = new TWhatsNewWebForm(Caption, Address);
        Form->setObjectName(WindowName);
        MainWindow->ShowMDIChild(Form);
    }
    if (IsDue)
        Form->Fetch(Seen);
}

bool CanReachWhatsNewServer()
{
    constexpr int Patience = 1500; // ms
    const TProgressMessage Progress("Проверка на интернет връзката...");
    return IsURLReachable(WebPage({}), Patience);
}

} // namespace

// An installation without the manual still has the guide for the first day.
void ShowUserManual()
{
    for (const char* Name : {"Tavorin.chm", "first-day.html"})
        if (const QString Manual = TAppOptions::ProgramFolder() + '/' + Name; QFile::exists(Manual)) {
            if (!QDesktopServices::openUrl(QUrl::fromLocalFile(Manual)))
                ShowError("На този компютър няма програма, която да отвори ръководството.");
            return;
        }
    ShowInfo("Ръководството не е инсталирано на този компютър. Отговори дава центърът за онлайн поддръжка.");
}

void ShowWhatsNew()
{
    if (MainWindow->ShowMDIChildByName("WhatsNewWebForm") || MainWindow->ShowMDIChildByName("WhatsNewForm"))
        return;
    if (CanReachWhatsNewServer())
        return ShowWebPage("WhatsNewWebForm", "Какво ново?", WebPage("info") + VersionQuery());
    ShowWarning("В момента онлайн версията на \"Какво ново?\" не е достъпна.\r\n"
                "Ще бъде показана офлайн версията.\r\nПроверете интернет връзката!");
    MainWindow->ShowMDIChild(new TWhatsNewForm(TAppOptions::ProgramFolder() + "/WhatsNew.txt"));
}

void ShowNews(const QDateTime& Newest)
{
    const bool HasNew = Newest.isValid() && Newest != GetLastNewsDate();
    ShowWebPage("NewsWebForm", "Новини", WebPage("news") + CustomerQuery(),
                HasNew ? std::function<void()>([Newest] { SaveLastNewsDate(Newest); }) : nullptr);
}

void ShowHowTo()
{
    ShowWebPage("HowToWebForm", "Знаете ли как ...", WebPage("howto") + VersionQuery());
}

void ShowOnlineSupportCenter()
{
    ShowWebPage("OnlineSupportCenterWebForm", "Център за онлайн поддръжка",
                WebPage("ticket.jsp") + CustomerQuery() +
                    "&rc=" + QDateTime::currentDateTime().toString("yyyyMMddHHmmss"));
}
