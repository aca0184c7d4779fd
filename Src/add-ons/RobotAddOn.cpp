#include "Src/add-ons/RobotAddOn.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/ServiceWait.h"

namespace {

constexpr int MostMilliseconds = 10'000;
constexpr int MostArticlesNamed = 11;

// A mistyped setting stops no sale, and the user hears of it once a day.
void TellOnceADay(const QStringList& Wrong)
{
    static QDate ToldOn;
    if (!Wrong.isEmpty() && std::exchange(ToldOn, N18Date()) != N18Date())
        ShowWarning(Format("В настройките на робота \"%s\" не е номер на рафт и се пропуска. Поправете ги в "
                           "общите настройки.",
                           {Wrong.join("\", \"")}));
}

QSet<int> RobotShelves()
{
    QSet<int> Shelves;
    QStringList Wrong;
    for (const QString& Entry : GeneralOptions->GollmannLinkShelfs().split(',', Qt::SkipEmptyParts)) {
        bool IsNumber = false;
        const int ID = Entry.trimmed().toInt(&IsNumber);
        if (IsNumber)
            Shelves += ID;
        else
            Wrong += Entry.trimmed();
    }
    TellOnceADay(Wrong);
    return Shelves;
}

QSet<int> LotsInRobot(const TSaleDocument& Sale)
{
    QSet<int> Found;
    const QSet<int> Shelves = RobotShelves();
    TParams IDs;
    QStringList Places;
    for (const TSaleLine* Line : Sale.Lines())
        for (const TLotPart* Part : Line->Parts()) {
            const QString Name = QString("LOT_%1").arg(IDs.size());
            Places += ":" + Name;
            IDs.append({Name, Part->DeliveryItemID});
        }
    if (Shelves.isEmpty() || IDs.isEmpty())
        return Found;
    const auto Rows =
        OpenQuery("SELECT ID, SHELF_ID FROM DELIVERY_ITEM WHERE SHELF_ID IS NOT NULL AND ID IN (" +
                      Places.join(", ") + ")",
                  IDs);
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next())
        if (Shelves.contains(Row["SHELF_ID"].AsInteger()))
            Found += Row["ID"].AsInteger();
    return Found;
}

// What the robot shall hand out for a sale: whole packs, with an order for each lot.
struct TRobotGoods {
    explicit TRobotGoods(const TSaleDocument& Sale);

    QStringList Orders;  // in the robot's format
    QStringList Partial; // articles with a lot that gives a part of a pack
};

TRobotGoods::TRobotGoods(const TSaleDocument& Sale)
{
    const QSet<int> Lots = LotsInRobot(Sale);
    for (const TSaleLine* Line : Sale.Lines()) {
        int PartialLots = 0;
        for (const TLotPart* Part : Line->Parts())
            if (!Lots.contains(Part->DeliveryItemID))
                continue;
            else if (Part->GivenQuantity() % Line->AtomicFactor() > 0)
                ++PartialLots;
            else
                Orders += Format(R"({"id":"%d","quantity":%d})",
                                 {Line->Article.ID(), Part->GivenQuantity() / Line->AtomicFactor()});
        if (PartialLots > 0)
            Partial += Format("%d, %s, бр. позиции: %d",
                              {Line->Article.ID(), Line->Article.CYR_NAME(), PartialLots});
    }
}

class TRobotAddOn : public TSaleAddOn {
public:
    explicit TRobotAddOn(const TSaleDocument& Sale) : FSale(Sale) {}

    bool BeforeSave() override
    {
        const QStringList Partial = IsDue() ? TRobotGoods(FSale).Partial : QStringList();
        if (Partial.isEmpty() || Partial == FAgreed)
            return true;
        const QString More = Partial.size() > MostArticlesNamed ? "\r\nи други ..." : "";
        if (ConfirmStaying("За следните стоки съществуват данни за отпуснати позиции от доставки \r\n"
                           "с количества в нецели опаковки: \r\n" +
                           Partial.mid(0, MostArticlesNamed).join("\r\n") + More +
                           "\r\nЗа тях не може да бъде изпратена инструкция за отпускане към автомата.\r\n"
                           "Желаете ли да останете и да коригирате данните?"))
            return false;
        FAgreed = Partial;
        return true;
    }

    bool AfterSave() override
    {
        if (FSale.IsCreatedNew)
            Guarded([this] { Serve(TRobotGoods(FSale).Orders); });
        return true; // the packs can be fetched by hand
    }

    void Discarded() override
    {
        if (FServed || FMayBeServed)
            ShowWarning(QString("Автоматът %1 опаковките на отказаната продажба.\r\nВърнете ги в него.")
                            .arg(FServed ? "е подал" : "може да е подал"));
    }

private:
    bool IsDue() const { return FSale.IsCreatedNew && !FServed; }

    void Serve(const QStringList& Orders)
    {
        if (!FServed)
            OrderPacks(Orders);
        else if (std::exchange(FServed, Orders) != Orders)
            ShowWarning("Продажбата е променена, след като автоматът е подал опаковките ѝ.\r\n"
                        "Вземете добавените от него ръчно и върнете излишните.");
    }

    void OrderPacks(const QStringList& Orders)
    {
        if (Orders.isEmpty() ||
            (FMayBeServed && !ConfirmWithCare("Не е известно дали автоматът вече е подал опаковките на "
                                              "продажбата.\r\nДа ги подаде ли (отново)?")))
            return;
        const QString Failure = "Вземете опаковките от автомата ръчно.\r\n\r\n";
        const bool WasInDoubt = std::exchange(FMayBeServed, true);
        QString Answer;
        try {
            Answer = Send("[\r\n" + Orders.join(",\r\n") + "\r\n\r\n]");
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            FMayBeServed = WasInDoubt || Error.MayBeDone();
            throw EError(Failure + Error.Message());
        }
        const bool IsOther = Answer.isEmpty() || Answer.startsWith('<'); // a page of some other server
        FMayBeServed = WasInDoubt || IsOther;
        if (!QStringList{"OK", "\"OK\""}.contains(Answer, Qt::CaseInsensitive))
            throw EError(Failure + (Answer.isEmpty() ? "Автоматът не отговори нищо." : Answer));
        FServed = Orders;
    }

    static QString Send(const QString& Orders)
    {
        TServiceWait Wait("Изпращане на данни към автомата...");
        TServiceClient Robot;
        Wait.Accompany(Robot);
        Robot.ReadTimeout = Robot.TotalTimeout = MostMilliseconds;
        QString Address = GeneralOptions->GollmannLinkBaseURL().trimmed();
        if (!Address.endsWith('/'))
            Address += '/';
        Robot.Server = Address + "robot?bulk&outputDestination=" +
                       QString::number(AppOptions->GollmannDefaultDestNumber());
        return QString::fromUtf8(Robot.Post({}, Orders.toUtf8(), "application/json")).trimmed();
    }

    const TSaleDocument& FSale;
    QStringList FAgreed;                // partial packs that the user has agreed to fetch
    std::optional<QStringList> FServed; // the orders that the robot has carried out
    bool FMayBeServed = false;          // the robot's answer was lost
};

} // namespace

std::unique_ptr<TSaleAddOn> MakeRobotAddOn(TSaleHost& Host)
{
    return GeneralOptions->GollmannLinkActive() && Host.Kind() != ESaleKind::TextMode
               ? std::make_unique<TRobotAddOn>(Host.Document())
               : nullptr;
}
