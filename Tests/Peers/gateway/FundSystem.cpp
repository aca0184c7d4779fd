#include "Tests/Peers/gateway/FundSystem.h"

#include "Platform/xml/XMLDocument.h"
#include "Tests/Peers/gateway/ReportSchema.h"

namespace {

// The attributes that a request must have, in this order.
const QStringList PisAttributes{"sign_only",
                                "sign_with_smart_card",
                                "certificate_file_path",
                                "certificate_password",
                                "custom_smart_card_dll_path",
                                "action",
                                "debug",
                                "service_address",
                                "timeout",
                                "min_args_count",
                                "doctor_check_uin",
                                "doctor_check_practice_no",
                                "doctor_check_spec_code",
                                "doctor_check_to_date",
                                "doctor_check_contract_type",
                                "diagnosis_check_identity_type",
                                "diagnosis_check_identity",
                                "diagnosis_check_to_date",
                                "diagnosis_check_mbk",
                                "file_action_file_name",
                                "file_action_identity_type",
                                "file_action_identity_value",
                                "file_action_file_id",
                                "file_action_date_from",
                                "file_action_date_to",
                                "file_action_file_purpose",
                                "report_select_fields",
                                "report_type"};

QString PisAttribute(const TXMLNode& Node, const QString& Name)
{
    for (const TXMLAttribute& Attribute : Node.Attributes())
        if (Attribute.Name == Name)
            return Attribute.Value;
    return {};
}

QList<const TXMLNode*> PisChildren(const TXMLNode& Parent, const QString& Name)
{
    QList<const TXMLNode*> Found;
    for (const TXMLNode& Child : Parent.ChildNodes())
        if (Child.Name() == Name)
            Found << &Child;
    return Found;
}

const TXMLNode& PisChild(const TXMLNode& Parent, const QString& Name)
{
    const auto Found = PisChildren(Parent, Name);
    if (Found.size() != 1)
        throw EError(QString("%1 съдържа %2 пъти %3").arg(Parent.Name()).arg(Found.size()).arg(Name));
    return *Found.front();
}

QString PisText(const TXMLNode& Parent, const QString& Name)
{
    return PisChild(Parent, Name).Text();
}

qint64 PisCents(const QString& Amount)
{
    return qRound64(Amount.toDouble() * 100);
}

QString PisTable(const QStringList& Columns, const QList<QStringList>& Rows)
{
    TXMLDocument Table("response");
    Table.Root()->AddChild("columns", Columns.join('|'));
    for (const QStringList& Row : Rows) {
        TXMLNode* Cells = Table.Root()->AddChild("responserow");
        for (const QString& Cell : Row)
            Cells->AddChild("responsecell", Cell);
    }
    return Table.ToText();
}

// The values by which a request filters. It must name exactly these fields with these comparisons.
QStringList PisFilters(const TXMLNode& Request, const QStringList& Wanted)
{
    QStringList Names, Values;
    for (const TXMLNode& Filter : PisChild(Request, "report_filters").ChildNodes()) {
        if (!Filter.IsElement())
            continue;
        Names << PisAttribute(Filter, "field_name") + PisAttribute(Filter, "filter_operation");
        Values << PisAttribute(Filter, "field_data");
    }
    if (Names != Wanted)
        throw EError("Непознат филтър: " + Names.join(", "));
    return Values;
}

QDate PisDay(const QString& Moment)
{
    const QDateTime Read = QDateTime::fromString(Moment, "yyyy-MM-dd HH:mm:ss");
    if (!Read.isValid())
        throw EError("Невалидна дата: " + Moment);
    return Read.date();
}

} // namespace

void TFundSystem::TakeCopy(const QByteArray& Multipart, TXMLNode& Reply)
{
    const QByteArray Boundary = Multipart.left(Multipart.indexOf("\r\n"));
    const qsizetype Begin = Multipart.indexOf("\r\n\r\n") + 4,
                    End = Multipart.indexOf("\r\n" + Boundary, Begin - 2);
    const QByteArray Head = Multipart.left(Begin);
    const qsizetype Name = Head.indexOf("filename=\"") + 10;
    if (!Boundary.startsWith("--") || Begin < 4 || End < 0 || !Head.contains("name=\"file\"") || Name < 10)
        throw EError("Очаква се файл.");
    const QString Path = QString("/var/gateway/%1-%2")
                             .arg(FCopies.size())
                             .arg(QString::fromUtf8(Head.mid(Name, Head.indexOf('"', Name) - Name)));
    const QByteArray Content = Multipart.mid(Begin, std::max<qsizetype>(End - Begin, 0));
    FCopies.insert(Path, Content);
    Reply.AddChild("file_path", Path);
    Reply.AddChild("file_length", QString::number(Content.size()));
}

QString TFundSystem::Answer(const QByteArray& Body)
{
    try {
        const TXMLDocument Read = TXMLDocument::FromBytes(Body);
        const TXMLNode& Request = *Read.Root();
        QStringList Names;
        for (const TXMLAttribute& Attribute : Request.Attributes())
            Names << Attribute.Name;
        if (Request.Name() != "nhif_services_params" || Names != PisAttributes)
            throw EError("Непозната заявка.");
        if (PisAttribute(Request, "file_action_identity_type") != "pharmacyCode" ||
            PisAttribute(Request, "file_action_identity_value") != FPharmacyNo)
            throw EError("Няма договор с такава аптека.");

        const QString Action = PisAttribute(Request, "action"), Report = PisAttribute(Request, "report_type");
        if (Action == "uploadFile")
            return TakeFile(Request);
        if (Action == "viewFileFullStatus")
            return StatusOf(PisAttribute(Request, "file_action_file_id"));
        if (Action == "getFreeFormReport" && Report == "MONTH_NOTIF_INFO")
            return Notices(Request);
        if (Action == "getFreeFormReport" && Report == "CLAIMS_FILES_LIST")
            return Claims(Request);
        throw EError("Непознато действие: " + Action);
    } catch (const EError& Error) {
        TXMLDocument Refusal("response");
        Refusal.Root()->AddChild("error", Error.Message());
        return Refusal.ToText();
    }
}

QString TFundSystem::TakeFile(const TXMLNode& Request)
{
    const QString Path = PisAttribute(Request, "file_action_file_name");
    if (!FCopies.contains(Path))
        throw EError("Файлът не е прехвърлен: " + Path);
    TFile File{.No = QString::number(++FLastNo),
               .Purpose = PisAttribute(Request, "file_action_file_purpose"),
               .Content = FCopies.take(Path)};
    const TXMLDocument Document = TXMLDocument::FromBytes(File.Content);
    if (Document.Root()->Name() == "ELECTRONIC_INVOICE") {
        CheckInvoice(*Document.Root(), File.Purpose);
        File.DocumentNo = PisText(*Document.Root(), "fin_document_no");
    } else if (Document.Root()->Name() != "Reporting" || !File.Purpose.isEmpty())
        throw EError("Непознат вид файл.");
    FFiles << File;
    FAnswerIsLost = LosesNextAnswer.exchange(false);

    TXMLDocument Reply("response");
    Reply.Root()->AddChild("documentno", File.No);
    return Reply.ToText();
}

void TFundSystem::CheckInvoice(const TXMLNode& Invoice, const QString& Purpose) const
{
    const QString No = PisText(Invoice, "fin_document_no");
    for (const TFile& File : FFiles)
        if (File.DocumentNo == No)
            throw EError("Вече има документ с номер " + No);
    const QString NoticeNo = PisText(Invoice, "fin_document_month_no");
    const auto Notice = std::ranges::find_if(
        FNotices, [&](const TNotice& Each) { return Each.No.rightJustified(10, '0') == NoticeNo; });
    if (Notice == FNotices.end())
        throw EError("Няма известие с номер " + NoticeNo);
    const TXMLNode& Sums = PisChild(Invoice, "Aggregated_amounts");
    if (PisText(Sums, "total_amount") != Notice->Sum || PisText(Sums, "payment_amount") != Notice->Sum)
        throw EError("Сумата не е тази от известието.");
    if (Purpose != Notice->TypeCode || PisText(Invoice, "fin_document_type_code") != Notice->TypeCode)
        throw EError("Видът на документа не е този от известието.");
    if (PisText(PisChild(Invoice, "Invoice_Issuer"), "rhi_nhif_no") != FPharmacyNo)
        throw EError("Документът е на друга аптека.");
}

QString TFundSystem::StatusOf(const QString& FileNo)
{
    const auto File = std::ranges::find(FFiles, FileNo, &TFile::No);
    if (File == FFiles.end())
        throw EError("Няма файл с номер " + FileNo);
    ++File->TimesAsked;
    if (!File->IsInvoice() && (File->TimesAsked == 1 || File->IsRefused)) {
        File->IsRefused = RefusesReports;
        if (!File->IsRefused)
            Process(File->Content);
    }
    if (File->IsRefused)
        return PisTable({"FILE_PROCESS_REPORT", "STATUS_DESCR_BG", "STATUS_CODE"},
                        {{"Невалидна структура", "Фатални грешки", "7"}});
    const bool Waits = File->IsInvoice() && File->TimesAsked > 1;
    return PisTable(
        {"FILE_PROCESS_REPORT", "STATUS_DESCR_BG", "STATUS_CODE"},
        {{File->IsInvoice() ? ""
                            : "Приети рецепти: " + QString::number(File->Content.count("<Prescription>")),
          Waits ? "Очаква подпис" : "Обработен", Waits ? "63" : "0"}});
}

void TFundSystem::Process(const QByteArray& Report)
{
    const TXMLDocument Document = TXMLDocument::FromBytes(Report);
    qint64 OfInsured = 0, OfForeigners = 0;
    for (const TXMLNode* Prescription : PisChildren(*Document.Root(), "Prescription")) {
        const TXMLNode& Head = PisChild(*Prescription, "PrescriptionHeader");
        const bool IsForeign = PisAttribute(PisChild(Head, "Patient"), "EGN") == "0000000000";
        (IsForeign ? OfForeigners : OfInsured) +=
            PisCents(PisAttribute(Head, "amountToBePaid")) + PisCents(PisAttribute(Head, "fixedAmount"));
    }
    const TXMLNode& Invoice = PisChild(*Document.Root(), "Invoice");
    AddNotice(Invoice, "24", OfInsured);
    if (OfForeigners > 0)
        AddNotice(Invoice, "25", OfForeigners);
}

void TFundSystem::AddNotice(const TXMLNode& Invoice, const QString& BudgetRow, qint64 Cents)
{
    const QString From = PisAttribute(Invoice, "dateFrom"), To = PisAttribute(Invoice, "dateTo");
    TNotice Notice{.ClaimHash = QString("C%1").arg(qHash(From + BudgetRow), 0, 16),
                   .Hash = QString("N%1").arg(FNotices.size() + 1),
                   .TypeCode = "INV_APT",
                   .No = QString::number(5100 + FNotices.size()),
                   .Sum = QString::number(Cents / 100.0, 'f', 2),
                   .BudgetRow = BudgetRow,
                   .From = QDate::fromString(From, Qt::ISODate),
                   .To = QDate::fromString(To, Qt::ISODate)};
    if (!Notice.From.isValid() || !Notice.To.isValid())
        throw EError("Отчетът няма период.");

    TXMLDocument File("monthly_notification");
    const QList<std::pair<QString, QString>> Values{
        {"monthly_notification_num", Notice.No},
        {"inv_type_code", Notice.TypeCode},
        {"inv_type", "Фактура"},
        {"inv_summ", Notice.Sum},
        {"practice_code", FPharmacyNo},
        {"date_from", From},
        {"date_to", To},
        {"nhif_type", BudgetRow == "24" ? "Лекарства" : "Чужденци"},
        {"nhif_type_code", BudgetRow},
        {"from_inv_num", ""},
        {"from_inv_date", ""}};
    for (const auto& [Name, Text] : Values)
        File.Root()->AddChild(Name, Text);
    TXMLNode* Detail = File.Root()->AddChild("Monthly_Notification_Details");
    for (const auto& [Name, Text] :
         QList<std::pair<QString, QString>>{{"activity_code", "A1"},
                                            {"activity_name", "Лекарствени продукти <домашно лечение>"},
                                            {"activity_purpose", ""},
                                            {"package_code", ""},
                                            {"quantity", "1"},
                                            {"unit_price", Notice.Sum},
                                            {"value_price", Notice.Sum}})
        Detail->AddChild(Name, Text);
    Notice.File = File.ToBytes();
    FNotices << Notice;
}

QString TFundSystem::Notices(const TXMLNode& Request) const
{
    if (PisAttribute(Request, "report_select_fields") == "MONTHNOTIF_FILE_BYTES") {
        const QStringList Hashes = PisFilters(Request, {"CLAIM_ID_HASH=", "MONTHNOTIF_ID_HASH="});
        for (const TNotice& Notice : FNotices)
            if (Notice.ClaimHash == Hashes[0] && Notice.Hash == Hashes[1])
                return PisTable({"MONTHNOTIF_FILE_BYTES"}, {{Notice.File.toBase64()}});
        throw EError("Няма такова известие.");
    }

    const QStringList Columns{"ACC_DATE",
                              "DATE_FROM",
                              "DATE_TO",
                              "CLAIM_ID_HASH",
                              "MONTHNOTIF_ID_HASH",
                              "CLAIM_STATUS_CODE",
                              "CONTRACT_DATE",
                              "CONTRACT_NO",
                              "FILE_TYPE_CODE",
                              "MSP_CODE",
                              "NOM_BUDGET_PAR_ROW_CODE"};
    if (PisAttribute(Request, "report_select_fields") != Columns.join(", ") + ' ')
        throw EError("Непознати полета.");
    const QStringList Days = PisFilters(Request, {"DATE_FROM>=", "DATE_TO<"});
    QList<QStringList> Rows;
    for (const TNotice& Notice : FNotices)
        if (Notice.From >= PisDay(Days[0]) && Notice.To < PisDay(Days[1]))
            Rows << QStringList{QDate::currentDate().toString(Qt::ISODate) + " 00:00:00",
                                Notice.From.toString(Qt::ISODate) + " 00:00:00",
                                Notice.To.toString(Qt::ISODate) + " 00:00:00",
                                Notice.ClaimHash,
                                Notice.Hash,
                                "1",
                                "2024-01-15 00:00:00",
                                "22-0301",
                                Notice.TypeCode,
                                FPharmacyNo,
                                Notice.BudgetRow};
    return PisTable(Columns, Rows);
}

// The claims with this number or a higher one. Each time
// they are asked for, their state goes on, from 1 to 6.
QString TFundSystem::Claims(const TXMLNode& Request) const
{
    if (PisAttribute(Request, "report_select_fields") != "FILE_STATUS_CODE, FILE_STATUS_DESCR ")
        throw EError("Непознати полета.");
    const qint64 Since = PisFilters(Request, {"DOCUMENT_NO>="})[0].toLongLong();
    QMap<qint64, QStringList> Rows;
    for (const TFile& File : FFiles)
        if (const qint64 No = File.DocumentNo.toLongLong(); File.IsInvoice() && No >= Since)
            Rows.insert(No, {QString::number(File.TimesAsked > 2 ? 6 : 1), "Състояние"});
    return PisTable({"FILE_STATUS_CODE", "FILE_STATUS_DESCR"}, Rows.values());
}
