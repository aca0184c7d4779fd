#include "Src/nzok-reporting/file/ReportFile.h"

#include "Platform/values/Format.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QRegularExpression>

#include <map>

namespace {

using TClaimed = TFundClaim::TPrescription;
using TClaimedLine = TFundClaim::TLine;

// The target namespace, spelled as in the fund's schema.
const TEnvVar<QString> ReportNamespace{"NZOKReportXMLNamespace", "urn:nzok:ImportPrescriptionShema-05-2009"};
const QString SchemaFile = "ImportPrescriptionShema-05-2009.xsd";

// An element with its attributes. Characters that no XML
// file can hold are left out: scanned numbers may have them.
class TTag {
public:
    explicit TTag(const QString& Name) : FName(Name), FText('<' + Name) {}

    TTag& Add(const QString& Name, QString Value)
    {
        Value.removeIf([](QChar Char) {
            return (Char < ' ' && !QString("\t\r\n").contains(Char)) || Char.unicode() >= 0xFFFE;
        });
        FText += ' ' + Name + "=\"" + Value.toHtmlEscaped() + '"';
        return *this;
    }
    TTag& Add(const QString& Name, int Value) { return Add(Name, QString::number(Value)); }
    TTag& Add(const QString& Name, QDate Day) { return Add(Name, Day.toString(Qt::ISODate)); }
    TTag& Add(const QString& Name, Currency Amount)
    {
        return Add(Name, QString::number(ToCents(Amount).ToDouble(), 'f', 2));
    }
    // Adds the attribute unless its value is empty.
    template <typename T>
    TTag& AddKnown(const QString& Name, const T& Value)
    {
        return Value.isNull() || QVariant(Value).toString().isEmpty() ? *this : Add(Name, Value);
    }

    QString Empty() const { return FText + "/>"; }
    QString Start() const { return FText + '>'; }
    QString End() const { return "</" + FName + '>'; }

private:
    const QString FName;
    QString FText;
};

// The fund's numbers of the blanks differ from the pharmacy's: white, in three parts, yellow, green.
int ReportedType(TFundBlank Blank)
{
    return Blank == fbChronic ? 2 : Blank == fbYellow ? 3 : Blank == fbGreen ? 4 : 1;
}

class TReportWriter {
public:
    explicit TReportWriter(const TReportHead& Head)
        : FHead(Head),
          FWithPacks(IsNHIFReportEMVSInfoDate(Head.First)),
          FWithSuppliers(Head.First < GetNZOKWholesalerCodeNotRequiredStartDate())
    {}

    void Put(const QString& Line) { FText += Line + "\r\n"; }
    void PutPharmacy();
    void PutInvoice(const TReportTotals& Totals);
    void PutPrescription(const TClaimed& P);
    QByteArray Bytes() const { return FText.toUtf8(); }

private:
    void PutHead(const TClaimed& P);
    void PutPatient(const TClaimed& P);
    void PutDrug(const TClaimedLine& Line);
    QStringList Suppliers(const TClaimedLine& Line) const;
    QStringList Packs(const TClaimedLine& Line) const;

    const TReportHead& FHead;
    const bool FWithPacks, FWithSuppliers;
    QString FText;
};

void TReportWriter::PutPharmacy()
{
    QString Name = GeneralOptions->NAME();
    Name.remove("№").replace(QRegularExpression("[\",']"), " ");
    Put(TTag("Pharmacy")
            .Add("pharmacyRegistrationNo", GetPharmacyRegistrationNo(GeneralOptions->PHARMACY_NO()))
            .Add("pharmacyName", Name.left(60))
            .Add("pharmacyManagerGraoPnf", GeneralOptions->MANAGER_EGN())
            .Add("bankAccountNo", GeneralOptions->CompanyNZOKIBANBankAccount())
            .Empty());
}

void TReportWriter::PutInvoice(const TReportTotals& Totals)
{
    TTag Invoice("Invoice");
    if (!FHead.IsElectronic) {
        const QString No = FHead.InvoiceNo.trimmed();
        Invoice
            .Add("invoiceNo", IsNZOKInvoiceNoFormatted() ? No.rightJustified(10, '0')
                              : No.isEmpty()             ? "0"
                                                         : No)
            .Add("invoiceDate", FHead.InvoiceDate);
    }
    Put(Invoice.Add("dateFrom", FHead.First)
            .Add("dateTo", FHead.Last)
            .Add("grandTotal", Totals.GrandTotal.ToString())
            .Add("totalValueOfDrugs", Totals.TotalValueOfDrugs.ToString())
            .Empty());
}

void TReportWriter::PutPrescription(const TClaimed& P)
{
    const TTag Prescription("Prescription");
    Put(Prescription.Start());
    PutHead(P);
    for (const TClaimedLine& Line : P.Lines)
        PutDrug(Line);
    Put(Prescription.End());
}

void TReportWriter::PutHead(const TClaimed& P)
{
    const TClaimSums Sums = TFundClaim::SumsOf(P);
    TTag Head("PrescriptionHeader");
    Head.Add("typeOfPrescription", ReportedType(P.Blank()));
    if (P.SIndex != 0)
        Head.Add("partOfPrescription", "S");
    else if (P.Blank() == fbChronic)
        Head.Add("partOfPrescription", QStringList{"", "A", "B", "C"}.value(P.PartID));
    if (P.SIndex != 0 || P.PartID > 1)
        Head.AddKnown("dispensingDatePreviousPart", P.PreviousPartDate);
    Put(Head.Add("wayOfPrescribing", P.ProtocolType)
            .Add("wayOfPayment", P.IsFree() ? 1 : 0)
            .Add("prescriptionNo", P.DispensationNRN.isEmpty() ? QString::number(P.No) : P.DispensationNRN)
            .Add("prescriptionDate", P.PrescriptionDate)
            .Add("dispensingDate", P.SaleDate.date())
            .Add("totalAmount", Sums.Paid)
            .Add("fixedAmount", P.FeeLine ? QString::number(P.Fee.ToDouble(), 'f', 2) : "0")
            .Add("amountToBePaid", Sums.Fund)
            .Start());
    PutPatient(P);
    Put(TTag("Sender")
            .Add("doctorUin", P.DoctorUIN)
            .Add("doctorSpecialty",
                 P.DoctorSpecialty.size() == 1 ? '0' + P.DoctorSpecialty : P.DoctorSpecialty)
            .Add("heRegistrationNo", P.PracticeNo)
            .Add("ambulatorySheetNo", P.AmbSheetNo)
            .Add("ambSheetPrescriptionNo",
                 P.PrescriptionNRN.isEmpty() ? P.AmbSheetPrescrNo : P.PrescriptionNRN)
            .Empty());
    Put(Head.End());
}

void TReportWriter::PutPatient(const TClaimed& P)
{
    TTag Patient("Patient");
    Patient.Add("EGN", P.PatientEGN)
        .Add("SS_No", "")
        .AddKnown("protocolNo", P.ProtocolNo)
        .AddKnown("protocolDate", P.ProtocolDate)
        .Add("prescriptionBookletNo", ReportedBookletNo(P, FHead.First))
        .Add("maternityFlag", P.MaternityType);
    if (!P.IsForeign()) {
        Put(Patient.Empty());
        return;
    }
    Put(Patient.Start());
    TTag Insurance("EUInfo");
    if (P.EUPatient) {
        const TFundClaim::TEUPatient& EU = *P.EUPatient;
        Insurance.Add("countryCode", EU.CountryCode)
            .Add("countryIdNo", EU.CountryIDNo)
            .Add("certificateType", EU.CertificateType)
            .Add("issueDate", EU.IssueDate)
            .Add("validFrom", EU.ValidFrom);
        if (EU.ValidTo.isNull() || EU.ValidTo.year() < 2200) // the year 2200 stands for no end
            Insurance.Add("validTo", EU.ValidTo);
        Insurance.Add("certificateNumber", EU.CertificateNumber)
            .Add("persIdNo", EU.PersonalIDNo)
            .Add("firstName", EU.FirstName)
            .Add("middleName", EU.MiddleName)
            .Add("lastName", EU.LastName)
            .Add("birthDate", EU.BirthDate)
            .Add("sex", EU.Sex);
    }
    Put(Insurance.Empty());
    Put(Patient.End());
}

// Makes E11.9 of E119.
QString ReportedMKB(const QString& MKB)
{
    const bool LacksPoint = !MKB.contains('.') && MKB.size() > 3 && !MKB[0].isDigit();
    return LacksPoint ? MKB.left(3) + '.' + MKB.mid(3) : MKB;
}

// Writes a medicine. An element that names its packs also holds its suppliers. Without packs, the suppliers
// follow an empty element.
void TReportWriter::PutDrug(const TClaimedLine& Line)
{
    TTag Drug("PrescriptionDrug");
    Drug.Add("drugNHIFCode", Line.NZOKCode)
        .Add("codeICD", ReportedMKB(Line.MKB))
        .Add("prescribedQuantity", ReportedQuantity(Line.Prescribed, Line))
        .Add("numberOfDays", Line.Days)
        .Add("dispensedQuantity", ReportedQuantity(Line.Given, Line))
        .Add("unitPrice", Line.UnitPrice)
        .Add("totalValue", Line.Paid)
        .Add("reimbursableUnitPrice", Line.UnitFund)
        .Add("payableAmount", Line.Fund);
    const QStringList Packs = this->Packs(Line), Suppliers = this->Suppliers(Line);
    if (Packs.isEmpty())
        Put(Drug.Empty() + Suppliers.join("\r\n"));
    else
        Put((QStringList(Drug.Start()) + Suppliers + Packs + QStringList(Drug.End())).join("\r\n"));
}

QStringList TReportWriter::Suppliers(const TClaimedLine& Line) const
{
    if (!FWithSuppliers)
        return {};
    std::map<QString, int> Stickers;
    for (const TFundClaim::TLot& Lot : Line.Lots)
        Stickers[Lot.Sticker] += Lot.Units;
    QStringList Elements;
    for (const auto& [Sticker, Units] : Stickers)
        Elements << TTag("Wholesaler").Add("wholesalerCode", Sticker).Add("quantity", Units).Empty();
    return Elements;
}

QStringList TReportWriter::Packs(const TClaimedLine& Line) const
{
    if (!FWithPacks)
        return {};
    const bool IsDetailed = GeneralOptions->NHIF2019XMLExportEMVSData();
    QStringList Elements;
    for (const TSoldPack& Pack : Line.Packs) {
        TTag Code("Ver_Code");
        if (IsDetailed)
            Code.AddKnown("Product_code", Pack.ProductCode.left(14))
                .AddKnown("Expiry_date", Pack.ExpiryDate.left(6));
        Code.Add("Batch_number", Pack.BatchID.left(20));
        if (IsDetailed) {
            Code.AddKnown("Serial_number", Pack.SerialNumber.left(20));
            QString Scanned = Pack.BarcodeText.left(250);
            Scanned.replace("·", "{GS}").replace(QChar(0x1D), "{GS}");
            if (!Scanned.isEmpty())
                Code.Add("DataMatrix", Scanned.leftJustified(21));
        }
        Elements << Code.Add("quantity", ReportedQuantity(Pack.GivenQuantity, Line)).Empty();
    }
    return Elements;
}

} // namespace

QString GetPharmacyRegistrationNo(const QString& PharmacyNo)
{
    bool IsOffice = false, IsNumber = false;
    const int Office = PharmacyNo.left(2).toInt(&IsOffice);
    const qint64 Number = PharmacyNo.mid(2).toLongLong(&IsNumber);
    return IsOffice && IsNumber ? Format("%.2d%.4d", {Office, Number}) : QString();
}

int ReportedQuantity(int Units, const TClaimedLine& Line)
{
    const int FundUnits = Line.Terms.FundPackUnits;
    if (!GeneralOptions->UseNZOKReportQntRecalc2020() ||
        FundUnits < 1) // the fund's list doesn't know the code
        return Line.AsThen(Units);
    return int(qint64(Units) * FundUnits / Line.PackUnits);
}

bool HasBookletNo(const TClaimed& P)
{
    const QString No = P.BookletNo.trimmed();
    return !No.isEmpty() && No != "0000000";
}

// Since July 2021 booklet numbers have a digit before the seven that older booklets have.
QString ReportedBookletNo(const TClaimed& P, QDate First)
{
    const QString No = P.BookletNo.trimmed();
    return HasBookletNo(P) && No.size() == 7 && First >= QDate(2021, 7, 1)
               ? GeneralOptions->NHIF7SignBookletPrefix() + No
               : No;
}

TReportTotals TotalsOf(const TFundClaim& Claim)
{
    const TClaimSums Sums = Claim.Sums();
    TReportTotals Totals{Sums.Paid, Sums.Fund + Sums.Fees};
    if (IsNZOKDiskIncl1LevSumToPatSumOn()) {
        const TClaimSums Free = Claim.Sums([](const TClaimed& P, const TClaimedLine&) { return P.IsFree(); });
        Totals.GrandTotal += Free.Free + Free.Fund;
    }
    if (GeneralOptions->NZOKIncludeFullyPaidToXMLGrandTotal())
        Totals.GrandTotal += Sums.Fees;
    return Totals;
}

QByteArray WriteFundReport(const TFundClaim& Claim, const TReportHead& Head)
{
    TReportWriter Writer(Head);
    const TTag Root = TTag("Reporting")
                          .Add("xsi:schemaLocation", ReportNamespace() + ' ' + SchemaFile)
                          .Add("xmlns", ReportNamespace())
                          .Add("xmlns:xsi", "http://www.w3.org/2001/XMLSchema-instance");
    Writer.Put(R"(<?xml version="1.0" encoding="UTF-8"?>)");
    Writer.Put(Root.Start());
    Writer.PutPharmacy();
    Writer.PutInvoice(TotalsOf(Claim));
    for (const TClaimed& P : Claim.Prescriptions())
        Writer.PutPrescription(P);
    Writer.Put(Root.End());
    return Writer.Bytes();
}
