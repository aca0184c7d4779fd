// Orders to the distributor, which go by way of his own server and have a window of their own.
#include "Src/orders/internet/DistributorOrder.h"

#include "Platform/forms/Guard.h"
#include "Src/core/CommandLine.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Failures.h"
#include "Src/core/windows/MainWindow.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/distributor/DistributorChannel.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/KeptOrder.h"
#include "Src/orders/distributor/RouteForm.h"
#include "Src/orders/Orders.h"
#include "Src/orders/services/SentServiceOrders.h"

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

TInternetOrderRules ServerRules(const QString& Name, const QString& KeptFile, bool AsksStock)
{
    TInternetOrderRules Rules = DistributorRules(Name, KeptFile);
    Rules.ChooseDelivery = ChooseDistributorDelivery;
    Rules.AsksStock = AsksStock;
    Rules.MayBeSeveral = true;
    Rules.ShowAnswer = ShowAnswer;
    return Rules;
}

std::unique_ptr<TInternetOrderForm> NewDistributorOrder(const QString& Name = WindowName, bool IsKept = true,
                                                        bool AsksStock = true, const QString& FileName = {})
{
    TInternetOrderRules Rules = ServerRules(Name, IsKept ? KeptFileOf("AutoOrder") : QString(), AsksStock);
    Rules.ShowAnswer = [FileName](const TOrderAnswer& Answer, bool IsProforma) {
        if (!IsProforma)
            WriteRefusalsBeside(FileName, Answer.FileName);
        ShowAnswer(Answer, IsProforma);
    };
    return std::make_unique<TInternetOrderForm>(Rules, std::make_unique<TDistributorChannel>());
}

// Learns from the catalogue of the distributor's service which refused goods he has again.
class TCataloguedChannel : public TDistributorChannel {
public:
    QStringList DeliveredRefusals() override { return ReadDeliveredRefusals(GetDistributorSupplierID()); }
};

bool IsCatalogueDue()
{
    return AppOptions->AdvancedOptions()->ArticlesOrvelAutomaticUpdate() || IsDistributorCatalogueDue();
}

// Opens the order whose file another program has named in the command line. Such a run keeps no order of
// ours, and resumes none.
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

QString KeptFileOf(const QString& Name)
{
    return StartValues.IsOrderMode ? QString() : KeptOrderFile(Name);
}

std::unique_ptr<TInternetOrderForm>
ResumeOrBegin(TDeliveryKind Store, const std::function<std::unique_ptr<TInternetOrderForm>()>& New)
{
    std::vector<std::unique_ptr<TInternetOrderForm>>
        Others; // these hold their files, so that the next kept order is found
    while (true) {
        auto Form = New();
        if (!Form->OpenKept())
            Form->OpenEmpty(Store);
        if (Form->Params().Store == Store)
            return Form;
        Others.push_back(std::move(Form));
    }
}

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
    TInternetOrderRules Rules = ServerRules(Name, KeptFileOf("AutoOrderWS"), AsksStock);
    Rules.HasCatalogueService = true;
    auto Form = std::make_unique<TInternetOrderForm>(Rules, std::make_unique<TCataloguedChannel>());
    if (Form->OpenKept() || Form->OpenProposed())
        MainWindow->ShowMDIChild(Form.release());
}

// Adds the goods to an unfinished order for the same store, if there is one.
std::vector<TWanted> OrderFromDistributor(const std::vector<TWanted>& Wanted, TDeliveryKind Store)
{
    const QString OwnName = QString(WindowName) + (Store == dkNZOK ? "_NZOK" : "_Free");
    TInternetOrderForm* Open = nullptr;
    for (const QString& Name : {QString(WindowName), OwnName})
        if (auto* There = qobject_cast<TInternetOrderForm*>(MainWindow->FindMDIChildByName(Name));
            There && There->Params().Store == Store)
            Open = There;
    if (!Open) {
        const QString Name = MainWindow->FindMDIChildByName(WindowName) ? OwnName : WindowName;
        Open = ResumeOrBegin(Store, [&] { return NewDistributorOrder(Name); }).release();
        MainWindow->ShowMDIChild(Open);
    } else {
        MainWindow->ShowMDIChildByName(Open->objectName());
    }
    std::vector<TWanted> NotTaken;
    Open->TellRefused("Забележки", Open->Add(Wanted, ERepeated::Stored, &NotTaken));
    return NotTaken;
}
