#include "Src/nzok-reporting/notices/EInvoice.h"

#include "Library/exchange/XMLNodes.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/FileStore.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/notices/EDocumentSettings.h"

namespace {

const TEnvVar<QString> EInvoiceNamespace{"NZOKEInvoiceXMLNamespace", "urn:nzok/electronic_invoice.xsd"};

QString FromNotice(const TXMLDocument& Notice, const QString& Name)
{
    return XMLGetChildText(Name, Notice.Root());
}

QString TenDigits(const QString& No)
{
    return No.rightJustified(10, '0');
}

// Copies child elements unchanged.
void Copy(const TXMLNode& From, TXMLNode& To, const QStringList& Names)
{
    for (const QString& Name : Names)
        To.AddChild(Name, XMLGetChildText(Name, &From));
}

void AddKnown(TXMLNode& To, const QString& Name, const QString& Text)
{
    if (!Text.isEmpty())
        To.AddChild(Name, Text);
}

void AddCorrectedInvoice(const TXMLDocument& Notice, TXMLNode& Invoice)
{
    const QString No = FromNotice(Notice, "from_inv_num"), Day = FromNotice(Notice, "from_inv_date");
    if (No.isEmpty() && Day.isEmpty())
        return;
    TXMLNode* Corrected = Invoice.AddChild("Main_Fin_Doc");
    AddKnown(*Corrected, "document_no", No);
    AddKnown(*Corrected, "document_date", Day);
}

void AddRecipient(const QString& PharmacyNo, TXMLNode& Invoice)
{
    const auto Office = OpenQuery("SELECT * FROM N_RZOK_INFO WHERE RZOK_CODE = :CODE",
                                  {{"CODE", PharmacyNo.trimmed().left(2)}});
    if (PharmacyNo.trimmed().size() < 2 || Office->IsEmpty())
        throw EError("Невалидни данни за код на аптеката!");
    if ((*Office)["RZOK_EIK"].AsString().trimmed().isEmpty())
        throw EError("Няма ЕИК и адрес на РЗОК, към който е е-документът.\r\n"
                     "Въведете ги в „Общи настройки“, при данните за НЗОК.");
    TXMLNode* Recipient = Invoice.AddChild("Invoice_Recipient");
    for (const auto& [Name, Column] : {std::pair("recipient_code", "RZOK_CODE"),
                                       {"recipient_name", "RZOK_NAME"},
                                       {"recipient_address", "RZOK_ADDRESS"},
                                       {"recipient_bulstat", "RZOK_EIK"}})
        Recipient->AddChild(Name, (*Office)[Column].AsString());
}

const QString IssuerSettings = "Invoice_Issuer.", PersonSettings = "Invoice_Issuer.Person_Info.Identifier.";

void AddPerson(TXMLNode& Issuer)
{
    TXMLNode* Person = Issuer.AddChild("Person_Info");
    QString Known = "foreign_social_no"; // the setting that the user has to fill in when there is none
    for (const char* Kind : {"foreign_social_no", "foreign_no", "grao_no"})
        if (!ReadEDocumentSetting(PersonSettings + Kind).isEmpty())
            Known = Kind;
    Person->AddChild("Identifier")->AddChild(Known, ReadRequiredEDocumentSetting(PersonSettings + Known));
    for (const char* Name : {"first_name", "second_name", "last_name"})
        Person->AddChild(Name, ReadRequiredEDocumentSetting(PersonSettings + Name));
}

void AddIssuer(const TEInvoiceHead& Head, TXMLNode& Invoice)
{
    TXMLNode& Issuer = *Invoice.AddChild("Invoice_Issuer");
    const auto AddSetting = [&](const QString& Name) {
        Issuer.AddChild(Name, ReadRequiredEDocumentSetting(IssuerSettings + Name).trimmed());
    };
    const auto AddIfKnownOr = [&](bool IsRequired, const QString& Name) {
        if (IsRequired)
            return AddSetting(Name);
        AddKnown(Issuer, Name, ReadEDocumentSetting(IssuerSettings + Name).trimmed());
    };
    AddSetting("issuer_type");
    const bool IsPerson = XMLGetChildText("issuer_type", &Issuer) == "1";
    AddIfKnownOr(!IsPerson, "legal_form");
    if (IsPerson) {
        const QString Insured = ReadRequiredEDocumentSetting(IssuerSettings + "self_insured").toUpper();
        Issuer.AddChild("self_insured", Insured);
        if (Insured == "Y")
            AddSetting("self_insured_declaration");
    }
    AddSetting("company_name");
    if (IsPerson)
        AddPerson(Issuer);
    for (const char* Name : {"address_by_contract", "address_by_activity", "registration_by_VAT",
                             "grounds_for_not_charging_VAT"})
        AddSetting(Name);
    AddIfKnownOr(!IsPerson, "issuer_bulstat");
    AddIfKnownOr(XMLGetChildText("registration_by_VAT", &Issuer) == "1", "issuer_bulstat_no_vat");
    Issuer.AddChild("contract_no", Head.ContractNo);
    Issuer.AddChild("contract_date", Head.ContractDate.toString(Qt::ISODate));
    Issuer.AddChild("rhi_nhif_no", Head.PharmacyNo);
}

void AddOperations(const TXMLDocument& Notice, TXMLNode& Invoice)
{
    for (const TXMLNode& Detail : Notice.Root()->ChildNodes()) {
        if (Detail.Name().compare("Monthly_Notification_Details", Qt::CaseInsensitive) != 0)
            continue;
        TXMLNode& Operation = *Invoice.AddChild("Business_operation");
        Copy(Detail, Operation, {"activity_code", "activity_name"});
        for (const char* Name : {"activity_purpose", "package_code"})
            AddKnown(Operation, Name, XMLGetChildText(Name, &Detail));
        Operation.AddChild("measure_code", "BR");
        Copy(Detail, Operation, {"quantity", "unit_price", "value_price"});
    }
}

} // namespace

TXMLDocument BuildEInvoiceXML(const TXMLDocument& Notice, const TEInvoiceHead& Head)
{
    if (!Notice.Root())
        throw EError("Невалидни данни за месечно известие!");
    EnsureEDocumentSettings();

    TXMLDocument Document("ELECTRONIC_INVOICE");
    Document.Indented = true;
    TXMLNode& Invoice = *Document.Root();
    Invoice.SetAttribute("xmlns", EInvoiceNamespace());
    Invoice.SetAttribute("xmlns:tns", EInvoiceNamespace());
    Invoice.SetAttribute("xmlns:xsi", "http://www.w3.org/2001/XMLSchema");

    Invoice.AddChild("fin_document_type_code", FromNotice(Notice, "inv_type_code"));
    Invoice.AddChild("fin_document_no", TenDigits(QString::number(Head.No)));
    Invoice.AddChild("fin_document_month_no", TenDigits(FromNotice(Notice, "monthly_notification_num")));
    Invoice.AddChild("fin_document_date", Head.Date.toString(Qt::ISODate));
    AddCorrectedInvoice(Notice, Invoice);
    AddRecipient(Head.PharmacyNo, Invoice);
    AddIssuer(Head, Invoice);
    Invoice.AddChild("health_insurance_fund_type_code", "NZOK");
    Invoice.AddChild("activity_type_code", FromNotice(Notice, "nhif_type_code"));
    Copy(*Notice.Root(), Invoice, {"date_from", "date_to"});
    AddOperations(Notice, Invoice);

    TXMLNode& Sums = *Invoice.AddChild("Aggregated_amounts");
    Sums.AddChild("payment_type", "B");
    Sums.AddChild("total_amount", FromNotice(Notice, "inv_summ"));
    Sums.AddChild("payment_amount", FromNotice(Notice, "inv_summ"));
    Sums.AddChild("original", "Y");
    Sums.AddChild("tax_event_date", FromNotice(Notice, "date_to"));
    return Document;
}

TStoredEInvoice ReadEInvoiceHeader(int FileStoreID)
{
    if (!FileStoreRecordExists(FileStoreID))
        throw EError("Невалидни данни за е-документ!");
    const TXMLDocument Document = LoadStoredXMLDocument(FileStoreID);
    const TXMLNode *Root = Document.Root(), *Issuer = XMLFindChildNode("Invoice_Issuer", Root);
    TStoredEInvoice Read;
    Read.ContractNo = XMLGetChildText("contract_no", Issuer);
    Read.ContractDate = ParsePISDate(XMLGetChildText("contract_date", Issuer));
    Read.PharmacyNo = XMLGetChildText("rhi_nhif_no", Issuer);
    Read.InvoiceNo = XMLGetChildText("fin_document_no", Root);
    Read.InvoiceDate = ParsePISDate(XMLGetChildText("fin_document_date", Root));
    Read.CorrectionDate = N18Date();
    if (const TXMLNode* Corrected = XMLFindChildNode("Main_Fin_Doc", Root)) {
        Read.CorrectionNo = std::exchange(Read.InvoiceNo, XMLGetChildText("document_no", Corrected));
        Read.CorrectionDate = Read.InvoiceDate;
        const QString Day = XMLGetChildText("document_date", Corrected);
        Read.InvoiceDate = Day.isEmpty() ? N18Date() : ParsePISDate(Day);
    }
    return Read;
}

QDate ParsePISDate(const QString& Text)
{
    const QDate Day = QDate::fromString(Text.trimmed().left(10), Qt::ISODate);
    if (!Day.isValid())
        throw EError("Датата \"" + Text + "\" в документа на НЗОК не може да бъде прочетена.");
    return Day;
}
