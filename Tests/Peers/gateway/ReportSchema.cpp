#include "Tests/Peers/gateway/ReportSchema.h"

#include "Platform/xml/XMLDocument.h"

#include <QMap>
#include <QRegularExpression>

namespace {

const QString AnyText = ".*", DayForm = R"(\d{4}-\d\d-\d\d)", AmountForm = R"(\d+\.\d\d)",
              TotalForm = R"(\d+(\.\d{1,4})?)", NumberForm = R"(\d+)", PersonForm = ".{1,120}";

struct TSchemaAttribute {
    QString Name, Form;
    bool IsRequired = true;
};

struct TSchemaElement {
    QString Children; // the names of its children, each followed by a blank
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
           {"pharmacyManagerGraoPnf", AnyText},
           {"bankAccountNo", AnyText}}}},
        {"Invoice",
         {"",
          {{"invoiceNo", NumberForm, false},
           {"invoiceDate", DayForm, false},
           {"dateFrom", DayForm},
           {"dateTo", DayForm},
           {"grandTotal", TotalForm},
           {"totalValueOfDrugs", TotalForm}}}},
        {"Prescription", {"PrescriptionHeader (PrescriptionDrug (Wholesaler )*)+", {}}},
        {"PrescriptionHeader",
         {"Patient Sender ",
          {{"typeOfPrescription", "[1-4]"},
           {"partOfPrescription", "[ABCS]", false},
           {"dispensingDatePreviousPart", DayForm, false},
           {"wayOfPrescribing", "[1-9]"},
           {"wayOfPayment", "[01]"},
           {"prescriptionNo", "[0-9A-Z]{1,20}"},
           {"prescriptionDate", DayForm},
           {"dispensingDate", DayForm},
           {"totalAmount", AmountForm},
           {"fixedAmount", R"(0|\d+\.\d\d)"},
           {"amountToBePaid", AmountForm}}}},
        {"Patient",
         {"(EUInfo )?",
          {{"EGN", R"(\d{10})"},
           {"SS_No", ""},
           {"protocolNo", ".+", false},
           {"protocolDate", DayForm, false},
           {"prescriptionBookletNo", AnyText},
           {"maternityFlag", NumberForm}}}},
        {"EUInfo",
         {"",
          {{"countryCode", "[A-Z]{2}"},
           {"countryIdNo", ".+"},
           {"certificateType", ".+"},
           {"issueDate", DayForm},
           {"validFrom", DayForm},
           {"validTo", DayForm, false},
           {"certificateNumber", ".+"},
           {"persIdNo", ".+"},
           {"firstName", PersonForm},
           {"middleName", PersonForm},
           {"lastName", PersonForm},
           {"birthDate", DayForm},
           {"sex", "[01]"}}}},
        {"Sender",
         {"",
          {{"doctorUin", AnyText},
           {"doctorSpecialty", R"(\d{2,4})"},
           {"heRegistrationNo", AnyText},
           {"ambulatorySheetNo", AnyText},
           {"ambSheetPrescriptionNo", AnyText}}}},
        {"PrescriptionDrug",
         {"(Wholesaler )*(Ver_Code )*",
          {{"drugNHIFCode", R"([A-Z]{2}\d{3})"},
           {"codeICD", R"([A-Z]\d\d(\.\d+)?)"},
           {"prescribedQuantity", NumberForm},
           {"numberOfDays", NumberForm},
           {"dispensedQuantity", NumberForm},
           {"unitPrice", AmountForm},
           {"totalValue", AmountForm},
           {"reimbursableUnitPrice", AmountForm},
           {"payableAmount", AmountForm}}}},
        {"Wholesaler", {"", {{"wholesalerCode", ".+"}, {"quantity", NumberForm}}}},
        {"Ver_Code",
         {"",
          {{"Product_code", ".{1,14}", false},
           {"Expiry_date", R"(\d{6})", false},
           {"Batch_number", ".{1,20}"},
           {"Serial_number", ".{1,20}", false},
           {"DataMatrix", ".{21,}", false},
           {"quantity", NumberForm}}}},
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
