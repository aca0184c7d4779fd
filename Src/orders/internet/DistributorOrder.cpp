// The orders to the distributor: by way of his own server, in a window of its own.
#include "Src/orders/internet/DistributorOrder.h"

#include "Platform/forms/Guard.h"
#include "Src/core/CommandLine.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Failures.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/distributor/DistributorChannel.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/distributor/RouteForm.h"
#include "Src/orders/Orders.h"
#include "Src/orders/services/SentServiceOrders.h"
#include "Src/settings/AppOptions.h"

#include <QCoreApplication>
#include <QDir>

namespace {

const char WindowName[] = "AutomaticOrderForm";

std::vector<TWanted> ReadSentLines(const QString& FileName, QStringList&)
{
    std::vector<TWanted> Wanted;
    for (const TFiledLine& Line : ReadOrderFile(FileName))
        Wanted.push_back({.Code = Line.Code, .Quantity = Line.Ordered});
    return Wanted;
}

// Where the program orders for another site, nothing is kept for later: what there is is this pharmacy's.
QString KeptFileOf(const QString& Name)
{
    return StartValues.IsOrderMode ? QString() : KeptOrderFile(Name);
}

TInternetOrderRules ServerRules(const QString& Name, const QString& KeptFile, bool AsksStock)
{
    TInternetOrderRules Rules = DistributorRules(Name, KeptFile);
    Rules.ChooseDelivery = ChooseDistributorDelivery;
    Rules.AsksStock = AsksStock;
    Rules.MayBeSeveral = true;
    Rules.ShowAnswer = ShowAnswer;
    return Rules;
}

// Only one window keeps its order for later; others have names of their own.
std::unique_ptr<TInternetOrderForm> NewDistributorOrder(const QString& Name = WindowName, bool IsKept = true,
                                                        bool AsksStock = true, const QString& FileName = {})
{
    const QString KeptFile = IsKept ? KeptFileOf("AutoOrder") : QString();
    TInternetOrderRules Rules = ServerRules(Name, KeptFile, AsksStock);
    Rules.ShowAnswer = [FileName](const TOrderAnswer& Answer, bool IsProforma) {
        if (!IsProforma)
            WriteRefusalsBeside(FileName, Answer.FileName);
        ShowAnswer(Answer, IsProforma);
    };
    return std::make_unique<TInternetOrderForm>(Rules, std::make_unique<TDistributorChannel>(KeptFile));
}

// His service's catalogue tells which refused goods he has again.
class TCataloguedChannel : public TDistributorChannel {
public:
    using TDistributorChannel::TDistributorChannel;
    QStringList DeliveredRefusals() override { return ReadDeliveredRefusals(GetDistributorSupplierID()); }
};

bool IsCatalogueDue()
{
    return AppOptions->AdvancedOptions()->ArticlesOrvelAutomaticUpdate() || IsDistributorCatalogueDue();
}

// Another program names the file of an order once; such a run keeps and reads no order of ours.
bool OpenNamedOrder()
{
    static bool IsDone = false;
    if (std::exchange(IsDone, true))
        return false;
    const QStringList CommandLine = QCoreApplication::arguments();
    for (const auto& [Switch, Store] : {std::pair("-o1", dkFreeSale), {"-o2", dkNZOK}})
        if (const auto FileName = WordAfter(CommandLine, Switch)) {
            auto Form = NewDistributorOrder(WindowName, false, true, *FileName);
            Form->OpenFile(*FileName, Store);
            QObject::connect(Form.get(), &QDialog::finished,
                             [](int Result) { ExitAfterExternalCall(Result == mrOk ? 0 : 1); });
            MainWindow->ShowMDIChild(Form.release());
            return true;
        }
    return false;
}

} // namespace

TInternetOrderRules DistributorRules(const QString& Name, const QString& KeptFile)
{
    const int SupplierID = GetDistributorSupplierID();
    if (SupplierID < 1)
        throw EError("Няма доставчик със стикер LA. Въведете го в номенклатурата на доставчиците.");
    return {.Name = Name,
            .SupplierID = SupplierID,
            .SupplierName = "КВАРНЕЛ Фарма",
            .KeptFile = KeptFile,
            .ReadSentOrder = ReadSentLines};
}

void OpenDistributorOrder(bool AsksStock)
{
    if (MainWindow->ShowMDIChildByName(WindowName))
        return;
    if (IsCatalogueDue())
        Guarded([] { RefreshDistributorCatalogue(); });
    if (OpenNamedOrder())
        return;
    auto Form = NewDistributorOrder(WindowName, true, AsksStock);
    if (Form->OpenKept() || Form->OpenProposed())
        MainWindow->ShowMDIChild(Form.release());
}

void OpenCataloguedOrder(bool AsksStock)
{
    const char Name[] = "WSAutomaticOrderQuarnelForm";
    if (MainWindow->ShowMDIChildByName(Name))
        return;
    RefreshDueCatalogue(GetDistributorSupplierID());
    const QString KeptFile = KeptFileOf("AutoOrderWS");
    TInternetOrderRules Rules = ServerRules(Name, KeptFile, AsksStock);
    Rules.HasCatalogueService = true;
    auto Form = std::make_unique<TInternetOrderForm>(Rules, std::make_unique<TCataloguedChannel>(KeptFile));
    if (Form->OpenKept() || Form->OpenProposed())
        MainWindow->ShowMDIChild(Form.release());
}

// An unfinished order for the same store takes them; one for the other store is left as it is.
std::vector<TWanted> OrderFromDistributor(const std::vector<TWanted>& Wanted, TDeliveryKind Store)
{
    const QString OwnName = QString(WindowName) + (Store == dkNZOK ? "_NZOK" : "_Free");
    TInternetOrderForm* Open = nullptr;
    for (const QString& Name : {QString(WindowName), OwnName})
        if (auto* There = qobject_cast<TInternetOrderForm*>(MainWindow->FindMDIChildByName(Name));
            There && There->Params().Store == Store)
            Open = There;
    if (!Open) {
        const bool IsFirst = !MainWindow->FindMDIChildByName(WindowName);
        auto Form = NewDistributorOrder();
        if (!IsFirst || (Form->OpenKept() && Form->Params().Store != Store))
            Form = NewDistributorOrder(OwnName, false);
        if (!Form->IsBegun())
            Form->OpenEmpty(Store);
        Open = Form.release();
        MainWindow->ShowMDIChild(Open);
    } else {
        MainWindow->ShowMDIChildByName(Open->objectName());
    }
    std::vector<TWanted> NotTaken;
    const QStringList Told = Open->Add(Wanted, ERepeated::Stored, &NotTaken);
    Open->Keep(); // whoever hands them over forgets them
    Open->TellRefused("Забележки", Told);
    return NotTaken;
}
