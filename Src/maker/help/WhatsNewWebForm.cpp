#include "Src/maker/help/WhatsNewWebForm.h"

#include "Platform/forms/Background.h"
#include "Platform/http/HttpClient.h"
#include "Platform/xml/XMLDocument.h"

#include <QDesktopServices>
#include <QUrl>

TWhatsNewWebForm::TWhatsNewWebForm(const QString& Caption, const QString& Address)
    : TTVNForm(Caption), FAddress(Address)
{
    Lay({{wbWhatsNew}, {acOpenInBrowser, acClose}});
}

void TWhatsNewWebForm::Fetch(const std::function<void()>& Seen)
{
    FHasFailed = false;
    wbWhatsNew->setPlainText("Страницата се зарежда ...");
    const auto Ask = [Address = FAddress] {
        constexpr qint64 LongestPage = 10 << 20;
        THTTPClient Client;
        Client.FollowRedirects = true;
        Client.MostBytes = LongestPage;
        return TXMLDocument::Decode(Client.Get(Address));
    };
    InBackground(this, Ask, [this, Seen](auto Page) {
        try {
            wbWhatsNew->setHtml(Page.Take());
        } catch (const EError& Error) {
            FHasFailed = true;
            wbWhatsNew->setPlainText("Страницата не може да бъде показана. Проверете интернет връзката и "
                                     "опитайте отново.\n\n" +
                                     Error.Message());
        }
        if (Seen && !FHasFailed)
            Seen();
    });
}

void TWhatsNewWebForm::acOpenInBrowserExecute()
{
    if (!QDesktopServices::openUrl(QUrl(FAddress)))
        throw EError("На този компютър няма браузър.");
}
