#include "Tests/Peers/gateway/ReportSchema.h"

#include "Platform/xml/XMLDocument.h"

#include <QMap>
#include <QRegularExpression>

namespace {

const QString Any = ".*", Day = R"(\d{4}-\d\d-\d\d)", Amount = R"(\d+\.\d\d)", Total = R"(\d+(\.\d{1,4})?)",
              Number = R"(\d+)", Name = ".{1,120}";

struct TSchemaAttribute {
    QString Name, Form;
    bool IsRequired = true;
};

struct TSchemaElement {
    QString Children; // of their names, each with a blank behind it
    QList<TSchemaAttribute> Attributes;
};

const QMap<QString, TSchemaElement>& Schema()
{
    static const QMap<QString, TSchemaElement> Elements{
        {"Reporting",
         {"Pharmacy Invoice (Prescription )+",
          {{"xsi:schemaLocation", R"(\S+ ImportPrescriptionShema-05-2009\.xsd)"},
           {"xmlns", R"(\S+)"},
           {"xmlns:xsi", R"(\S+)"}}}},
        {"Pharmacy",
         {"",
          {{"pharmacyRegistrationNo", R"(\d{6,12})"},
           {"pharmacyName", R"([^",']{1,60})"},
           {"pharmacyManagerGraoPnf", Any},
           {"bankAccountNo", Any}}}},
        {"Invoice",
         {"",
          {{"invoiceNo", Number, false},
           {"invoiceDate", Day, false},
           {"dateFrom", Day},
           {"dateTo", Day},
           {"grandTotal", Total},
           {"totalValueOfDrugs", Total}}}},
        {"Prescription", {"PrescriptionHeader (PrescriptionDrug (Wholesaler )*)+", {}}},
        {"PrescriptionHeader",
         {"Patient Sender ",
          {{"typeOfPrescription", "[1-4]"},
           {"partOfPrescription", "[ABCS]", false},
           {"dispensingDatePreviousPart", Day, false},
           {"wayOfPrescribing", "[1-9]"},
           {"wayOfPayment", "[01]"},
           {"prescriptionNo", "[0-9A-Z]{1,20}"},
           {"prescriptionDate", Day},
           {"dispensingDate", Day},
           {"totalAmount", Amount},
           {"fixedAmount", R"(0|\d+\.\d\d)"},
           {"amountToBePaid", Amount}}}},
        {"Patient",
         {"(EUInfo )?",
          {{"EGN", R"(\d{10})"},
           {"SS_No", ""},
           {"protocolNo", ".+", false},
           {"protocolDate", Day, false},
           {"prescriptionBookletNo", Any},
           {"maternityFlag", Number}}}},
        {"EUInfo",
         {"",
          {{"countryCode", "[A-Z]{2}"},
           {"countryIdNo", ".+"},
           {"certificateType", ".+"},
           {"issueDate", Day},
           {"validFrom", Day},
           {"validTo", Day, false},
           {"certificateNumber", ".+"},
           {"persIdNo", ".+"},
           {"firstName", Name},
           {"middleName", Name},
           {"lastName", Name},
           {"birthDate", Day},
           {"sex", "[01]"}}}},
        {"Sender",
         {"",
          {{"doctorUin", Any},
           {"doctorSpecialty", R"(\d{2,4})"},
           {"heRegistrationNo", Any},
           {"ambulatorySheetNo", Any},
           {"ambSheetPrescriptionNo", Any}}}},
        {"PrescriptionDrug",
         {"(Wholesaler )*(Ver_Code )*",
          {{"drugNHIFCode", R"([A-Z]{2}\d{3})"},
           {"codeICD", R"([A-Z]\d\d(\.\d+)?)"},
           {"prescribedQuantity", Number},
           {"numberOfDays", Number},
           {"dispensedQuantity", Number},
           {"unitPrice", Amount},
           {"totalValue", Amount},
           {"reimbursableUnitPrice", Amount},
           {"payableAmount", Amount}}}},
        {"Wholesaler", {"", {{"wholesalerCode", ".+"}, {"quantity", Number}}}},
        {"Ver_Code",
         {"",
          {{"Product_code", ".{1,14}", false},
           {"Expiry_date", R"(\d{6})", false},
           {"Batch_number", ".{1,20}"},
           {"Serial_number", ".{1,20}", false},
           {"DataMatrix", ".{21,}", false},
           {"quantity", Number}}}},
    };
    return Elements;
}

bool HasForm(const QString& Text, const QString& Form)
{
    return QRegularExpression(QRegularExpression::anchoredPattern(Form)).match(Text).hasMatch();
}

void CheckAttributes(const TXMLNode& Node, const QList<TSchemaAttribute>& Allowed)
{
    auto Next = Node.Attributes().begin();
    for (const TSchemaAttribute& Attribute : Allowed) {
        if (Next == Node.Attributes().end() || Next->Name != Attribute.Name) {
            if (Attribute.IsRequired)
                throw EError(Node.Name() + ": липсва " + Attribute.Name);
            continue;
        }
        if (!HasForm(Next->Value, Attribute.Form))
            throw EError(Node.Name() + ": " + Next->Name + " = \"" + Next->Value + '"');
        ++Next;
    }
    if (Next != Node.Attributes().end())
        throw EError(Node.Name() + ": непознат атрибут " + Next->Name);
}

} // namespace

void CheckReportSchema(const TXMLNode& Node)
{
    const auto Element = Schema().find(Node.Name());
    if (Element == Schema().end())
        throw EError("Непознат елемент: " + Node.Name());
    CheckAttributes(Node, Element->Attributes);
    QString Children;
    for (const TXMLNode& Child : Node.ChildNodes())
        if (Child.IsElement())
            Children += Child.Name() + ' ';
    if (!HasForm(Children, Element->Children))
        throw EError(Node.Name() + " съдържа " + Children);
    for (const TXMLNode& Child : Node.ChildNodes())
        if (Child.IsElement())
            CheckReportSchema(Child);
}
