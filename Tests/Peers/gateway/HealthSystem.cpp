#include "Tests/Peers/gateway/HealthSystem.h"

#include "Platform/xml/XMLDocument.h"

#include <QDate>

namespace {

using THisValues = QList<std::pair<QString, QString>>;

QList<const TXMLNode*> HisChildren(const TXMLNode* Parent, const QString& Name)
{
    QList<const TXMLNode*> Found;
    if (Parent)
        for (const TXMLNode& Child : Parent->ChildNodes())
            if (Child.Name().section(':', -1) == Name)
                Found += &Child;
    return Found;
}

const TXMLNode* HisChild(const TXMLNode* Parent, const QString& Name)
{
    return HisChildren(Parent, Name).value(0);
}

QString HisAttribute(const TXMLNode* Node, const QString& Name)
{
    if (Node)
        for (const TXMLAttribute& Attribute : Node->Attributes())
            if (Attribute.Name == Name)
                return Attribute.Value;
    return {};
}

QString HisValue(const TXMLNode* Parent, const QString& Name)
{
    return HisAttribute(HisChild(Parent, Name), "value");
}

TXMLNode& AddHis(TXMLNode& Parent, const QString& Name, const THisValues& Values = {})
{
    TXMLNode& Element = *Parent.AddChild("his:" + Name);
    for (const auto& [Child, Value] : Values)
        if (!Value.isEmpty())
            Element.AddChild("his:" + Child)->SetAttribute("value", Value);
    return Element;
}

void AddHisName(TXMLNode& Person, const QString& Name)
{
    AddHis(Person, "name",
           {{"given", Name.section(' ', 0, 0)},
            {"middle", Name.section(' ', 1, -2)},
            {"family", Name.section(' ', -1)}});
}

int StatusOf(const THealthSystem::TPrescription& Prescription)
{
    double Given = 0, Left = 0;
    for (const THealthSystem::TMedication& Each : Prescription.Medications) {
        Given += Each.Dispensed;
        Left += Each.Quantity - Each.Dispensed;
    }
    return Prescription.Status ? Prescription.Status : Given < 0.001 ? 1 : Left < 0.001 ? 3 : 2;
}

void AddHisPrescription(TXMLNode& Result, const THealthSystem::TPrescription& Prescription)
{
    TXMLNode& Node = AddHis(Result, "prescription",
                            {{"nrnPrescription", Prescription.NRN},
                             {"category", Prescription.Category},
                             {"basedOn", "26001E000001"},
                             {"status", QString::number(StatusOf(Prescription))},
                             {"authoredOn", QDate::currentDate().addDays(-1).toString(Qt::ISODate)}});
    QMap<QString, TXMLNode*> Groups;
    int Sequence = 0;
    for (const THealthSystem::TMedication& Each : Prescription.Medications) {
        if (!Groups.contains(Each.Group))
            Groups[Each.Group] = &AddHis(Node, "group", {{"groupIdentifier", Each.Group}});
        AddHis(AddHis(*Groups[Each.Group], "medication",
                      {{"sequenceId", QString::number(++Sequence)},
                       {"medicationCode", Each.Code},
                       {"medicationName", Each.Name},
                       {"nhifCode", Each.NhifCode},
                       {"mkb", Each.MKB},
                       {"quantityValue", QString::number(Each.Quantity)},
                       {"remainingValue", QString::number(Each.Quantity - Each.Dispensed, 'f', 4)},
                       {"isQuantityByForm", Each.IsByForm ? "true" : "false"},
                       {"isSubstitutionAllowed", Each.MayBeSubstituted ? "true" : "false"}}),
               "dosageInstruction",
               {{"text", "След хранене"}, {"boundsDuration", Each.MKB.isEmpty() ? "7" : "30"}});
    }

    TXMLNode& Subject = AddHis(Result, "subject",
                               {{"identifierType", QString::number(Prescription.Patient.IdentifierType)},
                                {"identifier", Prescription.Patient.Identifier},
                                {"birthDate", "1955-04-12"},
                                {"gender", "2"}});
    AddHisName(Subject, Prescription.Patient.Name);
    AddHis(Subject, "address", {{"country", "BG"}, {"city", "София"}});
    AddHisName(AddHis(Result, "requester",
                      {{"pmi", Prescription.DoctorUIN},
                       {"practiceNumber", Prescription.PracticeNo},
                       {"qualification", "1043"},
                       {"phone", "02 000 10 01"}}),
               "Антоанета Вълчанова");
}

void AddHisBooklet(const TXMLNode* Asked, TXMLNode& Answer)
{
    if (HisValue(Asked, "identifier") != THealthSystem::SampleEGN)
        throw EError("Лицето няма електронна рецептурна книжка.");
    TXMLNode& Booklet = AddHis(Answer, "booklet", {{"prBookNumber", "0001025"}});
    AddHis(Booklet, "diagnosis", {{"mkb", "I10"}, {"validFrom", "2019-04-22"}});
    AddHis(Booklet, "diagnosis", {{"mkb", "E78.0"}, {"validFrom", "2020-01-15"}, {"validTo", "2023-01-15"}});
}

void AddHisNomenclature(const TXMLNode* Asked, TXMLNode& Answer)
{
    static const QMap<QString, QList<QStringList>> Lists{
        {"CL001", {{"1", "Мъж", "Male"}, {"2", "Жена", "Female"}}},
        {"CL004",
         {{"1", "ЕГН"},
          {"2", "ЛНЧ"},
          {"3", "Социален номер"},
          {"4", "Паспорт"},
          {"5", "Друг документ"},
          {"6", "Новородено"}}},
        {"CL009",
         {{"10101", "Амоксидарна 1000 мг табл. х 14"},
          {"10103", "Ципровелда 500 мг табл. х 10"},
          {"10104", "Варфелинда 5 мг табл. х 30"},
          {"10201", "Корвизанта 5 мг табл. х 30"},
          {"10202", "Бисовелинта 5 мг табл. х 30"},
          {"10203", "Еналвиста 10 мг табл. х 28"}}},
        {"CL006",
         {{"1043", "Обща медицина", "General medicine", "1"}, {"1008", "Кардиология", "Cardiology", "3"}}}};
    const QString Name = HisValue(Asked, "nomenclatureId");
    if (!Lists.contains(Name))
        throw EError("Номенклатурата " + Name + " не е достъпна.");
    TXMLNode& List = AddHis(Answer, "nomenclature");
    for (const QStringList& Row : Lists[Name])
        AddHis(List, "entry",
               {{"key", Row[0]},
                {"description", Row[1]},
                {"descriptionEn", Row.value(2)},
                {"nhifCode", Row.value(3)}});
}

} // namespace

THealthSystem::THealthSystem()
{
    Prescribe({WhiteNRN,
               "T1",
               {{.Code = "10103", .Name = "Ципровелда 500 мг табл. х 10", .Quantity = 2},
                {.Code = "10104", .Name = "Варфелинда 5 мг табл. х 30", .Quantity = 30, .IsByForm = true}}});
    Prescribe({FundNRN,
               "T2",
               {{"10203", "Еналвиста 10 мг табл. х 28", 1, "CF110", "I10"},
                {"10202", "Бисовелинта 5 мг табл. х 30", 1, "CF121", "I10"}}});
}

void THealthSystem::Prescribe(const TPrescription& Prescription)
{
    const QMutexLocker Locked(&FMutex);
    FPrescriptions += Prescription;
}

QList<double> THealthSystem::Remaining(const QString& NRN) const
{
    const QMutexLocker Locked(&FMutex);
    QList<double> Left;
    for (const TPrescription& Prescription : FPrescriptions)
        if (Prescription.NRN == NRN)
            for (const TMedication& Each : Prescription.Medications)
                Left += Each.Quantity - Each.Dispensed;
    return Left;
}

QStringList THealthSystem::Received(const QString& MessageType) const
{
    const QMutexLocker Locked(&FMutex);
    QStringList Messages;
    for (const auto& [Type, Message] : FReceived)
        if (Type == MessageType)
            Messages += Message;
    return Messages;
}

QString THealthSystem::Answer(const QByteArray& GatewayRequest)
{
    const QMutexLocker Locked(&FMutex);
    const TXMLDocument Wrapper = TXMLDocument::FromBytes(GatewayRequest);
    const QString Action = HisAttribute(Wrapper.Root(), "report_type");
    const QByteArray Text =
        QByteArray::fromBase64(HisAttribute(Wrapper.Root(), "file_action_file_id").toLatin1());
    FReceived.append({Action, QString::fromUtf8(Text)});

    const auto Message = [](const QString& Type, const std::function<void(TXMLNode & Contents)>& Fill) {
        TXMLDocument Document("his:message");
        Document.Root()->SetAttribute("xmlns:his", "https://www.his.bg");
        AddHis(*Document.Root(), "header", {{"sender", "4"}, {"senderId", "NHIS"}, {"messageType", Type}});
        Fill(AddHis(*Document.Root(), "contents"));
        return Document.ToText();
    };
    try {
        const TXMLDocument Request = TXMLDocument::FromBytes(Text);
        const TXMLNode* Asked = HisChild(Request.Root(), "contents");
        if (HisValue(HisChild(Request.Root(), "header"), "senderId").isEmpty())
            throw EError("Липсва подател.");
        if (Action == "P003")
            return Message("P004", [&](TXMLNode& Contents) { Search(Asked, Contents); });
        if (Action == "P005" || Action == "echo_P005")
            return Message("P006", [&](TXMLNode& Contents) { Dispense(Asked, Contents, Action != "P005"); });
        if (Action == "P011")
            return Message("P012", [&](TXMLNode&) { Annul(Asked); });
        if (Action == "PB003")
            return Message("PB004", [&](TXMLNode& Contents) { AddHisBooklet(Asked, Contents); });
        if (Action == "C001")
            return Message("C002", [&](TXMLNode& Contents) { AddHisNomenclature(Asked, Contents); });
        throw EError("Непознато съобщение " + Action + ".");
    } catch (const EError& Error) {
        return Message("P099", [&](TXMLNode& Contents) {
            AddHis(Contents, "error", {{"reason", Error.Message()}});
        });
    }
}

THealthSystem::TPrescription& THealthSystem::Find(const QString& NRN)
{
    for (TPrescription& Prescription : FPrescriptions)
        if (Prescription.NRN == NRN)
            return Prescription;
    throw EError("Няма рецепта с такъв НРН.");
}

void THealthSystem::Search(const TXMLNode* Asked, TXMLNode& Answer) const
{
    for (const TPrescription& Each : FPrescriptions)
        if (Each.NRN == HisValue(Asked, "nrnPrescription") ||
            (Each.Patient.IdentifierType == HisValue(Asked, "identifierType").toInt() &&
             Each.Patient.Identifier == HisValue(Asked, "identifier")))
            AddHisPrescription(AddHis(Answer, "results"), Each);
}

void THealthSystem::Dispense(const TXMLNode* Asked, TXMLNode& Answer, bool IsTest)
{
    const TXMLNode* Dispense = HisChild(Asked, "dispense");
    TPrescription& Prescription = Find(HisValue(Dispense, "nrnPrescription"));
    const QString Lrn = HisValue(Dispense, "lrn");
    if (std::ranges::count(FDispensations, Lrn, &TDispensation::Lrn) > 0)
        throw EError("Отпускане с този номер вече е прието.");
    if (StatusOf(Prescription) > 2)
        throw EError("Рецептата вече е изпълнена или не е активна.");
    if (HisValue(HisChild(Asked, "performer"), "chamberNumber").isEmpty())
        throw EError("Липсват данни за фармацевта.");

    QList<double> Quantities(Prescription.Medications.size());
    for (const TXMLNode* Item : HisChildren(Dispense, "medication")) {
        const int At = HisValue(Item, "sequenceId").toInt() - 1;
        if (At < 0 || At >= Quantities.size())
            throw EError("В рецептата няма такъв ред.");
        const TMedication& Prescribed = Prescription.Medications[At];
        if (HisValue(Item, "medicationCode") != Prescribed.Code &&
            !(Prescribed.MayBeSubstituted && HisChild(Item, "substitution")))
            throw EError("Отпуснатото не е предписаното лекарство.");
        Quantities[At] += HisValue(Item, "quantityValue").toDouble();
        if (Quantities[At] <= 0 || Quantities[At] > Prescribed.Quantity - Prescribed.Dispensed + 0.001)
            throw EError("Количеството на " + Prescribed.Name + " надвишава оставащото.");
    }
    if (IsTest)
        return;

    for (qsizetype At = 0; At < Quantities.size(); ++At)
        Prescription.Medications[At].Dispensed += Quantities[At];
    FDispensations.append(
        {QString("26001D%1").arg(++FLastDispensation, 6, 10, QChar('0')), Prescription.NRN, Quantities, Lrn});
    Answer.AddChild("his:nrnDispense")->SetAttribute("value", FDispensations.back().NRN);
}

void THealthSystem::Annul(const TXMLNode* Asked)
{
    const auto Found = std::ranges::find(FDispensations, HisValue(Asked, "nrnDispense"), &TDispensation::NRN);
    if (Found == FDispensations.end() || Found->PrescriptionNRN != HisValue(Asked, "nrnPrescription"))
        throw EError("Няма такова отпускане.");
    if (HisValue(Asked, "cancelReason").isEmpty())
        throw EError("Липсва причина.");
    TPrescription& Prescription = Find(Found->PrescriptionNRN);
    for (qsizetype At = 0; At < Found->Quantities.size(); ++At)
        Prescription.Medications[At].Dispensed -= Found->Quantities[At];
    FDispensations.erase(Found);
}
