#include "Tests/Peers/gateway/OtherServices.h"

#include "Platform/xml/XMLDocument.h"

#include <QDate>
#include <QJsonDocument>

QByteArray AnswerAsHub(const QByteArray& Command)
{
    if (QJsonDocument::fromJson(Command)["Barcode"] != SampleHubBarcode)
        return R"({"Error": "Няма рецепта с такъв баркод."})";
    return QString(R"({"Barcode": "%1", "PrescriptionDate": "%2", "AmbSheetNo": "412", "PrescriptionNo": "87",
        "Doctor": {"Uin": "0100010001", "PracticeNo": "2201111001", "Name": "Антоанета Вълчанова", "Specialty": "1"},
        "Patient": {"Egn": "5504129518", "FirstName": "Стефка", "MiddleName": "Маринова", "LastName": "Велева",
                    "Gender": "Female"},
        "PrescriptionRows": [{"NhifCode": "CF141", "Mkb": "E78.0", "Quantity": 1, "Days": 30}]})")
        .arg(SampleHubBarcode, QDate::currentDate().toString(Qt::ISODate))
        .toUtf8();
}

QByteArray AnswerAsRevenueAgency(const QByteArray& Request)
{
    QString Identifier;
    const TXMLDocument Question = TXMLDocument::FromBytes(Request);
    for (const TXMLNode& Node : Question.Root()->ChildNodes())
        if (Node.Name() == "identifier")
            Identifier = Node.Text();

    TXMLDocument Answer("nra_status");
    TXMLNode& Root = *Answer.Root();
    if (Identifier.size() != 10) {
        Root.AddChild("error", "Лицето не е открито в регистъра.");
        return Answer.ToBytes();
    }
    const bool IsInsured = Identifier != SampleUninsuredEGN;
    const QDate Today = QDate::currentDate();
    Root.AddChild("has_insurance", IsInsured ? "true" : "false");
    Root.AddChild("name", "ПРИМЕРНО ЛИЦЕ");
    Root.AddChild("message", IsInsured ? "" : "ЛИЦЕТО Е С ПРЕКЪСНАТИ ЗДРАВНООСИГУРИТЕЛНИ ПРАВА");
    for (const char* Date : {"check_date", "calc_date", "print_date"})
        Root.AddChild(Date, Today.toString("dd.MM.yyyy"));
    for (int Month = 0; Month < 4 && !IsInsured; ++Month) {
        const QDate Missed = QDate(Today.year() - 2, 11, 1).addMonths(Month);
        TXMLNode* Node = Root.AddChild("invalid_month");
        Node->SetAttribute("year", QString::number(Missed.year()));
        Node->SetAttribute("month", QString::number(Missed.month()));
    }
    return Answer.ToBytes();
}
