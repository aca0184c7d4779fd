#include "Src/special-sales/wholesale/BuyerMail.h"

#include "Platform/values/Format.h"
#include "Src/core/files/Companion.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/sale/editor/BuyerDeliveryFile.h"
#include "Src/sale/model/RetailSale.h"

#include <QTemporaryDir>

namespace {

QString GetDocumentTitle(const TSale& Sale)
{
    if (Sale.InvoiceNo().isNull())
        return Format("Стокова разписка %d / %s",
                      {Sale.DocumentNo(), Sale.SaleDate().toString("yyyy-MM-dd")});
    return Format("Фактура %s / %s", {Sale.InvoiceNo().toString().rightJustified(10, '0'),
                                      Sale.InvoiceDate().toString("yyyy-MM-dd")});
}

QString GetSummaryHTML(const TSale& Sale)
{
    const TInvoiceTotals Totals = InvoiceTotals(Sale);
    return Format("<b>%s</b><br><br>Данъчна основа: %m<br>ДДС: %m<br>Сума за плащане: %m",
                  {GetDocumentTitle(Sale), Totals.TaxBase, Totals.VAT(), Totals.Total});
}

} // namespace

QStringList MailDeliveryFile(const TSale& Sale)
{
    const TCompanion MailProgram("LumethTools/apps/mailsend/mailsend");
    if (MailProgram.Path().isEmpty())
        throw EError("Модулът за изпращане не е инсталиран!");
    const QString Address = Sale.Customer.EmailAccount().trimmed();
    if (Address.isEmpty())
        throw EError("Няма данни за e-mail на клиента!");

    const QTemporaryDir Folder;
    if (!Folder.isValid())
        throw EError("Грешка при генерирането на файла!\r\n" + Folder.errorString());
    const QString File = QDir::toNativeSeparators(Folder.filePath(GetDeliveryFileName(Sale)));
    const QStringList Warnings = WriteBuyerDeliveryFile(Sale, File);

    const std::optional<int> ExitCode =
        MailProgram.Run({"-subject", GetDocumentTitle(Sale), "-bodytext", GetSummaryHTML(Sale), "-to",
                         Address, "-attachments", File},
                        TWindowShow::Hidden);
    if (!ExitCode)
        throw EError(
            "Модулът за изпращане не се стартира. Инсталирайте го отново или използвайте \"Експорт\".");
    if (*ExitCode != 0)
        throw EError(
            Format("Файлът не е изпратен (грешка %d).\r\nПроверете връзката и адреса %s и опитайте отново.",
                   {*ExitCode, Address}));
    return Warnings;
}
