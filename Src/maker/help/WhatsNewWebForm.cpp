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
    Fetch();
}

void TWhatsNewWebForm::Fetch()
{
    wbWhatsNew->setPlainText("Страницата се зарежда ...");
    const auto Ask = [Address = FAddress] {
        constexpr qint64 LongestPage = 10 << 20;
        THTTPClient Client;
        Client.FollowRedirects = true;
        Client.MostBytes = LongestPage;
        return TXMLDocument::Decode(Client.Get(Address));
    };
    InBackground(this, Ask, [this](auto Page) {
        try {
            wbWhatsNew->setHtml(Page.Take());
        } catch (const EError& Error) {
            wbWhatsNew->setPlainText("Страницата не може да бъде показана. Проверете интернет връзката и "
                                     "опитайте отново.\n\n" +
                                     Error.Message());
        }
    });
}

void TWhatsNewWebForm::acOpenInBrowserExecute()
{
    if (!QDesktopServices::openUrl(QUrl(FAddress)))
        throw EError("На този компютър няма браузър.");
}
