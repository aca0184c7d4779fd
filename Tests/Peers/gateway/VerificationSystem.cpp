#include "Tests/Peers/gateway/VerificationSystem.h"

#include "Platform/values/Errors.h"

namespace {

using TAttributes = QHash<QString, QString>;

TAttributes AttributesOf(const TXMLNode& Node)
{
    TAttributes All;
    for (const TXMLAttribute& Attribute : Node.Attributes())
        All.insert(Attribute.Name, Attribute.Value);
    return All;
}

TXMLNode* AddElement(TXMLNode& Parent, const QString& Name, const TAttributes& Attributes)
{
    TXMLNode* Child = Parent.AddChild(Name);
    for (const auto& [Attribute, Value] : Attributes.asKeyValueRange())
        Child->SetAttribute(Attribute, Value);
    return Child;
}

TXMLNode* AddResult(TXMLNode& Results, const TAttributes& Product, int Status, const QString& State,
                    int Colour, const QString& Text)
{
    TXMLNode* Result = AddElement(Results, "pack_operation_info", {{"localized_description", Text}});
    AddElement(*Result, "product", Product);
    AddElement(*Result, "operation_code_info",
               {{"operation_code", QString::number(Status * 100 + Colour)},
                {"response_status", QString::number(Status)},
                {"pack_state", State == "FREESAMPLE" ? "FREE_SAMPLE" : State},
                {"color_index", QString::number(Colour)}});
    return Result;
}

} // namespace

void TVerificationSystem::Answer(const TXMLNode& Request, TXMLNode& Reply)
{
    const QMutexLocker Locked(&FMutex);
    TCommand& Command =
        FReceived.emplace_back(TCommand{AttributesOf(Request)["type"], AttributesOf(Request), {}});
    for (const TXMLNode& Child : Request.ChildNodes()) {
        Command.Attributes.insert(AttributesOf(Child));
        for (const TXMLNode& Product : Child.ChildNodes())
            Command.Products.append(AttributesOf(Product));
    }

    TXMLNode& Info = *AddElement(Reply, "server_response_info", {{"status_code", "200"}});
    TXMLNode& Results = *Info.AddChild("pack_operations_info");
    const TProduct First = Command.Products.value(0);
    const TAttributes Targets{{"VERIFY_SINGLE_PACK", ""},
                              {"SUPPLY_SINGLE_PACK", "SUPPLIED"},
                              {"REACTIVATE_SINGLE_PACK", "ACTIVE"},
                              {"DECOMMISSION_SINGLE_PACK", First["product_state"]}};
    if (Targets.contains(Command.Type)) {
        Operate(First, Targets[Command.Type], Results);
        AddElement(Info, "general_operation_code_info",
                   AttributesOf(Results.ChildNodes().front().ChildNodes().back()));
    } else if (Command.Type == "ITE_BULK") {
        const QString Location = "https://bgmvo.example/results/" + QString::number(FReceived.size());
        for (const TProduct& Product : Command.Products)
            Operate(Product, Command.Attributes.value("products_state"), FBulks[Location].Results);
        Info.SetAttribute("status_code", "202");
        Info.SetAttribute("response_location", Location);
        AddResult(Results, {}, 202, "UNKNOWN", 4, "Заявката е приета.")->SetAttribute("eta", "5");
    } else if (Command.Type == "ITE_BULK_RESULTS") {
        const auto Bulk = FBulks.find(Command.Attributes.value("results_url"));
        if (Bulk == FBulks.end())
            Info.SetAttribute("status_code", "404");
        else if (Bulk->Polls++ < PollsBeforeResults)
            Info.SetAttribute("status_code", "409");
        else
            Results = Bulk->Results;
    } else if (Command.Type.endsWith("_HTTP_CALL")) {
        QByteArray Log = "serial,state\n";
        for (const auto& [Pack, PackState] : FStates.asKeyValueRange())
            Log += (Pack.last() + "," + PackState + "\n").toUtf8();
        Info.SetAttribute("response_text", Log.toBase64());
    } else {
        throw EError("Unknown command " + Command.Type);
    }
}

QString& TVerificationSystem::State(const TProduct& Product)
{
    const QString Serial = Product["serial"];
    QString& Known = FStates[{Product["product_code"], Serial}];
    if (Known.isEmpty())
        Known = Serial.startsWith("SOLD")     ? "SUPPLIED"
                : Serial.startsWith("RECALL") ? "RECALLED"
                : Serial.startsWith("FAKE")   ? "UNKNOWN"
                                              : "ACTIVE";
    return Known;
}

void TVerificationSystem::Operate(const TProduct& Product, const QString& Target, TXMLNode& Results)
{
    QString& Now = State(Product);
    const bool CanReturn = !QStringList{"ACTIVE", "RECALLED", "DESTROYED", "STOLEN"}.contains(Now);
    if (Now == "UNKNOWN")
        AddResult(Results, Product, 404, Now, 2, "Серийният номер е непознат. Не отпускайте опаковката!")
            ->SetAttribute("alert_id", "BG-ALERT-" + Product["serial"]);
    else if (Target.isEmpty())
        AddResult(Results, Product, 200, Now, Now == "ACTIVE" ? 0 : 1,
                  Now == "ACTIVE" ? "Опаковката може да бъде отпусната." : "Опаковката не е активна.");
    else if (Target == "ACTIVE" ? CanReturn : Now == "ACTIVE")
        AddResult(Results, Product, 200, Now = Target, 0, "Състоянието на опаковката е променено.");
    else {
        AddResult(Results, Product, 409, Now, 2, "Състоянието на опаковката не позволява операцията.");
        FRefused += Product["serial"];
    }
}

QStringList TVerificationSystem::Refused()
{
    const QMutexLocker Locked(&FMutex);
    return FRefused;
}

QString TVerificationSystem::StateOf(const QString& ProductCode, const QString& Serial)
{
    const QMutexLocker Locked(&FMutex);
    return State({{"product_code", ProductCode}, {"serial", Serial}});
}

QList<TVerificationSystem::TCommand> TVerificationSystem::Received(const QString& Type)
{
    const QMutexLocker Locked(&FMutex);
    QList<TCommand> Commands = FReceived;
    Commands.removeIf([&](const TCommand& Command) { return Command.Type != Type; });
    return Commands;
}

void TVerificationSystem::ForgetResults()
{
    const QMutexLocker Locked(&FMutex);
    FBulks.clear();
}
