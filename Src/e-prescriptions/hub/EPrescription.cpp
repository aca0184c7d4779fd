#include "Src/e-prescriptions/hub/EPrescription.h"

#include "Library/exchange/XMLValues.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISPrescription.h"
#include "Src/e-prescriptions/messages/NHISXml.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/CustomMessages.h"
#include "Src/WS/gateway/GatewayCalls.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

namespace {

const QString HubName = "e-hub";

QString TextOf(const QJsonValue& Value)
{
    return Value.toVariant().toString().trimmed();
}

QDate DateOf(const QJsonValue& Value)
{
    return QDate::fromString(TextOf(Value).left(10), Qt::ISODate);
}

QJsonObject ParseHubMessage(const QString& Text)
{
    return QJsonDocument::fromJson(Text.toUtf8()).object();
}

// The text of the message for the database, which keeps
// Windows-1251: other letters are written by their numbers.
QString HubMessageText(const QJsonObject& Message)
{
    QString Text;
    for (const QChar Letter : QString::fromUtf8(QJsonDocument(Message).toJson(QJsonDocument::Compact)))
        Text += FitsWin1251({&Letter, 1}) ? QString(Letter)
                                          : QString("\\u%1").arg(int(Letter.unicode()), 4, 16, QChar('0'));
    return Text;
}

std::optional<bool> FlagOf(const QJsonValue& Value)
{
    return Value.isBool() ? std::optional(Value.toBool()) : std::nullopt;
}

TEPatient ReadHubPatient(const QJsonValue& Patient)
{
    return {.EGN = TextOf(Patient["Egn"]),
            .AlternativeNo = TextOf(Patient["Lnch"]),
            .FirstName = TextOf(Patient["FirstName"]),
            .MiddleName = TextOf(Patient["MiddleName"]),
            .LastName = TextOf(Patient["LastName"]),
            .Address = TextOf(Patient["Address"]),
            .Gender = TextOf(Patient["Gender"]),
            .BirthDate = DateOf(Patient["BirthDate"]),
            .IsPregnant = FlagOf(Patient["IsPregnant"]),
            .IsBreastFeeding = FlagOf(Patient["IsBreastFeeding"]),
            .PersonalIDNo = TextOf(Patient["PersonalIdNo"]),
            .CertificateNo = TextOf(Patient["CertificateNo"]),
            .CertificateType = TextOf(Patient["CertificateType"]),
            .CountryCode = TextOf(Patient["CountryCode"]),
            .ValidFrom = DateOf(Patient["ValidFrom"]),
            .ValidTo = DateOf(Patient["ValidTo"]),
            .IssueDate = DateOf(Patient["IssueDate"])};
}

TEPrescription FetchHubEPrescription(const QString& Barcode)
{
    const QJsonObject Command{
        {"Command", "GetPrescription"}, {"Barcode", Barcode}, {"PharmacyNo", GeneralOptions->PHARMACY_NO()}};
    const QJsonObject Reply = ParseHubMessage(SendEHubCommand(QJsonDocument(Command).toJson()));
    if (const QString Error = TextOf(Reply["Error"]); !Error.isEmpty())
        throw EGateway(Error);
    return TEPrescription::FromRawData(HubMessageText(Reply));
}

bool GoesOnDespite(const QString& Difference)
{
    return CustomConfirm(Difference + "\r\nСигурни ли сте, че желаете да продължите?");
}

} // namespace

int TEPrescriptionRow::GetPrescribedAtomicQuantity(int ArticleID) const
{
    TNHISMedication Counted;
    Counted.IsQuantityByForm = IsQuantityByForm;
    return Counted.ToAtomic(Quantity, ArticleID);
}

TEPrescription TEPrescription::FromRawData(const QString& RawData)
{
    const QJsonValue Message = ParseHubMessage(RawData);
    if (!Message["PrescriptionRows"].isArray())
        throw EError("Данните от хъба не са е-рецепта. Опитайте отново.");

    TEPrescription Prescription;
    Prescription.RawData = RawData;
    Prescription.Barcode = TrimTruncate(TextOf(Message["Barcode"]), 50);
    Prescription.Date = DateOf(Message["PrescriptionDate"]);
    Prescription.AmbSheetNo = TrimTruncate(TextOf(Message["AmbSheetNo"]), 20);
    Prescription.PrescriptionNo = TrimTruncate(TextOf(Message["PrescriptionNo"]), 20);
    Prescription.BookletNo = TrimTruncate(TextOf(Message["BookletNo"]), 20);
    const QJsonValue Doctor = Message["Doctor"];
    Prescription.Doctor = {TextOf(Doctor["Uin"]), TextOf(Doctor["PracticeNo"]), TextOf(Doctor["Name"]),
                           TextOf(Doctor["Phone"]), TextOf(Doctor["Specialty"])};
    Prescription.Patient = ReadHubPatient(Message["Patient"]);
    for (const QJsonValue Row : Message["PrescriptionRows"].toArray())
        Prescription.Rows.append(
            {TrimTruncate(TextOf(Row["NhifCode"]), 5), TrimTruncate(TextOf(Row["Mkb"]), 10),
             std::max(0.0, NumberIn(TextOf(Row["Quantity"])).value_or(0)), Row["IsQuantityByForm"].toBool(),
             std::max(0, WholeIn(TextOf(Row["Days"])).value_or(0))});
    return Prescription;
}

std::optional<TEPrescription> SelectHubEPrescription()
{
    QString Barcode;
    if (!InputQueryWithIcon("Е-рецепта (хъб)", "Баркод на рецептата:", Barcode) ||
        Barcode.trimmed().isEmpty())
        return std::nullopt;
    return FetchHubEPrescription(Barcode.trimmed());
}

bool SellEPrescriptionFromHub()
{
    const std::optional<TEPrescription> Prescription = SelectHubEPrescription();
    if (!Prescription)
        return false;
    // The pharmacy has to look itself: the hub isn't told
    // what was dispensed, and hands a prescription out again.
    const bool IsSold = QueryHasRows(R"(SELECT 1
                                        FROM E_PRESCRIPTION E
                                        JOIN SALE_ITEM SI ON SI.SALE_ID = E.ID
                                        WHERE E.BARCODE = :BARCODE AND E.BARCODE <> ''
                                          AND NOT EXISTS (SELECT 1 FROM SALE_COR WHERE SALE_ID = E.ID))",
                                     {{"BARCODE", Prescription->Barcode}});
    if (IsSold && !GoesOnDespite("Тази е-рецепта вече е изпълнена в аптеката."))
        return false;
    return EPrescriptionEditors.Hub(*Prescription);
}

bool UpdateEPrescriptionRawData(QString& RawData, const THubDispensing& Dispensing)
{
    const QList<TEPrescriptionRow> Prescribed = TEPrescription::FromRawData(RawData).Rows;
    QJsonObject Message = ParseHubMessage(RawData);
    QList<QJsonObject> Rows;
    for (const QJsonValue Row : Message["PrescriptionRows"].toArray()) {
        Rows += Row.toObject();
        Rows.back().remove("DispensionQuantity"); // the line may be gone since the last saving
    }

    for (const THubDispensing::TLine& Line : Dispensing.Lines) {
        if (Line.Given <= 0)
            continue;
        const auto Row = std::ranges::find(Prescribed, Line.NhifCode, &TEPrescriptionRow::NhifCode);
        if (Row == Prescribed.end()) {
            if (!GoesOnDespite("В данните за е-рецептата не е открита информация за позиция с код " +
                               Line.NhifCode + "."))
                return false;
            continue;
        }
        if (Row->GetPrescribedAtomicQuantity(Line.ArticleID) != Line.Prescribed &&
            !GoesOnDespite("Предписаното количество по позиция с код " + Line.NhifCode +
                           " е различно спрямо това от данните в е-рецептата."))
            return false;
        Rows[Row - Prescribed.begin()]["DispensionQuantity"] = Line.Given;
    }

    QJsonArray Written;
    std::ranges::copy(Rows, std::back_inserter(Written));
    Message["PrescriptionRows"] = Written;
    Message["DispensingDate"] = Dispensing.SaleDate.toString(Qt::ISODate);
    const auto Complete = [&](const QString& Name, const QJsonValue& Value) {
        if (Message.value(Name).isUndefined() || Message.value(Name).isNull())
            Message[Name] = Value;
    };
    Complete("Pharmacy", QJsonObject{{"Name", GeneralOptions->PHARMACY_NAME()},
                                     {"Number", GeneralOptions->PHARMACY_NO()},
                                     {"SoftwareCode", "Tavorin"}});
    Complete("Pharmacist",
             QJsonObject{{"Uin", Dispensing.PharmacistUIN}, {"Name", Dispensing.PharmacistName}});
    Complete("HubName", HubName);
    RawData = HubMessageText(Message);
    return true;
}

int GetNZOKGroupOfCode(const QString& NhifCode)
{
    TArticle Article;
    if (!NhifCode.isEmpty())
        Article.LoadForNHIFDate(FindArticleIDByNZOKCode(NhifCode), N18Date());
    return Article.NZOK_GROUP();
}
