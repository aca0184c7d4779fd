#include "Src/e-prescriptions/fund/LumethToolsRequest.h"

#include "Library/exchange/XMLText.h"
#include "Platform/values/CodePages.h"
#include "Src/e-prescriptions/fund/NHIFServicesParams.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

// Raises for a text that can't be quoted: the server knows no escapes, neither in its command line nor in the
// XML around it.
QString QuotedItem(const QString& Text, const QString& What, const QString& Forbidden = "\"<&\r\n")
{
    if (std::ranges::any_of(Text, [&](QChar Letter) { return Forbidden.contains(Letter); }))
        throw EError(What +
                     " съдържа знак, който не може да бъде изпратен към НЗОК: кавичка, <, & или нов ред.");
    return '"' + Text + '"';
}

QString QuotedSetting(const QString& Text, const QString& What)
{
    return QuotedItem(Text, What, "\"<\r\n");
}

QString QuotedDate(QDate Date)
{
    return '"' + Date.toString(Qt::ISODate) + '"';
}

QStringList SignerItems()
{
    const TPharmacyIdentifyInfo Signer = GetPharmacyIdentifyInfo();
    return {GeneralOptions->NhifServicesSignatureType() == 1 ? "egn" : Signer.IdentityType,
            QuotedItem(Signer.IdentityValue, "Номерът на подписващия")};
}

} // namespace

QByteArray TLumethToolsRequest::Command() const
{
    const QString Path = GeneralOptions->NhifServicesPath();
    const QStringList Common{
        GeneralOptions->NhifServicesAuthType() == 0 ? "-card" : "-cert",
        QuotedSetting(Path.isEmpty() ? " " : Path, "Пътят до сертификата"),
        QuotedSetting(GeneralOptions->NhifServicesNonsense().Reveal(), "Паролата на подписа"),
        QuotedSetting(GeneralOptions->NhifServicesAddress(), "Адресът на услугата"),
        QString::number(GeneralOptions->NhifServicesTimeout()),
        GetAction()};
    // The server expects exactly this declaration, wrong as it is.
    return ToWin1251(
        QString("<?xml version=\"1.0\" encoding=\"UTF-8\">\r\n<command>\r\n  <type>NHIFServices</type>\r\n"
                "  <action>%1</action>\r\n  <params>%2</params>\r\n</command>")
            .arg(GetAction(), (Common + GetParams()).join(' ')));
}

void TLumethToolsRequest::TakeReply(const QString& Reply)
{
    if (PosNoCase(u"<error>", Reply) == 0)
        return ParseReply(Reply);
    ErrorMessage = GetXMLTagText(Reply, "error").trimmed();
    if (ErrorMessage.isEmpty())
        ErrorMessage = "НЗОК отказва, без да посочи причина.";
    if (ErrorMessage.contains("First Element must contain", Qt::CaseInsensitive))
        ErrorMessage.prepend(
            "\r\nВ момента услугата на НЗОК е недостъпна!\r\nМоля, опитайте по-късно!\r\n\r\n");
}

QStringList TLumethToolsValidateDoctorRequest::GetParams() const
{
    return {QuotedItem(Prescriber.UIN, "УИН на лекаря"),
            QuotedItem(Prescriber.PracticeNo, "Номерът на практиката"),
            QuotedItem(Prescriber.Specialty, "Специалността"), QuotedDate(Prescriber.Date)};
}

void TLumethToolsValidateDoctorRequest::ParseReply(const QString& Reply)
{
    const QString Message = GetXMLTagText(Reply, "message").trimmed().toLower();
    if (Message.isEmpty()) // another server's page says nothing about the doctor
        ErrorMessage = "Отговорът на НЗОК не може да бъде разчетен. Опитайте отново по-късно.";
    // The second text is the first one from a server that has lost its code page.
    IsValid = Message == "валидна комбинация" || Message == QString(7, '?') + ' ' + QString(10, '?');
    AccessGranted = !Message.contains("нямате достъп до тази информация");
}

QStringList TLumethToolsPatientDiagnosesRequest::GetParams() const
{
    static const QStringList Kinds{"egn", "lnc", "ehc", "nra", "con"};
    return {Kinds[IdentifierKind], QuotedItem(Identifier, "Номерът на пациента"), QuotedDate(CheckDate)};
}

void TLumethToolsPatientDiagnosesRequest::ParseReply(const QString& Reply)
{
    QString Rest = Reply;
    for (int Count = CountXMLTags(Reply, "diagnosis"); Count > 0; --Count) {
        const QString Row = GetXMLTagText(Rest, "diagnosis");
        Diagnoses.append({GetXMLTagText(Row, "mkb"), GetXMLTagText(Row, "from"),
                          PosNoCase(u"</to>", Row) > 0 ? GetXMLTagText(Row, "to") : "-",
                          GetXMLTagText(Row, "serialno")});
        Rest = SkipXMLElement(Rest, "diagnosis");
    }
}

QStringList TLumethToolsNzokFileRequest::GetParams() const
{
    return SignerItems();
}

void TLumethToolsNzokFileRequest::ParseReply(const QString& Reply)
{
    DocumentNo = GetXMLTagText(Reply, "documentno");
    IsAnswerLost = DocumentNo.trimmed().isEmpty();
    if (IsAnswerLost)
        ErrorMessage = "В отговора на НЗОК липсва номер на документа. Проверете дали файлът е приет.";
}

QStringList TLumethToolsNzokFileStatusRequest::GetParams() const
{
    return SignerItems() << QuotedItem(FDocumentNo, "Номерът на документа");
}
