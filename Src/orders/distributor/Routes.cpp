#include "Src/orders/distributor/Routes.h"

#include "Library/exchange/FilePacks.h"
#include "Library/exchange/XMLText.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/LocalDateTime.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/distributor/DistributorTalk.h"

#include <QDir>

namespace {

QString BesideTheProgram(const QString& Name)
{
    return QDir(TAppOptions::ProgramFolder()).filePath(Name);
}

// The terms of a store, and with what their elements begin.
struct TStoreElements {
    QString Prefix;
    TDistributorServer::TStoreTerms TDistributorServer::TTerms::*Terms;
};
const TStoreElements Stores[] = {{"", &TDistributorServer::TTerms::FreeSale},
                                 {"nzok_", &TDistributorServer::TTerms::Fund}};

void KeepTerms(const TDistributorServer::TTerms& Terms)
{
    QStringList Lines = {"<?xml version=1.0 encoding=win1251>", XMLOpenTag("routes")};
    for (const QString& Route : Terms.Routes)
        Lines += XMLElement(Route, "route", false);
    Lines += XMLCloseTag("routes");
    for (const auto& [Prefix, Of] : Stores) {
        Lines += XMLElement(QString::number(int((Terms.*Of).Discount)), Prefix + "discount_method", false);
        Lines += XMLElement(QString::number((Terms.*Of).DaysOfPayment), Prefix + "days_of_payment", false);
    }
    try {
        WriteFile(BesideTheProgram("Routes.xml"),
                  [&](QIODevice& File) { WriteAll(File, ToWin1251(Lines.join("\r\n") + "\r\n")); });
        PackFiles({BesideTheProgram("Routes.xml")}, BesideTheProgram("Routes.zip"));
    } catch (const EError&) { // the next time there may be nothing to fall back on
    }
}

// Nothing when no terms are kept, or not all of them.
std::optional<TDistributorServer::TTerms> ReadKeptTerms()
{
    try {
        UnpackFiles(BesideTheProgram("Routes.zip"), TAppOptions::ProgramFolder());
        const QString Text = FromWin1251(ReadFile(BesideTheProgram("Routes.xml")));
        TDistributorServer::TTerms Terms{.Routes = GetXMLTagTextList(Text, "routes", "route")};
        bool AreNumbers = true;
        const auto Number = [&](const QString& Element) {
            bool IsNumber = false;
            const int Value = GetXMLTagText(Text, Element).toInt(&IsNumber);
            AreNumbers = AreNumbers && IsNumber;
            return Value;
        };
        for (const auto& [Prefix, Of] : Stores)
            Terms.*Of = {Number(Prefix + "days_of_payment"),
                         TDistributorServer::EDiscount(Number(Prefix + "discount_method"))};
        return AreNumbers ? std::optional(Terms) : std::nullopt;
    } catch (const EError&) {
        return {};
    }
}

} // namespace

TDistributorServer::TTerms ReadDistributorTerms()
{
    try {
        const auto Terms = TDistributorTalk("Получаване на маршрути...").Server.Terms();
        KeepTerms(Terms);
        return Terms;
    } catch (const EAbort&) {
        throw;
    } catch (const EError&) {
        if (const auto Kept = ReadKeptTerms())
            return *Kept;
        throw;
    }
}

TTourRules ReadTourRules()
{
    const QString Own = GetQueryValue("SELECT PHARMACY_CODE FROM SUPPLIER WHERE STICKER = 'LA'").toString();
    const QString Code = StartValues.IsOrderMode ? QString::number(StartValues.SiteID) : Own;
    return {.EveningLimit = Own.startsWith('3')   ? QTime(20, 30)
                            : Own.startsWith('4') ? QTime(21, 0)
                                                  : QTime(23, 0),
            .TakesEarlyToursAllNight = Code.startsWith('3')};
}

std::vector<TTour> PlanTours(const QStringList& Routes, const TTourRules& Rules, QDate Today)
{
    constexpr int DaysAhead = 7, LoadingTime = 40 * 60;
    const QTime EndOfNight(9, 0);
    std::vector<TTour> Tours;
    for (int Day = 0; Day <= DaysAhead; ++Day) {
        const QDate Date = Today.addDays(Day);
        for (const QString& Route : Routes) {
            const QStringList Parts = Route.split('-');
            const QTime Departure = QTime::fromString(Parts.value(1).trimmed(), "h:mm");
            const QTime Arrival = QTime::fromString(Parts.value(2).trimmed(), "h:mm");
            const int SundayIs1 = Date.dayOfWeek() % 7 + 1;
            if (Parts.size() != 3 || !Departure.isValid() || !Arrival.isValid() ||
                Parts[0].trimmed().toInt() != SundayIs1)
                continue;
            const QDateTime Leaves = LocalDateTime(Date, Departure);
            const bool IsLoadedAtNight = Departure < EndOfNight && !Rules.TakesEarlyToursAllNight;
            Tours.push_back(
                {.ID = Route,
                 .Name = Arrival.toString("HH:mm"),
                 .OrderUntil = IsLoadedAtNight
                                   ? LocalDateTime(Date.addDays(-1), Rules.EveningLimit).addSecs(-1)
                                   : Leaves.addSecs(-LoadingTime),
                 .Delivery = Leaves});
        }
    }
    return Tours;
}
