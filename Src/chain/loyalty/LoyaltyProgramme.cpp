#include "Src/chain/loyalty/LoyaltyProgramme.h"

#include "Platform/db/Statement.h"
#include "Src/chain/loyalty/LoyaltySale.h"
#include "Src/chain/loyalty/PointsToDiscountForm.h"
#include "Src/chain/loyalty/SpentPoints.h"
#include "Src/core/AskOnce.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/saving/AutoRecover.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/sale/Sale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/stock/Stock.h"

namespace {

const TEnvVar<QString> ArticlesVersion{"LoyaltyBonusArticlesNomVersion"};
constexpr auto VersionFormat = "yyyyMMddHHmmss";
const QString MayBeTaken = "Не е сигурно дали точките са взети от картата. Изберете преобразуването отново: "
                           "преди него това се проверява.";

template <typename TWork>
auto Explained(const QString& Failure, TWork Work)
{
    try {
        return Work();
    } catch (const EError&) {
        RaiseBehind(Failure + "\r\n");
    }
}

TGeneratedPoints Generate(const TSale& Sale, const TLoyaltyCard& Card, bool IsPreview)
{
    return Explained("Грешка при осъществяването на проверката:", [&] {
        return GenerateLoyaltyPoints(
            Card.Barcode, DescribeLoyaltySale(Sale, {IsPreview, Card.Scheme.UseArticlesInActivePromotion}));
    });
}

QString WholePoints(double Points)
{
    return QString::number(qint64(Points));
}

void ShowPoints(const QString& First, double FirstPoints, const QString& Second, double SecondPoints)
{
    TSaleNZOKNoForm().ShowLines("Програма \"Лоялност\"", {First + " " + WholePoints(FirstPoints),
                                                          Second + " " + WholePoints(SecondPoints)});
}

// The card is asked anew: it may have had the sale's points already, from a try whose answer got lost.
double PointsWithSale(const QString& Card, const TGeneratedPoints& Points)
{
    try {
        return CheckLoyaltyCustomerCard(Card).Points;
    } catch (const EError&) { // the sale is registered all the same
        return Points.Points + Points.SalePoints;
    }
}

void RegisterStoredSale(int SaleID)
{
    TSale Sale;
    Sale.Load(SaleID);
    if (Sale.LoyaltyEventID() >= 0)
        throw EError("Продажбата вече е регистрирана по програма \"Лоялност\".");
    if (Sale.HasCorrection || Sale.Lines().isEmpty())
        throw EError("Продажбата е върната и за нея не се дават точки.");
    const TLoyaltyCard Card = AskLoyaltyCard(Sale.Customer);
    if (!Card.IsActive)
        throw EError("Клиентската карта не е активна по програма \"Лоялност\"!");
    const TGeneratedPoints Points = RegisterForPoints(Sale, Card);
    ShowSalePoints(Points.SalePoints, PointsWithSale(Card.Barcode, Points));
}

bool ConfirmPointsToDiscount(const TSale& Sale)
{
    QStringList Warnings;
    if (Sale.DiscountMethod() != dmMathematical)
        Warnings += "Използвате ТЪРГОВСКИ МЕТОД за изчисляване на отстъпката. \r\n"
                    "Преобразуването на натрупани точки в стойност отстъпка (лв.) \r\n"
                    "изисква използването на МАТЕМАТИЧЕСКИ МЕТОД. \r\n"
                    "В съответствие с това изискване текущият метод \r\n"
                    "ще бъде променен на МАТЕМАТИЧЕСКИ! \r\n\r\n";
    Warnings += "Преобразуването на натрупани точки в стойност отстъпка (лв.) \r\n"
                "води до автоматично намаляване на количеството на точките \r\n"
                "от сметката на клиента. Евентуално последващо отказване на \r\n"
                "продажбата НЕ ВЪЗСТАНОВЯВА точките обратно! \r\n"
                "При случаи, в които се налага отказване на продажбата след \r\n"
                "направено отчисление на точки, се обърнете към Вашия администратор \r\n"
                "по програма \"Лоялност\" за веригата, който да отрази корекцията \r\n"
                "в клиентското досие!\r\n\r\n";
    Warnings += "След приспадането на отстъпката продажбата ще бъде заключена \r\n"
                "за последващи редакции на позициите (изтриване на позиции, \r\n"
                "редакция на количества, добавяне на нови), както и за \r\n"
                "коригиране на ТО.\r\n\r\n";
    QString Text = "ВНИМАНИЕ!!!\r\n\r\n";
    for (int At = 0; At < Warnings.size(); ++At)
        Text += QString::number(At + 1) + ". " + Warnings[At];
    return ConfirmWithCare(Text + "Сигурни ли сте, че желаете да продължите?");
}

void TakeOff(TSale& Sale, const TSpentPoints& Spent)
{
    Sale.ReduceTotal(Spent.Sum);
    Sale.SetLoyaltyDiscountSum(Spent.Sum);
    Sale.SetLoyaltyDiscountSumEventID(Spent.EventID);
    Guarded([&] { TAutoRecover::SaveNow(Sale); });
}

// Whether the card gave the points although the answer was lost. It did if it has lost exactly as many since.
// Any other difference may come from elsewhere or from a late service, so the user decides.
bool WereTaken(const TSpentPoints& Spent, double OnCard)
{
    if (Spent.EventID >= 0 || std::abs(Spent.Before - OnCard - Spent.Given) < 0.005)
        return true;
    const int Answer = ConfirmYesNoCancelWithCare(
        Format("На %s от картата бяха поискани %.0f точки за отстъпка от %.2f лв., но отговорът на "
               "услугата се загуби.\r\n\r\n"
               "Точки по картата преди това: %.0f\r\n"
               "Точки по картата сега: %.0f\r\n\r\n"
               "Взети ли са точките за отстъпката? Ако не сте сигурни, попитайте администратора на "
               "програмата.\r\n\r\n"
               "\"Да\" - взети са, и отстъпката остава за клиента.\r\n"
               "\"Не\" - не са взети, и клиентът може да ги използва отново.",
               {Spent.SpentOn.toString("dd.MM.yyyy HH:mm"), Spent.Given, Spent.Sum, std::trunc(Spent.Before),
                std::trunc(OnCard)}));
    return Answer == mrCancel ? throw EAbort() : Answer == mrYes;
}

// Offers a discount that the card paid for before the program was stopped, or before an answer got lost.
bool TakeEarlierDiscount(TSale& Sale, const TSpentPoints& Spent)
{
    const QString Earlier = Format("От картата вече са взети %.0f точки за отстъпка от %.2f лв., която още "
                                   "не е приспадната.\r\n",
                                   {Spent.Given, Spent.Sum});
    const QString IsSettled = "\"Не\" - точките вече са върнати по картата, и отстъпката отпада.";
    const bool IsTooLarge = Spent.Sum > Sale.GetTotalPrice();
    const int Answer = ConfirmYesNoCancelWithCare(
        Earlier +
        (IsTooLarge ? "Тя може да бъде използвана в продажба поне за толкова.\r\n\r\n"
                      "\"Да\" - запазва я за друга продажба.\r\n"
                    : "\r\n\"Да\" - приспада я от тази продажба, чиито позиции после не могат да се "
                      "променят.\r\n") +
        IsSettled);
    if (Answer == mrNo)
        ForgetSpentPoints(Spent.EntryKey);
    if (Answer != mrYes || IsTooLarge)
        return false;
    PassSpentPoints(Spent.EntryKey, Sale.EntryKey);
    Sale.ChangeDiscountMethod(dmMathematical);
    TakeOff(Sale, Spent);
    return true;
}

// Offers the sale a discount that the card has paid for, or may have, and that no sale has got. None when
// there is no such discount.
std::optional<bool> TakeWaitingDiscount(TSale& Sale, const TLoyaltyCard& Card)
{
    while (const auto Spent = FindSpentPoints(Card.Barcode, Sale.EntryKey)) {
        if (WereTaken(*Spent, Card.Points))
            return TakeEarlierDiscount(Sale, *Spent);
        ForgetSpentPoints(Spent->EntryKey);
    }
    return std::nullopt;
}

void ConvertPoints(TSpentPoints& Spent, TLoyaltyCard& Card)
{
    const int UserID = GetCurrentUserID();
    const auto Convert = [&] {
        return ConvertLoyaltyPointsToDiscount({Spent.Card, UserID, GetUserName(UserID), Spent.Given,
                                               Spent.Sum, Card.Scheme.BonusPointsConversionCoeff});
    };
    try {
        const TConvertedPoints Left =
            AskOnce([&] { NoteSpentPoints(Spent); }, Convert, [&] { ForgetSpentPoints(Spent.EntryKey); });
        Card.Points = Left.Points;
        Spent.EventID = Left.EventID;
    } catch (const EAbort&) {
        throw EError(MayBeTaken);
    } catch (const EError& Error) {
        if (!Error.MayBeDone())
            throw;
        throw EError(Error.Message() + "\r\n\r\n" + MayBeTaken);
    }
    // Another till may have taken the discount while the service was thinking.
    bool IsOurs = true;
    Guarded([&] { IsOurs = ConfirmSpentPoints(Spent); });
    if (!IsOurs)
        throw EError("Отстъпката, за която картата даде точки, междувременно е взета в друга продажба със "
                     "същата карта.");
}

void RefreshBonusArticles(const QString& Card)
{
    const TLoyaltyArticles News =
        GetLoyaltyArticles(Card, QDateTime::fromString(ArticlesVersion(), VersionFormat));
    if (!News.IsUpdateNeeded)
        return;
    ChangeDatabase({lkArticles}, [&] {
        ExecSQL("DELETE FROM LOYALTY_BONUS_ARTICLE");
        TStatement Insert(DM->MainTransaction, R"(
            INSERT INTO LOYALTY_BONUS_ARTICLE (ID, PACK_QUANTITY, BONUS_POINTS)
            VALUES (:ID, :PACK_QUANTITY, :BONUS_POINTS))");
        for (const TLoyaltyArticles::TArticle& Article : News.Articles) {
            Insert.Bind("ID", Article.ID);
            Insert.Bind("PACK_QUANTITY", Article.PackQuantity);
            Insert.Bind("BONUS_POINTS", Article.BonusPoints);
            Insert.Execute();
        }
        ArticlesVersion.Write(News.Version.toString(VersionFormat));
    });
}

} // namespace

void ConnectLoyalty()
{
    SalesListHooks.RegisterLoyaltySale = RegisterStoredSale;
}

void ShowSalePoints(double OfSale, double OnCard)
{
    ShowPoints("Точки от текущата продажба :", OfSale, "Общо натрупани точки :", OnCard);
}

bool HasLoyaltyCard(const TCustomer& Customer)
{
    return GeneralOptions->LoyaltyProgramIsActive() && Customer.HasCard();
}

TLoyaltyCard AskLoyaltyCard(const TCustomer& Customer)
{
    TLoyaltyCard Card{Customer.Barcode()};
    const TLoyaltyCardPoints Points = Explained("Грешка при проверка на клиентска карта:", [&] {
        try {
            Customer.TellChainOfNewCard();
        } catch (const EChainRefusal&) { // the chain may know the new card nevertheless
        }
        return CheckLoyaltyCustomerCard(Card.Barcode);
    });
    Card.Points = Points.Points;
    if (Points.IsActive)
        Card.Scheme = Explained("Грешка при получаване на данни за условия:",
                                [&] { return LoadLoyaltySchemaInfo(Card.Barcode); });
    Card.IsActive = Points.IsActive;
    return Card;
}

TGeneratedPoints AskPoints(const TSale& Sale, const TLoyaltyCard& Card)
{
    return Generate(Sale, Card, true);
}

TGeneratedPoints RegisterForPoints(TSale& Sale, const TLoyaltyCard& Card)
{
    const TGeneratedPoints Points = Generate(Sale, Card, false);
    if (Points.EventID < 0)
        throw EError("Услугата не потвърди регистрирането на продажбата по програма \"Лоялност\".");
    ChangeDatabase({}, [&] {
        OnRollback([&Sale] { Sale.SetLoyaltyEventID(-1); });
        Sale.SetLoyaltyEventID(Points.EventID);
        Sale.SetLoyaltyPointsGenerated(Points.SalePoints);
        Sale.InsertLoyaltySale();
        ExecSQL("UPDATE SALE SET MODIFIED_DATE = CURRENT_TIMESTAMP WHERE ID = :ID", {{"ID", Sale.ID()}});
        Sale.KnowStoredRows();
    });
    return Points;
}

bool SpendOnDiscount(TSale& Sale, TLoyaltyCard& Card)
{
    if (Sale.GetTotalPrice() < Currency(0.01))
        throw EError(
            "Текущата стойност на продажбата е 0.00 лв!\r\nНе се позволява начисляване на отстъпка!");
    if (Sale.LoyaltyDiscountSum() > 0)
        throw EError("В продажбата вече е начислена отстъпка от точки.");
    SettleLoyaltyIssues();
    Card.Points = Explained("Грешка при проверка на клиентска карта:", [&] {
                      return CheckLoyaltyCustomerCard(Card.Barcode);
                  }).Points;
    if (const auto IsTaken = TakeWaitingDiscount(Sale, Card))
        return *IsTaken;
    if (!ConfirmPointsToDiscount(Sale))
        return false;
    Sale.ChangeDiscountMethod(dmMathematical);
    TLoyaltyPointsToDiscountConversionForm Form(Sale.GetTotalPrice(), Card.Scheme.BonusPointsConversionCoeff,
                                                Card.Points);
    if (Form.ShowModal() != mrOk)
        return false;
    TSpentPoints Spent{Sale.EntryKey, Card.Barcode, Card.Points, double(Form.UsedPoints()),
                       Form.GetDiscountSum()};
    Explained("Грешка при получаването на данни за преобразуването:", [&] { ConvertPoints(Spent, Card); });
    TakeOff(Sale, Spent);
    return true;
}

bool HasDoubtfulDiscount(const TSale& Sale)
{
    return Sale.IsNew() && Sale.LoyaltyDiscountSum() <= 0 && HasSpentPoints(Sale.EntryKey);
}

bool SettleDoubtfulDiscount(TSale& Sale, TLoyaltyCard& Card)
{
    try {
        Card.Points = CheckLoyaltyCustomerCard(Card.Barcode).Points;
    } catch (const EAbort&) {
        throw;
    } catch (const EError&) {
        if (!ConfirmWithCare(
                "От картата бяха поискани точки за отстъпка от тази продажба, а услугата още не отговаря "
                "взети ли са.\r\n\r\nДа се продаде ли на пълна цена? Отстъпката ще бъде предложена при "
                "следващата продажба с картата."))
            throw EAbort();
        return false;
    }
    return TakeWaitingDiscount(Sale, Card).value_or(false);
}

void GiveUpDiscount(const TSale& Sale)
{
    if (Sale.LoyaltyDiscountSum() > 0)
        ForgetSpentPoints(Sale.EntryKey);
}

bool KeepsDiscount(TSale& Sale)
{
    const Currency Sum = Sale.LoyaltyDiscountSum();
    if (Sum <= 0 || HasSpentPoints(Sale.EntryKey))
        return true;
    Sale.ReduceTotal(-Sum);
    Sale.SetLoyaltyDiscountSum(0);
    Sale.SetLoyaltyDiscountSumEventID(-1);
    ShowWarning(Format("Отстъпката от %.2f лв., платена с точки, вече е използвана в друга продажба и отпада "
                       "от тази.\r\nНовата сума е %.2f лв. Кажете я на клиента.",
                       {Sum, Sale.GetTotalPrice()}));
    return false;
}

void RefuseLostDiscount(const TSale& Sale)
{
    if (Sale.LoyaltyDiscountSum() > 0 && !HasSpentPoints(Sale.EntryKey))
        throw EError("Отстъпката от точки току-що беше използвана в друга продажба. Потвърдете отново.");
}

void SpendOnGoods(const TCustomer& Customer, TLoyaltyCard& Card)
{
    SettleLoyaltyIssues();
    const TLoyaltyCardPoints Now = Explained("Грешка при извършване на проверка на картата:", [&] {
        const TLoyaltyCardPoints Points = CheckLoyaltyCustomerCard(Customer.Barcode());
        if (Points.IsActive)
            RefreshBonusArticles(Customer.Barcode());
        return Points;
    });
    if (!Now.IsActive)
        throw EError("Картата не е активна!");
    Card.Points = Now.Points;
    if (IssueLoyaltyGoods(Customer.ID(), Card.Points, false))
        ShowPoints("Използвани точки :", Now.Points - Card.Points, "Оставащи точки :", Card.Points);
}
