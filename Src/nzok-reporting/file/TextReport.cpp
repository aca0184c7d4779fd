#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/files/Companion.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nzok-reporting/file/FundReport.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include <map>

// The report of half-months before June 2009: one text file with the prescriptions, and one with the stickers
// that tell who has delivered the packs.

namespace {

QString Quoted(const QString& Text)
{
    return '"' + Text + '"';
}

QString PointedDay(QDate Day)
{
    return Day.toString("dd.MM.yyyy");
}

QString TwoDecimals(Currency Amount)
{
    return QString::number(Amount.ToDouble(), 'f', 2);
}

// Writes records, one in a line, with commas between the fields.
class TTextReport {
public:
    void Put(const QString& Line) { FText += Line + "\r\n"; }
    void Record(const QStringList& Fields) { Put(Fields.join(',')); }
    QByteArray Bytes() const { return ToWin1251(FText); }

private:
    QString FText;
};

QString MeasureOf(int ArticleID)
{
    return IsNZOKUseMeasureNameInExportOn() ? GetAtomicMeasureName(ArticleID).left(15).remove('"')
                                            : QString();
}

void PutPrescription(TTextReport& Text, const TFundClaim::TPrescription& P)
{
    const TClaimSums Sums = TFundClaim::SumsOf(P);
    const bool HasProtocolDate = P.Blank() == fbOldProtocolA || P.Blank() == fbOldProtocolB;
    Text.Put("PHARMA_START");
    Text.Record({Quoted(QString::number(P.No)), Quoted(""), Quoted(P.PatientEGN), Quoted(P.DoctorUIN),
                 PointedDay(P.PrescriptionDate), PointedDay(P.SaleDate.date()), Quoted(P.ProtocolNo),
                 HasProtocolDate ? PointedDay(P.ProtocolDate) : QString(), Quoted(P.PracticeNo),
                 Quoted(QString::number(P.MaternityType)), Quoted(QString::number(P.TypeID))});
    Text.Record({"SUBTOTAL", TwoDecimals(Sums.Paid), TwoDecimals(Sums.Fund), Quoted(P.IsFree() ? "1" : "0")});
    Text.Put("PHARMA_END");
    Text.Put("PRESCR_START");
    for (const TFundClaim::TLine& Line : P.Lines) {
        const QString Measure = Quoted(MeasureOf(Line.ArticleID));
        Text.Record({Quoted(Line.NZOKCode), QString::number(Line.AsThen(Line.Prescribed)), Measure,
                     QString::number(Line.AsThen(Line.Given)), Measure, Line.UnitPrice.ToString(),
                     Line.Paid.ToString(), Line.UnitFund.ToString(), Line.Fund.ToString(),
                     Quoted(Line.MKB.leftJustified(5, '*'))});
    }
    Text.Put("PRESCR_END");
}

QByteArray PrescriptionsFile(const TFundClaim& Claim, const TReportHead& Head)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const TReportTotals Totals = TotalsOf(Claim);
    QString Name = G.NAME();
    Name.replace('"', ' ').replace(',', ' ');
    TTextReport Text;
    Text.Put("HEADER_START");
    Text.Record({Quoted(G.PHARMACY_NO()), Quoted(Name.left(60)),
                 Quoted(IsNZOKInvoiceNoFormatted() ? Head.InvoiceNo.rightJustified(10, '0') : Head.InvoiceNo),
                 PointedDay(Head.InvoiceDate), PointedDay(Head.First), PointedDay(Head.Last),
                 Quoted(G.MANAGER_EGN()), Quoted(""), Quoted(""), Claim.Sums().Fund.ToString(),
                 Totals.GrandTotal.ToString(), Quoted(G.CompanyNZOKIBANBankCode()),
                 Quoted(G.CompanyNZOKIBANBankAccount())});
    Text.Put("HEADER_END");
    for (const TFundClaim::TPrescription& P : Claim.Prescriptions())
        PutPrescription(Text, P);
    if (Claim.Prescriptions().empty())
        Text.Put("PRESCR_END");
    const qsizetype Length = Text.Bytes().size();
    Text.Put("CHKSUM_START");
    Text.Put(QString::number(Length));
    Text.Put("CHKSUM_END");
    return Text.Bytes();
}

QByteArray StickersFile(const TFundClaim& Claim, const TReportHead& Head)
{
    const QString No = GeneralOptions->PHARMACY_NO();
    QStringList Records;
    for (const TFundClaim::TPrescription& P : Claim.Prescriptions())
        for (const TFundClaim::TLine& Line : P.Lines) {
            std::map<std::pair<QString, int>, int> Units; // by sticker and delivery
            for (const TFundClaim::TLot& Lot : Line.Lots)
                Units[{Lot.Sticker, Lot.DeliveryNo}] += Line.AsThen(Lot.Units);
            for (const auto& [Source, Given] : Units)
                Records << QStringList{PointedDay(Head.First),
                                       PointedDay(Head.Last),
                                       QString::number(P.No).rightJustified(6, '0'),
                                       Line.NZOKCode,
                                       Source.first,
                                       QString::number(Given).rightJustified(7),
                                       No.left(2) + '0' + No.right(3)}
                               .join('|');
        }
    return ToWin1251(Records.join("\r\n"));
}

// The name ends in three hexadecimal digits. After the last number it begins anew.
QString DrawBaseName()
{
    const int No = GetQueryValue("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA").toInt();
    ExecSQL("UPDATE COMPANY_DATA SET NZOK_NEXT_EXPORT_NO = :NEXT", {{"NEXT", No >= 0xFFF ? 0 : No + 1}});
    return GeneralOptions->PHARMACY_NO() + QString::number(No, 16).toUpper().rightJustified(3, '0');
}

void Encrypt(const QString& Source, const QString& Target)
{
    const auto Code = TCompanion("NZOKEncrypter").Run({"#411#", '#' + Source + '#', '#' + Target + '#'});
    if (!Code)
        throw EError("Програмата, която шифрова файловете за НЗОК, не е инсталирана.\r\n"
                     "Нешифрованият файл е " +
                     Source);
    if (*Code != 0)
        throw EError("Файлът не може да бъде шифрован:\r\n" + Source);
    QFile::remove(Source); // the file names patients
}

} // namespace

bool ExportNZOKReportText(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                          QDate First, QDate Last, bool RunEncrypter)
{
    const TReportHead Head{.InvoiceNo = InvoiceNo, .InvoiceDate = InvoiceDate, .First = First, .Last = Last};
    TNZOKUpdateProcessForm Log("Грешки при експортирането на данни...");
    Log.SetDarkLook();
    const TClaimToReport Read = ReadClaimToReport(First, Last, Log);
    Log.GoToStart();
    if (!Log.IsEmpty())
        Log.ShowModal();

    QString BaseName;
    const std::pair<QString, QByteArray> Files[] = {{"", PrescriptionsFile(Read.Claim, Head)},
                                                    {"9", StickersFile(Read.Claim, Head)}};
    ChangeDatabase({lkSettings}, [&] {
        BaseName = DrawBaseName();
        NoteWrittenReport(Head, Read.Claim, BaseName + ".411");
        for (const auto& [Suffix, Content] : Files)
            WriteFile(GetTempFolder() + BaseName + Suffix + ".txt",
                      [&](QIODevice& File) { WriteAll(File, Content); });
    });
    GeneralOptions->ReloadNZOKNextExportNo();
    TellOfFundReport({.Totals = {TotalsOf(Read.Claim).GrandTotal, Read.Claim.Sums().Fund}});
    if (!RunEncrypter)
        ShowInfo("Файловете не са шифровани и са в папка\r\n" + QDir::toNativeSeparators(GetTempFolder()));
    else
        for (const auto& [Suffix, Content] : Files)
            Encrypt(GetTempFolder() + BaseName + Suffix + ".txt",
                    QDir(TargetFolder).filePath(BaseName + Suffix + ".411"));
    return true;
}
